import { isOutcomeUnknown, showFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import type { Order, OrderCreateRequest, PosOrderRequest } from './orderRecords'

/** Creates an order, once for each `client_request_id`. */
export async function createOrder(
  order: OrderCreateRequest | PosOrderRequest,
  client_request_id: string,
): Promise<Order> {
  const { payment_method } = order
  const answer = await http.post<{ order: Order } | Order>('/api/store/order/create', {
    ...order,
    client_request_id,
    payment_method: { ...payment_method, meta: { ...payment_method.meta, client_request_id } },
  })
  return 'order' in answer ? answer.order : answer
}

const TRIES = 3
const PAUSE_MS = 2000

/**
 * The order stands, so a step after it that fails is only told. A line that breaks just here gets other
 * tries: nobody could take the step later, and a second time changes nothing.
 */
export async function afterOrder(step: () => Promise<unknown>, failure: string): Promise<void> {
  for (let tries = 1; ; tries++) {
    try {
      await step()
      return
    } catch (error) {
      if (tries === TRIES || !isOutcomeUnknown(error)) return showFailure(error, failure)
    }
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS))
  }
}

/** Unconfirmed, an hour that is paid would soon be free for others. */
export async function confirmAppointments(
  { storeId, holdIds }: { storeId: WireId; holdIds: string[] },
  order: Order | undefined,
): Promise<void> {
  if (holdIds.length === 0 || !order?.id) return
  const confirmation = { hold_ids: holdIds, cart_id: null, order_id: order.id }
  await afterOrder(
    () => http.post(apiPath`/api/store/${storeId}/appointments/confirm`, confirmation),
    'La orden se creó, pero hubo un problema confirmando la cita. Contacta a la tienda.',
  )
}
