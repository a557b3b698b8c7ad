import { type FetchQueryOptions, type QueryClient, queryOptions } from '@tanstack/react-query'
import { type DayRange, instantsOf, rangeOf } from '@/core/dates/dayRange'
import { apiPath, http } from '@/core/net/http'
import { readAhead } from '@/core/net/readAhead'
import { toNumber } from '@/core/numbers'
import { listOf, sameId, type WireId } from '@/core/wire'
import { moneyOfStore } from '@/store/money/storeWallet'
import { productsOf } from '@/store/products/productQueries'
import { asKept, withCorrections, withSameReferences } from './keptInPayment'
import type { Invoice, InvoiceAuditEntry, Order, OrderHistoryPage } from './orderRecords'
import { hasEnded, isCancelled } from './orderStatus'
import { salesOf, takingsOf } from './salesKey'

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

/** Orders, completed with what some back ends leave out. */
const withMissingFields = (orders: readonly Order[]): Promise<Order[]> =>
  asKept(withSameReferences(withCorrections(orders)))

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
  const rows = listOf(page?.rows)
  return { rows: await withMissingFields(rows), total: toNumber(page?.total) }
}

const ROWS_AT_ONCE = 100

/** All orders that a filter finds, read page by page. */
export async function readAllOrders(
  storeId: WireId,
  filter: Partial<OrderHistoryFilters>,
  signal?: AbortSignal,
): Promise<Order[]> {
  // Kept by id: a sale made between two reads moves a row to the next page, where it comes again.
  const orders = new Map<string, Order>()
  for (let offset = 0; ;) {
    const page = { ...filter, limit: ROWS_AT_ONCE, offset }
    const { rows, total } = await readOrderHistory(storeId, page, signal)
    for (const row of rows) orders.set(row.id, row)
    offset += rows.length
    if (rows.length === 0 || offset >= total) return [...orders.values()]
  }
}

/** Finds an order by its time of sale, on whatever page of the history it is. */
async function findOrder(
  storeId: WireId,
  { id, created_at }: Pick<Invoice, 'id' | 'created_at'>,
  signal?: AbortSignal,
): Promise<Order | null> {
  if (!created_at) return null
  const [from, to] = [-1000, 1000].map((ms) => new Date(Date.parse(created_at) + ms).toISOString())
  const orders = await readAllOrders(storeId, { from, to }, signal)
  return orders.find((order) => order.id === id) ?? null
}

async function readInvoice(
  storeId: WireId,
  invoiceNumber: WireId,
  signal?: AbortSignal,
): Promise<Invoice | null> {
  const path = apiPath`/api/store/order/${storeId}/invoice/${invoiceNumber}`
  const answer = await http.get<{ order?: Invoice } | undefined>(path, { signal, isPolled: true })
  return answer?.order ? (await asKept([answer.order]))[0]! : null
}

/** A refusal shows no toast: till and tabs only count these orders, and the lists show the failure in place. */
const activeOrdersIn = (list: string) => (storeId: WireId) =>
  queryOptions({
    queryKey: [...salesOf(storeId), list],
    queryFn: async ({ signal }) => {
      const orders = await http.get<Order[] | undefined>(
        apiPath`/api/store/order/${storeId}/orders/active`,
        { signal, __suppress403Toast: true, isPolled: true },
      )
      return withMissingFields(listOf(orders))
    },
  })

const TOLD_OF_SALES = ['payment_method', 'payment_status', 'total_bsv', 'customer_id'] as const

export const orderQueries = {
  active: activeOrdersIn('active'),
  /** The same orders, kept apart: the kitchen moves its cards before the back end has answered. */
  kitchen: activeOrdersIn('kitchen'),

  /** The invoice with this number; null when the answer holds none. */
  invoice: (storeId: WireId | undefined, invoiceNumber: string) =>
    queryOptions({
      queryKey: [...salesOf(storeId ?? ''), 'invoice', invoiceNumber],
      enabled: Boolean(storeId && invoiceNumber),
      queryFn: ({ signal }) => readInvoice(storeId!, invoiceNumber, signal),
    }),

  /** An invoice for staff, who need its payment: if the invoice lacks it, the list of orders has it. */
  sale: (storeId: WireId, invoiceNumber: number) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'sale', invoiceNumber],
      queryFn: async ({ signal }) => {
        const invoice = await readInvoice(storeId, invoiceNumber, signal)
        if (!invoice || TOLD_OF_SALES.every((field) => invoice[field] !== undefined)) return invoice
        const order = await findOrder(storeId, invoice, signal)
        if (!order) return invoice
        const { status, payment_method, payment_status, total_bsv, rates, change_fires } = order
        const money = { payment_method, payment_status, total_bsv, rates, change_fires }
        const { customer_id, scheduled_order } = order
        return { status, customer_id, scheduled_order, ...money, ...invoice }
      },
    }),

  /** The last ones, up to `limit`. */
  latest: (storeId: WireId, todayOnly: boolean, limit: number) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'latest', todayOnly, limit],
      queryFn: async ({ signal }) => {
        const page = { limit, offset: 0, ...(todayOnly && instantsOf(rangeOf('today'))) }
        return (await readOrderHistory(storeId, page, signal)).rows
      },
    }),

  history: (storeId: WireId, page: number, limit: number, filters: OrderHistoryFilters) => {
    const { from, to, status, payment_status, type, seller_id, q } = filters
    const narrowing = [from, to, status, payment_status, type, seller_id, q]
    return queryOptions({
      queryKey: [...salesOf(storeId), 'history', page, limit, ...narrowing],
      queryFn: ({ signal }) =>
        readOrderHistory(
          storeId,
          { limit, offset: page * limit, ...filters, ...instantsOf(filters), q: q.trim() },
          signal,
        ),
    })
  },

  /** One order as it is stored now. */
  current: (storeId: WireId, order: Pick<Invoice, 'id' | 'created_at'>) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'current', order.id],
      staleTime: 0,
      gcTime: 0,
      queryFn: ({ signal }) => findOrder(storeId, order, signal),
    }),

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
        return listOf(answer?.logs)
      },
    }),
}

/**
 * What to read again after an order, a payment or a void. The till's catalogue is too big for every step:
 * only sales and voids refresh it, by themselves.
 */
export const readsOfOrders = (storeId: WireId) =>
  [...readsOfSteps(storeId), takingsOf(storeId)] as const

/** What to read again after any step of an order. */
export const readsOfSteps = (storeId: WireId) =>
  [salesOf(storeId), moneyOfStore(storeId), productsOf(storeId)] as const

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

/** The sale, if it was cancelled while the connection was lost and no event could tell; else null. */
export async function readIfCancelled(
  storeId: WireId,
  invoiceNumber: number | null | undefined,
  patience: Pick<FetchQueryOptions, 'retry'> = {},
): Promise<Invoice | null> {
  if (!invoiceNumber) return null
  const query = orderQueries.sale(storeId, invoiceNumber)
  const sale = await readAhead({ ...query, staleTime: 0, ...patience })
  return sale && isCancelled(sale.status) ? sale : null
}
