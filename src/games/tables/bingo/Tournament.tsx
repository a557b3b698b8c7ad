/*
 * Shows the weekly tournament as a card that opens on a click. The header is drawn at once, from
 * defaults until the answer is there, while the leaderboard is mounted only when the card is open
 * and the read has brought data. Both use the same read, so opening the card starts no query of
 * its own.
 */
import { useQuery } from '@tanstack/react-query'
import { Suspense, useState } from 'react'
import { formatCount } from '@/core/format'
import { lazyPart } from '@/core/screens/lazyPart'
import { Loaded } from '@/ui/lists/Loaded'
import { ListSkeleton } from '@/ui/Skeleton'
import { bingoQueries } from './queries'

/**
 * `lazyPart` gets the named export picked out of the module. Until that has loaded, the `Suspense`
 * below shows the skeleton.
 */
const Leaderboard = lazyPart(() => import('./Leaderboard').then((m) => m.Leaderboard))

export function Tournament() {
  // Stands outside the opened part, so it keeps polling while the card is closed: the header needs
  // its numbers too.
  const read = useQuery(bingoQueries.tournament)
  const [isOpen, setIsOpen] = useState(false)
  // These defaults fill in while there is no data, after a failed first read, and for a field the
  // answer leaves out.
  const { goal_wins = 10, min_players = 10, prize_fires, week_ref } = read.data ?? {}
  return (
    <section className="rounded-card border border-coin/40 bg-panel bg-linear-to-r from-coin/10">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="flex w-full items-center gap-3 rounded-card px-4 py-3 text-left"
      >
        <span aria-hidden className="text-title">
          🏆
        </span>
        <span className="grid grow">
          <span className="font-bold">Torneo Semanal de Bingo</span>
          <span className="text-note text-soft">
            Gana {goal_wins} partidas con {min_players}+ jugadores → 🔥{' '}
            {formatCount(prize_fires ?? 3000)} fuegos
          </span>
        </span>
        <span aria-hidden className="text-note text-soft">
          {isOpen ? '▲' : '▼'}
        </span>
      </button>
      {isOpen && (
        <div className="grid animate-appear gap-2 px-2 pb-3">
          <Loaded read={read} failure="No pudimos leer el torneo">
            {(tournament) => (
              <Suspense fallback={<ListSkeleton />}>
                <Leaderboard {...tournament} />
              </Suspense>
            )}
          </Loaded>
          <p className="text-center text-note text-soft">
            Se reinicia automáticamente cada lunes · Semana {week_ref || '—'}
          </p>
        </div>
      )}
    </section>
  )
}
