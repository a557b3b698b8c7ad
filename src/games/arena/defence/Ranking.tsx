/*
 * Shows the global ranking as a table, with the player's own result above it. The two come from
 * separate queries: the table's goes whole to Loaded, which gets the rows to this component's
 * render function, while only the data of the own score is used.
 */
import { useQuery } from '@tanstack/react-query'
import { cx } from '@/ui/cx'
import { Loaded } from '@/ui/lists/Loaded'
import type { DefenderMyScore } from '../defenceRecords'
import { defenderQueries } from './queries'

/**
 * Indexed by rank minus 1. The length also decides which rows are highlighted, so a fourth medal
 * would highlight rank 4 too.
 */
const MEDALS = ['🥇', '🥈', '🥉']
/**
 * The cells of each row follow this order, and the note for an empty ranking spans as many columns
 * as there are names here.
 */
const COLUMNS = ['#', 'Jugador', 'Oleadas', 'Partidas']

/**
 * Takes the record's fields directly as props, so it is rendered only once a score exists.
 */
const OwnScore = ({ waves_survived, rank, games_played }: DefenderMyScore) => (
  <p className="flex flex-wrap justify-center gap-x-5 gap-y-1 rounded-card border border-accent/40 bg-accent/10 px-4 py-3 text-soft [&_b]:text-ink">
    <span>
      Tu posición: <b>#{rank}</b>
    </span>
    <span>
      Récord: <b>{waves_survived} oleadas</b>
    </span>
    <span>
      Partidas: <b>{games_played}</b>
    </span>
  </p>
)

export function Ranking() {
  const ranking = useQuery(defenderQueries.ranking)
  // Undefined while loading or after a failure, and null for a player without a score. In each
  // case the own result is left out and the table doesn't wait for it.
  const score = useQuery(defenderQueries.score).data
  return (
    <>
      <header>
        <h1 className="text-title">Ranking Global</h1>
        <p className="text-soft">Los mejores defensores de TarvoQOR</p>
      </header>
      {score && <OwnScore {...score} />}
      <Loaded read={ranking} failure="No pudimos leer el ranking">
        {(rows) => (
          <table className="w-full overflow-hidden rounded-card bg-panel text-left outline -outline-offset-1 outline-line [&_:is(td,th)]:px-3 [&_:is(td,th)]:py-2.5 [&_:is(td,th):nth-child(n+3)]:text-right">
            <thead className="text-note text-soft">
              <tr>
                {COLUMNS.map((column) => (
                  <th key={column}>{column}</th>
                ))}
              </tr>
            </thead>
            <tbody>
              {rows.length === 0 && (
                <tr>
                  <td colSpan={COLUMNS.length} className="text-center text-soft">
                    Aún no hay puntuaciones
                  </td>
                </tr>
              )}
              {rows.map(({ rank, user_id, display_name, username, ...played }) => (
                <tr
                  key={user_id}
                  className={cx('border-t border-line', rank <= MEDALS.length && 'bg-coin/10')}
                >
                  <td>{MEDALS[rank - 1] ?? rank}</td>
                  <td className="font-semibold wrap-anywhere">{display_name || username}</td>
                  <td className="font-bold">{played.waves_survived}</td>
                  <td>{played.games_played}</td>
                </tr>
              ))}
            </tbody>
          </table>
        )}
      </Loaded>
    </>
  )
}
