import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import type { AdminStats } from './platformRecords'
import { ADMIN_STATS } from './queries'

export const adminStatsQuery = queryOptions({
  queryKey: [...ADMIN_STATS],
  queryFn: async ({ signal }) =>
    (await http.get<AdminStats | undefined>('/api/admin/stats', { signal, isPolled: true })) ?? {},
  // Other sections change these sums, so they are read again at each opening.
  staleTime: 0,
})
