import { paths } from '@/core/links/paths'
import { positive } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { hasEnded } from '@/store/orders/orderStatus'
import { isDriver } from '@/transport/drivers'
import { locationLabel } from '@/transport/locations'
import type { NewTransportRequestEvent } from '@/transport/records'
import type { BackendCore } from '../server/backend.ts'
import { DAY_MS, storeMomentOf } from '../server/storeDays.ts'
import { couriersOf, employmentOf, ofStore } from '../server/stores.ts'
import type { StoredUser, World } from '../server/world.ts'
import { deliver, markRead, type NewMessage } from '../shell/inbox.ts'
import { correctedOrder, takenWith } from '../store/corrections.ts'
import { dueAt, isAccepted, type StoredOrder } from '../store/storedOrder.ts'
import { hoursOf, type StoredAppointment } from '../storefront/bookings.ts'
import { deliveryOf } from './state.ts'

/** Whether drivers may take an order, even if the store hasn't asked for its delivery yet. */
export const awaitsDriver = (world: World, order: StoredOrder): boolean =>
  isBrought(world, order) &&
  isAccepted(order) &&
  !hasEnded(order.status) &&
  !deliveryOf(world, order.id)?.driver_user_id &&
  !takenWith(world, order)

/**
 * Whether a driver ordered this themselves. Another driver has to bring it: they would be paid for
 * fetching their own goods, and confirm their own delivery. Staff of the store may bring theirs.
 */
export const isOwnOrder = (
  world: World,
  { customer_id, store_id }: StoredOrder,
  driver: StoredUser,
): boolean => customer_id === driver.id && !employmentOf(world, driver, store_id)
export const OWN_ORDER = 'Es tu propio pedido: lo traerá otro transportista'

/** The price of an order's delivery in dollars, even if the buyer doesn't pay it. */
export const deliveryCostOf = ({ delivery_cost_usdt, invoice }: StoredOrder): number | undefined =>
  delivery_cost_usdt ?? positive(invoice.delivery_fee_usdt) ?? undefined

/**
 * The order's appointments at the client's home. If it also has goods to bring, they are at the
 * store instead.
 */
export function hoursAtHome(world: World, order: StoredOrder): StoredAppointment[] {
  const hours = hoursOf(world, order)
  const isServed = order.items.every(({ product_id }) =>
    hours.some(({ service_product_id }) => sameId(service_product_id, product_id)),
  )
  return isServed && order.type === 'delivery' ? hours : []
}

/**
 * Whether an order is served at home. An appointment that has begun stays with a corrected order
 * until that is voided, so earlier orders count too.
 */
export function isServedAtHome(world: World, order: StoredOrder): boolean {
  if (hoursAtHome(world, order).length > 0) return true
  const before = correctedOrder(world, order)
  if (!before) return false
  return isServedAtHome(world, { ...order, id: before.id, corrects: before.corrects })
}

/** Whether an order needs a driver. Staff who serve a client at home go there by themselves. */
export const isBrought = (world: World, order: StoredOrder): boolean =>
  order.type === 'delivery' && !isServedAtHome(world, order)

const driverRooms = ({ users }: World) => users.filter(isDriver).map(({ id }) => `user:${id}`)

/** Makes the open pages of all drivers, except the passenger's, show that there is a new trip to take. */
export function callDrivers(
  backend: BackendCore,
  news: NewTransportRequestEvent,
  passengerId?: string,
): void {
  const rooms = driverRooms(backend.world).filter((room) => room !== `user:${passengerId}`)
  backend.emit(rooms, 'transport:new_request', news)
}

/**
 * Offers a trip to drivers by a message, once each. `uninvited` are its payer and drivers who gave
 * it back, `chosen` the store's own drivers, and `couriers` its employees.
 */
