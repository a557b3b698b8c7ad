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
/** How long what was entered for a payment is kept: its money may be sent by now, whatever the rates. */
export const PAYMENT_KEPT_MS = 3 * 3_600_000

/** The rates that were read. Nothing may be charged in a currency without one. */
export type KnownRates = Record<keyof CurrencySnapshot, number | null>

export const knownRatesOf = (fiat: FiatContext | undefined): KnownRates => ({
  bs: bcvRateOf(fiat),
  fires: positive(fiat?.config?.fires_per_usdt),
})

/** What travels with an order always names both rates. */
export const withStandIns = ({ bs, fires }: KnownRates): CurrencySnapshot => ({
  bs: bs ?? DEFAULT_BS_PER_USD,
  fires: fires ?? STORE_FIRES_PER_USD,
})

/** The rates that a store prices with, and that travel with an order. */
export const snapshotOf = (fiat: FiatContext | undefined): CurrencySnapshot =>
  withStandIns(knownRatesOf(fiat))
