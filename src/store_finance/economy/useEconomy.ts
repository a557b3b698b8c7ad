/*
 * Keeps the choice of period and interval in the address and derives the range and the queries
 * from it. A choice changes the address filters; the next render works out a new range, whose
 * query keys make React Query read what is not cached. `readEconomy` can start the default summary
 * earlier, through the same query definition as the hook.
 */
import { useQuery } from '@tanstack/react-query'
import type { DayRange } from '@/core/dates/dayRange'
import { useListAddress } from '@/core/links/useListAddress'
import { bcvHistoryQuery } from '@/core/money/bcvHistory'
import { readAgain, readWhenShown } from '@/core/net/queryClient'
import { readAhead } from '@/core/net/readAhead'
import type { WireId } from '@/core/wire'
import { economyOf } from '@/store/orders/salesKey'
import type { Store } from '@/store/records'
import {
  ECONOMY_INTERVALS,
  ECONOMY_PRESETS,
  economyRangeOf,
  type EconomyRangePreset,
} from './figures'
import { economyQueries } from './queries'

/**
 * Shared by the read ahead and the hook's defaults, so that both begin with the same period and
 * interval.
 */
const AT_START = { period: 'last_30_days', interval: 'day', from: '', to: '' } as const

/** Reads the first period's totals ahead, unless the address names another period. */
export const readEconomy = async (storeId: WireId) =>
  window.location.search.includes('economy.') ||
  readAhead(economyQueries.summary(storeId, AT_START.interval, economyRangeOf(AT_START.period)))

/** The chosen period, which is kept in the address, and its figures. */
export function useEconomy(store: Store) {
  const { filters, setFilters } = useListAddress('economy', { filters: AT_START })
  // The address can hold any text, so a period that is not among the presets falls back to the
  // last 30 days; the interval below falls back to 'day' in the same way.
  const preset =
    ECONOMY_PRESETS.find(({ value }) => value === filters.period)?.value ?? AT_START.period
  const interval =
    ECONOMY_INTERVALS.find(({ value }) => value === filters.interval)?.value ?? AT_START.interval
  // Only a custom period takes its days from the address; the others are worked out again on each
  // render.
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
      // Also reads a period again that was shown a moment ago.
      readWhenShown([economyOf(store.id)])
      // Empties the days too, so a custom period starts with open ends and not with days chosen
      // before.
      setFilters({ period, from: '', to: '' })
    },
    chooseInterval: (chosen: string) => setFilters({ interval: chosen }),
    chooseDays: (days: DayRange) => setFilters(days),
    refresh: () => readAgain([economyOf(store.id)]),
  }
}

export type Economy = ReturnType<typeof useEconomy>
