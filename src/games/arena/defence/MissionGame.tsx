/*
 * Runs one story mission on the tower defence board. The game calls back at its start and on its
 * steps, and these calls go to a StoryWaves, which sends the enemies and reports the win. On that
 * win the component keeps it in its own state and hands the wave and the played time to the story.
 * Everything else on the screen follows from the HUD figures, the pause and the win, each of which
 * can lay a notice over the board. A retry is left to the parent through onRetry.
 */
import { ArrowLeft } from 'lucide-react'
import { useRef, useState } from 'react'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { UnderThumb } from '@/games/rooms/UnderThumb'
import { Button } from '@/ui/Button'
import { playedIn } from '../play/playedIn'
import { useBackStep } from '../play/useBackStep'
import { SavingNote } from '../story/SavingNote'
import { LEAVE_MISSION, type useStory } from '../story/useStory'
import type { StoryMission } from '../storyRecords'
import { BuildMenu, TowerNote } from './BuildMenu'
import { BoardNotice, DefenceBoard, DefenceLayout } from './DefenceBoard'
import type { TowerKey } from './kinds'
import { StoryWaves } from './StoryWaves'
import { useDefence } from './useDefence'

/** A mission of the story, played as a tower defence with its own waves. */
export function MissionGame({
  mission,
  story,
  onRetry,
}: {
  mission: StoryMission
  story: Pick<ReturnType<typeof useStory>, 'completeMission' | 'isSaving' | 'leave'>
  onRetry: () => void
}) {
  // Zero if the mission has no wave configuration. StoryWaves then gets an empty list and leaves
  // the waves to the game, so this screen never sees a win.
  const waveCount = mission.waves_config?.length ?? 0
  // Built in the state initialiser, so renders keep the same object with its timers and its
  // current wave.
  const [waves] = useState(() => new StoryWaves(mission.waves_config ?? []))
  // A ref, because it grows while the game steps and nothing on the screen shows it.
  const playedMs = useRef(0)
  const [buildKind, setBuildKind] = useState<TowerKey>('basica')
  const [hasWon, setHasWon] = useState(false)
  const { canvasRef, gameRef, hud, isPaused, setPaused } = useDefence({
    onBegin: (game) => waves.begin(game),
    onStep(game, ms) {
      if (!game.isPaused) playedMs.current += playedIn(ms)
      // True for a single step, so the mission is completed once although steps may follow.
      if (!waves.step(game, ms)) return
      setHasWon(true)
      story.completeMission(game.wave, playedMs.current)
    },
  })
  // Still true during a pause, so leaving a paused mission also asks first. After a win or a loss
  // there is nothing left to ask about.
  const isRunning = !hasWon && !hud.gameOver
  useBackStep(isRunning && !isPaused, () => setPaused(true))
  // The wave is capped because StoryWaves counts one further at the end: with 3 waves the game
  // stands at 4 when the mission is won, and the header still shows 3. The texts also serve as
  // React keys, and their prefixes keep them apart when the numbers are equal.
  const figures = [
    `❤️ ${hud.baseHealth}`,
    `$${hud.money}`,
    `Ola ${waveCount > 0 ? Math.min(hud.wave, waveCount) : hud.wave}`,
  ]
  return (
    <DefenceLayout>
      {isRunning && <AskBeforeLeaving question={LEAVE_MISSION} />}
      <header className="flex items-center justify-between gap-2 whitespace-nowrap">
        <Button look="quiet" size="small" icon={<ArrowLeft />} onClick={story.leave}>
          Salir
        </Button>
        {figures.map((figure) => (
          <b key={figure} className="text-section">
            {figure}
          </b>
        ))}
      </header>
      <DefenceBoard
        canvas={canvasRef}
        game={gameRef}
        onPress={(cell) => gameRef.current!.placeTower(...cell, buildKind)}
      >
        {isPaused && (
          <BoardNotice
            title="Juego Pausado"
            actions={
              <>
                <Button onClick={() => setPaused(false)}>Reanudar Juego</Button>
                <Button look="quiet" onClick={story.leave}>
                  Salir
                </Button>
              </>
            }
          >
            Si sales, la misión empezará de nuevo.
          </BoardNotice>
        )}
        {hasWon && (
          <BoardNotice
            title="MISIÓN COMPLETADA"
            actions={<Button onClick={story.leave}>Continuar</Button>}
          >
            <p>Oleadas superadas: {waveCount}</p>
            {story.isSaving && <SavingNote />}
          </BoardNotice>
        )}
        {hud.gameOver && (
          <BoardNotice
            title="BASE PERDIDA"
            actions={
              <>
                <Button onClick={onRetry}>Reintentar</Button>
                <Button look="quiet" onClick={story.leave}>
                  Salir
                </Button>
              </>
            }
          >
            La defensa ha caído
          </BoardNotice>
        )}
      </DefenceBoard>
      <div className="grid content-start gap-3">
        <TowerNote kind={buildKind} />
        <UnderThumb>
          <BuildMenu chosen={buildKind} onChoose={setBuildKind} sign="$" />
        </UnderThumb>
      </div>
    </DefenceLayout>
  )
}
