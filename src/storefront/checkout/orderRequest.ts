import { getBackendErrorMessage } from '@/core/failures'
import type { Store } from '@/store/records'
import type { OrderCreateItem, OrderCreateRequest, OrderPayment } from '@/store/orderRecords'
import type { CartLine } from '@/store/cartRecords'
import type { Basket } from './basket'
import type { OrderDetails } from './orderDetails'
import type { Delivery } from './useDelivery'
import type { Payment } from './usePayment'

/** Everything that makes up one order. */
export interface Checkout {
  store: Store
  basket: Basket
  delivery: Pick<Delivery, 'address' | 'coords' | 'quote'>
  payment: Pick<Payment, 'data' | 'figures' | 'rates'>
  details: OrderDetails
  /** None for a visitor. */
  customerId: string | null
}

/** Why the cart can't be ordered and paid as it stands; null when it can. */
export function orderRefusal({
  basket,
  delivery: { quote },
  payment: { figures },
}: Pick<Checkout, 'basket' | 'delivery' | 'payment'>): string | null {
  if (basket.lines.length === 0) return 'No hay productos de esta tienda en el carrito'
  if (quote.state === 'asking') return 'Calculando el costo del delivery. Espera un momento.'
  if (quote.state === 'failed') {
    return getBackendErrorMessage(quote.error, 'No se pudo cotizar el delivery')
  }
  return figures.isComplete ? null : 'Falta completar el pago'
}

const toItem = (line: CartLine): OrderCreateItem => {
  const { appointment, extra, quantity } = line
  const trip = extra?.travel_booking
  return {
    product_id: line.product.id,
    quantity,
    modifiers: line.modifiers,
    doc_forms: Array.isArray(line.doc_forms) ? line.doc_forms : [],
    cv_builder_id: extra?.cv_builder_id ?? null,
    // The cart may have given up a seat since the passengers were named.
    travel_booking: trip && {
      ...trip,
      seats: quantity,
      passengers: trip.passengers.slice(0, quantity),
    },
    appointment: appointment?.hold_id
      ? {
          hold_id: appointment.hold_id,
          staff_id: appointment.staff_id ?? null,
          start_at: appointment.start_at ?? null,
          end_at: appointment.end_at ?? null,
        }
      : undefined,
  }
}

function toPayment(
  { basket, payment: { data, figures } }: Checkout,
  client_request_id: string,
): OrderPayment {
  const offer = basket.items.find(({ extra }) => extra?.ogt)?.extra?.ogt
  const { amounts } = figures
  return {
    source: 'storefront',
    ...amounts,
    bs: amounts.bs_cash + amounts.bs_pos + amounts.bs_transfer,
    meta: {
      proof_cash_bill_image_base64: data.cashProof?.base64 ?? null,
      transfer_reference: data.transferReference.trim() || null,
      usdt_tron_hash: data.usdtTronHash.trim() || null,
      client_request_id,
    },
    ogt_claim_id: offer?.claim_id,
  }
}

function toDeliveryInfo({
  delivery,
  details,
  customerId,
}: Checkout): OrderCreateRequest['delivery_info'] {
  const guest = {
    name: details.name.trim() || null,
    phone: details.phone.trim() || null,
    email: details.email.trim() || null,
  }
  const place = delivery.address.trim()
    ? { address: delivery.address, coords: delivery.coords ?? undefined }
    : null
  if (customerId) return place
  return { guest, ...place }
}

export function toOrderRequest(checkout: Checkout, client_request_id: string): OrderCreateRequest {
  const { store, basket, delivery, payment, details, customerId } = checkout
  const { figures, rates } = payment
  const takesChange = payment.data.givesChangeInFires && figures.change > 0 && customerId !== null
  return {
    store_id: store.id,
    items: basket.items.map(toItem),
    type: delivery.address.trim() ? 'delivery' : 'pickup',
    payment_method: toPayment(checkout, client_request_id),
    currency_snapshot: rates,
    customer_id: customerId,
    delivery_info: toDeliveryInfo(checkout),
    scheduled_order: details.scheduledFor
      ? { enabled: true, scheduled_for: details.scheduledFor }
      : { enabled: false },
    client_request_id,
    change_to_fires: takesChange
      ? {
          enabled: true,
          change_usdt: figures.change,
          change_fires: figures.change * rates.fires,
        }
      : { enabled: false },
  }
}
