import { backendNow } from '@/core/dates/backendClock'
import { clockInVenezuela, hourInVenezuela, storeClock } from '@/core/dates/venezuela'
import { displayText, toDate } from '@/core/format'
import { scheduledTime, scheduleText } from '@/store/orders/schedule'
import { stateText } from '@/store/stateText'
import type { MyAppointment, MyOrder, MyTravelBooking } from '../records'

export const storeText = ({ store_name }: { store_name?: unknown }) =>
  displayText(store_name) || 'Tienda'

/** Copied from `isCancelled`, whose file loads all of a store's order desk. */
const CALLED_OFF = ['cancelled', 'void']

/**
 * The state of a payment. An unpaid order reads "Por confirmar", because its buyer may have
 * sent a transfer that the store has yet to check. A cancelled order is never checked: then the
 * buyer must ask for the money.
 */
export function paymentText({ status, payment_status }: MyOrder): string {
  if (payment_status !== 'unpaid') return stateText(payment_status)
  return CALLED_OFF.includes(String(status)) ? 'No confirmado' : 'Por confirmar'
}

/** "Para el 30/12, 07:00", until the order has ended. */
export const dueText = (order: MyOrder): string =>
  ['completed', ...CALLED_OFF].includes(String(order.status)) ? '' : scheduleText(order)

const DAY_MS = 86_400_000
/** Counts as coming until a day after its time: many stores never mark an order as handed over. */
const isComing = (order: MyOrder): boolean =>
  dueText(order) !== '' && Number(scheduledTime(order)) > backendNow() - DAY_MS

/** Planned orders come first, then the rest as they are. */
export const comingFirst = (orders: readonly MyOrder[]): MyOrder[] => [
  ...orders.filter(isComing),
  ...orders.filter((order) => !isComing(order)),
]

/** The next trip comes first, then the others, whenever they were booked. */
export function nextTripFirst(bookings: readonly MyTravelBooking[]): MyTravelBooking[] {
  const now = clockInVenezuela(backendNow())
  const departureOf = ({ departure_at }: MyTravelBooking) => storeClock(departure_at) ?? ''
  const isAhead = (booking: MyTravelBooking) =>
    departureOf(booking) > now && !CALLED_OFF.includes(String(booking.status))
  return [
    ...bookings
      .filter(isAhead)
      .toSorted((one, other) => departureOf(one).localeCompare(departureOf(other))),
    ...bookings.filter((booking) => !isAhead(booking)),
  ]
}

export const bookingTitle = ({ product_name, destination }: MyTravelBooking) =>
  product_name || displayText(destination) || 'Reserva de viaje'

export const appointmentTitle = ({ service_name, store_name }: MyAppointment) =>
  [service_name || 'Servicio', displayText(store_name)].filter(Boolean).join(' • ')

const moment = new Intl.DateTimeFormat('es-VE', {
  day: '2-digit',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
})

/** "29 dic., 10:30"; empty for a time that can't be read. */
export function momentText(value: string | null | undefined): string {
  const date = toDate(value)
  return date ? moment.format(date).replace('-', ' ') : ''
}

/** An appointment's time, here and in Venezuela, and its state. */
export const appointmentLines = ({ start_at, status }: MyAppointment): string[] => [
  momentText(start_at),
  hourInVenezuela(start_at),
  `Estado: ${stateText(status, 'confirmed')}`,
]
