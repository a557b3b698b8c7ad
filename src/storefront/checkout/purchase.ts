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