export function writeToDrivers(
  backend: BackendCore,
  uninvited: (string | null | undefined)[],
  message: NewMessage,
  chosen: string[] = [],
  couriers: string[] = [],
): void {
  // Administrators see the board as well, but don't drive.
  const drivers = backend.world.users.filter(
    ({ id, roles }) => roles.includes('transportista') && !uninvited.includes(id),
  )
  const called = drivers.filter(({ id }) => chosen.includes(id))
  const ids = (called.length > 0 ? called : drivers).map(({ id }) => id)
  const told = backend.world.inboxMessages
    .filter(({ offered_trip }) => offered_trip && offered_trip === message.offered_trip)
    .map(({ user_id }) => user_id)
  for (const id of new Set([...couriers, ...ids])) {
    if ([...uninvited, ...told].includes(id)) continue
    deliver(backend, id, { category: 'transport', ...message })
  }
}

/**
 * Removes the offer of a trip that somebody has taken or that was cancelled: from all messages and
 * open lists.
 */
export function withdrawOffers(backend: BackendCore, tripId: string): void {
  const { world } = backend
  const offers = world.inboxMessages.filter(({ offered_trip }) => offered_trip === tripId)
  markRead(backend, offers)
  world.inboxMessages = world.inboxMessages.filter(({ offered_trip }) => offered_trip !== tripId)
  // A store's own couriers have no driver's role on the platform, but an offer among their messages.
  const rooms = new Set([...driverRooms(world), ...offers.map(({ user_id }) => `user:${user_id}`)])
  backend.emit([...rooms], 'transport:request_gone', { id: tripId })
}

/** The people who cancelled the delivery of an order, or of one that it corrects. */
function quittersOf(world: World, order: StoredOrder): (string | null | undefined)[] {
  const before = correctedOrder(world, order)
  const trips = world.rides.filter(({ order_id }) => order_id === order.id)
  const quitters = trips.map(({ cancelled_by_user_id }) => cancelled_by_user_id)
  return before ? [...quitters, ...quittersOf(world, before)] : quitters
}

/** An order isn't offered to its buyer, or to drivers who have given it back. */
const uninvitedTo = (world: World, order: StoredOrder) => [
  order.customer_id,
  ...quittersOf(world, order),
]

function offerOf(order: StoredOrder): NewMessage {
  const { store_name, delivery_info } = order.invoice
  const time = dueAt(order)
  return {
    title: `${store_name} busca transportista`,
    content: [
      delivery_info && `Entregar en: ${locationLabel(delivery_info)}`,
      time && `Programado: ${storeMomentOf(time)}`,
      'Acéptalo en «Transporte».',
    ],
    category: 'transport',
    message_type: 'delivery',
    metadata: { url: paths.deliveries },
    offered_trip: order.id,
  }
}

function writeOffer(backend: BackendCore, order: StoredOrder): void {
  const { world } = backend
  // If a store has chosen its own drivers, only they are asked.
  const chosen = world.deliveryStaff[String(order.store_id)]
  const couriers = couriersOf(world, order.store_id)
  writeToDrivers(backend, uninvitedTo(world, order), offerOf(order), chosen, couriers)
}

/** Offers an order to drivers after it was accepted, or after its driver gave it back. */
export function offerToDrivers(backend: BackendCore, order: StoredOrder): void {
  if (!awaitsDriver(backend.world, order)) return
  writeOffer(backend, order)
  callDrivers(backend, {
    store_name: order.invoice.store_name,
    fare_usdt: deliveryCostOf(order),
  })
}

/**
 * Offers a store's waiting orders to its drivers after their list has changed. Without drivers of
 * its own, all drivers of the platform are asked.
 */
export function offerWaiting(backend: BackendCore, storeId: WireId): void {
  const { world } = backend
  const yesterday = Date.now() - DAY_MS
  for (const order of ofStore(world.orders, storeId)) {
    // Older orders are left out: a store may have brought them itself without marking them.
    const isRecent = Date.parse(dueAt(order) ?? order.created_at) > yesterday
    if (isRecent && awaitsDriver(world, order)) writeOffer(backend, order)
  }
}
