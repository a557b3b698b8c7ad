/*
 * Shows the host the buyers' price before the raffle exists, by giving `everyPrice` just the
 * fields of a prize raffle that the draft can fill.
 */
import { positive } from '@/core/numbers'
import { pricePerNumber } from '../prizePrice'
import { everyPrice } from '../purchase/prices'
import { useBsPerUsd } from '../purchase/useBsPerUsd'
import type { Draft } from './draft'

/** What a number of the prize raffle will cost, as its buyers read it. */
export function usePriceForBuyers(draft: Draft): string {
  const { prizeValue, numbersRange, isPromotion, allowFiresPayment } = draft
  const bsPerUsd = useBsPerUsd()
  // A missing prize value or count of numbers goes in as 0.
  const entryPriceFire = pricePerNumber(positive(prizeValue) ?? 0, numbersRange ?? 0)
  // A promotion goes on without a price, as `everyPrice` is told about it through `prizeMeta`.
  if (!isPromotion && entryPriceFire === 0) return 'Los compradores no verán ningún precio'
  const priced = { mode: 'prize', entryPriceFire, entryPriceCoin: 0 } as const
  return everyPrice({ ...priced, allowFiresPayment, prizeMeta: { isPromotion } }, 1, bsPerUsd)
}
