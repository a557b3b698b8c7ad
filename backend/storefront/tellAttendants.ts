import { paths } from '@/core/links/paths'
import { sameId } from '@/core/wire'
import { isCancelled } from '@/store/orders/orderStatus'
import { locationLabel } from '@/transport/locations'
import type { BackendCore } from '../server/backend.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { atTheDeskOf, soldProductIn, storeIn } from '../server/stores.ts'
import type { StoredUser, World } from '../server/world.ts'
import { deliver, ifSoon, noteSettled } from '../shell/inbox.ts'
import { correctedOrder, replacementOf } from '../store/corrections.ts'
import { contactOf } from '../store/sales.ts'
import { isAtTheTill, type StoredOrder } from '../store/storedOrder.ts'
import { hoursAtHome } from '../transport/callDrivers.ts'
import { hoursOf, type StoredAppointment } from './bookings.ts'

/**
 * The name of the messages to staff about an appointment. Made of person and time, as a correction
 * gives it a new id.
 */
export const waitingFor = ({ staff_id, start_at }: StoredAppointment) => `${staff_id} ${start_at}`

/** The new place of an order's appointment, if that differs from the order before. */
function newPlaceOf(world: World, order: StoredOrder, before: StoredOrder): string | undefined {
  const { type, store_id, invoice } = order
  const place = invoice.delivery_info
  const isAtHome = (one: StoredOrder) => hoursAtHome(world, one).length > 0
  if (isAtHome(order)) {
    const isSame = !place?.address || place.address === before.invoice.delivery_info?.address
    return isSame ? undefined : locationLabel(place)
  }
  return type !== 'delivery' && isAtHome(before) ? storeIn(world, store_id).name : undefined
}

/**
 * Tells staff who serve a client at home that the address has changed: they may have looked at it
 * days before.
 */
export function tellOfNewPlace(
  backend: BackendCore,
  order: StoredOrder,
  /** The person who changed the address. */
  by?: StoredUser,
  hours = hoursAtHome(backend.world, order),
  place = locationLabel(order.invoice.delivery_info),
): void {
  const { invoice_number, status } = order
  if (isCancelled(status)) return
  const { name: store, slug } = storeIn(backend.world, order.store_id)
  const client = contactOf(order)
  for (const hour of hours) {
    const { staff_id, start_at, end_at } = hour
    const attendant = backend.world.staff.find((one) => one.is_active && one.id === staff_id)
    if (!attendant || attendant.user_id === by?.id || Date.parse(end_at) < Date.now()) continue
    deliver(backend, attendant.user_id, {
      title: `Cambió la dirección de tu cita del ${storeMomentOf(start_at)} en ${store}`,
      content: `Ahora es en: ${place}${client && `\nCliente: ${client}`}`,
      category: 'commerce',
      message_type: 'reserva_cambiada',
      replaces: waitingFor(hour),
      metadata: { url: paths.invoice(slug, invoice_number) },
      sayFor: ifSoon(start_at),
    })
  }
}

/** Whether the same time was booked before, and cancelled. */
const wasGivenBack = ({ appointments, orders }: World, hour: StoredAppointment): boolean =>
  appointments.some(
    (one) =>
      waitingFor(one) === waitingFor(hour) &&
      orders.some(({ id, status }) => id === one.order_id && isCancelled(status)),
  )

/**
 * Tells staff that an appointment with them was booked or cancelled: they may see neither desk nor
 * till before it.
 */
