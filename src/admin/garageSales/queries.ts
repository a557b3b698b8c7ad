import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import type { GarageSaleCommunity } from '@/market/garageRecords'
import type { ForbiddenWord, QueuedPost } from '../offerRecords'

/** Each change of tab reads its list anew. */
const list = <Row>(name: string) =>
  queryOptions({
    queryKey: ['admin-garage-sales', name],
    queryFn: async ({ signal }) =>
      (await http.get<Row[] | undefined>(`/api/admin/garage-sales/${name}`, { signal })) || [],
    staleTime: 0,
  })

export const moderationQueue = queryOptions({
  ...list<QueuedPost>('moderation-queue'),
  // It has no poll, and posts come while its reader is elsewhere.
  refetchOnWindowFocus: true,
})
export const communitiesQuery = list<GarageSaleCommunity>('communities')
export const forbiddenWordsQuery = list<ForbiddenWord>('forbidden-words')
