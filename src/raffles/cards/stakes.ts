/*
 * Turns a raffle's raw fields into what cards show: price and pot as texts, free numbers and
 * percentage as numbers.
 */
import { formatCount, formatShortAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { Raffle } from '../records'

/** What a number costs and what can be won, as a card says it. */
export function stakesOf({ mode, entryPriceFire, entryPriceCoin, potFires, potCoins }: Raffle) {
  // Any mode other than fires or coins has no amounts to show, so fixed words stand in.
  if (mode !== 'fires' && mode !== 'coins') return { price: 'Premio', pot: 'Ver Premio' }
  const [price, pot, sign] =
    mode === 'fires' ? [entryPriceFire, potFires, '🔥'] : [entryPriceCoin, potCoins, '💰']
  return { price: `${formatShortAmount(price)} ${sign}`, pot: `${formatCount(pot)} ${sign}` }
}

export const isPromotion = ({ mode, prizeMeta }: Raffle): boolean =>
  mode === 'prize' && Boolean(prizeMeta?.isPromotion)

/**
 * With 100 numbers, 30 sold and 5 reserved, 65 are available and progress is 30: reserved numbers
 * count as taken but not as sold. A total of zero gives 0 instead of a division by zero.
 */
export function salesOf({ numbersRange, numbersSold, numbersReserved }: Raffle) {
  const [total, sold] = [toNumber(numbersRange), toNumber(numbersSold)]
  return {
    available: total - sold - toNumber(numbersReserved),
    /** In percent. */
    progress: total > 0 ? (sold * 100) / total : 0,
  }
}
