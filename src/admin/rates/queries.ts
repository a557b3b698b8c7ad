/*
 * Holds the polled reads of the exchange rate page. The captured rates and the operations have
 * keys of their own. The other two spread a query from the money code and change only its timing,
 * so they share its key and cache entry, and refreshing the original key refreshes them too.
 */
import { queryOptions } from '@tanstack/react-query'
import { bcvHistoryQuery } from '@/core/money/bcvHistory'
import { fiatQuery } from '@/core/money/fiat'
import { http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { listOf } from '@/core/wire'
import type { FiatOperation, FiatRate } from '../rateRecords'

/** The latest rates, with the newest one of each source. */
export const fiatRatesQuery = queryOptions({
  queryKey: ['admin-fiat-rates'],
  queryFn: async ({ signal }) => {
    const answer = await http.get<{ rates?: FiatRate[] } | undefined>('/api/admin/fiat/rates', {
      params: { limit: 6 },
      signal,
      isPolled: true,
    })
    // An answer without a list gives an empty table, not a failed one.
    return listOf(answer?.rates)
  },
  refetchInterval: pollEvery(15_000),
})

export const fiatOperationsQuery = queryOptions({
  queryKey: ['admin-fiat-operations'],
  queryFn: async ({ signal }) => {
    const answer = await http.get<{ operations?: FiatOperation[] } | undefined>(
      '/api/admin/fiat/operations',
      { params: { limit: 50 }, signal, isPolled: true },
    )
    // At most the 50 operations asked for; there is no further page.
    return listOf(answer?.operations)
  },
  refetchInterval: pollEvery(15_000),
})

/** The current rates. The page's header reads the same query, so both show the same rate. */
export const fiatContextQuery = {
  ...fiatQuery,
  staleTime: 0,
  refetchInterval: pollEvery(15_000),
}

/**
 * Polled once a minute, a quarter as often as the reads above.
 */
export const polledBcvHistoryQuery = { ...bcvHistoryQuery, refetchInterval: pollEvery(60_000) }
