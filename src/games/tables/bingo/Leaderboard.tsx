/*
 * Shows the weekly bingo ranking as a table, or an invitation to play while nobody has a win. The
 * rows keep the order in which they arrive, and the user's own row is tinted.
 */
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { cx } from '@/ui/cx'
import type { BingoWeeklyTournament } from '../bingoRecords'

const MEDALS = ['🥇', '🥈', '🥉']

/**
 * The defaults stand in for undefined fields, not for null. `goal_wins` is the target in each row;
 * `min_players` appears just in the text for an empty ranking.
 */
export function Leaderboard({
  leaderboard = [],
  goal_wins = 10,
  min_players = 10,
}: BingoWeeklyTournament) {
  const { user } = useAuth()
  if (leaderboard.length === 0) {
    return (
      <p className="py-3 text-center text-soft">
        <b className="block text-ink">Aún no hay victorias calificadas esta semana.</b>
        Gana partidas de bingo en salas con {min_players} o más jugadores para aparecer aquí.
      </p>
    )
  }
  // The rank is the position in the list: places 0 to 2 get a medal, place 3 shows 4, and equal
  // wins still get different ranks. A claimed prize is tested before a reached goal, so "Cobrado"
  // replaces "Meta".
  return (
    <table className="w-full text-left [&_:is(td,th)]:p-2">
      <thead className="text-note text-soft">
        <tr>
          {['#', 'Jugador', 'Victorias', 'Estado'].map((heading) => (
            <th key={heading}>{heading}</th>
          ))}
        </tr>
      </thead>
      <tbody>
        {leaderboard.map(({ user_id, username, wins, goal_reached, prize_claimed }, place) => (
          <tr
            key={user_id}
            className={cx(
              'rounded-field',
              sameId(user_id, user?.id) && 'bg-special/15',
              goal_reached && 'outline -outline-offset-1 outline-coin',
            )}
          >
            <td>{MEDALS[place] ?? place + 1}</td>
            <td className="font-semibold wrap-anywhere">
              {username} {sameId(user_id, user?.id) && '(tú)'}
            </td>
            <td>
              {wins}/{goal_wins}
            </td>
            <td className="text-note whitespace-nowrap">
              {prize_claimed ? '🏆 Cobrado' : goal_reached ? '✅ Meta' : 'En curso'}
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  )
}
