/*
 * Puts a room's currency into words and signs for the bingo screens.
 */
import { formatShortAmount } from '@/core/format'
import type { BingoRoom } from '../bingoRecords'

type Priced = Pick<BingoRoom, 'currency_type'>

/**
 * Anything but 'coins', even a missing currency, gets the fire.
 */
export const bingoSign = ({ currency_type }: Priced) => (currency_type === 'coins' ? '🪙' : '🔥')

/** For example "20 fires". */
export const priceIn = ({ currency_type }: Priced, amount: unknown) =>
  `${formatShortAmount(amount)} ${currency_type ?? ''}`
