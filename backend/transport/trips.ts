import { randomUUID } from 'node:crypto'
import { formatFires, formatInvoiceNumber } from '@/core/format'
import { paths } from '@/core/links/paths'
import { sameId, type WireId } from '@/core/wire'
import { hasEnded, isCancelled } from '@/store/orders/orderStatus'
import { cashFromDriver } from '@/store/orders/paymentsDue'
import { isForLater } from '@/transport/activeRide'
import { isDriver } from '@/transport/drivers'
import { endLabel, locationLabel } from '@/transport/locations'
import type { TransportLocation, TransportQuoteRequest, TransportStatus } from '@/transport/records'
import { requesterOf } from '@/transport/riders'
import { isOver } from '@/transport/statuses'
import type { Backend } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { atTheDeskOf, couriersOf, storeIn } from '../server/stores.ts'
import type { StoredStore, StoredUser, World } from '../server/world.ts'
import { callsTo, deliver, noteSettled } from '../shell/inbox.ts'
import { pointOfStore } from '../store/delivery.ts'
import { itemName } from '../store/itemName.ts'
import { receiveWith } from '../store/receiveMoney.ts'
import { announce, type StoredOrder } from '../store/storedOrder.ts'
import { tellBuyer } from '../store/tellBuyer.ts'
import {
  awaitsDriver,
  callDrivers,
  deliveryCostOf,
  offerToDrivers,
  timeToBring,
  withdrawOffers,
  writeToDrivers,
} from './callDrivers.ts'
import { chainOf, correctedIn, correctionOf, firstOf, isFree, isTaken } from './corrections.ts'
import { callOff, holdFare, moveFare, payDriver } from './fares.ts'
import { priceTrip } from './pricing.ts'
import {
  deliveryOf,
  fareFields,
  hasArrived,
  isDelivered,
  type StoredRide,
  toLatLon,
} from './state.ts'
import { duesOn, numberOf } from './toRequest.ts'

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
      scheduled_at: timeToBring(world, order),
      order_items: itemsOf(order),
    },
    deliveryCostOf(order),
  )
}

export function tellDrivers(backend: Backend, ride: StoredRide): void {
  const order = backend.world.orders.find(({ id }) => id === ride.order_id)
  if (order) return offerToDrivers(backend, order)
  // The message first: a page in the background asks for a push only if nothing came just before.
  offerRide(backend, ride)
  callForRide(backend, ride)
}

/** Has the drivers' boards read the requests again. */
export const callForRide = (backend: Backend, ride: StoredRide) =>
  callDrivers(
    backend,
    {
      store_name: ride.store_name ?? ride.requester_display_name,
      fare_usdt: ride.fare_usdt,
    },
    ride.requester_user_id,
  )

/** For the messages about a trip that isn't for now. */
export const timeOf = ({ scheduled_at }: StoredRide) =>
  scheduled_at ? ` Programado: ${storeMomentOf(scheduled_at)}` : ''

const offerRide = (backend: Backend, ride: StoredRide) =>
  writeToDrivers(backend, [ride.requester_user_id], {
    title: `${ride.requester_display_name} busca transportista`,
    content: `De ${endLabel(ride, 'from', undefined)} a ${endLabel(ride, 'to', undefined)}.${timeOf(ride)}`,
    message_type: 'ride_request',
    metadata: { request_id: ride.id, kind: ride.kind, scheduled_at: ride.scheduled_at },
    offered_trip: ride.id,
  })

/** Which trip it is: a driver may bring several orders of one store to one place. */
export function whichOf({ orders }: World, { order_id, to_location }: StoredRide): string {
  const order = orders.find(({ id }) => id === order_id)
  return `${order ? `Pedido ${numberOf(order)}. ` : ''}Destino: ${locationLabel(to_location)}.`
}

/** A store's order shows every step of its delivery. */
export function tellStore(backend: Backend, ride: StoredRide): void {
  const { world } = backend
  const order = world.orders.find(({ id }) => id === ride.order_id)
  if (!order) return
  const driverId = ride.status === 'cancelled' ? null : ride.driver_user_id
  // Once its driver has called off, the order waits for the next one.
  order.transport_status = awaitsDriver(world, order) ? 'open' : ride.status
  order.transport_driver_user_id = driverId
  order.transport_driver_username = world.users.find(({ id }) => id === driverId)?.username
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
  confirmedBy?: StoredUser,
  isAgain = false,
): string {
  const isBuyer = order.customer_id === confirmedBy?.id && !isAgain
  return backend.worksAt(confirmedBy, order.store_id) && !isBuyer ? '' : cashFromDriver(order)
}

