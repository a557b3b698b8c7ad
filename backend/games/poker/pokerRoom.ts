import { toNumber } from '@/core/numbers'
import type { PokerPlayerStats, PokerResult } from '@/games/tables/poker/records'
import type { StoredRoom } from '../room.ts'
import type { Hand, Limits, Player } from './rules.ts'

export interface Seat {
  seat: number
  userId: string
  /** In cents, as it was before the running hand. */
  stack: number
  /** Its part in the running hand. */
  player?: Player
}

export interface PokerRoom extends StoredRoom {
  poker: {
    limits: Limits
    /** The occupied ones. */
    seats: Seat[]
    hand?: Hand
    /** Who was dealt the running hand, also if they have stood up since. */
    dealtIds?: string[]
    /** Who lost all in the last hand, until those who looked elsewhere have been told. */
    loss?: { userIds: string[]; winner: string; at: number }
    lastDealer?: number
    /** `showdown` is by user, and each may see only their own. */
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
