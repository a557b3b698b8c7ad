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
import { correctedIn, takenWith } from '../store/corrections.ts'
import { dueAt, isAccepted, type StoredOrder } from '../store/storedOrder.ts'
import { hoursOf, type StoredAppointment } from '../storefront/bookings.ts'
import { deliveryOf } from './state.ts'

/** Whether drivers may take an order, be its delivery asked for already or not. */
export const awaitsDriver = (world: World, order: StoredOrder): boolean =>
  isBrought(world, order) &&
  isAccepted(order) &&
  !hasEnded(order.status) &&
  !deliveryOf(world, order.id)?.driver_user_id &&
  !takenWith(world, order)

/**
 * A driver's own order is for another one to bring: its store would pay them for fetching it, and they
 * confirm themselves that it came. Whoever works there may.
 */
export const isOwnOrder = (
  world: World,
  { customer_id, store_id }: StoredOrder,
  driver: StoredUser,
): boolean => customer_id === driver.id && !employmentOf(world, driver, store_id)
export const OWN_ORDER = 'Es tu propio pedido: lo traerá otro transportista'

/** What the delivery of an order was priced at, in dollars, even if its buyer pays nothing for it. */
export const deliveryCostOf = ({ delivery_cost_usdt, invoice }: StoredOrder): number | undefined =>
  delivery_cost_usdt ?? positive(invoice.delivery_fee_usdt) ?? undefined

/** The hours at which somebody serves its client at home. With a cream to be brought, they are in the salon. */
export function hoursAtHome(world: World, order: StoredOrder): StoredAppointment[] {
  const hours = hoursOf(world, order)
  const isServed = order.items.every(({ product_id }) =>
    hours.some(({ service_product_id }) => sameId(service_product_id, product_id)),
  )
  return isServed && order.type === 'delivery' ? hours : []
}

/** An hour that has begun is still under the corrected invoice, until that is voided. */
export function isServedAtHome(world: World, order: StoredOrder): boolean {
  if (hoursAtHome(world, order).length > 0) return true
  const before = correctedIn(world, order)
  if (!before) return false
  return isServedAtHome(world, { ...order, id: before.id, corrects: before.corrects })
}

/** Whether an order takes a driver. Whoever serves its client at home goes there by themselves. */
export const isBrought = (world: World, order: StoredOrder): boolean =>
  order.type === 'delivery' && !isServedAtHome(world, order)

const driverRooms = ({ users }: World) => users.filter(isDriver).map(({ id }) => `user:${id}`)

/** Tells all drivers at once that there is something new to take, but for one who asks for it. */
export function callDrivers(
  backend: BackendCore,
  news: NewTransportRequestEvent,
  passengerId?: string,
): void {
  const rooms = driverRooms(backend.world).filter((room) => room !== `user:${passengerId}`)
  backend.emit(rooms, 'transport:new_request', news)
}

/**
 * A driver who looks at another page hears only of what reaches the inbox, once. `uninvited`: who pays for
 * the trip, or has given it back.
 */
export function writeToDrivers(
  backend: BackendCore,
  uninvited: (string | null | undefined)[],
  message: NewMessage,
  chosen: string[] = [],
  couriers: string[] = [],
): void {
  // Administrators see the board too, but drive nobody.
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
 * Once somebody has taken the trip, or it was called off, nobody else need come to look: it leaves
 * the messages of all drivers, and the lists that they have open.
 */
export function withdrawOffers(backend: BackendCore, tripId: string): void {
  const { world } = backend
  const offers = world.inboxMessages.filter(({ offered_trip }) => offered_trip === tripId)
  markRead(backend, offers)
  world.inboxMessages = world.inboxMessages.filter(({ offered_trip }) => offered_trip !== tripId)
  // A store's own couriers are no drivers of the platform.
  const rooms = new Set([...driverRooms(world), ...offers.map(({ user_id }) => `user:${user_id}`)])
  backend.emit([...rooms], 'transport:request_gone', { id: tripId })
}

/** Who called off the delivery of an order, or of one that it corrects. */
function quittersOf(world: World, order: StoredOrder): (string | null | undefined)[] {
  const before = correctedIn(world, order)
  const trips = world.rides.filter(({ order_id }) => order_id === order.id)
  const quitters = trips.map(({ cancelled_by_user_id }) => cancelled_by_user_id)
  return before ? [...quitters, ...quittersOf(world, before)] : quitters
}

/** A driver's own order is for others, as is one that they have called off. */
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
  // A store's own drivers are the ones to hear of its orders, if it has chosen any.
  const chosen = world.deliveryStaff[String(order.store_id)]
  const couriers = couriersOf(world, order.store_id)
  writeToDrivers(backend, uninvitedTo(world, order), offerOf(order), chosen, couriers)
}

/** For an order that has just been accepted, or that its driver gave back. */
export function offerToDrivers(backend: BackendCore, order: StoredOrder): void {
  if (!awaitsDriver(backend.world, order)) return
  writeOffer(backend, order)
  callDrivers(backend, {
    store_name: order.invoice.store_name,
    fare_usdt: deliveryCostOf(order),
  })
}

/**
 * Others are to bring a store's orders from now on: mostly because one waits there, and nobody comes. Without
 * a driver of its own, these are all.
 */
export function offerWaiting(backend: BackendCore, storeId: WireId): void {
  const { world } = backend
  const yesterday = Date.now() - DAY_MS
  for (const order of ofStore(world.orders, storeId)) {
    // What a store has brought itself, it may never tick off.
    const isRecent = Date.parse(dueAt(order) ?? order.created_at) > yesterday
    if (isRecent && awaitsDriver(world, order)) writeOffer(backend, order)
  }
}
