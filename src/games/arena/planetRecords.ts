import type { WireId, WireNumber } from '@/core/wire'

export type Biome = 'frozen' | 'wasteland' | 'cybernetic' | 'crystal' | 'volcanic'
export type BuildingType =
  | 'command_center'
  | 'node'
  | 'power_plant'
  | 'radar'
  | 'storage'
  | 'forge'
  | 'research_center'
  | 'factory'

/** The surface is sent row by row. */
export const MAP_COLUMNS = 60
export const MAP_ROWS = 30

export interface Sector {
  x: number
  y: number
}

export interface PlanetIdentity {
  seed: WireId
  name: string
  /** The planet's story. */
  description: string
  /** The request from which its picture was generated. */
  visual_prompt: string
  settlement_biome?: Biome | ''
  /** Used when `settlement_biome` is empty. */
  terrain_type?: Biome | ''
  settlement_x: number
  settlement_y: number
  /** The picture that its owner uploaded. It comes from outside, so it goes through `safeHref`. */
  image_url?: string | null
  is_attacked: boolean
  /** The fleet recipes that the planet has learned. */
  blueprints_unlocked?: string[]
}

export interface PlanetBuilding {
  id: WireId
  type: BuildingType
  level: number
  /** 0 or less means destroyed. */
  current_hp: number
  /** With 0, the building shows no hit points. */
  max_hp: number
  /** From 1 to 25. */
  placed_at_slot: number
}

/** The same item may be in several rows. */
export interface PlanetInventoryRow {
  id: WireId
  item_key: string
  quantity: number
  /** "building" is a kit that can be built on a slot. */
  item_type?: string
}

/** An expedition whose result hasn't been claimed yet. */
export interface PlanetExploration {
  id: WireId
  /** A failed expedition stays until it is confirmed. Only these two states occupy the radar. */
  status: 'scanning' | 'failed' | (string & {})
  target_x: number
  target_y: number
  /** When it can be claimed. */
  ends_at: string
}

export interface PlanetResearchLevel {
  research_key: 'mining' | 'storage' | 'defense' | 'engineering'
  level: number
}

/** An item, or "coins" or "fuegos". */
export interface PlanetFind {
  key: string
  amount: number
  isSpecial?: boolean
}

export interface PlanetExplorationRecord {
  target_x: number
  target_y: number
  biome?: Biome | ''
  /** Any other value than a list means that nothing was found. */
  reward_data?: PlanetFind[] | null
}

/**
 * Everything about a planet. Before it is founded, only `needsSettlement` and `planet.seed` are
 * set.
 */
export interface PlanetState {
  needsSettlement: boolean
  planet: PlanetIdentity
  /** 1 is full production, 0 is none. */
  efficiency: number
  buildings?: PlanetBuilding[]
  coinsPerHour?: number
  storageLimit?: number
  currentStorage: number
  isStorageFull: boolean
  /** Coins. */
  walletBalance?: WireNumber
  firesBalance?: WireNumber
  inventory?: PlanetInventoryRow[]
  activeExplorations?: PlanetExploration[]
  researches?: PlanetResearchLevel[]
  explorationHistory?: PlanetExplorationRecord[]
}

export interface PlanetEvent {
  id: WireId
  type: 'exploration' | 'pvp' | 'system' | 'market'
  title: string
  message: string
  created_at: string
  is_read: boolean
  data?: { rewards?: PlanetFind[] } | null
}

export interface PlanetMapCell extends Sector {
  biome: Biome
  explored: boolean
  /** In percent. */
  exploration_progress?: number
  /** From 1 to 5. */
  difficulty: number
  resources?: string[]
}

export interface PlanetMap {
  cells: PlanetMapCell[]
  /** Null before the planet is founded. */
  settlementX: number | null
  settlementY: number | null
}

export interface UniversePlanet {
  id: WireId
  name: string
  owner_name: string
  settlement_biome: Biome
  user_id: string
}

export interface PlanetInspection {
  /** What an attack can steal. */
  storedCoins: number
  buildingsAlive: number
  buildingsTotal: number
  shielded: boolean
}

export interface PlanetAttackResult {
  success: boolean
  coinsStolen?: number
  buildingsDamaged?: number
  /** In percent. */
  avgDamage?: number
  message?: string
}

export type ClaimedExploration =
  | { success: true; rewards: PlanetFind[] }
  | { success?: false; failed: true; reason: string }
