/*
 * Takes the player from the briefing through the running dungeon to a panel for a win or a loss.
 * The stage follows from `hasEntered`, `isPaused` and `outcome`; there is no separate state for
 * it. `DungeonField` stays mounted below the panels and only gets `isPlaying` switched off, so a
 * pause keeps the game in progress. Its `onEnd` brings the outcome back here, where a win goes on
 * to `completeMission` and a retry is left to the parent.
 */
import { RotateCw, Swords } from 'lucide-react'
import { type ReactNode, Suspense, useEffect, useState } from 'react'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { Button } from '@/ui/Button'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { useBackStep } from '../play/useBackStep'
import { SavingNote } from '../story/SavingNote'
import { LEAVE_MISSION, useStory } from '../story/useStory'
import { Briefing } from './Briefing'
import { DungeonField, type Outcome } from './DungeonField'
import { playFullScreen } from './fullScreen'
import { loadSprites } from './sprites'

/**
 * Catches phones and tablets that the media query for thumbs doesn't match, such as a wide one
 * that reports a fine pointer.
 */
const PHONES = /Android|webOS|iPhone|iPad|iPod|BlackBerry|IEMobile|Opera Mini/i

const Loading = () => (
  <div role="status" className="grid h-full place-content-center justify-items-center gap-3">
    <Swords className="size-10 animate-pulse text-accent" />
    Generando dungeon...
  </div>
)

/** A panel over the resting field. */
const Notice = ({ title, children }: { title: string; children: ReactNode }) => (
  <div className="absolute inset-0 z-20 grid place-items-center overflow-auto bg-veil/70 p-4">
    <div
      role="dialog"
      aria-label={title}
      className="grid w-full max-w-sm animate-appear justify-items-center gap-3 rounded-card border border-line bg-panel p-6 text-center"
    >
      <h1 className="text-title">{title}</h1>
      {children}
    </div>
  </div>
)

/** One game of a mission: briefing, dungeon and outcome. */
export function DungeonMission({ onRestart }: { onRestart: () => void }) {
  const { mission, completeMission, isSaving, leave } = useStory()
  const [hasEntered, setHasEntered] = useState(false)
  const [isPaused, setIsPaused] = useState(false)
  // Undefined while the game runs. Nothing here sets it back, so another try needs `onRestart`.
  const [outcome, setOutcome] = useState<Outcome>()
  const hasThumbs = useMediaQuery('(pointer: coarse), (width < 768px)', { noSsr: true })
  const isTouch = hasThumbs || PHONES.test(navigator.userAgent)
  // An upright screen halts the game without setting `isPaused`, so it goes on as soon as the
  // device is turned, with no button to press.
  const isUpright = useMediaQuery('(width <= 768px) and (orientation: portrait)', { noSsr: true })

  // Loads while the player reads the briefing.
  useEffect(() => void loadSprites(), [])

  // Stands above the early returns because React needs the same hooks in each render. It is active
  // only while the game runs: a step back then opens the pause panel.
  useBackStep(hasEntered && !outcome && !isPaused, () => setIsPaused(true))
  // Starts the game from the briefing and also resumes it after a pause, so a touch device asks
  // for full screen both times.
  const enter = () => {
    if (isTouch) void playFullScreen()
    setHasEntered(true)
    setIsPaused(false)
  }
  // The outcome is set first, which stops the field and opens the panel while a win is still being
  // saved. A loss is not passed on.
  const end = (how: Outcome) => {
    setOutcome(how)
    if (how.isWon) completeMission(how.kills, how.timeMs)
  }

  if (!mission) return <Loading />
  if (!hasEntered)
    return <Briefing {...{ mission, isTouch, isUpright }} onEnter={enter} onLeave={leave} />
  return (
    <Suspense fallback={<Loading />}>
      {!outcome && !isPaused && <AskBeforeLeaving question={LEAVE_MISSION} />}
      <DungeonField
        {...{ mission, isTouch }}
        isPlaying={!outcome && !isUpright && !isPaused}
        onLeave={leave}
        onEnd={end}
      />
      {isUpright && !outcome && (
        <div className="absolute inset-0 z-20 grid place-content-center justify-items-center gap-4 bg-base p-6 text-center">
          <RotateCw className="size-12 text-accent" />
          <p className="text-section">Gira el dispositivo a horizontal</p>
          <p className="text-soft">¿No gira? Quita el bloqueo de rotación de tu teléfono.</p>
          <Button look="quiet" onClick={leave}>
            Salir
          </Button>
        </div>
      )}
      {isPaused && (
        <Notice title="Juego Pausado">
          <p className="text-soft">Si sales, la misión empezará de nuevo.</p>
          <Button isWide onClick={enter}>
            Reanudar Juego
          </Button>
          <Button isWide look="quiet" onClick={leave}>
            Salir
          </Button>
        </Notice>
      )}
      {outcome?.isWon && (
        <Notice title="DUNGEON COMPLETADO">
          <p className="text-soft">
            Kills: {outcome.kills} | Salas: {outcome.rooms}
          </p>
          {isSaving && <SavingNote />}
          <Button isWide onClick={leave}>
            Continuar
          </Button>
        </Notice>
      )}
      {outcome && !outcome.isWon && (
        <Notice title="HAS CAÍDO">
          <p className="text-soft">El dungeon te ha vencido</p>
          <Button isWide onClick={onRestart}>
            Reintentar
          </Button>
          <Button isWide look="quiet" onClick={leave}>
            Salir
          </Button>
        </Notice>
      )}
    </Suspense>
  )
}
