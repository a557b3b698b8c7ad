import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { Button, buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import type { Outcome } from './hudFigures'

export function Results({
  outcome: { hasWon, winnerName },
  isWaiting,
  onRematch,
}: {
  outcome: Outcome
  isWaiting: boolean
  onRematch: () => void
}) {
  return (
    <div className="absolute inset-0 grid animate-appear place-content-center justify-items-center gap-3 bg-veil/85 p-6 text-center">
      <h1
        role="alert"
        className={cx(
          'text-[3.5rem] leading-none font-extrabold',
          hasWon ? 'text-coin' : 'text-bad',
        )}
      >
        {hasWon ? 'VICTORIA' : 'DERROTA'}
      </h1>
      <p className="text-section">{winnerName ? `Ganador: ${winnerName}` : 'Empate'}</p>
      <div className="mt-4 flex flex-wrap justify-center gap-3">
        <Link replace to={paths.arena} className={buttonClass({ look: 'quiet' })}>
          Volver al Lobby
        </Link>
        <Button isBusy={isWaiting} onClick={onRematch}>
          Revancha
        </Button>
      </div>
    </div>
  )
}
