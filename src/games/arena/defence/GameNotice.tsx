/*
 * Chooses the one notice that lies over the board, or none while the game can be played. The
 * checks run by rank: a lost game comes before a pause, and a pause before the state of the
 * planet's towers.
 */
import { useQuery } from '@tanstack/react-query'
import { Button } from '@/ui/Button'
import { Spinner } from '@/ui/Spinner'
import { SavingNote } from '../story/SavingNote'
import { BoardNotice } from './DefenceBoard'
import { defenderQueries } from './queries'
import type { DefenderHud } from './useDefence'
import type { TowersState } from './usePlanetTowers'

interface GameNoticeProps {
  hud: DefenderHud
  isPaused: boolean
  /**
   * Only matters after a loss, where it adds the note that the result is still being sent.
   */
  isSaving: boolean
  towers: TowersState
  onResume: () => void
  onRetry: () => void
  onReadAgain: () => void
  onLeave: () => void
}

/** Why the game rests, and the ways to go on. Nothing while it runs. */
export function GameNotice({ hud, isPaused, isSaving, towers, ...ways }: GameNoticeProps) {
  const score = useQuery(defenderQueries.score).data
  // Shared by the notices for a loss, a pause and a failed read, so each of them offers a way out.
  const exit = (
    <Button look="quiet" onClick={ways.onLeave}>
      SALIR AL MENÚ
    </Button>
  )
  // The wave that was lost isn't counted: a game that ends in wave 4 shows 3. The record appears
  // only once it has been read.
  if (hud.gameOver) {
    return (
      <BoardNotice
        title="¡Servidor Comprometido!"
        actions={
          <>
            <Button onClick={ways.onRetry}>REINTENTAR</Button>
            {exit}
          </>
        }
      >
        <p>
          Oleadas sobrevividas: <b className="text-ink">{hud.wave - 1}</b>
        </p>
        {score && (
          <p>
            Tu récord: {score.waves_survived} oleadas (#{score.rank})
          </p>
        )}
        {isSaving && <SavingNote />}
      </BoardNotice>
    )
  }
  if (isPaused) {
    return (
      <BoardNotice
        title="Juego Pausado"
        actions={
          <>
            <Button onClick={ways.onResume}>Reanudar Juego</Button>
            {exit}
          </>
        }
      >
        Tomate un respiro para planear tu estrategia.
      </BoardNotice>
    )
  }
  if (towers === 'failed') {
    return (
      <BoardNotice
        title="No pudimos leer tus torres"
        actions={
          <>
            <Button onClick={ways.onReadAgain}>Reintentar</Button>
            {exit}
          </>
        }
      >
        Las que guardaste siguen a salvo.
      </BoardNotice>
    )
  }
  // Any state other than 'failed' and 'there' falls through to the waiting notice, which has no
  // buttons.
  if (towers === 'there') return null
  return (
    <BoardNotice title="Tus torres vienen en camino">
      <Spinner className="size-6" />
    </BoardNotice>
  )
}
