/*
 * Defines how the promoter's data is read: the address, the cache key and the form of the result.
 * Whatever varies in a request is also in its key, so two limits or filters don't share a cached
 * answer. The query's signal goes along with each request, which lets a dropped query cancel it.
 */
import { keepPreviousData, queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import type {
  ChainCommissionRow,
  RuvoCommissionSummary,
  RuvoOperation,
  RuvoReferral,
} from '../promoterRecords'

export interface ChainFilters {
  source: string
  level: string
}

export const CHAIN_PAGE = 50

export const promoterQueries = {
  summary: queryOptions({
    queryKey: ['ruvo-summary'],
    queryFn: ({ signal }) =>
      http.get<RuvoCommissionSummary>('/api/commissions/ruvo/me/summary', { signal }),
  }),

  // While a larger limit loads, the rows of the previous key stand in for it, so going from 50 to
  // 100 doesn't blank the table.
  referrals: (limit: number) =>
    queryOptions({
      queryKey: ['ruvo-referrals', limit],
      queryFn: async ({ signal }) => {
        const { referrals } = await http.get<{ referrals?: RuvoReferral[] }>(
          '/api/commissions/ruvo/me/referrals',
          { params: { limit }, signal, isPolled: true },
        )
        // A query function may not resolve to undefined, so a missing list becomes an empty one.
        return referrals ?? []
      },
      placeholderData: keepPreviousData,
      // People register while the promoter stands beside them.
      refetchInterval: pollEvery(30_000),
    }),

  operations: queryOptions({
    queryKey: ['ruvo-operations'],
    queryFn: async ({ signal }) => {
      const { operations } = await http.get<{ operations?: RuvoOperation[] }>(
        '/api/commissions/ruvo/me/operations',
        { params: { limit: 20 }, signal },
      )
      return operations ?? []
    },
  }),

  // `offset` counts rows, not pages: with 50 to a page, the third page starts at 100.
  chain: (filters: ChainFilters, offset: number) =>
    queryOptions({
      queryKey: ['ruvo-chain-commissions', filters, { limit: CHAIN_PAGE, offset }],
      queryFn: ({ signal }) => {
        const { source, level } = filters
        return http.get<{ rows?: ChainCommissionRow[]; total?: number }>(
          '/api/referrals/commissions/chain',
          {
            params: {
              limit: CHAIN_PAGE,
              offset,
              source: source || undefined,
              level: level || undefined,
            },
            signal,
          },
        )
      },
    }),
}
