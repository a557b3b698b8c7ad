import { formatFires, formatInvoiceNumber } from '@/core/format'
import { paths } from '@/core/links/paths'
import { doneWith } from '@/core/writes/doneWith'
import { isForLater } from '@/transport/activeRide'
import { endLabel, locationCoords, locationLabel } from '@/transport/locations'
import { pointText } from '@/transport/points'
import { requesterOf } from '@/transport/riders'
import type { Backend, BackendCore } from '../server/backend.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import type { StoredUser, World } from '../server/world.ts'
import {
  AN_HOUR,
  AWAITED,
  callsTo,
  deliver,
  markRead,
  type NewMessage,
  sayNow,
  UNTIL_READ,
} from '../shell/inbox.ts'
import { replacementOf } from '../store/corrections.ts'
import { type StoredOrder, stepsOf } from '../store/storedOrder.ts'
import { tellDesk } from '../store/tellDesk.ts'
import { callDrivers, offerToDrivers, writeToDrivers } from './callDrivers.ts'
import { isAtTheDoor, isNearStart } from './driven.ts'
import { deliveryOf, isDelivered, orderOn, type StoredRide } from './state.ts'
import { boxNumberOf, duesOn } from './toRequest.ts'

const MINUTE = 60_000

/**
 * Tells one of a trip's people a step. It ends earlier messages about the trip, as "Nadie ha tomado
 * tu viaje".
 */
export function tellOfTrip(
  backend: BackendCore,
  userId: string,
  { id, kind }: StoredRide,
  { metadata, ...news }: NewMessage,
): void {
  deliver(backend, userId, {
    category: 'transport',
    message_type: 'transporte',
    metadata: { request_id: id, kind, ...metadata },
    waiting: id,
    ...news,
  })
}

/**
 * Tells a trip's driver of a change. If a courier made it at the store's desk, the message comes
 * read: it still updates the page on their phone.
 */
function tellDriver(
  backend: BackendCore,
  ride: StoredRide,
  by: StoredUser,
  news: NewMessage,
): void {
  const { driver_user_id: id } = ride
  if (id) tellOfTrip(backend, id, ride, { ...news, is_read: id === by.id })
}

/** A scheduled trip's time, to end a message with. */
export const timeOf = ({ scheduled_at }: StoredRide) =>
  scheduled_at ? ` Programado: ${storeMomentOf(scheduled_at)}` : ''

/** Offers a ride to drivers, again when its fare is raised. */
export function tellDrivers(backend: Backend, ride: StoredRide): void {
  const { world } = backend
  const order = orderOn(world, ride)
  if (order) return offerToDrivers(backend, order)
  const { requester_user_id, requester_display_name: passenger, fare_usdt } = ride
  const { boost_fires_total, driver_payout_fires } = ride.pricing_snapshot
  world.inboxMessages = world.inboxMessages.filter(({ offered_trip }) => offered_trip !== ride.id)
  writeToDrivers(backend, [requester_user_id], {
    title: boost_fires_total
      ? `${passenger} aumentó su oferta: ganas ${formatFires(driver_payout_fires)}`
      : `${passenger} busca transportista`,
    content: `De ${endLabel(ride, 'from', undefined)} a ${endLabel(ride, 'to', undefined)}.${timeOf(ride)}`,
    message_type: 'ride_request',
    metadata: { request_id: ride.id, kind: ride.kind },
    offered_trip: ride.id,
  })
  const sayOffers = () =>
    sayNow(
      backend,
      world.inboxMessages.filter(({ offered_trip }) => offered_trip === ride.id),
    )
  // Only after a minute is the offer shown above every page: mostly somebody at the board takes it sooner.
  if (!isForLater(ride)) world.clock.after(`offer:${ride.id}`, MINUTE, sayOffers)
  callDrivers(backend, { store_name: passenger, fare_usdt }, requester_user_id)
}

/** Names a trip by order and store: a driver may bring several to one place. */
export function whichOf(world: World, ride: StoredRide): string {
  const order = orderOn(world, ride)
  const goods = [order && `Pedido ${boxNumberOf(order)}`, ride.store_name]
  const which = goods.filter(Boolean).join(' de ')
  return `${which && `${which}. `}Destino: ${locationLabel(ride.to_location)}.`
}

