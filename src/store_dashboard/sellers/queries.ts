/*
 * Builds the addresses and query options by which a store's seller commissions and its offline
 * clients are read. Both keys are made from the store's sales key, and both reads turn an empty
 * answer into an empty value.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { salesOf } from '@/store/orders/salesKey'
import type { OfflineClient, SellerCommissionSummary } from '../sellerRecords'

export const clientsPath = (storeId: WireId) => apiPath`/api/store/${storeId}/seller/clients`
export const clientPath = (storeId: WireId, { id }: OfflineClient) =>
  apiPath`/api/store/${storeId}/seller/clients/${id}`

/** Begins the key of every list of clients, whatever its filter. */
export const clientsOf = (storeId: WireId) => sharedKey(...salesOf(storeId), 'seller-clients')

export const sellerQueries = {
  commissions: (storeId: WireId) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'seller-commissions'],
      staleTime: 60_000,
      // The fallback to `{}` is needed because TanStack Query treats a query function that returns
      // undefined as failed.
      queryFn: async ({ signal }) =>
        (await http.get<SellerCommissionSummary | undefined>(
          apiPath`/api/store/${storeId}/seller/commissions`,
          { signal },
        )) ?? {},
    }),

  // Search and status are both in the key, so each pair is cached apart from the others.
  clients: (storeId: WireId, search: string, status: string) =>
    queryOptions({
      queryKey: [...clientsOf(storeId), search, status],
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ clients?: OfflineClient[] } | undefined>(
          clientsPath(storeId),
          { params: { search: search || undefined, status }, signal },
        )
        // Callers can search the result at once, as a missing list becomes an empty one.
        return answer?.clients ?? []
      },
    }),
}
