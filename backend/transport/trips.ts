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
  correctedOrder,
  replacementOf,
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

/** A trip's start, destination and route, as its driver sees them. */
const wayOf = (
  { from_location, to_location }: TransportQuoteRequest,
  { quote: { from, to }, geometry }: ReturnType<typeof priceTrip>,
) => ({
  from_location: { ...from_location, ...from },
  to_location: { ...to_location, ...to },
  route_snapshot: { geometry, from: toLatLon(from.coords), to: toLatLon(to.coords) },
})

/** Opens a trip: calculates its price, holds the fare and lists it. */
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

/** The route for bringing this order with an existing trip, at the fare that was agreed. */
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

/** Sends an order's driver, or the offer to all drivers, to the address that the store has corrected. */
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

/**
 * Makes a store's new address the start of its open deliveries. Gives the ids of drivers on their
 * way there.
 */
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

/** Copies the state of a delivery to its order, and shows that to the store. */
export function tellStore(backend: Backend, ride: StoredRide): void {
  const { world } = backend
  const order = orderOn(world, ride)
  if (!order) return
  const driverId = ride.status === 'cancelled' ? null : ride.driver_user_id
  // After its driver has cancelled, the order waits for the next one.
  order.transport_status = awaitsDriver(world, order) ? 'open' : ride.status
  order.transport_driver_user_id = driverId
  order.transport_driver_username = userIn(world, driverId)?.username
  order.invoice.pickup_photo_url = ride.pickup_photo_url
  order.invoice.delivery_photo_url = ride.delivery_photo_url
  if (ride.status === 'completed' && !hasEnded(order.status)) order.status = 'completed'
  announce(backend, 'store:order-updated', order)
}

/**
 * The cash that the driver still has to bring after a confirmation by anybody but the store. Staff
 * who buy from their own store confirm twice: as buyers, and for the cash.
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

/** Sets a trip's next step with all its consequences, and tells the people concerned. */
export function moveOn(
  backend: Backend,
  ride: StoredRide,
  status: TransportStatus,
  by: StoredUser,
): void {
  const order = orderOn(backend.world, ride)
  const wasOver = isOver(ride.status)
  const isCounted = order && status === 'completed' && !isCancelled(order.status)
  // The store hasn't received the cash that the driver collected.
  const unseen = isCounted ? cashOnTheWay(backend, order, by, wasOver) : ''
  // Comes first, as it may refuse.
  if (isCounted && !unseen) receiveWith(backend, order, status)
  // The offer ends before the fare is given back, as that also ends the trip.
  if (ride.status === 'open') {
    // The goods are taken for all orders of a chain of corrections, so all their offers end.
    const offered = order ? chainOf(backend.world, firstOf(backend.world, order)) : [ride]
    for (const { id } of offered) withdrawOffers(backend, id)
  }
  if (status === 'cancelled') {
    ride.cancelled_by_user_id = by.id
    callOff(backend.world, ride)
  }
  if (status === 'completed') payDriver(backend.world, ride)
  ride.status = status
  // Unread messages about an ended trip would look like one still to come.
  if ((isOver(status) || status === 'delivered_pending') && !unseen) {
    noteSettled(backend, ride.id)
  }
  // If the order was corrected meanwhile, the correction is offered to drivers.
  if (order && status === 'cancelled') {
    offerToDrivers(backend, replacementOf(backend.world, order) ?? order)
  }
  tellStore(backend, ride)
  // The order stays at the store's desk until somebody there has the cash.
  if (order && unseen) order.transport_status = 'delivered_pending'
  if (order && (status === 'picked_up' || status === 'delivered_pending')) {
    tellBuyer(backend, order, status, by)
  }
  if (isOver(status) && !wasOver) tellOfEnd(backend, ride, by, unseen)
  if (status === 'delivered_pending') tellOfArrival(backend, ride)
  if (status === 'cancelled') tellOfDriverGone(backend, ride, by)
}

/** Ends the delivery of an order that is cancelled or completed before it. */
export function endDelivery(backend: Backend, order: StoredOrder, by: StoredUser): void {
  const { world } = backend
  const ride = deliveryOf(world, order.id)
  noteSettled(backend, driverGone(order.id))
  if (order.type === 'delivery' && !ride?.driver_user_id) withdrawOffers(backend, order.id)
  if (!ride) return
  if (isOver(ride.status)) {
    // The buyer had already confirmed the delivery. An unpaid order's message stays, as its driver
    // may still have the cash.
    if (order.payment_status !== 'paid') return
    order.transport_status = ride.status
    return noteSettled(backend, ride.id)
  }
  // A driver who has delivered the order is paid all the same.
  const isBrought = ride.status === 'delivered_pending'
  if (isBrought) {
    payDriver(world, ride)
    ride.status = 'completed'
  } else callOff(world, ride)
  order.transport_status = ride.status
  noteSettled(backend, ride.id)
  tellOfEnd(backend, ride, by, isBrought ? cashFromDriver(order) : '')
}

/** Offers the first order to drivers again when its correction is voided, unless that offer still stands. */
export function offerCorrected(backend: Backend, correction: StoredOrder): void {
  const { world } = backend
  const order = correctedOrder(world, correction)
  const isOffered = world.inboxMessages.some(({ offered_trip }) => offered_trip === order?.id)
  if (order && !isOffered && !replacementOf(world, correction)) offerToDrivers(backend, order)
}

/**
 * Gives a cancelled order's driver to the order that replaces it, for the same fare. False if
 * nobody brings that.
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
  // Neither order had a driver when the first was corrected.
  if (own) endDelivery(backend, next, by)
  const ride = deliveryOf(world, order.id)
  // The store has brought the first order itself, or marked it as completed.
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
    // The store's staff have to confirm the delivery under the new number.
    if (ride.status === 'delivered_pending') tellOfArrival(backend, ride)
  }
  // The order may have been delivered and paid since it was corrected.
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
    // A delivery's driver knows of it: the message only records their own press.
    is_read: !isRide,
  })
}
