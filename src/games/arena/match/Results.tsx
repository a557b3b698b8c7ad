/*
 * Covers the field at the end of a match with the result, the score and the player's gain or loss.
 * Results draws at once from the outcome alone. Aftermath needs the room as well, so its lines
 * join later, when that has been read. A rematch is left to the caller, which also says when the
 * button must look busy.
 */
import { useQuery } from '@tanstack/react-query'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { formatStake } from '@/games/rooms/wager'
import { Button, buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { departureOf, gainOf, type Outcome } from './outcome'
import { TEAM_COLOURS } from './palette'
import { arenaQueries } from './queries'

/** What the score doesn't say: who has left, and what was won or lost. */
function Aftermath({ code, outcome }: { code: string; outcome: Outcome }) {
  const userId = useAuth().user?.id
  // Read once, as the room was at the end: players may leave it later.
  const asAtTheEnd = { refetchInterval: false, staleTime: Infinity } as const
  // The overrides come last in the spread, as they must win over the query's own settings. A copy
  // of the room that is already in the cache is used as it is, since it never counts as stale.
  const state = useQuery({ ...arenaQueries.room(code), ...asAtTheEnd }).data
  // Until the room is there, or if it has no players, these lines are left out and the rest of the
  // result stands without them.
  if (!state?.players) return null
  const { mode, bet_amount } = state.room
  const departure = departureOf(outcome, state, userId)
  const gain = gainOf(outcome, state, userId)
  // The sign picks the words and the amount is shown without it: a gain of -50 reads "Perdiste"
  // with a stake of 50, and 0 means that the bet comes back. The text is made for free rooms too,
  // but shown only for those with a bet.
  const gainText =
    gain === 0
      ? `Recuperas tu apuesta de ${formatStake(bet_amount, mode)}`
      : `${gain > 0 ? 'Ganaste' : 'Perdiste'} ${formatStake(Math.abs(gain), mode)}`
  return (
    <>
      {departure && <p>{departure}</p>}
      {mode !== 'free' && <p className="text-section">{gainText}</p>}
    </>
  )
}

/**
 * The link to the lobby replaces the history entry, so going back from there doesn't reopen the
 * finished match.
 */
export function Results({
  code,
  outcome,
  isWaiting,
  onRematch,
}: {
  code: string
  outcome: Outcome
  isWaiting: boolean
  onRematch: () => void
}) {
  // The score is indexed from 0 and the colours by team number from 1, so blue is score[0] with
  // TEAM_COLOURS[1], and red is score[1] with TEAM_COLOURS[2].
  const { hasWon, winnerName, score } = outcome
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
      <p className="text-section">
        <span style={{ color: TEAM_COLOURS[1] }}>Azul {score[0]}</span> -{' '}
        <span style={{ color: TEAM_COLOURS[2] }}>{score[1]} Rojo</span>
      </p>
      <Aftermath code={code} outcome={outcome} />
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
