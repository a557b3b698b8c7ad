/*
 * Reduces a snapshot to the few values shown around the field: kills, team sizes, and both sides
 * as the player sees them. Positions are left out and health is rounded, so many snapshots give
 * equal figures; useBattle compares them as text and skips the render then.
 */
import { sameId } from '@/core/wire'
import type { ArenaFighter, ArenaSnapshot, Team } from '../matchRecords'

export interface ShownFighter {
  id: string
  /** For example "TU", "J2" or "E1". */
  label: string
  /** In percent. */
  health: number
  isAlive: boolean
  isOwn: boolean
}

export interface HudFigures {
  blue: number
  red: number
  /** For example "3v3". */
  size: string
  mates: ShownFighter[]
  rivals: ShownFighter[]
  isInMatch: boolean
  isDashing: boolean
}

export const killsOf = (fighters: ArenaFighter[], team: Team) =>
  fighters.filter((one) => one.team === team).reduce((sum, { kills }) => sum + kills, 0)

/** The figures around the field. */
export function figuresOf({ players }: ArenaSnapshot, userId: string | undefined): HudFigures {
  const own = players.find(({ id }) => sameId(id, userId))
  const teamOf = (team: Team) => players.filter((one) => one.team === team)
  const shown = players.map((one) => {
    // Without an own fighter nobody is a mate, so all players are listed as rivals.
    const isMate = own !== undefined && one.team === own.team
    const isOwn = one === own
    const label = isOwn ? 'TU' : `${isMate ? 'J' : 'E'}${one.slot + 1}`
    // For example, 45 of 120 is 37.5 and becomes 38. A maxHp of 0 or none counts as 1, which
    // avoids dividing by zero.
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
