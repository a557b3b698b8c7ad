import { isOutcomeUnknown, showFailure, statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pause } from '@/core/pause'
import { tabUserId } from '@/core/session/storedSession'
import type { WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { toast } from '@/ui/overlays/toast'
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
/** After five minutes a held hour is free for others, and a driver may have been found by hand. */
const LATE_TRIES = 30
const LATE_PAUSE_MS = 10_000

/** Whether a failure leaves open if the step can still work: no answer, too many calls, or an ended session. */
const mayWorkLater = (error: unknown): boolean =>
  isOutcomeUnknown(error) || [401, 429].includes(statusOf(error) ?? 0)

interface AfterOrder {
  order: Pick<Order, 'invoice_number'>
  failure: string
  /** Said when a late try succeeds, so that staff who read of the failure don't call a second driver. */
  late: string
}

/** Goes on trying in the background until the connection is back. */
async function takeLater(
  step: () => Promise<unknown>,
  { order: { invoice_number: number }, late }: AfterOrder,
): Promise<void> {
  const userId = tabUserId()
  for (let tries = 1; tries <= LATE_TRIES; tries++) {
    await pause(LATE_PAUSE_MS)
    // The back end would refuse this step to anybody who has signed in since.
    if (tabUserId() !== userId) return
    try {
      await step()
      toast.success(doneWith(late, number && `#${number}`), { duration: 10_000 })
      return
    } catch (error) {
      if (!mayWorkLater(error)) return
    }
  }
}

/**
 * Takes a step that follows a placed order. The order stands even if the step fails, so a failure is only
 * shown. After a lost connection the step is tried again: repeating it changes nothing.
 */
export async function afterOrder(step: () => Promise<unknown>, told: AfterOrder): Promise<void> {
  for (let tries = 1; ; tries++) {
    try {
      await step()
      return
    } catch (error) {
      const mayComeLater = mayWorkLater(error)
      if (tries === TRIES || !mayComeLater) {
        if (mayComeLater) void takeLater(step, told)
        return showFailure(error, told.failure)
      }
    }
    await pause(PAUSE_MS)
  }
}

/** Confirms the held hours of an order: otherwise they soon are free for others, though they are paid. */
export async function confirmAppointments(
  { storeId, holdIds }: { storeId: WireId; holdIds: string[] },
  order: Order | undefined,
): Promise<void> {
  if (holdIds.length === 0 || !order?.id) return
  const confirmation = { hold_ids: holdIds, cart_id: null, order_id: order.id }
  await afterOrder(
    () => http.post(apiPath`/api/store/${storeId}/appointments/confirm`, confirmation),
    {
      order,
      failure: 'La orden se creó, pero hubo un problema confirmando la cita. Contacta a la tienda.',
      late: 'La cita ya quedó confirmada',
    },
  )
}
