/*
 * Builds the paths and query definitions for a store's delivery settings, its delivery staff and
 * the drivers of the whole platform. Each read turns a missing body into an empty object or list,
 * so readers need no check for it.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import type { GlobalTransporter, StoreDeliverySettings } from '../deliveryRecords'

/**
 * Reading and saving share this path, so both reach the same record.
 */
export const settingsPath = (storeId: WireId) => apiPath`/api/store/${storeId}/delivery-settings`
export const staffPath = (storeId: WireId) =>
  apiPath`/api/transport/store/${storeId}/delivery-staff`

/**
 * Searches drivers by q, or asks without a search text when q is undefined. Passing the signal on
 * lets a search that is no longer wanted be cancelled.
 */
export async function findDrivers(q?: string, signal?: AbortSignal) {
  const answer = await http.get<{ users?: GlobalTransporter[] } | undefined>(
    '/api/transport/global-transporters',
    { params: { q }, signal },
  )
  return answer?.users ?? []
}

export const deliveryQueries = {
  settings: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-delivery-settings', storeId],
      staleTime: 0,
      // An empty answer must become {}, as a query function may not resolve to undefined, and the
      // settings form takes undefined data to mean that nothing has loaded yet.
      queryFn: async ({ signal }) =>
        (await http.get<StoreDeliverySettings | undefined>(settingsPath(storeId), { signal })) ??
        {},
    }),

  staff: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-delivery-staff', storeId],
      staleTime: 0,
      queryFn: async ({ signal }) =>
        (
          await http.get<{ staff?: GlobalTransporter[] } | undefined>(staffPath(storeId), {
            signal,
          })
        )?.staff ?? [],
    }),

  drivers: queryOptions({
    queryKey: ['global-transporters'],
    staleTime: 0,
    queryFn: ({ signal }) => findDrivers(undefined, signal),
  }),
}
