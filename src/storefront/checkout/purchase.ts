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

/** What has to be known of a store's basket once it is ordered. */
interface Part {
  storeId: WireId
  storeName: string
  total: number
  lines: Pick<CartLine, 'signature' | 'quantity'>[]
  holdIds: string[]
}

/** What one press orders, in one store or in all: plain data, so that it can be sent again. */
export type Purchase = {
  parts: Part[]
  /** By this device's clock. */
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
 * A purchase with its letters as the cart has them now: they may be corrected while nobody knows
 * whether it arrived.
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
  // Its items are its lines, in the same order.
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

/** By so much the clocks of a device and the back end may differ. */
const CLOCKS_MS = 60_000

/**
 * What an earlier sending has placed, or its buyer on another device after they got no answer here: that order
 * has another id, and would be placed again. Nor does every back end know those of several stores by their ids.
 */
export async function findPlaced({ parts, askedAt = Infinity }: Purchase) {
  const mine = await http.get<{ orders?: Listed[] } | undefined>('/api/store/order/my', {
    params: { limit: 50 },
  })
  const since = (mine?.orders ?? []).filter(
    ({ created_at }) => timeHere(created_at) > askedAt - CLOCKS_MS,
  )
  const placed = parts.flatMap(({ storeId, storeName, total }): Order[] => {
    // A second lunch right after the first, whose answer had come.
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

/** Where a store brings its order; none for one that is picked up. */
export const addressIn = (purchase: Purchase, storeId: WireId): string | undefined =>
  ('order' in purchase ? purchase.order : orderAt(purchase.bulk.orders, storeId))?.delivery_info
    ?.address

export const isVisitors = (purchase: Purchase): boolean =>
  'order' in purchase && purchase.order.customer_id === null

/** It never arrived, and is confirmed again too late: its store would read an hour at which nobody came. */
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
