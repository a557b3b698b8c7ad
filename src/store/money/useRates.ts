import { useQuery } from '@tanstack/react-query'
import { fiatQuery } from '@/core/money/fiat'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { type KnownRates, knownRatesOf, snapshotOf } from './rates'

/** The rates that a store's page prices with. */
export const useRates = (): CurrencySnapshot => snapshotOf(useQuery(fiatQuery).data)

/** For screens that take money at once: a rate is null until it was read. */
export const useKnownRates = (): KnownRates => knownRatesOf(useQuery(fiatQuery).data)