/** Tells the others that somebody has ended a trip. */
export function tellOfEnd(
  backend: Backend,
  ride: StoredRide,
  endedBy?: StoredUser,
  /** The cash that the driver still has to bring to the store. */
  owed = '',
): void {
  const order = orderOn(backend.world, ride)
  const isCalledOff = ride.status === 'cancelled'
  const passengerId = ride.kind === 'ride' && ride.requester_user_id
  const refundedId = isCalledOff && (ride.payer_id ?? passengerId)
  const what = ride.kind === 'ride' ? 'Viaje' : 'Delivery'
  // Both sides may have several trips: the one that somebody waits for now may still come.
  const whichTo = (id: string) => {
    if (order) return `${boxNumberOf(order)} de ${ride.store_name}`
    return id === ride.driver_user_id ? requesterOf(ride) : locationLabel(ride.to_location)
  }
  const hour = ride.scheduled_at && storeMomentOf(ride.scheduled_at)
  for (const id of new Set([ride.driver_user_id, passengerId, refundedId])) {
    if (!id || id === endedBy?.id) continue
    const isParty = id === ride.driver_user_id || id === ride.requester_user_id
    const refund = id === refundedId ? ` Te devolvimos ${formatFires(ride.fare_fires)}.` : ''
    const hasGoods = isCalledOff && id === ride.driver_user_id && ride.pickup_photo_url
    const goods = hasGoods ? ' Pregunta en la tienda si entregas el pedido o lo devuelves.' : ''
    const cash = owed && ` Entrega ${owed} a la tienda.`
    const isDone = !isCalledOff && id === ride.driver_user_id
    deliver(backend, id, {
      // A message that asks for cash stays until the store has it. Of other finished trips, only
      // the last one stays unread.
      waiting: owed ? ride.id : undefined,
      replaces: isDone && !owed ? `paid-trip:${id}` : undefined,
      sayFor: isCalledOff && isParty ? AN_HOUR : undefined,
      title: isCalledOff ? doneWith(`${what} cancelado`, whichTo(id), hour) : `${what} confirmado`,
      content: `${whichOf(backend.world, ride)}${refund}${goods}${cash}${timeOf(ride)}`,
      category: 'transport',
      message_type: 'transporte',
      // Somebody who only paid the driver's invoice can't open the trip.
      metadata: isParty
        ? { request_id: ride.id, kind: ride.kind }
        : { url: paths.wallet({ tab: 'fires' }) },
    })
  }
}

/** Tells the driver that the passenger has raised the fare, which their board doesn't show by itself. */
export function tellOfRaise(backend: Backend, ride: StoredRide, added: number): void {
  if (!ride.driver_user_id) return
  const earning = formatFires(ride.pricing_snapshot.driver_payout_fires)
  tellOfTrip(backend, ride.driver_user_id, ride, {
    // Names the passenger, as several may go to one place.
    title: `${requesterOf(ride) || 'Tu pasajero'} aumentó la oferta en ${formatFires(added)}`,
    content: `${whichOf(backend.world, ride)} Ahora ganas ${earning}.${timeOf(ride)}`,
  })
}

/** An order's destination with its point on the map: that may change while the address stays the same. */
function spotOf({ invoice: { delivery_info: place } }: StoredOrder): string {
  const point = locationCoords(place)
  return `${place?.address} ${point ? pointText(point) : (place?.link ?? '')}`
}

/**
 * Tells an order's driver that something has changed: what to collect or, after a correction, also
 * address and time.
 */
export function tellOfPayment(
  backend: Backend,
  order: StoredOrder,
  by: StoredUser,
  /** The order that this one corrects. Its number is on the boxes. */
  before = order,
  isForAnotherTime = false,
): void {
  const ride = deliveryOf(backend.world, order.id)
  if (!ride || isDelivered(ride)) return
  const which = `pedido ${boxNumberOf(before)} de ${ride.store_name}`
  const isElsewhere = spotOf(order) !== spotOf(before)
  const next = before === order ? '' : ` Ahora es el ${boxNumberOf(order)}.`
  tellDriver(backend, ride, by, {
    // The title names the worst mistake that the driver could make, as they read nothing more on the road.
    title:
      isForAnotherTime && ride.scheduled_at
        ? `El ${which} ahora es para el ${storeMomentOf(ride.scheduled_at)}`
        : `Cambió ${isElsewhere ? 'la dirección' : 'el pago'} del ${which}`,
    content: `Destino: ${locationLabel(ride.to_location)}.${timeOf(ride)}${next}\n${duesOn(ride, order)}`,
    sayFor: AN_HOUR,
  })
}

