import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/http'
import type { WireId } from '@/core/wire'

/** One store of the list that anybody may read. */
export interface PublicStoreSummary {
  id?: WireId
  slug: string
  name?: string
  description?: string | null
  city?: string | null
  logo_url?: string | null
  logo_thumb_url?: string | null
  cover_url?: string | null
  cover_thumb_url?: string | null
  updated_at?: string
  can_do_delivery?: boolean
}

/** The back end answers a bare list or wraps it, depending on what it was asked. */
export async function readPublicStores(
  params: { global_only?: boolean; limit: number; offset?: number },
  signal?: AbortSignal,
): Promise<PublicStoreSummary[]> {
  const answer = await http.get<PublicStoreSummary[] | { stores?: PublicStoreSummary[] }>(
    '/api/store/public-list',
    { params, signal },
  )
  return Array.isArray(answer) ? answer : (answer.stores ?? [])
}

export const publicStoresQuery = queryOptions({
  queryKey: ['public-stores'],
  queryFn: ({ signal }) => readPublicStores({ limit: 200, offset: 0 }, signal),
})
