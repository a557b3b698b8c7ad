/*
 * Defines the reads of a store's places and of the plan sale, with the keys that the dialogs
 * refresh after a save.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import type { StorePlaceLink, StorePlansConfig } from '../storeRecords'

/** The places to which a store belongs. */
export const storePlacesQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: ['store-places-admin', storeId],
    queryFn: async ({ signal }) => {
      const links = await http.get<StorePlaceLink[] | undefined>(
        apiPath`/api/store/${storeId}/places`,
        { signal },
      )
      // An answer that isn't a list becomes an empty one, so callers can rely on an array of ids.
      return Array.isArray(links) ? links.map(({ id }) => id) : []
    },
  })

export const storePlansQuery = queryOptions({
  queryKey: ['store-plans'],
  // An empty answer becomes `{}`, as TanStack Query doesn't accept `undefined` as data.
  queryFn: async ({ signal }) =>
    (await http.get<Partial<StorePlansConfig> | undefined>('/api/market/store-plans', {
      signal,
    })) ?? {},
})
