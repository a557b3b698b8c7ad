/*
 * Shows a mission's figures and the matching controls before the game starts. It keeps no state:
 * the caller decides what the device is like and what entering and leaving do.
 */
import { DoorOpen, Gamepad2, Skull, Star, Sword, Zap } from 'lucide-react'
import { Button } from '@/ui/Button'
import { DungeonArt, FoePicture } from '../story/DungeonPicture'
import type { StoryMission } from '../storyRecords'
import { roomsOf } from './DungeonRunner'
import { KeyHelp } from './KeyHelp'

const ThumbHelp = () => (
  <ul className="flex justify-center gap-5 text-note text-soft [&_svg]:size-5 *:grid *:justify-items-center *:gap-1">
    <li>
      <Gamepad2 /> Moverte
    </li>
    <li>
      <Sword /> Atacar
    </li>
    <li>
      <Zap /> Esquivar
    </li>
    <li>
      <b className="text-section leading-5">B</b> Bomba
    </li>
  </ul>
)

/** What awaits the player in the dungeon, and how to play. */
export function Briefing({
  mission,
  isTouch,
  isUpright,
  onEnter,
  onLeave,
}: {
  mission: StoryMission
  /**
   * Chooses between the thumb controls and the keys in the help.
   */
  isTouch: boolean
  /** The phone is held upright, and must be turned before the game can begin. */
  isUpright: boolean
  /**
   * The button stays active while the phone is upright, where only a notice is added. Holding the
   * game back until the phone is turned is up to the caller.
   */
  onEnter: () => void
  onLeave: () => void
}) {
  // `boss_config` may be missing. Then the picture shows a crawler and the line with the boss is
  // left out.
  const { title, description, difficulty, boss_config } = mission
  // With `sideways` the card has two columns, and the picture spans the three rows of the title,
  // the figures and the buttons. Its height of 0 with a full minimum lets those rows set the
  // height, so a fourth block beside it would need a larger span.
  return (
    <div className="grid h-full place-items-center overflow-auto p-4 sideways:p-2">
      <DungeonArt />
      <div className="grid w-full max-w-md gap-4 rounded-card border border-line bg-panel p-5 text-center sideways:max-w-3xl sideways:gap-3 sideways:p-3 sideways:grid-cols-2 sideways:items-center">
        <FoePicture
          foe={boss_config ? 'boss' : 'crawler'}
          className="h-36 w-full rounded-field sideways:row-span-3 sideways:h-0 sideways:min-h-full"
        />
        <div className="grid gap-1">
          <h1 className="text-title">{title}</h1>
          <p className="text-soft">{description}</p>
        </div>
        <div className="grid gap-4 sideways:gap-3">
          <div className="flex flex-wrap justify-center gap-x-5 gap-y-1 font-semibold *:flex *:items-center *:gap-1.5 [&_svg]:size-4 [&_svg]:text-soft">
            <span>
              <Star /> Dificultad: {difficulty}/5
            </span>
            <span>
              <DoorOpen /> Salas: {roomsOf(mission)}
            </span>
            {boss_config && (
              <span>
                <Skull /> Jefe: {boss_config.type}
              </span>
            )}
          </div>
          {isTouch ? <ThumbHelp /> : <KeyHelp />}
          {isUpright && <p className="text-soft">Se juega con el teléfono en horizontal.</p>}
        </div>
        <div className="flex gap-2">
          <Button look="quiet" onClick={onLeave}>
            Volver
          </Button>
          <Button className="grow" onClick={onEnter}>
            Entrar al Dungeon
          </Button>
        </div>
      </div>
    </div>
  )
}
