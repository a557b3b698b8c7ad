import { randomUUID } from 'node:crypto'
import { sameId } from '@/core/wire'
import { hasEnded, isCancelled } from '@/store/orders/orderStatus'
import { cashFromDriver } from '@/store/orders/paymentsDue'
import { isForLater } from '@/transport/activeRide'
import type { TransportLocation, TransportQuoteRequest, TransportStatus } from '@/transport/records'
import { isOver } from '@/transport/statuses'
import type { Backend } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { storeIn } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import { AN_HOUR, noteSettled } from '../shell/inbox.ts'
import { announce } from '../store/announce.ts'
import {
  chainOf,
  correctedIn,
  correctionOf,
  firstOf,
  isFree,
  isTaken,
} from '../store/corrections.ts'
import { pointOfStore } from '../store/delivery.ts'
import { itemName } from '../store/itemName.ts'
import { receiveWith } from '../store/receiveMoney.ts'
import { dueAt, type StoredOrder } from '../store/storedOrder.ts'
import { tellBuyer } from '../store/tellBuyer.ts'
import { awaitsDriver, deliveryCostOf, offerToDrivers, withdrawOffers } from './callDrivers.ts'
import { callOff, holdFare, moveFare, payDriver } from './fares.ts'
import { priceTrip } from './pricing.ts'
import {
  deliveryOf,
  fareFields,
  hasArrived,
  isDelivered,
  orderOn,
  type StoredRide,
  toLatLon,
} from './state.ts'
import {
  driverGone,
  tellOfArrival,
  tellOfDriverGone,
  tellOfEnd,
  tellOfNewAddress,
  tellOfPayment,
  tellOfTrip,
  timeOf,
  whichOf,
} from './tellOfTrips.ts'

/** Where a trip goes, as its driver reads it and sees it on the map. */
const wayOf = (
  { from_location, to_location }: TransportQuoteRequest,
  { quote: { from, to }, geometry }: ReturnType<typeof priceTrip>,
) => ({
  from_location: { ...from_location, ...from },
  to_location: { ...to_location, ...to },
  route_snapshot: { geometry, from: toLatLon(from.coords), to: toLatLon(to.coords) },
})

/** Prices a trip anew, holds its fare and lists it. */
export function openTrip(
  world: World,
  requester: StoredUser,
  asked: TransportQuoteRequest,
  more: Partial<StoredRide>,
  agreedUsd?: number,
): StoredRide {
  const priced = priceTrip(world, asked, agreedUsd)
  const { quote, terms } = priced
  const ride: StoredRide = {
    id: randomUUID(),
    kind: asked.kind,
    status: 'open',
    requester_user_id: requester.id,
    requester_username: requester.username,
    requester_display_name: requester.display_name,
    ...wayOf(asked, priced),
    ...fareFields(quote.fare_fires, quote.fires_per_usdt, terms),
    held_fires: 0,
    created_at: new Date().toISOString(),
    ...more,
  }
  holdFare(world, ride, ride.fare_fires)
  world.rides.unshift(ride)
  return ride
}

export const placeOfStore = (store: StoredStore): TransportLocation => ({
  label: store.name,
  address: store.location?.address,
  coords: pointOfStore(store),
})

export function destinationOf({ invoice }: StoredOrder): TransportLocation {
  const { address, link, coords } = invoice.delivery_info ?? {}
  return { address, link, coords }
}

const itemsOf = ({ items }: StoredOrder) =>
  items.map((item) => ({ product_name: itemName(item), quantity: item.quantity }))

const askedFor = (store: StoredStore, order: StoredOrder): TransportQuoteRequest => ({
  kind: 'delivery',
  store_id: store.id,
  from_location: placeOfStore(store),
  to_location: destinationOf(order),
})

/** The way of a trip that brings this order now, for the fare agreed before. */
function wayWith(world: World, ride: StoredRide, order: StoredOrder) {
  const asked = askedFor(storeIn(world, order.store_id), order)
  return wayOf(asked, priceTrip(world, asked, ride.pricing_snapshot.gross_fare_usdt))
}

export function openDelivery(world: World, requester: StoredUser, order: StoredOrder): StoredRide {
  if (order.type !== 'delivery') return refuse(400, 'Este pedido no es para delivery')
  if (hasEnded(order.status)) return refuse(409, 'Este pedido ya terminó')
  const store = storeIn(world, order.store_id)
  return openTrip(
    world,
    requester,
    askedFor(store, order),
    {
      store_id: store.id,
      store_name: store.name,
      order_id: order.id,
      scheduled_at: dueAt(order),
      order_items: itemsOf(order),
    },
    deliveryCostOf(order),
  )
}

