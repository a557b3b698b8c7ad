import type { Request } from 'express'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'
import { buyerOf, isSale } from '@/store/orders/orderStatus'
import type { Backend } from '../server/backend.ts'
import { cents, sumOf } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { endOf, startOf } from '../server/storeDays.ts'
import type { World } from '../server/world.ts'
import { awaitsDriver } from '../transport/callDrivers.ts'
import { countedAs, passesMoneyOn } from './corrections.ts'
import { enteredFor } from './enteredLines.ts'
import { ordersWithReferenceOf } from './sharedReference.ts'
import type { StoredOrder } from './storedOrder.ts'

export const orderIn = ({ orders }: World, orderId: unknown): StoredOrder =>
  orders.find(({ id }) => id === orderId) ?? refuse(404, 'Pedido no encontrado')

/**
 * Lets only an order's buyer, its payer and the store's staff read it. A guest's order is open to
 * all with its link.
 */
export function checkReader(backend: Backend, req: Request, order: StoredOrder): void {
  const reader = backend.visitorOf(req)
  const { user_id, amount = 0 } = order.fires_paid ?? {}
  const payerId = amount > 0 ? user_id : undefined
  if (!order.customer_id || (reader && [order.customer_id, payerId].includes(reader.id))) return
  if (!reader) refuse(401, 'Inicia sesión para ver este pedido')
  if (!backend.worksAt(reader, order.store_id)) refuse(403, 'Este pedido es de otra persona')
}

interface Period {
  from?: string | null
  to?: string | null
}

/** A store's orders between two instants or days, both included, newest first. */
export function ordersOf(
  { orders }: World,
  storeId: WireId,
  { from, to }: Period = {},
  momentOf = ({ created_at }: StoredOrder) => created_at,
): StoredOrder[] {
  const start = from ? startOf(from) : ''
  const end = to ? endOf(to) : '~'
  return orders
    .filter(
      (one) => sameId(one.store_id, storeId) && momentOf(one) >= start && momentOf(one) <= end,
    )
    .toReversed()
    .toSorted((a, b) => Number(momentOf(a) < momentOf(b)) - Number(momentOf(a) > momentOf(b)))
}

const countedAt = ({ paid_at, created_at }: StoredOrder) => paid_at ?? created_at

/**
 * The orders that count in a shift. A sale counts in the shift that took its money, and a refund in
 * the shift that gave it back: a void never changes a closing that was already printed.
 */
export function ordersInShift(
  world: World,
  storeId: WireId,
  { from, to }: { from: string; to?: string | null },
) {
  const start = startOf(from)
  const end = to ? endOf(to) : '~'
  const isPaid = ({ payment_status }: StoredOrder) => payment_status === 'paid'
  const isCounted = (order: StoredOrder) => isPaid(order) || order.parts !== undefined
  const taken = ordersOf(world, storeId, { from, to }, countedAt).map((order) =>
    isCounted(order) && (order.undone_at ?? '') > end
      ? { ...order, status: 'completed' as const }
      : order,
  )
  const returned = ordersOf(world, storeId, { from, to }, ({ undone_at = '' }) => undone_at).filter(
    (order) => isPaid(order) && countedAt(order) < start,
  )
  const sales = taken.filter(isSale)
  const isIn = (at = '') => at >= start && at <= end
  // An order's part payments end once its whole sum is counted, or once they were given back: they
  // are taken off here.
  const inParts = world.orders.filter((one) => one.parts && sameId(one.store_id, storeId))
  const parts = inParts.flatMap(({ id, parts: all = [], undone_at }) => {
    const has = (orders: StoredOrder[]) => orders.some((one) => one.id === id)
    const isSettled = has(sales) || (isIn(undone_at) && !has(returned))
    const came = all.filter(({ at }) => isIn(at))
    return [
      ...came.map(({ paid }) => ({ paid, sign: 1 })),
      ...(isSettled ? all : []).map(({ paid }) => ({ paid, sign: -1 })),
    ]
  })
  return { orders: [...taken, ...returned], sales, returned, parts }
}

export const totalOf = (orders: readonly Order[]) => sumOf(orders, ({ total_usdt }) => total_usdt)

export const bolivarsOf = (orders: readonly StoredOrder[]) =>
  sumOf(orders, (order) => toNumber(order.total_bsv) || cents(order.total_usdt * order.rates.bs))

/** Rounded for each sale, so that the sum is the same however the sales are grouped. */
export const commissionOn = (sales: readonly StoredOrder[]) =>
  sumOf(sales, (sale) => cents((sale.total_usdt * sale.commission_percentage) / 100))

/**
 * The buyer's name in a store's lists: the phone, where the account only has a name that was made
 * up for it.
 */
export const calledBy = ({ invoice }: Pick<StoredOrder, 'invoice'>): string | undefined =>
  buyerOf(invoice) || undefined

/** The buyer's name and phone, or their e-mail where they have given no phone. */
export function contactOf(order: StoredOrder): string {
  const { phone, email } = order.invoice.customer ?? {}
  return [...new Set([calledBy(order), phone || email])].filter(Boolean).join(' · ')
}

/** An order as a row of a list, with its customer, seller and delivery as fields of its own. */
export function toListed(world: World, order: StoredOrder): Order {
  const { orderBills } = world
  const {
    invoice,
    audit: _audit,
    parts: _parts,
    bolivars: _bolivars,
    change_fires_due: _due,
    fires_paid: _paid,
    kept_by_staff: _kept,
    staff_percentages: _percentages,
    staff_shares: _shares,
    served_by: _attendants,
    ended_by: _ender,
    is_desk_reminded: _reminded,
    is_doubt_told: _doubt,
    takes_over: _taken,
    commission_percentage: _share,
    is_corrected,
    ...listed
  } = order
  const bill = orderBills.find(({ order_id }) => order_id === order.id)
  return {
    ...listed,
    // Only corrected orders are looked up: the search goes through all orders, and lists have
    // thousands of rows.
    corrected_by: is_corrected ? countedAs(world, order) : undefined,
    // The correction holds the money that had come when it was made. An order paid in full after
    // that gives its money back.
    money_passed_on:
      (is_corrected && order.payment_status !== 'paid' && passesMoneyOn(world, order)) || undefined,
    same_reference: ordersWithReferenceOf(world, order),
    items: order.items.map((item) => ({
      ...item,
      name: item.product_name,
      ...enteredFor(world, order, item),
    })),
    // Until a driver takes the order, the store reads that it waits for one.
    transport_status: order.transport_status ?? (awaitsDriver(world, order) ? 'open' : undefined),
    table_number: invoice.table_number,
    customer_name: calledBy(order),
    customer_ci: invoice.customer?.ci,
    seller_display_name: invoice.seller?.name,
    seller_username: invoice.seller?.username,
    delivery_info: invoice.delivery_info,
    delivery_address: invoice.delivery_info?.address,
    pickup_photo_url: invoice.pickup_photo_url,
    delivery_photo_url: invoice.delivery_photo_url,
    ...(bill && {
      qr_session_id: bill.id,
      qr_expires_at: new Date(bill.expires_at).toISOString(),
      total_fires: bill.total_fires,
    }),
  }
}
