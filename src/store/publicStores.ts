import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/http'
import type { WireId } from '@/core/wire'

/** One store of the list that anybody may read. */
export interface PublicStoreSummary {
  id?: WireId
  slug: string
  name?: string
  logo_url?: string | null
  updated_at?: string
}

export const publicStoresQuery = queryOptions({
  queryKey: ['public-stores'],
  queryFn: async ({ signal }) => {
    const answer = await http.get<PublicStoreSummary[] | { stores?: PublicStoreSummary[] }>(
      '/api/store/public-list',
      { params: { limit: 200, offset: 0 }, signal },
    )
    return Array.isArray(answer) ? answer : (answer.stores ?? [])
  },
})
