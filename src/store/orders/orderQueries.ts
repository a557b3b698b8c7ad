import { type QueryClient, type QueryKey, queryOptions } from '@tanstack/react-query'
import { type DayRange, instantsOf, rangeOf } from '@/core/dates/dayRange'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { Invoice, InvoiceAuditEntry, Order, OrderHistoryPage } from './orderRecords'
import { hasEnded } from './orderStatus'

/** "" leaves a filter out. */
export interface OrderHistoryFilters extends DayRange {
  status: string
  payment_status: string
  type: string
  seller_id: string
  q: string
}

export const NO_HISTORY_FILTERS: OrderHistoryFilters = {
  from: '',
  to: '',
  status: '',
  payment_status: '',
  type: '',
  seller_id: '',
  q: '',
}

/** One page of a store's orders, newest first; `from` and `to` are instants here. */
export async function readOrderHistory(
  storeId: WireId,
  params: { limit: number; offset: number } & Partial<OrderHistoryFilters>,
  signal?: AbortSignal,
): Promise<OrderHistoryPage> {
  const page = await http.get<Partial<OrderHistoryPage> | undefined>(
    apiPath`/api/store/order/${storeId}/orders/history`,
    { params: Object.fromEntries(Object.entries(params).filter(([, is]) => is !== '')), signal },
  )
  return { rows: Array.isArray(page?.rows) ? page.rows : [], total: toNumber(page?.total) }
}

const ROWS_AT_ONCE = 100

/** Every order that a filter finds, however many pages they fill. */
export async function readAllOrders(
  storeId: WireId,
  filter: Partial<OrderHistoryFilters>,
  signal?: AbortSignal,
): Promise<Order[]> {
  // By id: a sale made between two pages pushes a row from the one into the other.
  const orders = new Map<string, Order>()
  for (let offset = 0; ;) {
    const page = { ...filter, limit: ROWS_AT_ONCE, offset }
    const { rows, total } = await readOrderHistory(storeId, page, signal)
    for (const row of rows) orders.set(row.id, row)
    offset += rows.length
    if (rows.length === 0 || offset >= total) return [...orders.values()]
  }
}

const activeOrdersUnder =
  (name: string, __suppress403Toast = false) =>
  (storeId: WireId) =>
    queryOptions({
      queryKey: [name, storeId],
      queryFn: async ({ signal }) => {
        const orders = await http.get<Order[] | undefined>(
          apiPath`/api/store/order/${storeId}/orders/active`,
          { signal, __suppress403Toast },
        )
        return Array.isArray(orders) ? orders : []
      },
    })

/** The invoice with this number of a store; null when the answer holds none. */
const invoiceUnder = (name: string) => (storeId: WireId | undefined, invoiceNumber: string) =>
  queryOptions({
    queryKey: [name, storeId, invoiceNumber],
    enabled: Boolean(storeId && invoiceNumber),
    queryFn: async ({ signal }) => {
      const path = apiPath`/api/store/order/${storeId!}/invoice/${invoiceNumber}`
      return (await http.get<{ order?: Invoice } | undefined>(path, { signal }))?.order ?? null
    },
  })

export const orderQueries = {
  active: activeOrdersUnder('store-active-orders'),
  /** The same orders in a list of the kitchen's own, which moves cards ahead of the back end. */
  kitchen: activeOrdersUnder('kds-orders', true),
  activeAtTill: activeOrdersUnder('pos-active-orders'),

  publicInvoice: invoiceUnder('storefront-invoice'),
  invoiceAtTill: invoiceUnder('pos-invoice-detail'),
  latestAtTill: (storeId: WireId, todayOnly: boolean) =>
    queryOptions({
      queryKey: ['pos-invoice-history', storeId, todayOnly],
      queryFn: async ({ signal }) => {
        const page = { limit: 50, offset: 0, ...(todayOnly && instantsOf(rangeOf('today'))) }
        return (await readOrderHistory(storeId, page, signal)).rows
      },
    }),

  history: (storeId: WireId, page: number, limit: number, filters: OrderHistoryFilters) => {
    const { from, to, status, payment_status, type, seller_id, q } = filters
    const narrowing = [from, to, status, payment_status, type, seller_id, q]
    return queryOptions({
      queryKey: ['store-orders-history', storeId, page, limit, ...narrowing],
      queryFn: ({ signal }) =>
        readOrderHistory(
          storeId,
          { limit, offset: page * limit, ...filters, ...instantsOf(filters), q: q.trim() },
          signal,
        ),
    })
  },

  audit: (orderId: WireId) =>
    queryOptions({
      queryKey: ['store-order-audit', orderId],
      staleTime: 0,
      gcTime: 0,
      retry: false,
      queryFn: async ({ signal }) => {
        const answer = await http.get<{ logs?: InvoiceAuditEntry[] } | undefined>(
          apiPath`/api/store/order/${orderId}/audit`,
          { signal },
        )
        return Array.isArray(answer?.logs) ? answer.logs : []
      },
    }),
}

/** The reads of the reports and the day close. They are refreshed together, or they would disagree. */
export const REPORT_READS = [
  'store-reports-kpi',
  'store-reports-overview',
  'store-reports-by-seller',
  'store-reports-by-product',
  'store-reports-by-hour',
  'store-reports-economy-summary',
  'store-reports-day-close-kpi',
  'store-orders-day-close',
  'store-cash-session-detail-dashboard',
]

export const INVOICE_DESK_READS = ['pos-active-orders', 'pos-invoice-history', 'pos-invoice-detail']

/** Every read that shows or sums a store's orders: what a step, a void or an edit refreshes. */
export const readsOfOrders = (storeId: WireId): [QueryKey, ...QueryKey[]] => [
  ['store-active-orders', storeId],
  ['store-orders-history', storeId],
  ...[...REPORT_READS, ...INVOICE_DESK_READS].map((name) => [name, storeId]),
  ['store-economy-summary', storeId],
  ['store-cash-status', storeId],
  ['seller-commissions', storeId],
  ['seller-clients', storeId],
]

/** Shows a change in the desk's and the kitchen's lists before they are read again. */
export function patchCachedOrder(
  queryClient: QueryClient,
  storeId: WireId,
  orderId: WireId,
  changes: Partial<Order>,
): void {
  const patch = { ...changes, updated_at: new Date().toISOString() }
  for (const { queryKey } of [orderQueries.active(storeId), orderQueries.kitchen(storeId)]) {
    queryClient.setQueryData(queryKey, (orders) =>
      orders?.flatMap((order) => {
        if (!sameId(order.id, orderId)) return order
        return hasEnded(patch.status) ? [] : { ...order, ...patch }
      }),
    )
  }
}
