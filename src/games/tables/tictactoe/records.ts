import type { RoomRequest } from '@/games/rooms/StakeDialog'
import type { Wager } from '@/games/rooms/wager'

/** X is the host's seat, O the guest's. */
export type Mark = 'X' | 'O'
export type Board = (Mark | null)[][]
export type Difficulty = 'easy' | 'medium' | 'hard'
export type RoomStatus = 'waiting' | 'ready' | 'playing' | 'finished' | 'cancelled'

export interface Cell {
  row: number
  col: number
}

export interface WinningLine {
  type: 'row' | 'col' | 'diag'
  index: number
}

export interface TicTacToeRoom extends Wager {
  code: string
  status: RoomStatus
  pot_coins?: number
  pot_fires?: number
  prize_coins?: number
  prize_fires?: number
  host_id: string
  player_x_id: string | null
  player_o_id: string | null
  player_x_username: string | null
  player_o_username: string | null
  player_x_ready: boolean
  player_o_ready: boolean
  player_x_left?: boolean
  player_o_left?: boolean
  opponent_type: 'player' | 'jov_ai'
  current_turn: Mark
  turn_seconds_left?: number
  board?: Board | null
  winning_line: WinningLine | null
  /** Null after a draw. */
  winner_id: string | null
  /** Whether the signed-in player has a seat. */
  is_participant: boolean
  rematch_count?: number
  /** The players who have asked for a rematch. */
  rematch_player_ids?: string[]
}

export interface TicTacToeRoomSummary extends RoomRequest {
  id: string
  code: string
  host_username: string
  status: RoomStatus
}

export interface TicTacToeActiveRoom extends Wager {
  code: string
  status: RoomStatus
  opponent?: string | null
}

export interface TicTacToeCreateRequest extends RoomRequest {
  opponent_type: TicTacToeRoom['opponent_type']
  ai_difficulty: Difficulty
}

export interface TicTacToeMoveResult {
  gameOver: boolean
  reason?: 'timeout'
  winner?: Mark
  winnerId?: string
  isDraw?: boolean
}

export interface TicTacToeRematchResult {
  /** False while the opponent hasn't asked for it too. */
  rematchAccepted: boolean
  sameRoom?: boolean
  roomCode?: string
}

export interface TicTacToeQueueJoinResult {
  success: boolean
  message?: string
  /** A room to open although the search was refused. */
  roomCode?: string
}

export interface TicTacToeQueueStatus {
  inQueue: boolean
  elapsedSeconds?: number
  roomCode?: string
}
