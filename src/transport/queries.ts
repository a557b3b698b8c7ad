/*
 * Gathers the queries of the transport screens in one object. Those for requests have keys that
 * begin with `REQUESTS`, so one invalidation reaches them together; the route's key stands apart
 * and is left alone by it.
 */
import { queryOptions } from '@tanstack/react-query'
import { fetchRouteGeometry } from './map/routeLines'
import { pointText } from './points'
import { readRequests, requestQuery, REQUESTS, ridesQuery, storeOrdersQuery } from './readRequests'
import type { LatLng } from './records'

export type TransportBoardTab = 'ambos' | 'personas' | 'tiendas'

/**
 * The tab for both kinds maps to undefined, which sets no filter.
 */
const KIND_OF_TAB = { ambos: undefined, personas: 'ride', tiendas: 'delivery' } as const

export const transportQueries = {
  board: (tab: TransportBoardTab) =>
    queryOptions({
      queryKey: [...REQUESTS, 'board', tab],
      queryFn: ({ signal }) => readRequests({ kind: KIND_OF_TAB[tab] }, signal),
    }),

  rides: ridesQuery,

  request: requestQuery,

  storeOrders: storeOrdersQuery,

  /** For a request without a line of its own. */
  route: (from: LatLng | null, to: LatLng | null) =>
    queryOptions({
      queryKey: ['transport-route', from && pointText(from), to && pointText(to)],
      enabled: Boolean(from && to),
      // `enabled` holds this back until both points are known.
      queryFn: () => fetchRouteGeometry(from, to),
    }),
}
