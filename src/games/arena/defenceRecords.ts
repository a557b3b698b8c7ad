/** A tower of a planet's defence, as the back end stores it. */
export interface DefenseTower {
  tower_type: string
  grid_x: number
  grid_y: number
  level?: number
}

/** The same tower, as it is sent. */
export interface SentTower {
  type: string
  gridX: number
  gridY: number
  level: number
}

/** The levels of the laboratory's upgrades. Each begins at 1. */
export interface DefenderLevels {
  damage_level: number
  range_level: number
  fire_rate_level: number
}
export type UpgradeType = 'damage' | 'range' | 'fireRate'

export interface DefenderMyScore {
  waves_survived: number
  rank: number
  games_played: number
}

export interface DefenderRankEntry extends DefenderMyScore {
  user_id: string
  username: string
  display_name?: string | null
}
