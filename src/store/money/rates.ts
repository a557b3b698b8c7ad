import {
  bcvRateOf,
  DEFAULT_BS_PER_USD,
  type FiatContext,
  STORE_FIRES_PER_USD,
} from '@/core/money/fiat'
import { positive } from '@/core/numbers'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'

/** How long a shown rate holds for a payment: long enough for a trip to the bank's app. */
export const RATES_HOLD_MS = 15 * 60_000
/** How long the entries of a payment are kept: the buyer may have sent the money, whatever the rates. */
export const PAYMENT_KEPT_MS = 3 * 3_600_000

/** The rates that were read. Nothing may be charged in a currency without one. */
export type KnownRates = Record<keyof CurrencySnapshot, number | null>

export const knownRatesOf = (fiat: FiatContext | undefined): KnownRates => ({
  bs: bcvRateOf(fiat),
  fires: positive(fiat?.config?.fires_per_usdt),
})

/** An order always carries both rates, so a missing one gets its default. */
export const withStandIns = ({ bs, fires }: KnownRates): CurrencySnapshot => ({
  bs: bs ?? DEFAULT_BS_PER_USD,
  fires: fires ?? STORE_FIRES_PER_USD,
})

/** The rates for a store's prices and for the orders placed at them. */
export const snapshotOf = (fiat: FiatContext | undefined): CurrencySnapshot =>
  withStandIns(knownRatesOf(fiat))
