/*
 * Draws the banner over the arena's pages, with the way back to the games and the player's own
 * figures. Poster reads the rating and hands it to OwnRating, which fills the gaps in it and
 * formats it. The link to the ranking belongs to OwnRating too, so it appears together with the
 * figures.
 */
import { useQuery } from '@tanstack/react-query'
import { ArrowLeft, ChevronRight } from 'lucide-react'
import { Link } from 'react-router'
import { formatCount } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { ArenaRating } from '../matchRecords'
import { arenaQueries } from './queries'

/** The arena's head: its name and the player's rating. */
export function Poster() {
  // Only the data is taken, so a rating that is loading and one that failed look the same: the
  // banner shows at once, without figures, and no error takes its place.
  const rating = useQuery(arenaQueries.rating).data
  return (
    <header className="relative isolate grid min-h-44 content-between gap-4 overflow-hidden rounded-card bg-veil p-4 text-white">
      <img
        src="/pictures/game-arena.svg"
        alt=""
        className="absolute inset-y-0 right-0 -z-10 h-full w-full [mask-image:linear-gradient(to_right,transparent,black_60%)] object-cover object-right sm:w-96"
      />
      <span className="absolute inset-0 -z-10 bg-linear-to-t from-veil/90 to-transparent to-60%" />
      <div className="flex items-center gap-3">
        <Link
          to={paths.games}
          aria-label="Volver"
          className="grid size-11 shrink-0 place-items-center rounded-full border border-white/25 bg-veil/60"
        >
          <ArrowLeft className="size-5" />
        </Link>
        <div className="min-w-0">
          <h1 className="text-title">Dizurede Zezad</h1>
          <p className="text-note">MOBA 5v5 Espacial - Espadas y Pistolas</p>
        </div>
      </div>
      {rating && <OwnRating rating={rating} />}
    </header>
  )
}

function OwnRating({
  rating: { rating, rank_tier, matches_won },
}: {
  /**
   * Partial, as a rating may come without some of its fields. Each one that is read has a fallback
   * below.
   */
  rating: Partial<ArenaRating>
}) {
  // The fallbacks differ on purpose of the value: || also replaces 0 and an empty text, so a
  // rating of 0 shows as 1000 and an empty rank as Bronce, while ?? replaces only null and
  // undefined, so 0 victories stay 0. The names double as React keys and must differ from each
  // other.
  const figures = [
    ['Rating', formatCount(rating || 1000)],
    ['Rango', rank_tier || 'Bronce'],
    ['Victorias', formatCount(matches_won ?? 0)],
  ] as const
  return (
    <div className="flex flex-wrap items-end justify-between gap-x-8 sm:justify-start">
      <dl className="flex gap-6">
        {figures.map(([name, value]) => (
          <div key={name}>
            <dt className="text-note">{name}</dt>
            <dd className="text-section">{value}</dd>
          </div>
        ))}
      </dl>
      <Link
        to={paths.arenaRanking}
        className="flex min-h-11 items-center gap-1 font-semibold hover:underline"
      >
        Ver Ranking <ChevronRight className="size-4" />
      </Link>
    </div>
  )
}