/** Whoever is on the road must hear that somebody else has ended the trip. */
export function tellOfEnd(backend: Backend, ride: StoredRide, endedBy?: StoredUser): void {
  const order = backend.world.orders.find(({ id }) => id === ride.order_id)
  const isCalledOff = ride.status === 'cancelled'
  const passengerId = ride.kind === 'ride' && ride.requester_user_id
  const refundedId = isCalledOff && (ride.payer_id ?? passengerId)
  const what = ride.kind === 'ride' ? 'Viaje' : 'Delivery'
  for (const id of new Set([ride.driver_user_id, passengerId, refundedId])) {
    if (!id || id === endedBy?.id) continue
    const refund = id === refundedId ? ` Te devolvimos ${formatFires(ride.fare_fires)}.` : ''
    const hasGoods = isCalledOff && id === ride.driver_user_id && ride.pickup_photo_url
    const goods = hasGoods ? ' Pregunta en la tienda si entregas el pedido o lo devuelves.' : ''
    const owed = order && !isCalledOff ? cashOnTheWay(backend, order, endedBy) : ''
    const cash = owed && ` Entrega ${owed} a la tienda.`
    const isDone = !isCalledOff && id === ride.driver_user_id
    deliver(backend, id, {
      // It asks for the cash until the store has it. Of a busy evening's other trips, the last stands for all.
      waiting: owed ? ride.id : undefined,
      replaces: isDone && !owed ? `paid-trip:${id}` : undefined,
      title: `${what} ${isCalledOff ? 'cancelado' : 'confirmado'}`,
      content: `${whichOf(backend.world, ride)}${refund}${goods}${cash}${timeOf(ride)}`,
      category: 'transport',
      message_type: 'transporte',
      // Who only paid the driver's invoice sees no trip.
      metadata:
        id === ride.driver_user_id || id === ride.requester_user_id
          ? {
              request_id: ride.id,
              kind: ride.kind,
              scheduled_at: ride.scheduled_at,
              invoice_number: order?.invoice_number,
            }
          : { url: paths.wallet({ tab: 'fires' }) },
    })
  }
}

/** Whoever took the ride would read the old fare until they load their board anew. */
export function tellOfRaise(backend: Backend, ride: StoredRide, added: number): void {
  if (!ride.driver_user_id) return
  const earning = formatFires(ride.pricing_snapshot.driver_payout_fires)
  deliver(backend, ride.driver_user_id, {
    // Several may go to one place.
    title: `${requesterOf(ride) || 'Tu pasajero'} aumentó la oferta en ${formatFires(added)}`,
    content: `Destino: ${locationLabel(ride.to_location)}. Ahora ganas ${earning}.${timeOf(ride)}`,
    category: 'transport',
    message_type: 'transporte',
    metadata: { request_id: ride.id, kind: ride.kind },
    waiting: ride.id,
  })
}

/** Of a trip for tomorrow, whoever has slept since hears of it, too. */
const changeOf = ({ id, kind, scheduled_at }: StoredRide) => ({
  request_id: id,
  kind,
  type: 'trip_changed',
  scheduled_at,
})

/** The driver of an order would collect what its buyer meant to pay before. */
export function tellOfPayment(
  backend: Backend,
  order: StoredOrder,
  /** The one that it corrects, whose number the boxes bear. */
  before = order,
): void {
  const ride = deliveryOf(backend.world, order.id)
  if (!ride?.driver_user_id || isDelivered(ride)) return
  const next = before === order ? '' : ` Ahora es el ${numberOf(order)}.`
  deliver(backend, ride.driver_user_id, {
    title: `Cambió el pago del pedido ${numberOf(before)} de ${ride.store_name}`,
    content: `Destino: ${locationLabel(ride.to_location)}.${next}\n${duesOn(ride, order)}`,
    category: 'transport',
    message_type: 'transporte',
    metadata: changeOf(ride),
    waiting: ride.id,
  })
}

