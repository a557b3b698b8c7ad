import { useQuery } from '@tanstack/react-query'
import { bcvRateOf, DEFAULT_BS_PER_USD, fiatQuery } from '@/core/fiat'
import { positive } from '@/core/numbers'
import type { CurrencySnapshot } from './orderRecords'

const DEFAULT_FIRES_PER_USD = 10

/** The rates that a store's page prices with, and sends along with the order. */
export function useRates(): CurrencySnapshot {
  const { data: fiat } = useQuery(fiatQuery)
  return {
    bs: bcvRateOf(fiat) ?? DEFAULT_BS_PER_USD,
    fires: positive(fiat?.config?.fires_per_usdt) ?? DEFAULT_FIRES_PER_USD,
  }
}
