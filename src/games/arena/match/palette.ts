import type { Team } from '../matchRecords'

/** The arena's colours, the same in both themes. */
export const TEAM_COLOURS: Record<Team, string> = { 1: '#22d3ee', 2: '#ef4444' }

export const PALETTE = {
  floor: '#0f172a',
  floorLine: 'rgba(255,255,255,0.015)',
  wall: '#1e293b',
  wallTop: '#334155',
  pillarTop: '#475569',
  core: '#0a0f1a',
  bomb: '#f59e0b',
  bombRim: '#ef4444',
  fuse: '#fbbf24',
  multishot: '#f59e0b',
  otherPowerUp: '#22c55e',
  name: '#94a3b8',
  bar: '#334155',
  mapPillar: '#64748b',
}

/** From the colour of one team's side to that of the other's. */
export const BATTLE_LIGHT = 'linear-gradient(100deg, #0d4254, #141d35 48%, #571a22)'
