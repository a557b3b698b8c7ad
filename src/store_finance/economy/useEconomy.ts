import { useQuery } from '@tanstack/react-query'
import type { DayRange } from '@/core/dates/dayRange'
import { useListAddress } from '@/core/links/useListAddress'
import { bcvHistoryQuery } from '@/core/money/bcvHistory'
import { readAgain, readWhenShown } from '@/core/net/queryClient'
import { economyOf } from '@/store/orders/salesKey'
import type { Store } from '@/store/records'
import {
  ECONOMY_INTERVALS,
  ECONOMY_PRESETS,
  economyRangeOf,
  type EconomyRangePreset,
} from './figures'
import { economyQueries } from './queries'

/** The chosen period, which stands in the address, and what was read for it. */
export function useEconomy(store: Store) {
  const { filters, setFilters } = useListAddress('economy', {
    filters: { period: 'last_30_days', interval: 'day', from: '', to: '' },
  })
  const preset =
    ECONOMY_PRESETS.find(({ value }) => value === filters.period)?.value ?? 'last_30_days'
  const interval = ECONOMY_INTERVALS.find(({ value }) => value === filters.interval)?.value ?? 'day'
  const range =
    preset === 'custom' ? { from: filters.from, to: filters.to } : economyRangeOf(preset)
  return {
    store,
    preset,
    interval,
    range,
    summary: useQuery(economyQueries.summary(store.id, interval, range)),
    expenses: useQuery(economyQueries.expenses(store.id, range)),
    topProducts: useQuery(economyQueries.topProducts(store.id, range)),
    bcvHistory: useQuery(bcvHistoryQuery),
    choosePreset: (period: EconomyRangePreset) => {
      // A period that was seen a moment ago is read again too.
      readWhenShown([economyOf(store.id)])
      setFilters({ period, from: '', to: '' })
    },
    chooseInterval: (chosen: string) => setFilters({ interval: chosen }),
    chooseDays: (days: DayRange) => setFilters(days),
    refresh: () => readAgain([economyOf(store.id)]),
  }
}

export type Economy = ReturnType<typeof useEconomy>