/** The store wrote another address on an order: who brings it, or reads of it, would go to the old one. */
export function redirect(backend: Backend, order: StoredOrder): void {
  const { world } = backend
  const ride = deliveryOf(world, order.id)
  if (ride && isDelivered(ride)) return
  if (ride) Object.assign(ride, wayWith(world, ride, order))
  if (!ride?.driver_user_id) {
    withdrawOffers(backend, order.id)
    return offerToDrivers(backend, order)
  }
  deliver(backend, ride.driver_user_id, {
    title: `Cambió la dirección del pedido ${numberOf(order)} de ${ride.store_name}`,
    content: `Ahora va a: ${locationLabel(ride.to_location)}.${timeOf(ride)}`,
    category: 'transport',
    message_type: 'transporte',
    metadata: changeOf(ride),
    waiting: ride.id,
  })
}

/** A store has moved: its drivers fetch there from now on. Tells who is on the way to it. */
export function fetchAtNewPlace({ world }: Backend, { id }: StoredStore): readonly string[] {
  const awaited = world.rides.filter(
    ({ store_id, status }) => sameId(store_id, id) && ['open', 'accepted'].includes(status),
  )
  for (const ride of awaited) {
    const order = world.orders.find((one) => one.id === ride.order_id)
    if (order) Object.assign(ride, wayWith(world, ride, order))
  }
  return awaited.flatMap(({ driver_user_id }) => driver_user_id ?? [])
}

/** Where a store sees how its deliveries stand. */
const deskOf = ({ world }: Backend, storeId: WireId) => ({
  url: paths.dashboard(storeIn(world, storeId).slug, 'orders'),
})

/** The driver is paid once passenger or store confirms, who may be looking at anything else by then. */
export function tellOfArrival(backend: Backend, ride: StoredRide): void {
  const place = whichOf(backend.world, ride)
  const [readers, told] = ride.store_id
    ? [
        atTheDeskOf(backend.world, ride.store_id),
        {
          title: `Entregaron un pedido de ${ride.store_name}`,
          content: `${place} Verifícalo en «Pedidos», en el panel de tu tienda: hasta entonces el transportista no cobra.`,
          metadata: {
            ...deskOf(backend, ride.store_id),
            type: 'delivery_check',
            invoice_number: backend.world.orders.find(({ id }) => id === ride.order_id)
              ?.invoice_number,
          },
          waiting: ride.id,
        },
      ]
    : [
        [ride.requester_user_id],
        {
          title: 'Tu transportista marcó la llegada',
          content: `${place} Confirma que llegaste para cerrar el viaje.${timeOf(ride)}`,
          metadata: { request_id: ride.id, kind: ride.kind, type: 'trip_arrived' },
          waiting: ride.id,
        },
      ]
  for (const id of readers) {
    deliver(backend, id, { ...told, category: 'transport', message_type: 'transporte' })
  }
}

/** What its store reads of an order without a driver is over once somebody brings it, or nobody need. */
const driverGone = (orderId: string | null | undefined) => `driver-gone:${orderId}`

/** A store counts on whoever took its order, and may have to bring it itself in time. */
export function tellOfDriverGone(backend: Backend, ride: StoredRide, endedBy: StoredUser): void {
  const { world } = backend
  const taken = world.orders.find(({ id }) => id === ride.order_id)
  if (!taken || !ride.store_id || !ride.driver_user_id) return
  // Drivers bring what corrects it.
  const { id: orderId, invoice_number } = correctionOf(world, taken) ?? taken
  const number = `#${formatInvoiceNumber(invoice_number)}`
  for (const id of atTheDeskOf(world, ride.store_id)) {
    if ([ride.driver_user_id, endedBy.id].includes(id)) continue
    deliver(backend, id, {
      title: `Un pedido de ${ride.store_name} se quedó sin transportista`,
      content: `Pedido ${number}. Destino: ${locationLabel(ride.to_location)}.${timeOf(ride)} Buscamos otro.`,
      category: 'transport',
      message_type: 'transporte',
      metadata: {
        ...deskOf(backend, ride.store_id),
        type: 'driver_gone',
        invoice_number,
        scheduled_at: ride.scheduled_at,
      },
      waiting: driverGone(orderId),
    })
  }
}