export function tellAttendants(
  backend: BackendCore,
  order: StoredOrder,
  hours: readonly StoredAppointment[],
  news: 'booked' | 'cancelled',
  /** The person who cancels, and needs no message. */
  by?: StoredUser,
): void {
  const { world } = backend
  const others = [correctedOrder(world, order), replacementOf(world, order)].filter(
    (one) => one && !isCancelled(one.status),
  )
  const isAlike = (a: StoredAppointment, b: StoredAppointment) =>
    a.staff_id === b.staff_id && sameId(a.service_product_id, b.service_product_id)
  const isSame = (a: StoredAppointment, b: StoredAppointment) =>
    isAlike(a, b) && a.start_at === b.start_at
  const hoursOfOthers = world.appointments.filter(({ order_id }) =>
    others.some((one) => one!.id === order_id),
  )
  // An appointment that stays in a correction isn't reported: its staff would read it as cancelled,
  // and stay away.
  const isKept = (hour: StoredAppointment) => hoursOfOthers.some((one) => isSame(one, hour))
  const newHours = hoursOfOthers.filter((one) => !hours.some((hour) => isSame(one, hour)))
  /** The appointment that replaces a cancelled one, so that one message can name both. */
  const takeNewHourOf = (hour: StoredAppointment) => {
    const place = news === 'cancelled' ? newHours.findIndex((one) => isAlike(one, hour)) : -1
    return place < 0 ? undefined : newHours.splice(place, 1)[0]
  }
  const store = storeIn(world, order.store_id)
  const client = contactOf(order)
  // The seller knows of it, and the desk reads it in the message about the order.
  const desk = isAtTheTill(order.payment_method) ? [] : atTheDeskOf(world, store.id)
  const informed = news === 'booked' ? [order.seller_id, ...desk] : [by?.id]
  for (const hour of hours) {
    const { staff_id, service_product_id, start_at, end_at } = hour
    if (isKept(hour)) continue
    const moved = takeNewHourOf(hour)
    // The last message about this time ends: unread "booked" and "cancelled" must not stand side by side.
    noteSettled(backend, waitingFor(hour))
    const attendant = world.staff.find(({ id, is_active }) => is_active && id === staff_id)?.user_id
    if (!attendant || informed.includes(attendant) || Date.parse(end_at) < Date.now()) continue
    // One message tells both.
    if (moved) noteSettled(backend, waitingFor(moved))
    // After the cancellation, the person may have made other plans.
    const isAgain = news === 'booked' && wasGivenBack(world, hour)
    const booked = `${isAgain ? 'Vuelves a tener' : 'Tienes'} una cita en ${store.name}: ${storeMomentOf(start_at)}`
    const lost = moved
      ? `Cambió tu cita en ${store.name}: ${storeMomentOf(moved.start_at)}, ya no ${storeMomentOf(start_at)}`
      : `Ya no tienes la cita del ${storeMomentOf(start_at)} en ${store.name}`
    const kind = news === 'booked' ? 'cita' : 'cita_cancelada'
    const now = others.find((one) => one!.id === moved?.order_id) ?? order
    const place = newPlaceOf(world, now, order)
    // The message must say so, or the person waits for the client at the store.
    const isAtHome = news === 'booked' && hoursAtHome(world, order).includes(hour)
    const comesAt = (moved ?? hour).start_at
    deliver(backend, attendant, {
      title: news === 'booked' ? booked : lost,
      content: [
        `${soldProductIn(store, service_product_id)?.name ?? 'Servicio'}: ${storeMomentOf(comesAt)}`,
        isAtHome && `A domicilio: ${locationLabel(order.invoice.delivery_info)}`,
        place && `Ahora es en: ${place}`,
        client && `Cliente: ${client}`,
      ],
      category: 'commerce',
      message_type: moved || isAgain ? 'reserva_cambiada' : kind,
      waiting: waitingFor(moved ?? hour),
      metadata: { url: paths.invoice(store.slug, now.invoice_number) },
      sayFor: ifSoon(comesAt, start_at),
    })
  }
  const next = news === 'cancelled' ? replacementOf(world, order) : undefined
  const place = next && newPlaceOf(world, next, order)
  if (!place) return
  const kept = hoursOf(world, next).filter((one) => hours.some((hour) => isSame(one, hour)))
  tellOfNewPlace(backend, next, by, kept, place)
}
