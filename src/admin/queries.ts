import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf } from '@/core/wire'
import type { Franchise, Place } from '@/market/records'
import type { Store } from '@/store/records'

/** The key of the platform's figures, which several sections show or change. */
export const ADMIN_STATS = sharedKey('admin-stats')

/** The groups of stores in the market. The names are those in the back end's paths. */
export interface MarketGroups {
  places: Place
  franchises: Franchise
}

/** The first 200 groups, which is as many as a choice offers. */
export async function readGroups<Kind extends keyof MarketGroups>(
  kind: Kind,
  signal: AbortSignal,
  search?: string,
): Promise<MarketGroups[Kind][]> {
  const params = { limit: 200, offset: 0, search }
  const answer = await http.get<Partial<Record<Kind, MarketGroups[Kind][]>> | undefined>(
    apiPath`/api/admin/${kind}`,
    { params, signal },
  )
  const groups = answer?.[kind]
  return listOf(groups)
}

/** The lists of stores, places and franchises from which several sections choose. */
export const consoleLists = {
  stores: queryOptions({
    queryKey: ['stores-list'],
    queryFn: async ({ signal }) => {
      const stores = await http.get<Store[] | undefined>('/api/store/list', { signal })
      return listOf(stores)
    },
  }),

  places: queryOptions({
    queryKey: ['admin-places-lite'],
    queryFn: ({ signal }) => readGroups('places', signal),
  }),

  franchises: queryOptions({
    queryKey: ['admin-franchises-lite'],
    queryFn: ({ signal }) => readGroups('franchises', signal),
  }),
}
