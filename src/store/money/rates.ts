import {
  bcvRateOf,
  DEFAULT_BS_PER_USD,
  type FiatContext,
  STORE_FIRES_PER_USD,
} from '@/core/money/fiat'
import { positive } from '@/core/numbers'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'

/** How long a rate that was shown holds for a payment: enough for a trip to the bank's app. */
export const RATES_HOLD_MS = 15 * 60_000

/** The rates that a store prices with, and that travel with an order. */
export const snapshotOf = (fiat: FiatContext | undefined): CurrencySnapshot => ({
  bs: bcvRateOf(fiat) ?? DEFAULT_BS_PER_USD,
  fires: positive(fiat?.config?.fires_per_usdt) ?? STORE_FIRES_PER_USD,
})
