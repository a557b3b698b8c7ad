import { isForLater } from '@/transport/activeRide'
import type { TransportRequest } from '@/transport/records'
import { hasRideChat } from '@/transport/statuses'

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

/** A passenger who has arrived can wait for one who is still to be fetched. */
const turnOf = (ride: TransportRequest): number =>
  isForLater(ride) ? 2 : ride.status === 'delivered_pending' ? 1 : 0

/**
 * The rides whose two people talk: those under way come first, then those that have arrived, then
 * those for later; of several, one that the user ordered before one they drive.
 */
export function ridesWithChat(rides: TransportRequest[], userId: string): TransportRequest[] {
  const talking = rides.filter(hasRideChat)
  const own = [
    ...talking.filter((ride) => ride.requester_user_id === userId),
    ...talking.filter((ride) => ride.driver_user_id === userId),
  ]
  return own.toSorted((a, b) => turnOf(a) - turnOf(b))
}

/** Somebody is on the way to the other, and writes their door to whoever the chat opens on. */
export const isUnderWay = (rides: TransportRequest[]): boolean =>
  rides.some((ride) => !isForLater(ride))

/** The talk that was left, unless somebody has more need of the user by now. */
export function rideToTalkIn(
  rides: TransportRequest[],
  leftId: string | undefined,
): TransportRequest | undefined {
  const [first] = rides
  const left = rides.find(({ id }) => id === leftId)
  return first && left && turnOf(left) === turnOf(first) ? left : first
}

export type ChatTab = 'global' | 'anonymous' | 'bot' | 'store' | 'room' | 'transport'