/**
 * Tells an order's driver that it is ready, or no longer is. They may make another trip before, or
 * wait outside the store.
 */
export function tellWhetherReady(backend: BackendCore, order: StoredOrder, by: StoredUser): void {
  const ride = deliveryOf(backend.world, order.id)
  if (!ride || !['accepted', 'arrived_at_store'].includes(ride.status)) return
  // An order for another day must not be fetched today.
  if (isForLater(ride)) return
  const isReady = order.status === 'ready'
  tellDriver(backend, ride, by, {
    title: `El pedido ${boxNumberOf(order)} de ${ride.store_name} ${isReady ? 'ya' : 'aún no'} está listo`,
    content: `Destino: ${locationLabel(ride.to_location)}.${timeOf(ride)}`,
    sayFor: AN_HOUR,
    // Ends with the order's next step, like the buyer's message.
    replaces: stepsOf(order),
  })
}

export function tellOfNewAddress(
  backend: Backend,
  ride: StoredRide,
  order: StoredOrder,
  by: StoredUser,
): void {
  tellDriver(backend, ride, by, {
    title: `Cambió la dirección del pedido ${boxNumberOf(order)} de ${ride.store_name}`,
    content: `Ahora va a: ${locationLabel(ride.to_location)}.${timeOf(ride)}`,
    sayFor: AN_HOUR,
  })
}

/** Tells the passenger, once, that the driver is at the door: drivers don't ring. That ends as the driver leaves. */
export function callPassenger(backend: Backend, ride: StoredRide): void {
  if (!isNearStart(ride)) {
    const calls = callsTo(backend.world, ride.id, ride.requester_user_id)
    markRead(
      backend,
      calls.filter(({ metadata }) => metadata?.type === AWAITED),
    )
  }
  if (ride.is_called || !isAtTheDoor(ride)) return
  ride.is_called = true
  tellOfTrip(backend, ride.requester_user_id, ride, {
    title: 'Tu transportista llegó: te espera',
    content: `Te espera en: ${locationLabel(ride.from_location)}.`,
    metadata: { type: AWAITED },
    replaces: ride.id,
    sayFor: AN_HOUR,
  })
}

/** Tells the people who have to confirm an arrival, so that the driver is paid. */
export function tellOfArrival(
  backend: BackendCore,
  ride: StoredRide,
  /** People at the desk who know of it already. */
  except?: readonly string[],
): void {
  const { world } = backend
  const place = whichOf(world, ride)
  const type = 'delivery_check'
  if (!ride.store_id) {
    return tellOfTrip(backend, ride.requester_user_id, ride, {
      title: 'Tu transportista marcó la llegada',
      content: `${place} Confirma que llegaste para cerrar el viaje.${timeOf(ride)}`,
      metadata: { type },
      sayFor: UNTIL_READ,
    })
  }
  const news = {
    title: `Entregaron un pedido de ${ride.store_name}`,
    content: `${place} Verifícalo en «Pedidos», en el panel de tu tienda: hasta entonces el transportista no cobra.`,
    category: 'transport',
    message_type: 'transporte',
    metadata: { type, invoice_number: orderOn(world, ride)?.invoice_number },
    replaces: ride.id,
  }
  tellDesk(backend, ride.store_id, news, except)
}

/**
 * The name of the message that an order has lost its driver. It ends when a new one takes it, or
 * none is needed.
 */
export const driverGone = (orderId: string | null | undefined) => `driver-gone:${orderId}`

/** Tells the store that an order has lost its driver: it may have to bring the order itself. */
export function tellOfDriverGone(backend: Backend, ride: StoredRide, endedBy: StoredUser): void {
  const { world } = backend
  const taken = orderOn(world, ride)
  if (!taken || !ride.store_id || !ride.driver_user_id) return
  // If the order was corrected, the new one waits for a driver.
  const { id: orderId, invoice_number } = replacementOf(world, taken) ?? taken
  const number = `#${formatInvoiceNumber(invoice_number)}`
  const news = {
    title: `Pedido sin transportista: ${number} de ${ride.store_name}`,
    content: `Destino: ${locationLabel(ride.to_location)}.${timeOf(ride)} Buscamos otro.`,
    category: 'transport',
    message_type: 'transporte',
    metadata: { type: 'driver_gone', invoice_number },
    sayFor: AN_HOUR,
    waiting: driverGone(orderId),
  }
  tellDesk(backend, ride.store_id, news, [ride.driver_user_id, endedBy.id])
}
