import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { fetchRouteGeometry } from './map/routeLines'
import { pointText } from './points'
import { readRequests, requestQuery, REQUESTS, ridesQuery } from './readRequests'
import type { LatLng, StoreDeliveryOrder } from './records'

export type TransportBoardTab = 'ambos' | 'personas' | 'tiendas'

const KIND_OF_TAB = { ambos: undefined, personas: 'ride', tiendas: 'delivery' } as const

export const transportQueries = {
  board: (tab: TransportBoardTab) =>
    queryOptions({
      queryKey: [...REQUESTS, 'board', tab],
      queryFn: ({ signal }) => readRequests({ kind: KIND_OF_TAB[tab] }, signal),
    }),

  rides: ridesQuery,

  request: requestQuery,

  storeOrders: queryOptions({
    queryKey: [...REQUESTS, 'store-orders'],
    queryFn: async ({ signal }) => {
      const path = '/api/store/order/delivery/active'
      const orders = await http.get<StoreDeliveryOrder[] | undefined>(path, { signal })
      return Array.isArray(orders) ? orders : []
    },
  }),

  /** For a request that brings no line of its own. */
  route: (from: LatLng | null, to: LatLng | null) =>
    queryOptions({
      queryKey: ['transport-route', from && pointText(from), to && pointText(to)],
      enabled: Boolean(from && to),
      queryFn: () => fetchRouteGeometry(from, to),
    }),
}
