import { snapshotOf, RATES_HOLD_MS } from '@/store/rates'
import type { CurrencySnapshot } from '@/store/orderRecords'
import type { World } from './world.ts'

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
