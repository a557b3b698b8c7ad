/*
 * Runs one dungeon mission on a canvas. Each frame turns the held inputs into a step of the
 * runner, paints it, and copies the figures into React state if one of them differs. The runner,
 * the hands, the painter and the clock are kept between renders and changed in place. Mouse and
 * touch controls both work through the same `hands`. The first frame with a victory or without any
 * life left reports the outcome, and later frames do nothing.
 */
import { DoorOpen, Heart, LogOut, Skull } from 'lucide-react'
import { use, useEffect, useRef, useState } from 'react'
import { useAnimationFrame } from '@/core/canvas/useAnimationFrame'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { playedIn } from '../play/playedIn'
import { pointOn } from '../play/points'
import { useHeld } from '../play/useHeld'
import type { StoryMission } from '../storyRecords'
import { DungeonPainter } from './DungeonPainter'
import { CANVAS, DungeonRunner, roomsOf } from './DungeonRunner'
import { Hands, MOUSE } from './Hands'
import { KeyHelp } from './KeyHelp'
import { loadSprites } from './sprites'
import { TouchControls } from './TouchControls'

export interface Outcome {
  isWon: boolean
  kills: number
  rooms: number
  /**
   * The sum over the frames that were played, so time spent paused isn't in it.
   */
  timeMs: number
}

/**
 * Plain values only: they are compared with `!==` in each frame, and a new object or array would
 * cause a render every time.
 */
interface Hud {
  hp: number
  maxHp: number
  kills: number
  rooms: number
  exitUnlocked: boolean
}

function HudBar({
  hud,
  totalRooms,
  onLeave,
}: {
  hud: Hud
  totalRooms: number
  onLeave: () => void
}) {
  // The bar turns red at a quarter: 25 of 100 is already red, 26 is still green.
  const life = hud.hp / hud.maxHp
  return (
    <div className="relative z-10 flex w-full max-w-3xl items-center gap-3 sideways:absolute sideways:inset-x-0 sideways:top-3 sideways:max-w-none sideways:justify-between sideways:px-[max(1rem,env(safe-area-inset-left))] max-md:sideways:justify-end">
      <Button
        look="quiet"
        icon={<LogOut className="rotate-180" />}
        className="max-md:order-last"
        onClick={onLeave}
      >
        Salir
      </Button>
      <div className="mx-auto flex min-h-12 items-center gap-5 rounded-full border border-line bg-veil/85 px-5 font-bold sideways:absolute sideways:left-1/2 sideways:-translate-x-1/2 md:sideways:-translate-x-1/3">
        <span className="flex items-center gap-2">
          <Heart className="size-5 fill-bad text-bad" />
          <span className="grid w-22 gap-1 leading-none">
            {hud.hp}/{hud.maxHp}
            <span className="h-1.5 overflow-hidden rounded-full bg-line">
              <span
                className={cx('block h-full', life > 0.25 ? 'bg-good' : 'bg-bad')}
                style={{ width: `${100 * life}%` }}
              />
            </span>
          </span>
        </span>
        <span className="flex items-center gap-2">
          <Skull className="size-5 text-soft" /> {hud.kills}
        </span>
        <span className="flex items-center gap-2 whitespace-nowrap">
          <DoorOpen className="size-5 text-soft" /> Sala {hud.rooms}/{totalRooms}
        </span>
      </div>
      {hud.exitUnlocked && (
        <p
          role="status"
          className="absolute top-full left-1/2 mt-2 -translate-x-1/2 rounded-full bg-[#2563eb] px-4 py-2 font-bold whitespace-nowrap text-white"
        >
          ¡Dirígete a la zona azul!
        </p>
      )}
    </div>
  )
}