const UNFINISHED = 'por terminar'

/**
 * Whoever may no longer drive, for the platform or for their store, finds no way to the trips that they
 * took, while others count on them.
 */
export function leaveTrips(backend: Backend, driver: StoredUser, endedBy: StoredUser): void {
  if (isDriver(driver)) return
  const taken = backend.world.rides.filter(
    ({ driver_user_id, status }) =>
      driver_user_id === driver.id &&
      ['accepted', 'arrived_at_store', 'picked_up'].includes(status),
  )
  for (const ride of taken) {
    // The lobby lists them to a store's own couriers.
    if (ride.store_id && couriersOf(backend.world, ride.store_id).includes(driver.id)) continue
    const isRide = ride.kind === 'ride'
    // A store's other people may bring its orders, too.
    const isTheirs = ride.store_id && backend.worksAt(driver, ride.store_id)
    if (ride.status === 'accepted' && !isTheirs && (!isRide || isForLater(ride))) {
      // Its driver didn't call it off, may be on the way there, and has to hear of it.
      ride.cancelled_by_user_id = endedBy.id
      moveOn(backend, ride, 'cancelled', endedBy)
      tellOfEnd(backend, ride, endedBy)
      tellOfDriverGone(backend, ride, endedBy)
      continue
    }
    const calls = callsTo(backend.world, ride.id, driver.id)
    if (calls.some(({ message_type }) => message_type === UNFINISHED)) continue
    const tell = (userId: string, title: string, advice: string) =>
      deliver(backend, userId, {
        title,
        content: `${whichOf(backend.world, ride)} ${advice}`,
        category: 'transport',
        message_type: userId === driver.id ? UNFINISHED : 'transporte',
        metadata: { request_id: ride.id, kind: ride.kind, type: 'trip_changed' },
        // That they drive again may stand there. A delivery's new address still counts.
        [isRide ? 'replaces' : 'waiting']: ride.id,
      })
    // Passenger or goods may be in the car, and only a trip that is brought to its end is paid.
    tell(
      driver.id,
      `Aún tienes un ${isRide ? 'viaje' : 'delivery'} por terminar`,
      isRide
        ? 'Si ya llevas a tu pasajero, marca la llegada para cobrar. Si no, cancélalo.'
        : 'Márcalo como entregado para cobrar.',
    )
    // The two may be on the road together, which only the passenger knows.
    if (isRide) {
      tell(
        ride.requester_user_id,
        'Tu transportista ya no conduce en TarvoQOR',
        'Si no llega, cancela el viaje y pide otro: te devolvemos tus Fuegos.',
      )
    }
  }
}

/** Both have read that the driver no longer drives, and would call off a ride that still comes. */
export function tellOfReturn(backend: Backend, driver: StoredUser): void {
  for (const ride of backend.world.rides) {
    const { id, kind, status, driver_user_id, requester_user_id, to_location } = ride
    if (driver_user_id !== driver.id) continue
    // Their page lists the trip again.
    for (const call of callsTo(backend.world, id, driver.id)) {
      call.is_read ||= call.message_type === UNFINISHED
    }
    if (kind !== 'ride' || status !== 'accepted') continue
    noteSettled(backend.world, id, driver.id)
    deliver(backend, requester_user_id, {
      title: 'Tu transportista vuelve a conducir',
      content: `Destino: ${locationLabel(to_location)}. Tu viaje sigue igual.`,
      category: 'transport',
      message_type: 'transporte',
      metadata: { request_id: id, kind, type: 'trip_changed' },
      replaces: id,
    })
  }
}

