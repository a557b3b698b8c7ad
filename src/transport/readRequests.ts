import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf } from '@/core/wire'
import type { StoreDeliveryOrder, TransportKind, TransportRequest } from './records'

/** Begins the key of every read of requests: the board, the frame and the lobby all show them. */
export const REQUESTS = sharedKey('transport-requests')

/** The requests that the signed-in user may see. */
export async function readRequests(
  params: { kind?: TransportKind; status?: 'open' },
  signal: AbortSignal,
): Promise<TransportRequest[]> {
  const answer = await http.get<{ requests?: TransportRequest[] } | undefined>(
    '/api/transport/requests',
    { params, signal, isPolled: true },
  )
  return listOf(answer?.requests)
}

/** The user's rides, for the frame's shortcut and the tracker. For a driver, others' are included. */
export const ridesQuery = (userId: string | undefined) =>
  queryOptions({
    queryKey: [...REQUESTS, 'rides', userId],
    enabled: Boolean(userId),
    queryFn: ({ signal }) => readRequests({ kind: 'ride' }, signal),
    staleTime: 2000,
  })

/** The requests that a driver can take. */
export const openRequestsQuery = queryOptions({
  queryKey: [...REQUESTS, 'open'],
  queryFn: ({ signal }) => readRequests({ status: 'open' }, signal),
})

/** Store orders that need a delivery. They become requests when a driver takes them. */
export const storeOrdersQuery = queryOptions({
  queryKey: [...REQUESTS, 'store-orders'],
  queryFn: async ({ signal }) => {
    const path = '/api/store/order/delivery/active'
    const orders = await http.get<StoreDeliveryOrder[] | undefined>(path, {
      signal,
      isPolled: true,
    })
    return listOf(orders)
  },
})

export const requestQuery = (id: string) =>
  queryOptions({
    queryKey: [...REQUESTS, 'one', id],
    queryFn: async ({ signal }) => {
      const path = apiPath`/api/transport/requests/${id}`
      return (await http.get<{ request?: TransportRequest }>(path, { signal })).request ?? null
    },
  })
