import { useQuery } from '@tanstack/react-query'
import { fiatQuery } from '@/core/money/fiat'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { snapshotOf } from './rates'

/** The rates that a store's page prices with. */
export const useRates = (): CurrencySnapshot => snapshotOf(useQuery(fiatQuery).data)
