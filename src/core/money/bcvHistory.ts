/*
 * Defines the query for the recent daily rates, whose answer counts as fresh for one minute.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { listOf } from '@/core/wire'
import type { BcvDailyRate } from './fiat'

/** The official rate of the last six days. */
export const bcvHistoryQuery = queryOptions({
  queryKey: ['bcv-daily', 'USDVES'],
  queryFn: async ({ signal }) => {
    // The changing `_ts` makes each address new, so that no cache answers in place of the server.
    const answer = await http.get<{ rows?: BcvDailyRate[] } | undefined>('/api/economy/bcv-daily', {
      params: { limit: 6, _ts: Date.now() },
      signal,
    })
    return listOf(answer?.rows)
  },
  staleTime: 60_000,
})
