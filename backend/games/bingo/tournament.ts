import type { BingoWeeklyTournament } from '@/games/tables/bingoRecords'
import { move } from '../../server/money.ts'
import { PEOPLE } from '../../server/people.ts'
import { DAY_MS, storeDayOf } from '../../server/storeDays.ts'
import type { StoredUser, World } from '../../server/world.ts'

const GOAL_WINS = 10
const MIN_PLAYERS = 10
const PRIZE_FIRES = 3000

export interface BingoTournamentState {
  /** The number of wins, by week and user. */
  bingoWins: Record<string, Record<string, number>>
}

declare module '../../server/world.ts' {
  interface World extends BingoTournamentState {}
}

/** A week's name, as "2026-W52". It begins on Monday in Caracas, and belongs to the year of its Thursday. */
export function weekOf(ms: number): string {
  const day = new Date(storeDayOf(ms))
  const thursday = new Date(day.getTime() + (4 - (day.getUTCDay() || 7)) * DAY_MS)
  const year = thursday.getUTCFullYear()
  const week = Math.floor((thursday.getTime() - Date.UTC(year, 0)) / (7 * DAY_MS)) + 1
  return `${year}-W${String(week).padStart(2, '0')}`
}

const { valeria, miguel, carlos, maria } = PEOPLE

export const bingoTournamentState = (): BingoTournamentState => ({
  bingoWins: {
    [weekOf(Date.now())]: { [valeria.id]: 10, [miguel.id]: 7, [carlos.id]: 4, [maria.id]: 2 },
  },
})

/** Counts a win. The one that reaches the goal earns the prize, so only once a week. */
export function countWin(world: World, winner: StoredUser, playerCount: number): void {
  if (playerCount < MIN_PLAYERS) return
  const wins = (world.bingoWins[weekOf(world.clock.now())] ??= {})
  wins[winner.id] = (wins[winner.id] ?? 0) + 1
  if (wins[winner.id] !== GOAL_WINS) return
  move(world, winner, 'fires', PRIZE_FIRES, 'game_reward', 'Torneo semanal de bingo')
  world.treasury.emit(PRIZE_FIRES)
}

export function standings({ bingoWins, users, clock }: World): BingoWeeklyTournament {
  const week_ref = weekOf(clock.now())
  const leaderboard = Object.entries(bingoWins[week_ref] ?? {})
    .toSorted(([, a], [, b]) => b - a)
    .map(([user_id, wins]) => ({
      user_id,
      username: users.find(({ id }) => id === user_id)?.username ?? '',
      wins,
      goal_reached: wins >= GOAL_WINS,
      prize_claimed: wins >= GOAL_WINS,
    }))
  return {
    goal_wins: GOAL_WINS,
    min_players: MIN_PLAYERS,
    prize_fires: PRIZE_FIRES,
    week_ref,
    leaderboard,
  }
}
