import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { Franchise, Place } from '@/market/records'

export const PLACES = sharedKey('admin-places')
export const FRANCHISES = sharedKey('admin-franchises')

const searched = (search: string) => ({ limit: 200, offset: 0, search: search || undefined })

export const placesQuery = (search: string) =>
  queryOptions({
    queryKey: [...PLACES, search],
    queryFn: async ({ signal }) => {
      const params = searched(search)
      const answer = await http.get<{ places?: Place[] } | undefined>('/api/admin/places', {
        params,
        signal,
      })
      return Array.isArray(answer?.places) ? answer.places : []
    },
  })

export const franchisesQuery = (search: string) =>
  queryOptions({
    queryKey: [...FRANCHISES, search],
    queryFn: async ({ signal }) => {
      const params = searched(search)
      const answer = await http.get<{ franchises?: Franchise[] } | undefined>(
        '/api/admin/franchises',
        { params, signal },
      )
      return Array.isArray(answer?.franchises) ? answer.franchises : []
    },
  })
