import { useQuery } from '@tanstack/react-query'
import { fiatQuery } from '@/core/money/fiat'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { type KnownRates, knownRatesOf, snapshotOf } from './rates'

/** The rates that a store's page prices with. */
export const useRates = (): CurrencySnapshot => snapshotOf(useQuery(fiatQuery).data)

/** For whoever takes money at once: a currency whose rate wasn't read yet has none. */
export const useKnownRates = (): KnownRates => knownRatesOf(useQuery(fiatQuery).data)
