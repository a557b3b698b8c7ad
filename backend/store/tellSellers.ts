import { formatInvoiceNumber, formatUsd } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { awaitsAcceptance, awaitsDeliveryCheck } from '@/store/orders/orderStatus'
import { paymentsDue } from '@/store/orders/paymentsDue'
import { hourWith } from '@/store/orders/schedule'
import { neighbourOf } from '../market/garageSeed.ts'
import type { BackendCore } from '../server/backend.ts'
import { DAY_MS, storeMomentOf } from '../server/storeDays.ts'
import { atTheDeskOf, ofStore } from '../server/stores.ts'
import { deliver, UNTIL_READ } from '../shell/inbox.ts'
import { hoursOf, type StoredAppointment, staffNameOf } from '../storefront/bookings.ts'
import { deliveryOf } from '../transport/state.ts'
import { tellOfArrival } from '../transport/tellOfTrips.ts'
import { itemName } from './itemName.ts'
import { calledBy } from './sales.ts'
import { dueAt, isAtTheTill, type StoredOrder } from './storedOrder.ts'
import { tellDesk } from './tellDesk.ts'

/**
 * Tells the sellers of a new order. The message holds all that is needed to hand the goods over: a
 * neighbour with a garage sale has no order desk.
 */
export function tellSellers(
  backend: BackendCore,
  order: StoredOrder,
  hours: readonly StoredAppointment[],
  /** People at the desk who know of it already. */
  except = [order.seller_id],
): void {
  const { world } = backend
  // Sales at the counter need no message. Orders that a field seller takes down wait at the desk
  // like any other.
  if (isAtTheTill(order.payment_method)) return
  const neighbour = neighbourOf(world, { id: order.store_id })
  const { customer, delivery_info, store_name } = order.invoice
  const buyer = new Set([calledBy(order) ?? 'Un vecino', customer?.phone, customer?.email])
  const methods = PAYMENT_METHODS.filter(({ id }) => toNumber(order.payment_method[id]) > 0)
  const scheduledFor = dueAt(order)
  const content = [
    ...order.items.map((item) => `• ${item.quantity} × ${itemName(item)}`),
    ...hours.map(
      ({ start_at, staff_id }) =>
        `Cita: ${hourWith(storeMomentOf(start_at), staffNameOf(world, order.store_id, staff_id))}`,
    ),
    `Total: ${formatUsd(order.total_usdt)}`,
    methods.length > 0 && `Forma de pago: ${methods.map(({ label }) => label).join(' + ')}`,
    ...paymentsDue(order).map(({ text }) => text),
    `Compra: ${[...buyer].filter(Boolean).join(' · ')}`,
    delivery_info?.address && `Entregar en: ${delivery_info.address}`,
    // With the date, as the message may be read tomorrow.
    scheduledFor && `Programado: ${storeMomentOf(scheduledFor)}`,
    !neighbour && 'Acéptalo en «Pedidos», en el panel de tu tienda.',
  ]
  if (!neighbour) {
    const news = {
      title: `Nuevo pedido #${formatInvoiceNumber(order.invoice_number)} en ${store_name}`,
      content,
      message_type: 'pedido nuevo',
      waiting: order.id,
      sayFor: UNTIL_READ,
      metadata: { invoice_number: order.invoice_number },
    }
    return tellDesk(backend, order.store_id, news, except)
  }
  // The product's name tells several sales of one evening apart.
  const sold = order.items[0]?.product_name ?? ''
  const more = order.items.length > 1 ? ` y ${order.items.length - 1} más` : ''
  deliver(backend, neighbour.id, {
    title: `Vendiste en tu venta de garaje: ${sold}${more}`,
    content,
    category: 'commerce',
    message_type: 'venta a un vecino',
    metadata: { url: paths.myPosts },
  })
}

/**
 * Sends somebody who is new at a store's desk the messages about all that waits there: orders to
 * accept, and deliveries to confirm so that their drivers are paid.
 */
export function tellOfWaiting(backend: BackendCore, storeId: WireId, userId: string): void {
  const { world } = backend
  const others = atTheDeskOf(world, storeId).filter((id) => id !== userId)
  const isKnown = (id: string) =>
    world.inboxMessages.some(({ waiting, user_id }) => waiting === id && user_id === userId)
  // Older orders are left out: some stores never press "accept", and their desk has long stopped
  // reading of them.
  const lastWeek = Date.now() - 7 * DAY_MS
  for (const order of ofStore(world.orders, storeId)) {
    const hours = hoursOf(world, order)
    const time = dueAt(order) ?? hours[0]?.start_at ?? order.created_at
    if (Date.parse(time) <= lastWeek) continue
    if (awaitsAcceptance(order) && !isKnown(order.id)) tellSellers(backend, order, hours, others)
    const ride = awaitsDeliveryCheck(order) && deliveryOf(world, order.id)
    if (ride && !isKnown(ride.id)) tellOfArrival(backend, ride, others)
  }
}
