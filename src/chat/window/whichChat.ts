import { isForLater } from '@/transport/activeRide'
import type { TransportRequest } from '@/transport/records'
import { hasRideChat } from '@/transport/statuses'

/** A game room that has its own chat. */
export interface ChatRoom {
  roomType: 'tictactoe' | 'bingo'
  roomCode: string
}

/** The game room that a path shows. */
export function roomOf(pathname: string): ChatRoom | null {
  const ticTacToe = /\/tictactoe\/room\/(\d{6})/.exec(pathname)
  if (ticTacToe) return { roomType: 'tictactoe', roomCode: ticTacToe[1]! }
  const bingo = /\/bingo\/v2\/(?:play|room)\/(\d{6})/.exec(pathname)
  return bingo && { roomType: 'bingo', roomCode: bingo[1]! }
}

/** The order of rides: under way, then arrived, then for later. A passenger who has arrived can wait. */
const turnOf = (ride: TransportRequest): number =>
  isForLater(ride) ? 2 : ride.status === 'delivered_pending' ? 1 : 0

/**
 * The rides with a chat, the most urgent first. Of equally urgent ones, those that the user has
 * ordered come before those that they drive.
 */
export function ridesWithChat(rides: TransportRequest[], userId: string): TransportRequest[] {
  const talking = rides.filter(hasRideChat)
  const own = [
    ...talking.filter((ride) => ride.requester_user_id === userId),
    ...talking.filter((ride) => ride.driver_user_id === userId),
  ]
  return own.toSorted((a, b) => turnOf(a) - turnOf(b))
}

/** Whether a ride is under way: one of its two people may have to write where they are. */
export const isUnderWay = (rides: TransportRequest[]): boolean =>
  rides.some((ride) => !isForLater(ride))

/** The ride whose chat was open, unless another one is more urgent by now. */
export function rideToTalkIn(
  rides: TransportRequest[],
  leftId: string | undefined,
): TransportRequest | undefined {
  const [first] = rides
  const left = rides.find(({ id }) => id === leftId)
  return first && left && turnOf(left) === turnOf(first) ? left : first
}

export type ChatTab = 'global' | 'anonymous' | 'bot' | 'store' | 'room' | 'transport'
