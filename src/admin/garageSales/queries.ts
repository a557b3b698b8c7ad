import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import type { GarageSaleCommunity } from '@/market/garageRecords'
import type { ForbiddenWord, QueuedPost } from '../offerRecords'

/** A list that is read again at each change of tab. */
const list = <Row>(name: string) =>
  queryOptions({
    queryKey: ['admin-garage-sales', name],
    queryFn: async ({ signal }) =>
      (await http.get<Row[] | undefined>(`/api/admin/garage-sales/${name}`, { signal })) || [],
    staleTime: 0,
  })

export const moderationQueue = queryOptions({
  ...list<QueuedPost>('moderation-queue'),
  // Read again when the window is shown, as new posts come meanwhile and nothing polls for them.
  refetchOnWindowFocus: true,
})
export const communitiesQuery = list<GarageSaleCommunity>('communities')
export const forbiddenWordsQuery = list<ForbiddenWord>('forbidden-words')
