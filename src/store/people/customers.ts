import { keepPreviousData, queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf, sameId, type WireId, type WireNumber } from '@/core/wire'
import type { Discounted } from '@/store/money/discount'
import { salesOf } from '@/store/orders/salesKey'
import { storeQueries } from '@/store/storeQueries'
import { calledName } from './calledName'

/** A group of customers with a discount. A product can be limited to some tiers. */
export interface CustomerTier {
  id: WireId
  name: string
  discount_percentage?: WireNumber | null
  /** The system's own: it can't be renamed or deleted. */
  is_internal?: boolean
}

export type CustomerSource = 'user' | 'seller' | 'pos' | 'import'

/** One customer in a store's register. */
export interface Customer extends Omit<FoundCustomer, 'is_store_customer'> {
  /** The id of the account, by which tiers and orders know the customer. */
  user_id: WireId
  tier_name?: string | null
  /** Replaces the tier's discount. */
  discount_override_percentage?: WireNumber | null
  source?: CustomerSource | null
  is_phone_verified?: boolean
  verified_phone_at?: string | null
  orders_count?: WireNumber
  total_usdt?: WireNumber
}

/** A person found by a store's search, whether already its customer or not. */
export interface FoundCustomer extends Discounted {
  id: WireId
  full_name?: string | null
  display_name?: string | null
  username?: string | null
  /** "V-12345678" */
  ci_full?: string | null
  phone?: string | null
  email?: string | null
  tier_id?: WireId | null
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

export interface CustomerFilters {
  page: number
  limit: number
  search: string
  status: string
  source: string
  tier_id: string
}

export interface CustomerList {
  clients?: Customer[]
  pagination?: { page: number; limit: number; total: number; totalPages: number }
  stats?: Partial<Record<'total_customers' | 'verified_phone' | 'buyers' | 'inactive', WireNumber>>
}

export interface CustomerOrder {
  id: WireId
  order_number?: WireNumber | null
  created_at?: string | null
  status?: string
  total_usdt?: WireNumber
}

export interface CustomerImportContact {
  name: string
  phone: string
  email: string
  ci_prefix?: string
  ci_number?: string
}

export type ImportResults = Record<'imported' | 'existing' | 'errors', number>

/** The tier of contacts that are imported without one. It is known by its name alone. */
export const OLD_CUSTOMERS_TIER = 'Clientes Antiguos'

/** The text that finds a person again. The document comes first, as the till never types over it. */
export const searchTextOf = (customer: Partial<FoundCustomer> | null) =>
  customer?.ci_full || customer?.email || customer?.phone || customer?.full_name

/** An account without a name is listed by its phone, as at the order desk. */
function named<One extends FoundCustomer>(one: One): One {
  const name = calledName(one.full_name ?? one.display_name, one.phone)
  return name === one.phone ? { ...one, full_name: name, display_name: name } : one
}

/** Begins with the sales, as each page also shows what its customers have bought. */
const pagesOf = (storeId: WireId) => sharedKey(...salesOf(storeId), 'customers')

/** The search finds everybody on the platform, so the store's own customers come first. */
const ownFirst = (one: FoundCustomer, other: FoundCustomer) =>
  Number(other.is_store_customer ?? 0) - Number(one.is_store_customer ?? 0)

const searchesOf = (storeId: WireId) => sharedKey('store-customer-search', storeId)

/** What to read again after a change in a store's register. */
export const readsOfCustomers = (storeId: WireId) =>
  [
    pagesOf(storeId),
    customerQueries.all(storeId).queryKey,
    searchesOf(storeId),
    storeQueries.metrics(storeId).queryKey,
  ] as const

/** What to read again after a change of tiers: customers have their tier's name and discount. */
export const readsOfTiers = (storeId: WireId) =>
  [customerQueries.tiers(storeId).queryKey, ...readsOfCustomers(storeId)] as const

export const customerQueries = {
  page: (storeId: WireId, { page, limit, search, status, source, tier_id }: CustomerFilters) =>
    queryOptions({
      queryKey: [...pagesOf(storeId), page, limit, search, status, source, tier_id],
      queryFn: ({ signal }) =>
        http
          .get<CustomerList>(apiPath`/api/store/${storeId}/customers`, {
            params: {
              page,
              limit,
              search: search || null,
              status,
              source: source || null,
              tier_id: tier_id || null,
            },
            signal,
          })
          .then((list) => ({ ...list, clients: list.clients?.map(named) })),
    }),

  /** The last ones, up to `limit`. */
  orders: (storeId: WireId, userId: WireId, limit: number) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'customer', userId, limit],
      placeholderData: keepPreviousData,
      queryFn: ({ signal }) =>
        http
          .get<{ orders?: CustomerOrder[] }>(apiPath`/api/store/${storeId}/orders`, {
            params: { customer_id: userId, limit },
            signal,
            __suppress403Toast: true,
          })
          .then(({ orders }) => orders ?? []),
    }),

  /**
   * A person found by the search, with their discount and tier. Only the register has those, and not everybody
   * who sells may read it.
   */
  withTerms: (storeId: WireId, found: FoundCustomer) =>
    queryOptions({
      queryKey: [...pagesOf(storeId), 'terms', found.id],
      retry: false,
      queryFn: async ({ signal }): Promise<FoundCustomer> => {
        if (found.discount_percentage !== undefined) return found
        const { clients = [] } = await http.get<CustomerList>(
          apiPath`/api/store/${storeId}/customers`,
          {
            params: { page: 1, limit: 20, search: searchTextOf(found), status: 'all' },
            signal,
            __suppress403Toast: true,
          },
        )
        const listed = clients.find(({ id, user_id }) =>
          [id, user_id].some((one) => sameId(one, found.id)),
        )
        const { discount_percentage, tier_id } = listed ?? {}
        return { ...found, discount_percentage, tier_id }
      },
    }),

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
          .then((register) => listOf(register).map(named)),
    }),

  tiers: (storeId: WireId) =>
    queryOptions({
      queryKey: ['customer-tiers', storeId],
      queryFn: ({ signal }) =>
        http
          .get<CustomerTier[] | { tiers?: CustomerTier[] } | null>(
            apiPath`/api/store/${storeId}/customer-tiers`,
            { signal },
          )
          .then((answer) => (Array.isArray(answer) ? answer : answer?.tiers))
          .then(listOf),
    }),

  search: (storeId: WireId, q: string) =>
    queryOptions({
      queryKey: [...searchesOf(storeId), q],
      retry: false,
      queryFn: ({ signal }) =>
        http
          .get<FoundCustomer[]>(apiPath`/api/store/${storeId}/customers/search`, {
            params: { q },
            signal,
          })
          .then((found) => listOf(found).map(named).toSorted(ownFirst)),
    }),
}