/** The store wrote another address on an order: who brings it, or reads of it, would go to the old one. */
export function redirect(backend: Backend, order: StoredOrder, by: StoredUser): void {
  const { world } = backend
  const ride = deliveryOf(world, order.id)
  if (ride && isDelivered(ride)) return
  if (ride) Object.assign(ride, wayWith(world, ride, order))
  if (!ride?.driver_user_id) {
    withdrawOffers(backend, order.id)
    return offerToDrivers(backend, order)
  }
  tellOfNewAddress(backend, ride, order, by)
}

/** A store has moved: its drivers fetch there from now on. Tells who is on the way to it. */
export function fetchAtNewPlace({ world }: Backend, { id }: StoredStore): readonly string[] {
  const awaited = world.rides.filter(
    ({ store_id, status }) => sameId(store_id, id) && ['open', 'accepted'].includes(status),
  )
  for (const ride of awaited) {
    const order = orderOn(world, ride)
    if (order) Object.assign(ride, wayWith(world, ride, order))
  }
  return awaited.flatMap(({ driver_user_id }) => driver_user_id ?? [])
}

/** A store's order shows every step of its delivery. */
export function tellStore(backend: Backend, ride: StoredRide): void {
  const { world } = backend
  const order = orderOn(world, ride)
  if (!order) return
  const driverId = ride.status === 'cancelled' ? null : ride.driver_user_id
  // Once its driver has called off, the order waits for the next one.
  order.transport_status = awaitsDriver(world, order) ? 'open' : ride.status
  order.transport_driver_user_id = driverId
  order.transport_driver_username = userIn(world, driverId)?.username
  order.invoice.pickup_photo_url = ride.pickup_photo_url
  order.invoice.delivery_photo_url = ride.delivery_photo_url
  if (ride.status === 'completed' && !hasEnded(order.status)) order.status = 'completed'
  announce(backend, 'store:order-updated', order)
}

/**
 * What the driver still has of an order that somebody else than its store confirms. Who buys where they work
 * is first of all its buyer, and counts the cash once they confirm it again.
 */
function cashOnTheWay(
  backend: Backend,
  order: StoredOrder,
  confirmedBy: StoredUser,
  isAgain: boolean,
): string {
  const isBuyer = order.customer_id === confirmedBy.id && !isAgain
  return backend.worksAt(confirmedBy, order.store_id) && !isBuyer ? '' : cashFromDriver(order)
}

/** Brings a trip one step on, with all that follows from that, and tells whom it concerns. */
export function moveOn(
  backend: Backend,
  ride: StoredRide,
  status: TransportStatus,
  by: StoredUser,
): void {
  const order = orderOn(backend.world, ride)
  const wasOver = isOver(ride.status)
  const isCounted = order && status === 'completed' && !isCancelled(order.status)
  // The store hasn't seen the cash that its driver collected.
  const unseen = isCounted ? cashOnTheWay(backend, order, by, wasOver) : ''
  // First of all, as it may be refused.
  if (isCounted && !unseen) receiveWith(backend, order, status)
  // Before the fare goes back, which also ends the ride.
  if (ride.status === 'open') {
    // Whoever takes the goods takes them for each order that was to be corrected, or corrects it.
    const offered = order ? chainOf(backend.world, firstOf(backend.world, order)) : [ride]
    for (const { id } of offered) withdrawOffers(backend, id)
  }
  if (status === 'cancelled') {
    ride.cancelled_by_user_id = by.id
    callOff(backend.world, ride)
  }
  if (status === 'completed') payDriver(backend.world, ride)
  ride.status = status
  // Unread beside its end, what was told of a trip before looks like one that is still to come.
  if ((isOver(status) || status === 'delivered_pending') && !unseen) {
    noteSettled(backend, ride.id)
  }
  // Of an order that is corrected meanwhile, drivers bring the new one.
  if (order && status === 'cancelled') {
    offerToDrivers(backend, correctionOf(backend.world, order) ?? order)
  }
  tellStore(backend, ride)
  // It stays on the store's desk until somebody there has the cash.
  if (order && unseen) order.transport_status = 'delivered_pending'
  if (order && (status === 'picked_up' || status === 'delivered_pending')) {
    tellBuyer(backend, order, status, by)
  }
  if (isOver(status) && !wasOver) tellOfEnd(backend, ride, by, unseen)
  if (status === 'delivered_pending') tellOfArrival(backend, ride)
  if (status === 'cancelled') tellOfDriverGone(backend, ride, by)
}

