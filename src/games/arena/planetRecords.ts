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
  /** What its generated picture was asked for with. */
  visual_prompt: string
  settlement_biome?: Biome | ''
  /** Stands in for an empty `settlement_biome`. */
  terrain_type?: Biome | ''
  settlement_x: number
  settlement_y: number
  /** The landscape that its owner uploaded; from outside, so it goes through `safeHref`. */
  image_url?: string | null
  is_attacked: boolean
  /** The fleet recipes that it has learned. */
  blueprints_unlocked?: string[]
}

export interface PlanetBuilding {
  id: WireId
  type: BuildingType
  level: number
  /** 0 or less: destroyed. */
  current_hp: number
  /** 0: the building shows no hit points. */
  max_hp: number
  /** From 1 to 25. */
  placed_at_slot: number
}

/** Several rows may hold the same item. */
export interface PlanetInventoryRow {
  id: WireId
  item_key: string
  quantity: number
  /** "building" marks a kit that can be put on a slot. */
  item_type?: string
}

/** An expedition that hasn't been claimed yet. */
export interface PlanetExploration {
  id: WireId
  /** A failed one waits to be acknowledged. Only these two occupy the radar. */
  status: 'scanning' | 'failed' | (string & {})
  target_x: number
  target_y: number
  /** From then on it can be claimed. */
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
  /** Anything but a list means that nothing was found. */
  reward_data?: PlanetFind[] | null
}

/** All that a planet has. Before its founding only `needsSettlement` and `planet.seed` are there. */
export interface PlanetState {
  needsSettlement: boolean
  planet: PlanetIdentity
  /** 1 is all of it; at 0 production stands still. */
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
  /** Null before the founding. */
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
  /** What an attack can take. */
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
