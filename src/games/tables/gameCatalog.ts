/** A game that the back end offers. */
export interface GameCatalogEntry {
  id: string
  /** An emoji, for a game without a poster. */
  icon?: string
  name: string
  description: string
  min_players: number
  max_players: number
  active_rooms?: number
}