/** The running game. It moves and draws in every frame, and renders only when a figure changes. */
export function DungeonField({
  mission,
  isTouch,
  isPlaying,
  onLeave,
  onEnd,
}: {
  mission: StoryMission
  isTouch: boolean
  /** False also while the phone is held upright, as the player sees nothing then. */
  isPlaying: boolean
  onLeave: () => void
  onEnd: (outcome: Outcome) => void
}) {
  const sprites = use(loadSprites())
  const canvas = useRef<HTMLCanvasElement>(null)
  const painter = useRef<DungeonPainter>(null)
  // A ref rather than state, so that the very next frame sees it, even before the parent has
  // reacted to `onEnd`.
  const hasEnded = useRef(false)
  // Created once for each mount. Another `mission` needs a new mount, for example through a `key`,
  // or the old dungeon goes on.
  const [run] = useState(() => new DungeonRunner(mission))
  const playedMs = useRef(0)
  const held = useHeld(isPlaying)
  const [hands] = useState(() => new Hands(held))
  // Shown until the first frame has run, which replaces whatever differs in the runner.
  const [hud, setHud] = useState<Hud>({
    hp: 100,
    maxHp: 100,
    kills: 0,
    rooms: 0,
    exitUnlocked: false,
  })

  // The canvas exists only after the first commit, so the painter can't be made while rendering.
  useEffect(() => {
    const context = canvas.current!.getContext('2d')!
    painter.current = new DungeonPainter(context, run, sprites)
  }, [run, sprites])

  useAnimationFrame((ms) => {
    if (!isPlaying || hasEnded.current) return
    playedMs.current += playedIn(ms)
    // `hands.act` is an argument, so it runs before the step and its result counts in this same
    // frame.
    run.update(ms, held, hands.act(run, ms))
    painter.current?.paint()

    const { engine, player } = run
    const { kills, exitUnlocked, roomsCleared: rooms } = engine
    const shown: Hud = { hp: player.hp, maxHp: player.maxHp, kills, rooms, exitUnlocked }
    const figures = Object.keys(shown) as (keyof Hud)[]
    if (figures.some((figure) => shown[figure] !== hud[figure])) setHud(shown)
    // Checked after `setHud`, so that the last figures are shown too.
    if (player.hp > 0 && !engine.victory) return
    hasEnded.current = true
    // Life decides: if the player falls in the frame of the victory, it counts as lost.
    onEnd({ isWon: player.hp > 0, kills, rooms, timeMs: playedMs.current })
  })

  const point = (event: React.PointerEvent<HTMLCanvasElement>) => {
    // Touch doesn't aim here, as `TouchControls` has the hands then.
    if (event.pointerType === 'touch') return
    const { x, y } = pointOn(event.currentTarget, event)
    // Measured from the middle of the canvas, so a pointer exactly there gives 0, 0.
    hands.point({ x: x - CANVAS.width / 2, y: y - CANVAS.height / 2 })
  }
  const letGo = () => held.release(MOUSE)

  return (
    <div
      inert={!isPlaying}
      className="flex h-full flex-col items-center justify-center gap-3 p-4 max-md:p-0 sideways:p-0"
    >
      <HudBar hud={hud} totalRooms={roomsOf(mission)} onLeave={onLeave} />
      <div className="flex min-h-0 max-w-full items-center justify-center sideways:h-full">
        <canvas
          ref={canvas}
          {...CANVAS}
          aria-label="Dungeon"
          className="max-h-full max-w-full touch-none select-none"
          onPointerMove={point}
          onPointerDown={(event) => {
            // Aims before the press, as the mouse may not have moved over the canvas yet.
            point(event)
            if (event.pointerType !== 'touch' && event.button === 0) held.press(MOUSE)
          }}
          onPointerUp={letGo}
          onPointerLeave={() => {
            // A button let go outside the canvas sends no `pointerup` here, and would otherwise
            // stay held.
            letGo()
            hands.point(null)
          }}
        />
      </div>
      <KeyHelp className="max-md:hidden sideways:hidden" />
      {isTouch && isPlaying && <TouchControls hands={hands} />}
    </div>
  )
}
