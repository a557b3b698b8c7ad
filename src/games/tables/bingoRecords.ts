import type { WireId, WireNumber } from '@/core/wire'
import type { StakeCurrency } from '@/games/rooms/wager'

export type BingoMode = '75' | '90-in-5x5' | '90'
export type BingoPattern = 'line' | 'corners' | 'fullcard'

export interface BingoPosition {
  row: number
  col: number
}

/** Rows of cells. On a card of 3 by 9 some cells have no value. */
export type BingoGrid = ({ value?: number | 'FREE' | null } | null)[][]

/** A card that was bought, and its valid marks. */
export interface BingoCardData {
  id: WireId
  /** May be sent as JSON text. */
  grid?: BingoGrid | string | null
  marked_positions?: BingoPosition[]
}

export interface BingoRoomPlayer {
  user_id: string
  username: string
  cards_purchased?: WireNumber
  is_ready: boolean
  cards?: BingoCardData[]
}

/** The settings that the host chooses. */
export interface BingoRoomSettings {
  mode: BingoMode
  pattern_type: BingoPattern
  card_cost: WireNumber
  currency_type: StakeCurrency
  max_players: number
  max_cards_per_player?: number
  is_public: boolean
}

/** The rooms of the lobby's list lack players and numbers. */
export interface BingoRoom extends BingoRoomSettings {
  id: WireId
  code: string
  host_id: string
  host_name: string
  total_pot?: WireNumber
  status: 'waiting' | 'in_progress' | 'finished' | 'cancelled'
  player_count?: number
  drawn_numbers?: number[]
  players?: BingoRoomPlayer[]
}

export interface BingoGameOver {
  winner?: { userId: string; username: string; pattern: string }
  prizes?: { winnerPrize?: WireNumber; hostPrize?: WireNumber }
  room?: BingoRoom
}

/** The answer to a join and to a change of cards. */
export interface BingoPurchase {
  success: boolean
  updatedBalance?: { coins: number; fires: number }
}

export interface BingoWeeklyTournament {
  goal_wins?: number
  min_players?: number
  prize_fires?: number
  week_ref?: string
  leaderboard?: {
    user_id: string
    username: string
    wins: number
    goal_reached: boolean
    prize_claimed: boolean
  }[]
}
