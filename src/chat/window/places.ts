import type { TransportRequest } from '@/transport/records'

/** A game room that has a chat of its own. */
export interface ChatRoom {
  roomType: 'tictactoe' | 'bingo'
  roomCode: string
}

/** The game room whose screen a path shows. */
export function roomOf(pathname: string): ChatRoom | null {
  const ticTacToe = /\/tictactoe\/room\/(\d{6})/.exec(pathname)
  if (ticTacToe) return { roomType: 'tictactoe', roomCode: ticTacToe[1]! }
  const bingo = /\/bingo\/v2\/(?:play|room)\/(\d{6})/.exec(pathname)
  return bingo && { roomType: 'bingo', roomCode: bingo[1]! }
}

/** A ride has a chat from the moment a driver takes it until it ends. */
export const hasRideChat = (request: TransportRequest | null): boolean =>
  request?.kind === 'ride' &&
  ['accepted', 'arrived_at_store', 'picked_up', 'delivered_pending'].includes(request.status)

export type ChatTab = 'global' | 'anonymous' | 'bot' | 'store' | 'room' | 'transport'
