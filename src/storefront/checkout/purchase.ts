import { showFailure } from '@/core/failures'
import { apiPath, http } from '@/core/http'
import { sameId, type WireId } from '@/core/wire'
import type { CartLine } from '@/store/cartRecords'
import type { BulkAnswer, BulkRequest, Order, OrderCreateRequest } from '@/store/orderRecords'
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

async function createOrder(order: OrderCreateRequest, client_request_id: string): Promise<Order[]> {
  const { payment_method } = order
  const answer = await http.post<{ order: Order } | Order>('/api/store/order/create', {
    ...order,
    client_request_id,
    payment_method: { ...payment_method, meta: { ...payment_method.meta, client_request_id } },
  })
  return ['order' in answer ? answer.order : answer]
}

async function createBulk(bulk: BulkRequest, id: string): Promise<Order[]> {
  const { success, orders = [] } = await http.post<BulkAnswer>('/api/store/order/create-bulk', {
    ...bulk,
    orders: bulk.orders.map((order) => ({
      ...order,
      client_request_id: `${id}:${order.store_id}`,
    })),
  })
  return success ? orders : []
}

/** The order stands, so a slot that can't be confirmed is only told. */
async function confirmAppointments({ storeId, holdIds }: Part, order: Order | undefined) {
  if (holdIds.length === 0 || !order) return
  try {
    await http.post(apiPath`/api/store/${storeId}/appointments/confirm`, {
      hold_ids: holdIds,
      cart_id: null,
      order_id: order.id,
    })
  } catch (error) {
    showFailure(
      error,
      'La orden se creó, pero hubo un problema confirmando la cita. Contacta a la tienda.',
    )
  }
}

export const orderAt = (orders: readonly Order[], storeId: WireId): Order | undefined =>
  orders.find(({ store_id }) => sameId(store_id, storeId))

/** Creates the orders, once for each `id`, and confirms their appointments. */
export async function sendPurchase(purchase: Purchase, id: string): Promise<Order[]> {
  const orders = await ('order' in purchase
    ? createOrder(purchase.order, id)
    : createBulk(purchase.bulk, id))
  await Promise.all(
    purchase.parts.map((part) => confirmAppointments(part, orderAt(orders, part.storeId))),
  )
  return orders
}
