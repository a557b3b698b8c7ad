import { useQuery } from '@tanstack/react-query'
import { fiatQuery } from '@/core/fiat'
import type { CurrencySnapshot } from './orderRecords'
import { snapshotOf } from './rates'

/** The rates that a store's page prices with. */
export const useRates = (): CurrencySnapshot => snapshotOf(useQuery(fiatQuery).data)
