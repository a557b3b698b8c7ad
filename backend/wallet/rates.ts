import { type BcvDailyRate, bcvRateOf } from '@/core/money/fiat'
import { snapshotOf, RATES_HOLD_MS } from '@/store/money/rates'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { cents } from '../server/money.ts'
import { DAY_MS, startOf, storeDayOf } from '../server/storeDays.ts'
import type { World } from '../server/world.ts'

const keyOf = ({ bs, fires }: CurrencySnapshot) => `${bs}:${fires}`

/** Remembers that a page was told the present rates: somebody may be paying by them now. */
export function noteRatesTold({ fiat, ratesToldAt }: World): void {
  ratesToldAt.set(keyOf(snapshotOf(fiat)), Date.now())
}

/** The rates that a buyer paid by, if they held a short while ago; else those of this moment. */
export function ratesFor(
  { fiat, ratesToldAt }: World,
  paidBy?: CurrencySnapshot,
): CurrencySnapshot {
  const toldAt = paidBy && ratesToldAt.get(keyOf(paidBy))
  return paidBy && toldAt && Date.now() - toldAt <= RATES_HOLD_MS ? paidBy : snapshotOf(fiat)
}

const DAILY_RISE = 0.002
const MOST_DAYS = 365

/** The official rate of the last days, newest first: it has crept up to the one that holds now. */
export function bcvHistoryOf({ fiat }: World, days: number): BcvDailyRate[] {
  const rate = bcvRateOf(fiat)
  if (!rate) return []
  return Array.from({ length: Math.min(days, MOST_DAYS) }, (_, daysAgo) => {
    const rate_date = storeDayOf(Date.now() - daysAgo * DAY_MS)
    const captured_at = startOf(rate_date)
    return { rate_date, rate: cents(rate * (1 - DAILY_RISE) ** daysAgo), captured_at }
  })
}
