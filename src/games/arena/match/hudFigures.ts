import type { ArenaFighter, ArenaMatchResult, ArenaSnapshot, Team } from '../matchRecords'
import type { ArenaRoomState } from './queries'

export interface ShownFighter {
  id: string
  /** "TU", "J2" or "E1" */
  label: string
  /** In percent. */
  health: number
  isAlive: boolean
  isOwn: boolean
}

export interface HudFigures {
  blue: number
  red: number
  /** "3v3" */
  size: string
  mates: ShownFighter[]
  rivals: ShownFighter[]
  isInMatch: boolean
  isDashing: boolean
}

const killsOf = (fighters: ArenaFighter[], team: Team) =>
  fighters.filter((one) => one.team === team).reduce((sum, { kills }) => sum + kills, 0)

/** What stands around the field. */
export function figuresOf({ players }: ArenaSnapshot, userId: string): HudFigures {
  const own = players.find(({ id }) => id === userId)
  const teamOf = (team: Team) => players.filter((one) => one.team === team)
  const shown = players.map((one) => {
    const isMate = own !== undefined && one.team === own.team
    const isOwn = one === own
    const label = isOwn ? 'TU' : `${isMate ? 'J' : 'E'}${one.slot + 1}`
    const health = Math.round((100 * one.hp) / (one.maxHp || 1))
    return { isMate, fighter: { id: one.id, label, health, isAlive: one.alive, isOwn } }
  })
  return {
    blue: killsOf(players, 1),
    red: killsOf(players, 2),
    size: `${teamOf(1).length}v${teamOf(2).length}`,
    mates: shown.filter(({ isMate }) => isMate).map(({ fighter }) => fighter),
    rivals: shown.filter(({ isMate }) => !isMate).map(({ fighter }) => fighter),
    isInMatch: own !== undefined,
    isDashing: (own?.dashDuration ?? 0) > 0,
  }
}

export interface Outcome {
  hasWon: boolean
  /** None for a draw. */
  winnerName: string | null
  winningTeam?: Team
  /** All who fought, as they stood at the end. */
  fighters: ArenaFighter[]
  /** Kills of the blue team and of the red one. */
  score: [number, number]
}

/** The whole team of the winner has won. */
export function outcomeOf(
  { winner }: ArenaMatchResult,
  fighters: ArenaFighter[] = [],
  userId: string,
): Outcome {
  const score: Outcome['score'] = [killsOf(fighters, 1), killsOf(fighters, 2)]
  if (!winner) return { hasWon: false, winnerName: null, fighters, score }
  const best = fighters.find(({ id }) => id === winner)
  const own = fighters.find(({ id }) => id === userId)
  const isOfTeam = best !== undefined && best.team === own?.team
  return {
    hasWon: winner === userId || isOfTeam,
    winnerName: best?.username || 'Jugador',
    winningTeam: best?.team,
    fighters,
    score,
  }
}

/** What a match for a stake brought, below 0 what it cost; the winners share all stakes. */
export function gainOf(
  { winningTeam, fighters }: Pick<Outcome, 'winningTeam' | 'fighters'>,
  { room, players: seats }: ArenaRoomState,
  userId: string,
): number {
  const botIds = seats.filter(({ is_bot }) => is_bot).map(({ user_id }) => user_id)
  const stakes = room.bet_amount * fighters.filter(({ id }) => !botIds.includes(id)).length
  const winners = seats.filter(({ is_bot, team }) => !is_bot && team === winningTeam)
  // After a draw, or a win of bots alone, everybody has their own back.
  if (winners.length === 0) return 0
  const hasPart = winners.some(({ user_id }) => user_id === userId)
  return (hasPart ? stakes / winners.length : 0) - room.bet_amount
}
