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
/** By then the hour is free for others, or somebody has found a driver. */
const LATE_TRIES = 30
const LATE_PAUSE_MS = 10_000

/** No answer, or one that tells nothing about the step: too many calls, or a session that has just ended. */
const mayWorkLater = (error: unknown): boolean =>
  isOutcomeUnknown(error) || [401, 429].includes(statusOf(error) ?? 0)

interface AfterOrder {
  order: Pick<Order, 'invoice_number'>
  failure: string
  /** For who has read that it failed: they would call a driver of their own, and pay two. */
  late: string
}

/** Nobody waits for it any more: it is taken as soon as the line is back. */
async function takeLater(
  step: () => Promise<unknown>,
  { order: { invoice_number: number }, late }: AfterOrder,
): Promise<void> {
  const userId = tabUserId()
  for (let tries = 1; tries <= LATE_TRIES; tries++) {
    await pause(LATE_PAUSE_MS)
    // Whoever signs in after them would be refused it, and read so.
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
 * The order stands, so a step after it that fails is only told. A line that breaks just here gets other
 * tries: nobody else would take the step, and a second time changes nothing.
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

/** Unconfirmed, an hour that is paid would soon be free for others. */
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
