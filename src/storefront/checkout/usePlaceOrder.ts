/*
 * Sends a storefront checkout as an order and settles its kept attempt by the outcome. The request
 * id comes from that attempt, the order is posted under it, and held appointments are confirmed
 * afterwards. Success ends the attempt and takes the ordered lines out of the cart. A known
 * failure marks it refused, while an unknown outcome leaves it open, so the same contents sent
 * again within the hour go out under the same id.
 */
import { useNavigate } from 'react-router'
import { toast } from '@/ui/toast'
import { isOutcomeUnknown, showFailure } from '@/core/failures'
import { apiPath, http } from '@/core/http'
import { paths } from '@/core/paths'
import { useAuth } from '@/core/session'
import { useWrite } from '@/core/useWrite'
import { BALANCE_READS } from '@/wallet/queries'
import { useCart } from '../CartProvider'
import type { Order } from '@/store/orderRecords'
import type { CartLine } from '@/store/cartRecords'
import { withoutOrdered } from './basket'
import { type Checkout, toOrderRequest } from './orderRequest'
import {
  checkoutKey,
  endAttempt,
  leaveAttempt,
  markRefused,
  orderContents,
  requestIdFor,
} from './requestId'

const INVOICE_OFFER_MS = 8000

/** The order stands, so a slot that can't be confirmed is only told. */
async function confirmAppointments(order: Order, items: readonly CartLine[]): Promise<void> {
  // Lines without a hold add nothing, and a shared hold is sent once: holds 7, 7 and none give
  // [7].
  const hold_ids = [...new Set(items.flatMap(({ appointment }) => appointment?.hold_id || []))]
  if (hold_ids.length === 0) return
  try {
    await http.post(apiPath`/api/store/${order.store_id}/appointments/confirm`, {
      hold_ids,
      cart_id: null,
      order_id: order.id,
    })
  } catch (error) {
    // Rethrowing here would fail the whole send: the attempt would not be ended and the cart would
    // keep goods that are already ordered.
    showFailure(
      error,
      'La orden se creó, pero hubo un problema confirmando la cita. Contacta a la tienda.',
    )
  }
}

/** Sends a checkout, which makes one order however often it is sent. */
export function usePlaceOrder({ onPlaced }: { onPlaced: () => void }) {
  const navigate = useNavigate()
  const { refreshUser } = useAuth()
  const { setCart } = useCart()

  const keyOf = ({ store, customerId }: Checkout) => checkoutKey(customerId, store.id)
  const { run, isRunning, error } = useWrite({
    send: async (checkout: Checkout) => {
      const { items } = checkout.basket
      const contents = orderContents(items, checkout.delivery.address)
      // The attempt is written before the request leaves, so a reload while waiting still finds
      // its id.
      const request = toOrderRequest(checkout, requestIdFor(keyOf(checkout), contents))
      const answer = await http.post<{ order: Order } | Order>('/api/store/order/create', request)
      const order = 'order' in answer ? answer.order : answer
      await confirmAppointments(order, items)
      return order
    },
    refreshes: [...BALANCE_READS, ['store-catalogue']],
    failure: 'Error al crear orden',
    onSuccess: (order, checkout) => {
      const { store, basket, customerId } = checkout
      // Without this, ordering the same goods again within the hour would reuse the id of the
      // order just placed.
      endAttempt(keyOf(checkout))
      setCart((lines) => withoutOrdered(lines, basket.lines))
      onPlaced()
      toast.success('Orden creada exitosamente', {
        duration: INVOICE_OFFER_MS,
        action: {
          label: 'Ver factura',
          onClick: () => void navigate(paths.invoice(store.slug, order.invoice_number)),
        },
      })
      if (customerId) void refreshUser()
    },
    onFailure: (failure, checkout) => {
      if (!isOutcomeUnknown(failure)) markRefused(keyOf(checkout))
    },
  })

  return {
    place: run,
    isPlacing: isRunning,
    /** The order may exist all the same: only the answer got lost. */
    isUnanswered: !isRunning && isOutcomeUnknown(error),
    leave: (checkout: Checkout) => leaveAttempt(keyOf(checkout)),
  }
}