/** What becomes of a delivery whose order ends before it. */
export function endDelivery(backend: Backend, order: StoredOrder, by: StoredUser): void {
  const { world } = backend
  const ride = deliveryOf(world, order.id)
  noteSettled(backend, driverGone(order.id))
  if (order.type === 'delivery' && !ride?.driver_user_id) withdrawOffers(backend, order.id)
  if (!ride) return
  if (isOver(ride.status)) {
    // Its buyer had confirmed it. Until the store has the cash, or if it never gets it, its driver is asked.
    if (order.payment_status !== 'paid') return
    order.transport_status = ride.status
    return noteSettled(backend, ride.id)
  }
  // A driver who has brought the order is still owed the fare.
  const isBrought = ride.status === 'delivered_pending'
  if (isBrought) {
    payDriver(world, ride)
    ride.status = 'completed'
  } else callOff(world, ride)
  order.transport_status = ride.status
  noteSettled(backend, ride.id)
  tellOfEnd(backend, ride, by, isBrought ? cashFromDriver(order) : '')
}

/** Where a correction is voided in place of its order, drivers who read of the one bring the other. */
export function offerCorrected(backend: Backend, correction: StoredOrder): void {
  const { world } = backend
  const order = correctedIn(world, correction)
  const isOffered = world.inboxMessages.some(({ offered_trip }) => offered_trip === order?.id)
  if (order && !isOffered && !correctionOf(world, correction)) offerToDrivers(backend, order)
}

/**
 * The order that replaces a cancelled one takes over its driver, whose fare stays as it was agreed.
 * False where nobody brings it.
 */
export function passOnDelivery(
  backend: Backend,
  order: StoredOrder,
  next: StoredOrder,
  by: StoredUser,
): boolean {
  const { world } = backend
  if (next.type !== 'delivery' || !isTaken(world, order)) return false
  const own = deliveryOf(world, next.id)
  if (own?.driver_user_id) return false
  // Nobody had taken either by the time it was corrected.
  if (own) endDelivery(backend, next, by)
  const ride = deliveryOf(world, order.id)
  // The store brought it itself, or has ticked it off.
  if (!ride || order.status === 'completed') next.status = 'completed'
  if (ride) {
    const way = wayWith(world, ride, next)
    const scheduled_at = dueAt(next)
    const isMoved = scheduled_at !== ride.scheduled_at
    if (isMoved) ride.is_reminded = false
    Object.assign(ride, { ...way, scheduled_at, order_id: next.id, order_items: itemsOf(next) })
    moveFare(world, order, next)
    order.transport_status = undefined
    tellStore(backend, ride)
    tellOfPayment(backend, next, by, order, isMoved)
    // Their desk looks for the old number, and takes its task for done.
    if (ride.status === 'delivered_pending') tellOfArrival(backend, ride)
  }
  // It may have come, and been paid, since it was corrected.
  if (hasArrived(world, next)) receiveWith(backend, next, 'completed')
  return true
}

export function assignDriver(backend: Backend, ride: StoredRide, driver: StoredUser): void {
  if (!isFree(backend.world, ride)) return refuse(409, 'Esta solicitud ya no está disponible')
  ride.driver_user_id = driver.id
  noteSettled(backend, driverGone(ride.order_id))
  noteSettled(backend, ride.id)
  moveOn(backend, ride, 'accepted', driver)
  const isRide = ride.kind === 'ride'
  tellOfTrip(backend, isRide ? ride.requester_user_id : driver.id, ride, {
    title: isRide ? 'Tu viaje fue aceptado' : 'Aceptaste un delivery',
    content: isRide
      ? `${driver.display_name} ${isForLater(ride) ? 'te buscará' : 'va en camino'}.${timeOf(ride)}`
      : whichOf(backend.world, ride) + timeOf(ride),
    message_type: `${ride.kind}_accepted`,
    sayFor: isForLater(ride) ? undefined : AN_HOUR,
    // To its driver, it notes what they have just pressed.
    is_read: !isRide,
  })
}
