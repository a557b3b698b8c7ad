import { toNumber } from '@/core/numbers'
import type { PokerPlayerStats, PokerResult } from '@/games/tables/poker/records'
import type { StoredRoom } from '../room.ts'
import type { Hand, Limits, Player } from './rules.ts'

export interface Seat {
  seat: number
  userId: string
  /** In cents, as before the present hand. */
  stack: number
  /** The player's part in the present hand. */
  player?: Player
}

export interface PokerRoom extends StoredRoom {
  poker: {
    limits: Limits
    /** Only seats that are taken. */
    seats: Seat[]
    hand?: Hand
    /** The users who were dealt the present hand, even if they have stood up since. */
    dealtIds?: string[]
    /** The players who lost all chips in the last hand, until those who were away have been told. */
    loss?: { userIds: string[]; winner: string; at: number }
    lastDealer?: number
    /** `showdown` is by user: each may see only their own cards there. */
    lastHand?: Omit<PokerResult, 'own'> & { showdown: Record<string, PokerResult['own']> }
    handsPlayed: number
  }
}

export type PokerStats = { [Total in keyof PokerPlayerStats]: number }

export const toChips = (amount: unknown) => Math.round(toNumber(amount, NaN) * 100)
export const toMoney = (chips: number) => chips / 100

export const stackOf = ({ stack, player }: Seat) => toMoney(player?.stack ?? stack)
export const isInHand = ({ player }: Seat) => player !== undefined && !player.hasFolded
export const seatOf = ({ poker }: PokerRoom, userId: string) =>
  poker.seats.find((seat) => seat.userId === userId)

export const newPoker = (
  structure: Limits['structure'],
  smallBlind: number,
  bigBlind: number,
): PokerRoom['poker'] => ({
  limits: { structure, smallBlind: toChips(smallBlind), bigBlind: toChips(bigBlind) },
  seats: [],
  handsPlayed: 0,
})

export function buyInRange({ poker }: PokerRoom) {
  const { bigBlind } = poker.limits
  return { min_buy_in: toMoney(20 * bigBlind), max_buy_in: toMoney(100 * bigBlind) }
}
