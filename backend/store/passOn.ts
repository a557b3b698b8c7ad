import { sameId, type WireId } from '@/core/wire'
import type { Passenger } from '@/store/orders/cartRecords'
import type { OrderItem, OrderStatus } from '@/store/orders/orderRecords'
import { owedOnReceipt } from '@/store/orders/paymentsDue'
import { printCvs, sellCvs } from '../documents/cvs.ts'
import { documentFilesOf } from '../documents/documents.ts'
import type { Backend } from '../server/backend.ts'
import { sumOf } from '../server/money.ts'
import type { StoredUser, World } from '../server/world.ts'
import { hoursOf } from '../storefront/bookings.ts'
import { passOnDelivery } from '../transport/trips.ts'
import { replacementOf } from './corrections.ts'
import { goodsOf, linesBefore, ownFormsOf } from './enteredLines.ts'
import { sendPaidPapers, sendPapers } from './receiveMoney.ts'
import type { StoredOrder } from './storedOrder.ts'
import { giveShareTo } from './storeMoney.ts'

/**
 * Passes a cancelled order's letters, CVs, travellers, seller, cooking and driver on to the order
 * that replaces it. False where no driver goes on to bring that.
 */
export function passOn(backend: Backend, order: StoredOrder, by: StoredUser): boolean {
  const { world } = backend
  const next = replacementOf(world, order)
  if (!next) return false
  passOnEntered(world, order, next)
  passOnCvs(world, order, next)
  if (next.payment_status === 'paid') {
    // The buyer's inbox still leads to the documents with the mistake, or to none.
    if (order.payment_status === 'unpaid') sendPaidPapers(backend, next)
    else {
      const mended = documentFilesOf(world, next.id)
      sendPapers(backend, next, mended, 'Tu documento corregido está listo')
    }
  }
  passOnSeller(world, order, next)
  passOnBegun(world, order, next)
  passOnCooking(order, next)
  return passOnDelivery(backend, order, next, by)
}

/**
 * Moves what the buyer has entered to the correction, as the till can't ask for it again. A letter
 * that was paid stays with the old order, where its buyer finds it.
 */
function passOnEntered(world: World, order: StoredOrder, next: StoredOrder): void {
  const { items } = next
  // Where the till has named the travellers itself, that list counts: somebody missing from it no
  // longer travels.
  const isTold = items.some(({ travel_booking }) => travel_booking?.passengers.length)
  const hasSeat = (traveller: Passenger) =>
    items.some(({ travel_booking }) => travel_booking?.passengers.includes(traveller))
  const waiting = items.map((item) =>
    order.payment_status === 'paid' || ownFormsOf(world, item).length > 0
      ? []
      : linesBefore(world, order, next, item),
  )

  for (const [index, item] of items.entries()) {
    for (const document of waiting[index]!.flatMap((line) => ownFormsOf(world, line))) {
      Object.assign(document, { order_id: next.id, order_item_id: item.id })
    }
    const booking = item.travel_booking
    if (booking && !isTold) {
      const travellers = order.items
        .filter(({ product_id }) => sameId(product_id, item.product_id))
        .flatMap(({ travel_booking }) => travel_booking?.passengers ?? [])
      booking.passengers = travellers.filter((one) => !hasSeat(one)).slice(0, item.quantity)
    }
  }
}

/** Moves the chosen CVs to the correction: the store prints them from its invoice. */
function passOnCvs(world: World, order: StoredOrder, next: StoredOrder): void {
  const chosen = order.items.filter(({ cv_builder_id }) => cv_builder_id)
  for (const item of next.items) {
    const at = chosen.findIndex(({ product_id }) => sameId(product_id, item.product_id))
    if (at >= 0) item.cv_builder_id = chosen.splice(at, 1)[0]!.cv_builder_id
  }
  sellCvs(world, next)
  if (next.payment_status === 'paid') printCvs(world, next)
}

/**
 * The correction keeps its order's seller and, unless the till has booked new appointments, the
 * staff who give the services: they still earn their share, or have been paid it.
 */
function passOnSeller(world: World, order: StoredOrder, next: StoredOrder): void {
  for (const client of world.offlineClients) {
    client.order_ids = client.order_ids.map((id) => (id === order.id ? next.id : id))
  }
  const { seller_id, served_by = [] } = order
  const { served_by: anew = [] } = next
  if (seller_id) next.invoice.seller = order.invoice.seller
  giveShareTo(world, next, {
    seller_id: seller_id ?? next.seller_id,
    served_by: [
      ...anew,
      ...served_by.filter((one) => !anew.some(({ product_id: id }) => sameId(id, one.product_id))),
    ],
  })
}

/**
 * An appointment that has begun moves to the correction, as a repair's price often shows only
 * during the work. The staff stay booked for it, and read of no cancellation.
 */
function passOnBegun(world: World, order: StoredOrder, next: StoredOrder): void {
  const bookedAnew = hoursOf(world, next)
  for (const hour of hoursOf(world, order)) {
    if (Date.parse(hour.start_at) > Date.now()) continue
    const isIts = (productId: WireId) => sameId(productId, hour.service_product_id)
    const isSold = next.items.some(({ product_id }) => isIts(product_id))
    const isBooked = bookedAnew.some(({ service_product_id }) => isIts(service_product_id))
    if (isSold && !isBooked) hour.order_id = next.id
  }
}

const COOKED: OrderStatus[] = ['preparing', 'ready', 'completed']

/** Dishes of the first order that are cooked already aren't cooked again. */
function passOnCooking(order: StoredOrder, next: StoredOrder): void {
  const unitsIn = ({ items }: StoredOrder, item: OrderItem) =>
    sumOf(
      items.filter((one) => goodsOf(one) === goodsOf(item)),
      ({ quantity }) => quantity,
    )
  const isMore = next.items.some((item) => unitsIn(next, item) > unitsIn(order, item))
  if (isMore || next.status !== 'confirmed' || !COOKED.includes(order.status)) return
  // An order that was handed over at the counter is set back to "ready" if a driver now brings it,
  // or if money is still due.
  const isToHandOver = next.type === 'delivery' || owedOnReceipt(next) !== ''
  next.status = isToHandOver && order.status === 'completed' ? 'ready' : order.status
}
