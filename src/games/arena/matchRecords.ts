import type { WireId } from '@/core/wire'

export type TeamSizeName = '1v1' | '3v3' | '5v5'
export type Team = 1 | 2

/** A room of the arena. */
export interface ArenaMatch {
  id: WireId
  code: string
  host_id: string
  /** "free" is without a stake. */
  mode: 'free' | 'fires' | 'coins'
  /** What each player stakes. */
  bet_amount: number
  map_name: string
  team_size?: number
  fill_with_bots: boolean
}

/** A room in the lobby's list. */
export interface ListedArenaMatch extends ArenaMatch {
  human_count: number
  max_players: number
  host_username: string
}

export interface ArenaSeat {
  user_id: string
  team: Team
  /** The place within the team, from 0. */
  slot: number
  character_id: string
  is_ready: boolean
  is_bot: boolean
  display_name?: string | null
  username?: string
}

export interface ArenaCharacter {
  id: string
  name: string
  role: string
  attack_type: string
  free: boolean
  unlocked: boolean
  unlock_cost_fires: number
}

export const RANK_TIERS = [
  'Hierro',
  'Bronce',
  'Plata',
  'Oro',
  'Platino',
  'Diamante',
  'Galactico',
] as const

export interface ArenaRating {
  /** Shown as 1000 when missing or 0. */
  rating?: number
  /** Shown as "Bronce" when missing. */
  rank_tier?: (typeof RANK_TIERS)[number] | null
  matches_played: number
  matches_won: number
  matches_played_1v1: number
  matches_played_3v3: number
  matches_played_5v5: number
  matches_won_1v1: number
  matches_won_3v3: number
  matches_won_5v5: number
  total_kills: number
  total_deaths: number
}

export interface RankedArenaPlayer extends ArenaRating {
  id: string
  username: string
  display_name?: string | null
  avatar_url?: string | null
}

export interface ArenaQueueStatus {
  inQueue: boolean
  /** "pending_acceptance" when a match was found, and waits for its players to accept it. */
  status?: 'pending_acceptance' | (string & {})
  matchGroupId?: string
  mode?: TeamSizeName
  players?: number
  elapsedSeconds?: number
}

export interface ArenaMatchOffer {
  matchGroupId: string
  mode: TeamSizeName
  players: number
  timeoutSeconds?: number
}

export interface Spot {
  x: number
  y: number
}

export interface ArenaFighter extends Spot {
  /** The id of the player's user. */
  id: string
  team: Team
  slot: number
  username: string
  /** A unit vector. */
  facing: Spot
  hp: number
  maxHp: number
  alive: boolean
  kills: number
  /** 1 just after a hit, then falls to 0. */
  hitFlash: number
  dashDuration: number
  /** From 0 to 1 during a swing. */
  attackAnim: number
}

export interface ArenaBomb extends Spot {
  /** Where the bomb lands. This also tells it from other bombs. */
  targetX: number
  targetY: number
  /** From 0, when it is thrown, to 1. */
  progress: number
}

/** One frame of a running match. Places and sizes are in tiles. */
export interface ArenaSnapshot {
  /** Rows from the top, of "wall", "pillar" or anything else, which is floor. */
  grid: string[][]
  tile?: number
  gridW?: number
  gridH?: number
  /** Set once the match has begun. */
  startedAt?: string | number | null
  players: ArenaFighter[]
  bullets: (Spot & { radius?: number; color?: string; trail?: Spot[] })[]
  particles: (Spot & { size?: number; life: number; color?: string })[]
  floatingTexts: (Spot & { text: string; color?: string })[]
  powerups: (Spot & { type: string })[]
  bombs: ArenaBomb[]
  /** In pixels. */
  shakeIntensity?: number
  comboCount?: number
}

/** What the player does in one frame. A throw is sent separately. */
export type ArenaInput =
  | {
      /** From -1 to 1. A diagonal isn't faster than a straight line. */
      dx: number
      dy: number
      shooting: boolean
      /** A unit vector, or (0, 0) when the player has no fighter. */
      aiming: Spot
      dash: boolean
    }
  | { bomb: Spot }

export interface ArenaMatchResult {
  /** The winning fighter; empty for a draw. */
  winner?: string | null
}
