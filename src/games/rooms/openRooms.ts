import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'

/**
 * The key of every list of rooms begins with this. Opening, entering, leaving or closing a room
 * changes them all.
 */
export const OPEN_ROOMS = sharedKey('open-rooms')

/** A room that the signed-in user is in. */
export interface ActiveRoomRef {
  /** "tictactoe", "bingo", "raffle" or another game. */
  game_type: string
  code: string
  host_username?: string
  status: string
}

export const readOwnRooms = async (): Promise<ActiveRoomRef[]> =>
  (await http.get<{ rooms?: ActiveRoomRef[] }>('/api/rooms/active')).rooms ?? []

export interface OpenTicTacToeRoom {
  id: string
  code: string
  host_username: string
  mode: string
  /** Undefined while the room waits for its second player. */
  player_o_username?: string | null
  pot_coins?: number | string
  pot_fires?: number | string
}

export interface OpenBingoRoom {
  id: string
  name: string
  code: string
  host_username: string
  current_players: number
  max_players: number
  total_pot?: number | string
  /** "coins" or "fires"; undefined means Fires. */
  currency_type?: string
}

/** The games that are being played on the platform now. */
export interface ActiveGames {
  tictactoe?: OpenTicTacToeRoom[]
  bingo?: OpenBingoRoom[]
}
