export const SUITS = ['oros', 'copas', 'espadas', 'bastos'] as const
export const RANKS = [1, 2, 3, 4, 5, 6, 7, 10, 11, 12]
export const MAX_PLAYERS = 4
export const MAX_COINS = 10_000

export interface CaidaCard {
  suit: (typeof SUITS)[number]
  rank: number
}

export const cardName = ({ rank, suit }: CaidaCard) => `${rank} de ${suit}`

/** A hidden card is sent as null, so that it can be counted. */
export interface CaidaGameState {
  hands: Record<string, (CaidaCard | null)[] | undefined>
  table_cards: CaidaCard[]
  deck: unknown[]
  scores: Record<string, number>
}

export interface CaidaRoom {
  code: string
  host_id: string
  /** "waiting", "playing", or how the game ended. */
  status: string
  mode: 'coins' | 'fires'
  bet_amount: number
  visibility: 'public' | 'private'
  players?: { id: string; username: string }[]
  /** In the order of their turns. */
  player_ids: string[]
  current_turn_index: number
  game_state?: Partial<CaidaGameState> | null
}

export interface OpenCaidaRoom extends CaidaRoom {
  id: string
  host_username: string
}

export interface CaidaGameUpdate {
  gameState: CaidaGameState
  lastMove?: { result?: { message?: string } }
}
