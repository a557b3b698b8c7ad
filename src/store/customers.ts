import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/http'
import type { WireId, WireNumber } from '@/core/wire'

/** A named discount, which also decides who sees which products. */
export interface CustomerTier {
  id: WireId
  name: string
  discount_percentage?: WireNumber | null
  /** The system's own: it can't be renamed or deleted. */
  is_internal?: boolean
}

/** Somebody whom a store's search finds, its customer or not yet. */
export interface FoundCustomer {
  id: WireId
  full_name?: string | null
  display_name?: string | null
  username?: string | null
  /** "V-12345678" */
  ci_full?: string | null
  phone?: string | null
  email?: string | null
  is_cai?: boolean
  is_store_customer?: boolean
}

export interface NewCustomer {
  ci_prefix: string
  ci_number: string
  full_name: string
  phone: string
  email: string | null
}

export const customerQueries = {
  tiers: (storeId: WireId) =>
    queryOptions({
      queryKey: ['customer-tiers', storeId],
      staleTime: 60_000,
      queryFn: ({ signal }) =>
        http
          .get<CustomerTier[]>(apiPath`/api/store/${storeId}/customer-tiers`, { signal })
          .then((tiers) => (Array.isArray(tiers) ? tiers : [])),
    }),

  search: (storeId: WireId, q: string) =>
    queryOptions({
      queryKey: ['store-customer-search', storeId, q],
      retry: false,
      queryFn: ({ signal }) =>
        http
          .get<FoundCustomer[]>(apiPath`/api/store/${storeId}/customers/search`, {
            params: { q },
            signal,
          })
          .then((found) => (Array.isArray(found) ? found : [])),
    }),
}
