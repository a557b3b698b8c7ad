import type { ArenaMatchResult, ArenaSnapshot, Team } from '../matchRecords'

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

/** What stands around the field. */
export function figuresOf({ players }: ArenaSnapshot, userId: string): HudFigures {
  const own = players.find(({ id }) => id === userId)
  const teamOf = (team: Team) => players.filter((one) => one.team === team)
  const kills = (team: Team) => teamOf(team).reduce((sum, one) => sum + one.kills, 0)
  const shown = players.map((one) => {
    const isMate = own !== undefined && one.team === own.team
    const isOwn = one === own
    const label = isOwn ? 'TU' : `${isMate ? 'J' : 'E'}${one.slot + 1}`
    const health = Math.round((100 * one.hp) / (one.maxHp || 1))
    return { isMate, fighter: { id: one.id, label, health, isAlive: one.alive, isOwn } }
  })
  return {
    blue: kills(1),
    red: kills(2),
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
}

/** The whole team of the winner has won. */
export function outcomeOf(
  { winner }: ArenaMatchResult,
  players: ArenaSnapshot['players'] = [],
  userId: string,
): Outcome {
  if (!winner) return { hasWon: false, winnerName: null }
  const best = players.find(({ id }) => id === winner)
  const own = players.find(({ id }) => id === userId)
  const isOfTeam = best !== undefined && best.team === own?.team
  return { hasWon: winner === userId || isOfTeam, winnerName: best?.username || 'Jugador' }
}
