import { ArrowLeft } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { UnderThumb } from '@/games/rooms/UnderThumb'
import { Button, buttonClass } from '@/ui/Button'
import { ResultNote } from '../story/ResultNote'
import type { useStory } from '../story/useStory'
import type { StoryMission } from '../storyRecords'
import { cellAt } from './board'
import { BuildHint, BuildMenu } from './BuildMenu'
import { BoardNotice, DefenceBoard } from './DefenceBoard'
import type { TowerKey } from './kinds'
import { StoryWaves } from './StoryWaves'
import { useDefence } from './useDefence'

/** A mission of the story, played as a defence with its own waves. */
export function MissionGame({
  mission,
  story,
  onRetry,
}: {
  mission: StoryMission
  story: Pick<ReturnType<typeof useStory>, 'completeMission' | 'unsaved'>
  onRetry: () => void
}) {
  const waveCount = mission.waves_config?.length ?? 0
  const [waves] = useState(() => new StoryWaves(mission.waves_config ?? []))
  const [begunAt] = useState(() => Date.now())
  const [buildKind, setBuildKind] = useState<TowerKey>('basica')
  const [hasBuilt, setHasBuilt] = useState(false)
  const [hasWon, setHasWon] = useState(false)
  const { canvasRef, gameRef, hud } = useDefence({
    onBegin: (game) => waves.begin(game),
    onStep(game, ms) {
      if (!waves.step(game, ms)) return
      setHasWon(true)
      story.completeMission(game.wave, Date.now() - begunAt)
    },
  })
  const figures = [
    `❤️ ${hud.baseHealth}`,
    `$${hud.money}`,
    `Ola ${waveCount > 0 ? Math.min(hud.wave, waveCount) : hud.wave}`,
  ]
  return (
    <div className="grid grow content-start gap-3 xl:grid-cols-[752px_1fr] xl:grid-rows-[auto_1fr] sideways:grid-cols-[auto_1fr] sideways:grid-rows-[auto_1fr]">
      <header className="flex items-center justify-between gap-2 whitespace-nowrap">
        <Link replace to={paths.story} className={buttonClass({ look: 'quiet', size: 'small' })}>
          <ArrowLeft /> Salir
        </Link>
        {figures.map((figure) => (
          <b key={figure} className="text-section">
            {figure}
          </b>
        ))}
      </header>
      <DefenceBoard
        canvas={canvasRef}
        onPress={(at) => {
          if (gameRef.current!.placeTower(...cellAt(at), buildKind)) setHasBuilt(true)
        }}
      >
        {hasWon && (
          <BoardNotice
            title="MISIÓN COMPLETADA"
            actions={
              <Link replace to={paths.story} className={buttonClass()}>
                Continuar
              </Link>
            }
          >
            <p>Oleadas superadas: {waveCount}</p>
            <ResultNote unsaved={story.unsaved} />
          </BoardNotice>
        )}
        {hud.gameOver && (
          <BoardNotice
            title="BASE PERDIDA"
            actions={
              <>
                <Button onClick={onRetry}>Reintentar</Button>
                <Link replace to={paths.story} className={buttonClass({ look: 'quiet' })}>
                  Salir
                </Link>
              </>
            }
          >
            La defensa ha caído
          </BoardNotice>
        )}
      </DefenceBoard>
      <div className="grid content-start gap-3">
        {!hasBuilt && <BuildHint />}
        <UnderThumb>
          <BuildMenu chosen={buildKind} onChoose={setBuildKind} sign="$" />
        </UnderThumb>
      </div>
    </div>
  )
}
