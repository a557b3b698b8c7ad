import { backendNow, timeHere } from '@/core/dates/backendClock'
import { clockInVenezuela } from '@/core/dates/venezuela'
import { http } from '@/core/net/http'
import { toCents } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import type { CartLine } from '@/store/orders/cartRecords'
import { confirmAppointments, createOrder } from '@/store/orders/orderCreation'
import type {
  BulkAnswer,
  BulkRequest,
  Order,
  OrderCreateRequest,
} from '@/store/orders/orderRecords'
import type { Basket } from './basket'
import { lastOrder } from './lastOrder'

/** What is still needed of a store's basket once it is ordered. */
export interface Part {
  storeId: WireId
  storeName: string
  total: number
  lines: Pick<CartLine, 'signature' | 'quantity'>[]
  holdIds: string[]
}

/** What one press orders, in one store or in all: plain data, so that it can be sent again. */
export type Purchase = {
  parts: Part[]
  /** When it was asked for, by this device's clock. */
  askedAt?: number
} & ({ order: OrderCreateRequest } | { bulk: BulkRequest })

export const partOf = ({ storeId, lines, total }: Basket): Part => ({
  storeId,
  storeName: lines[0]?.store_name ?? '',
  total,
  lines: lines.map(({ signature, quantity }) => ({ signature, quantity })),
  holdIds: [...new Set(lines.flatMap(({ appointment }) => appointment?.hold_id || []))],
})

/**
 * A purchase with the letters as the cart has them now: they can be corrected while its outcome isn't known.
 */
export function withAnswersOf(cart: readonly CartLine[], purchase: Purchase): Purchase {
  const answersOf = (signature: string | undefined) => {
    const answers = cart.find((line) => line.signature === signature)?.doc_forms
    return Array.isArray(answers) ? { doc_forms: answers } : {}
  }
  if ('bulk' in purchase) {
    const orders = purchase.bulk.orders.map((order) => ({
      ...order,
      items: order.items.map((item) => ({ ...item, ...answersOf(item.signature) })),
    }))
    return { ...purchase, bulk: { ...purchase.bulk, orders } }
  }
  // The order's items are the lines, in the same order.
  const lines = purchase.parts[0]?.lines
  const items = purchase.order.items.map((item, index) => ({
    ...item,
    ...answersOf(lines?.[index]?.signature),
  }))
  return { ...purchase, order: { ...purchase.order, items } }
}

/** An order as its buyer lists it. */
type Listed = Pick<Order, 'id' | 'status' | 'total_usdt' | 'created_at' | 'invoice_number'> & {
  store_name?: string
}

/** How far the clocks of a device and of the back end may differ. */
const CLOCKS_MS = 60_000

/**
 * The orders that exist already: placed by an earlier try, or on another device after this one
 * got no answer. They may have other ids, so they are found by store, total and time.
 */
export async function findPlaced({ parts, askedAt = Infinity }: Purchase) {
  const mine = await http.get<{ orders?: Listed[] } | undefined>('/api/store/order/my', {
    params: { limit: 50 },
  })
  const since = (mine?.orders ?? []).filter(
    ({ created_at }) => timeHere(created_at) > askedAt - CLOCKS_MS,
  )
  const placed = parts.flatMap(({ storeId, storeName, total }): Order[] => {
    // An equal order whose answer has come doesn't count: it may be a second lunch.
    const last = lastOrder(storeId).read()
    const earlier = last && last.at < askedAt && last.invoice_number
    const order = since.find(
      ({ store_name, total_usdt, invoice_number }) =>
        store_name === storeName &&
        toCents(total_usdt) === toCents(total) &&
        !(earlier && invoice_number === earlier),
    )
    return order ? [{ ...order, store_id: storeId } as Order] : []
  })
  return placed.length > 0 ? placed : null
}

async function createBulk(bulk: BulkRequest, id: string): Promise<Order[]> {
  const { success, orders } = await http.post<BulkAnswer>('/api/store/order/create-bulk', {
    ...bulk,
    orders: bulk.orders.map((order) => ({
      ...order,
      client_request_id: `${id}:${order.store_id}`,
    })),
  })
  return (success && orders) || []
}

export const orderAt = <One extends { store_id: WireId }>(
  orders: readonly One[],
  storeId: WireId,
): One | undefined => orders.find(({ store_id }) => sameId(store_id, storeId))

/** The address that a store delivers to; undefined for a pickup. */
export const addressIn = (purchase: Purchase, storeId: WireId): string | undefined =>
  ('order' in purchase ? purchase.order : orderAt(purchase.bulk.orders, storeId))?.delivery_info
    ?.address

export const isVisitors = (purchase: Purchase): boolean =>
  'order' in purchase && purchase.order.customer_id === null

/** Refuses to send an order again if its hour has passed: the store can't prepare it for that hour any more. */
function refusePastHour(purchase: Purchase): void {
  const hour = 'order' in purchase && purchase.order.scheduled_order.scheduled_for
  if (hour && hour < clockInVenezuela(backendNow())) {
    throw new Error('Tu pedido no había llegado, y su hora ya pasó. Elige otra.')
  }
}

/** Creates the orders, once for each `id`, and confirms their appointments. */
export async function sendPurchase(
  purchase: Purchase,
  id: string,
  mayExist: boolean,
): Promise<Order[]> {
  const placed = mayExist && !isVisitors(purchase) && (await findPlaced(purchase))
  if (placed === null) refusePastHour(purchase)
  const orders =
    placed ||
    ('order' in purchase
      ? [await createOrder(purchase.order, id)]
      : await createBulk(purchase.bulk, id))
  await Promise.all(
    purchase.parts.map((part) => confirmAppointments(part, orderAt(orders, part.storeId))),
  )
  return orders
}
