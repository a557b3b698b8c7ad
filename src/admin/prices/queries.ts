/*
 * Describes three cached reads: the transport prices, the delivery prices of one store, and a
 * search for places by text. Both price reads end in an error when the answer holds no config,
 * whereas the search turns a missing list into an empty one.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { listOf } from '@/core/wire'
import type { GeocodedPlace } from '@/transport/records'
import type { StoreDeliveryPricing, TransportPricing } from '../priceRecords'

/**
 * As it can only throw, its inferred return type is never, so the queries' results keep their type
 * without undefined.
 */
const unreadable = () => {
  throw new Error('The answer holds no prices')
}

export const transportPricingQuery = queryOptions({
  queryKey: ['admin-transport-pricing'],
  queryFn: async ({ signal }) => {
    const answer = await http.get<{ config?: TransportPricing } | undefined>(
      '/api/admin/transport/pricing',
      { signal },
    )
    return answer?.config ?? unreadable()
  },
})

export const deliveryPricingQuery = (storeId: string) =>
  queryOptions({
    queryKey: ['admin-ubicacion-config', storeId],
    enabled: storeId !== '',
    queryFn: async ({ signal }) => {
      const answer = await http.get<StoreDeliveryPricing | undefined>(
        '/api/admin/ubicacion/config',
        { params: { store_id: storeId }, signal },
      )
      // Returns the whole answer, not just its config, so readers also get the fields beside it.
      return answer?.config ? answer : unreadable()
    },
  })

/**
 * Spaces count too: "Av 5" has four characters and is searched, "Av5" is not.
 */
const FEWEST_LETTERS = 4

export const placesQuery = (text: string) =>
  queryOptions({
    queryKey: ['admin-place-search', text],
    enabled: text.length >= FEWEST_LETTERS,
    retry: false,
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ results?: GeocodedPlace[] } | undefined>(
        '/api/ubicacion/geocode',
        { params: { q: text, limit: 6 }, signal },
      )
      return listOf(answer?.results)
    },
  })
