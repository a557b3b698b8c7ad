/*
 * Turns a basket and what its buyer entered into the request that creates the order.
 * toOrderRequest settles the schedule and the change first, since both the kept payment method and
 * the request itself take them. The payment and the delivery are built from the same checkout.
 */
import { inPayment } from '@/store/money/tender'
import { keepInPayment } from '@/store/orders/keptInPayment'
import { toOrderCreateItem } from '@/store/orders/orderItems'
import type { OrderCreateRequest, OrderPayment } from '@/store/orders/orderRecords'
import type { Store } from '@/store/records'
import type { Basket } from './basket'
import { deliveryInfoOf } from './deliveryPlace'
import type { OrderDetails } from './orderDetails'
import type { Payment } from './usePayment'

/** Everything that makes up one order. */
export interface Checkout {
  store: Store
  basket: Basket
  payment: Pick<Payment, 'data' | 'figures' | 'rates'>
  details: OrderDetails
  /** Null for a visitor. */
  customerId: string | null
}

function toPayment({ basket, payment: { data, figures } }: Checkout): OrderPayment {
  // Only the first item with an ogt passes on its claim_id. Without one the field is undefined,
  // which JSON leaves out.
  const offer = basket.items.find(({ extra }) => extra?.ogt)?.extra?.ogt
  return {
    source: 'storefront',
    ...inPayment(figures.amounts),
    meta: {
      proof_cash_bill_image_base64: data.cashProof?.base64 ?? null,
      transfer_reference: data.transferReference.trim() || null,
      usdt_tron_hash: data.usdtTronHash.trim() || null,
    },
    ogt_claim_id: offer?.claim_id,
  }
}

function toDeliveryInfo({
  basket,
  details,
  customerId,
}: Checkout): OrderCreateRequest['delivery_info'] {
  const guest = {
    name: details.name.trim() || null,
    phone: details.phone.trim() || null,
    email: details.email.trim() || null,
  }
  const place = deliveryInfoOf(basket.place)
  if (customerId) return place
  // Spreading the missing place of a pickup adds nothing, so a visitor's name and phone still go
  // out.
  return { guest, ...place }
}

export function toOrderRequest(checkout: Checkout): OrderCreateRequest {
  const { store, basket, payment, details, customerId } = checkout
  const { figures, rates } = payment
  // A visitor gets no change in Fires, even if it was chosen. With 2 dollars of change at 10 Fires
  // each, change_fires is 20.
  const takesChange = payment.data.givesChangeInFires && figures.change > 0 && customerId !== null
  // An empty scheduledFor goes out as not scheduled, just like null, so detailsRefusal has to stop
  // it before this.
  const asked: Pick<OrderCreateRequest, 'scheduled_order' | 'change_to_fires'> = {
    scheduled_order: details.scheduledFor
      ? { enabled: true, scheduled_for: details.scheduledFor }
      : { enabled: false },
    change_to_fires: takesChange
      ? {
          enabled: true,
          change_usdt: figures.change,
          change_fires: figures.change * rates.fires,
        }
      : { enabled: false },
  }
  return {
    store_id: store.id,
    items: basket.items.map(toOrderCreateItem),
    type: deliveryInfoOf(basket.place) ? 'delivery' : 'pickup',
    payment_method: keepInPayment(toPayment(checkout), asked),
    currency_snapshot: rates,
    customer_id: customerId,
    delivery_info: toDeliveryInfo(checkout),
    ...asked,
  }
}