export function moveOn(
  backend: Backend,
  ride: StoredRide,
  status: TransportStatus,
  by: StoredUser,
): void {
  const order = backend.world.orders.find(({ id }) => id === ride.order_id)
  const isCounted = order && status === 'completed' && !isCancelled(order.status)
  // The store hasn't seen the cash that its driver collected.
  const isUnseen = isCounted && cashOnTheWay(backend, order, by, isOver(ride.status)) !== ''
  // First of all, as it may be refused.
  if (isCounted && !isUnseen) receiveWith(backend, order, status)
  // Before the fare goes back, which also ends the ride.
  if (ride.status === 'open') {
    // Whoever takes the goods takes them for each order that was to be corrected, or corrects it.
    const offered = order ? chainOf(backend.world, firstOf(backend.world, order)) : [ride]
    for (const { id } of offered) withdrawOffers(backend, id)
  }
  if (status === 'cancelled') callOff(backend.world, ride)
  if (status === 'completed') payDriver(backend.world, ride)
  ride.status = status
  // Unread beside its end, what was told of a trip before looks like one that is still to come.
  if ((isOver(status) || status === 'delivered_pending') && !isUnseen) {
    noteSettled(backend.world, ride.id)
  }
  // Of an order that is corrected meanwhile, drivers bring the new one.
  if (order && status === 'cancelled') {
    offerToDrivers(backend, correctionOf(backend.world, order) ?? order)
  }
  tellStore(backend, ride)
  // It stays on the store's desk until somebody there has the cash.
  if (isUnseen) order.transport_status = 'delivered_pending'
  if (order && (status === 'picked_up' || status === 'delivered_pending')) {
    tellBuyer(backend, order, status, by)
  }
}

/** What becomes of a delivery whose order ends before it. */
export function endDelivery(backend: Backend, order: StoredOrder): void {
  const { world } = backend
  const ride = deliveryOf(world, order.id)
  noteSettled(world, driverGone(order.id))
  if (order.type === 'delivery' && !ride?.driver_user_id) withdrawOffers(backend, order.id)
  if (!ride) return
  if (isOver(ride.status)) {
    // Its buyer had confirmed it. Until the store has the cash, or if it never gets it, its driver is asked.
    if (order.payment_status !== 'paid') return
    order.transport_status = ride.status
    return noteSettled(world, ride.id)
  }
  // A driver who has brought the order is still owed the fare.
  if (ride.status === 'delivered_pending') {
    payDriver(world, ride)
    ride.status = 'completed'
  } else callOff(world, ride)
  order.transport_status = ride.status
  noteSettled(world, ride.id)
  tellOfEnd(backend, ride)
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
export function passOnDelivery(backend: Backend, order: StoredOrder, next: StoredOrder): boolean {
  const { world } = backend
  if (next.type !== 'delivery' || !isTaken(world, order)) return false
  const own = deliveryOf(world, next.id)
  if (own?.driver_user_id) return false
  // Nobody had taken either by the time it was corrected.
  if (own) endDelivery(backend, next)
  const ride = deliveryOf(world, order.id)
  // The store brought it itself, or has ticked it off.
  if (!ride || order.status === 'completed') next.status = 'completed'
  if (ride) {
    const way = wayWith(world, ride, next)
    Object.assign(ride, { ...way, order_id: next.id, order_items: itemsOf(next) })
    moveFare(world, order, next)
    order.transport_status = undefined
    tellStore(backend, ride)
    tellOfPayment(backend, next, order)
  }
  // It may have come, and been paid, since it was corrected.
  if (hasArrived(world, next)) receiveWith(backend, next, 'completed')
  return true
}

export function assignDriver(backend: Backend, ride: StoredRide, driver: StoredUser): void {
  if (!isFree(backend.world, ride)) return refuse(409, 'Esta solicitud ya no está disponible')
  ride.driver_user_id = driver.id
  noteSettled(backend.world, driverGone(ride.order_id))
  noteSettled(backend.world, ride.id)
  moveOn(backend, ride, 'accepted', driver)
  const isRide = ride.kind === 'ride'
  deliver(backend, isRide ? ride.requester_user_id : driver.id, {
    title: isRide ? 'Tu viaje fue aceptado' : 'Aceptaste un delivery',
    content: isRide
      ? `${driver.display_name} ${isForLater(ride) ? 'te buscará' : 'va en camino'}.${timeOf(ride)}`
      : `Recógelo en ${ride.store_name}. ${whichOf(backend.world, ride)}${timeOf(ride)}`,
    category: 'transport',
    message_type: `${ride.kind}_accepted`,
    metadata: { request_id: ride.id, kind: ride.kind },
    waiting: ride.id,
    // To its driver, it notes what they have just pressed.
    is_read: !isRide,
  })
}
