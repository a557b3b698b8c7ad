import { http } from '@/core/net/http'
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

/** What has to be known of a store's basket once it is ordered. */
interface Part {
  storeId: WireId
  storeName: string
  total: number
  lines: Pick<CartLine, 'signature' | 'quantity'>[]
  holdIds: string[]
}

/** What one press orders, in one store or in all: plain data, so that it can be sent again. */
export type Purchase = { parts: Part[] } & ({ order: OrderCreateRequest } | { bulk: BulkRequest })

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

export const orderAt = <One extends Pick<Order, 'store_id'>>(
  orders: readonly One[],
  storeId: WireId,
): One | undefined => orders.find(({ store_id }) => sameId(store_id, storeId))

/** Creates the orders, once for each `id`, and confirms their appointments. */
export async function sendPurchase(purchase: Purchase, id: string): Promise<Order[]> {
  const orders =
    'order' in purchase
      ? [await createOrder(purchase.order, id)]
      : await createBulk(purchase.bulk, id)
  await Promise.all(
    purchase.parts.map((part) => confirmAppointments(part, orderAt(orders, part.storeId))),
  )
  return orders
}
