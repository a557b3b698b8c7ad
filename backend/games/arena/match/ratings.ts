/*
 * Keeps a log of played matches and derives ratings, tiers and the ranking from it. `noteMatch`
 * appends one entry per match, and `ratingFrom` replays a player's entries from the starting
 * rating on each call, so no rating is stored anywhere. The log must therefore stay complete and
 * in order of time: removing or reordering entries changes today's ratings.
 */
import type { ArenaRating, RankedArenaPlayer, TeamSizeName } from '@/games/arena/matchRecords'
import { PEOPLE } from '../../../server/people.ts'
import type { World } from '../../../server/world.ts'
import type { Battle } from './battle.ts'

interface PlayedMatch {
  /** In ms. */
  at: number
  size: TeamSizeName
  /** False against bots alone: then nobody wins or loses points. */
  has_points: boolean
  players: { user_id: string; outcome: 'won' | 'lost' | 'draw'; kills: number; deaths: number }[]
}

export interface RatingsState {
  /** Oldest first. Ratings and ranking are calculated from these. */
  arenaMatches: PlayedMatch[]
}

const DAY_MS = 24 * 60 * 60_000
const FIRST_RATING = 1000
const POINTS = { won: 25, lost: -20, draw: 0 }
/**
 * Highest first, as the first tier whose limit is reached counts. The last one starts at 0, and
 * ratings never fall below that, so a tier is always found.
 */
const TIERS: [from: number, tier: NonNullable<ArenaRating['rank_tier']>][] = [
  [1900, 'Galactico'],
  [1700, 'Diamante'],
  [1500, 'Platino'],
  [1300, 'Oro'],
  [1100, 'Plata'],
  [900, 'Bronce'],
  [0, 'Hierro'],
]

const { luis, valeria, carlos, rosa } = PEOPLE

/** Duels from the last weeks, so that the ranking isn't empty. */
export function ratingsState(): RatingsState {
  // The order matters for the ratings. The winner of the first nine duels gets 1000 + 9 × 25 and
  // later loses 20, which makes 1205 and the tier Plata.
  const duels = [
    ...Array.from({ length: 9 }, () => [luis, valeria] as const),
    ...Array.from({ length: 4 }, () => [valeria, carlos] as const),
    [rosa, luis] as const,
    [carlos, rosa] as const,
  ]
  // The 15 duels lie three days apart, from 45 days ago to 3 days ago, so the week, the month and
  // the whole time give different rankings.
  return {
    arenaMatches: duels.map(([winner, loser], place) => ({
      at: Date.now() - (duels.length - place) * 3 * DAY_MS,
      size: place % 4 === 3 ? '3v3' : '1v1',
      has_points: true,
      players: [
        { user_id: winner.id, outcome: 'won', kills: 3, deaths: place % 3 },
        { user_id: loser.id, outcome: 'lost', kills: place % 3, deaths: 3 },
      ],
    })),
  }
}

/**
 * The larger team decides, and sizes in between count as the next larger mode: two fighters make a
 * 3v3, four a 5v5.
 */
function sizeOf({ fighters }: Battle): TeamSizeName {
  const largest = Math.max(...[1, 2].map((one) => fighters.filter((f) => f.team === one).length))
  return largest === 1 ? '1v1' : largest <= 3 ? '3v3' : '5v5'
}

/**
 * Records only the people. Points count if both teams had at least one; a player who left has
 * lost, even if their team won or the match was a draw.
 */
export function noteMatch(world: World, battle: Battle, winner: number): void {
  const people = battle.fighters.filter(({ isBot }) => !isBot)
  world.arenaMatches.push({
    at: world.clock.now(),
    size: sizeOf(battle),
    has_points: new Set(people.map(({ team }) => team)).size === 2,
    players: people.map(({ id, team, hasLeft, kills, deaths }) => ({
      user_id: id,
      outcome: hasLeft ? 'lost' : winner === 0 ? 'draw' : winner === team ? 'won' : 'lost',
      kills,
      deaths,
    })),
  })
}

function ratingFrom(matches: PlayedMatch[], userId: string): ArenaRating {
  const own = matches.flatMap(({ players, ...match }) =>
    players.filter(({ user_id }) => user_id === userId).map((player) => ({ ...match, ...player })),
  )
  // An argument left out matches everything, so `count()` gives all matches, including those
  // without points.
  const count = (size?: TeamSizeName, outcome?: string) =>
    own.filter((one) => (!size || one.size === size) && (!outcome || one.outcome === outcome))
      .length
  // The limit of 0 applies after each match, so the order counts: from 10 points, a loss and then
  // a win give 25, but a win and then a loss give 15. Without matches, the rating stays at 1000.
  const rating = own.reduce(
    (points, { outcome, has_points }) => Math.max(0, points + (has_points ? POINTS[outcome] : 0)),
    FIRST_RATING,
  )
  return {
    rating,
    rank_tier: TIERS.find(([from]) => rating >= from)![1],
    matches_played: count(),
    matches_won: count(undefined, 'won'),
    matches_played_1v1: count('1v1'),
    matches_played_3v3: count('3v3'),
    matches_played_5v5: count('5v5'),
    matches_won_1v1: count('1v1', 'won'),
    matches_won_3v3: count('3v3', 'won'),
    matches_won_5v5: count('5v5', 'won'),
    total_kills: own.reduce((sum, { kills }) => sum + kills, 0),
    total_deaths: own.reduce((sum, { deaths }) => sum + deaths, 0),
  }
}

export const ratingOf = ({ arenaMatches }: World, userId: string): ArenaRating =>
  ratingFrom(arenaMatches, userId)

/**
 * Any other period falls back to Infinity in `ranking`, which takes in all matches.
 */
const PERIOD_DAYS: Record<string, number> = { week: 7, month: 30 }

/** The players of a mode and period. Wins and losses are from that period, the rating is today's. */
export function ranking(world: World, mode: string, period: string): RankedArenaPlayer[] {
  const since = world.clock.now() - (PERIOD_DAYS[period] ?? Infinity) * DAY_MS
  const matches = world.arenaMatches.filter(({ at }) => at >= since)
  const inMode = matches.filter(({ size }) => mode === 'all' || size === mode)
  // The mode only selects who appears. The figures below cover all modes of the period.
  const playerIds = new Set(inMode.flatMap(({ players }) => players.map(({ user_id }) => user_id)))
  return world.users
    .filter(({ id }) => playerIds.has(id))
    .map(({ id, username, display_name, avatar_url }) => {
      const { rating, rank_tier } = ratingOf(world, id)
      const figures = ratingFrom(matches, id)
      // `rating` and `rank_tier` must come after `figures`, which has its own values for both,
      // calculated from the period's matches alone.
      return { ...figures, rating, rank_tier, id, username, display_name, avatar_url }
    })
    .toSorted((a, b) => b.rating! - a.rating!)
}
