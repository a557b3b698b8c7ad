/*
 * Describes how the poker lobby, the player's statistics and a single table are read. Each entry
 * pairs a query key with the request that fills it, so whoever reads, refreshes or looks into the
 * cache uses the same object and cannot mix up keys. The lobby and the table are read again on a
 * timer, the statistics are not.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import type { PokerPlayerStats, PokerTable, PokerTableSummary } from './records'

export const NO_FILTERS = { currency_type: '', betting_structure: '' }
export type TableFilters = typeof NO_FILTERS

export const tablePath = (code: string) => apiPath`/api/poker/tables/${code}`

export const pokerQueries = {
  tables: (filters: TableFilters) =>
    queryOptions({
      queryKey: [...OPEN_ROOMS, 'poker', filters],
      queryFn: async () => {
        // Filters with an empty value are left out of the address: `NO_FILTERS` gives no
        // parameters at all.
        const search = new URLSearchParams(Object.entries(filters).filter(([, value]) => value))
        const answer = await http.get<{ tables?: PokerTableSummary[] }>(
          `/api/poker/tables?${search}`,
          { isPolled: true },
        )
        return answer.tables ?? []
      },
      // Own tables come first, and a missing `is_own` counts as false. `toSorted` copies, so the
      // cached list keeps the server's order, and it is stable, so the others do too.
      select: (tables) => tables.toSorted((a, b) => Number(!!b.is_own) - Number(!!a.is_own)),
      staleTime: 0,
      refetchInterval: pollEvery(15_000),
    }),
  stats: () =>
    queryOptions({
      queryKey: ['poker-stats'],
      queryFn: async () =>
        (await http.get<{ stats?: PokerPlayerStats }>('/api/poker/stats')).stats ?? {},
    }),
  table: (code: string) =>
    queryOptions({
      queryKey: ['poker-table', code],
      queryFn: () => http.get<PokerTable>(tablePath(code), { isPolled: true }),
      refetchInterval: pollEvery(5000),
      // Not cached: cards of an earlier visit must never show.
      gcTime: 0,
    }),
}
