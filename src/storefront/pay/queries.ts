import { type Query, queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import type { QrPaymentSession, TransportPaymentSession } from '@/store/orders/orderRecords'

/**
 * Each opening of the page reads the bill anew, because the counter may ask for another one.
 * Once shown, the bill stays: after a lost connection, a read may bring the next customer's.
 */
const FRESH = {
  staleTime: 0,
  gcTime: 0,
  refetchOnReconnect: ({ state }: Pick<Query, 'state'>) => !state.data,
} as const

export const paymentQueries = {
  /** What a store asks for with one link; without an id, what it asks for at the counter now. */
  store: (slug: string, sessionId: string | undefined) =>
    queryOptions({
      ...FRESH,
      queryKey: sessionId ? ['store-qr-session', sessionId] : ['store-qr-latest', slug],
      queryFn: async ({ signal }) => {
        const path = sessionId
          ? apiPath`/api/store/order/qr/${sessionId}`
          : '/api/store/order/qr/latest'
        const params = sessionId ? undefined : { storeSlug: slug }
        return (await http.get<QrPaymentSession | undefined>(path, { params, signal })) ?? null
      },
    }),

  transport: (sessionId: string) =>
    queryOptions({
      ...FRESH,
      queryKey: ['transport-payment-session', sessionId],
      queryFn: async ({ signal }) =>
        (await http.get<
          { session?: TransportPaymentSession; transport?: object | null } | undefined
        >(apiPath`/api/transport/payments/${sessionId}`, { signal })) ?? null,
    }),
}
