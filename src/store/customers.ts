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

/** One customer in a store's register. */
export interface Customer extends Omit<FoundCustomer, 'is_store_customer'> {
  /** Of the account: tiers and orders know the customer by it. */
  user_id: WireId
  tier_id?: WireId | null
  tier_name?: string | null
  discount_percentage?: WireNumber | null
  orders_count?: WireNumber
  total_usdt?: WireNumber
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
  /** The whole register, without pages. */
  all: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-customers', storeId],
      queryFn: ({ signal }) =>
        http
          .get<Customer[]>(apiPath`/api/store/${storeId}/customers`, {
            signal,
            __suppress403Toast: true,
          })
          .then((customers) => (Array.isArray(customers) ? customers : [])),
    }),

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
