import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { Franchise, Place } from '@/market/records'
import type { Store } from '@/store/records'

/** The platform's figures, which several sections show or change. */
export const ADMIN_STATS = sharedKey('admin-stats')

/** As many as a choice offers. */
const ALL = { limit: 200, offset: 0 }

/** The lists from which several sections let one choose. */
export const consoleLists = {
  stores: queryOptions({
    queryKey: ['stores-list'],
    queryFn: async ({ signal }) => {
      const stores = await http.get<Store[] | undefined>('/api/store/list', { signal })
      return Array.isArray(stores) ? stores : []
    },
  }),

  places: queryOptions({
    queryKey: ['admin-places-lite'],
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ places?: Place[] } | undefined>('/api/admin/places', {
        params: ALL,
        signal,
      })
      return Array.isArray(answer?.places) ? answer.places : []
    },
  }),

  franchises: queryOptions({
    queryKey: ['admin-franchises-lite'],
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ franchises?: Franchise[] } | undefined>(
        '/api/admin/franchises',
        { params: ALL, signal },
      )
      return Array.isArray(answer?.franchises) ? answer.franchises : []
    },
  }),
}
