import { displayText, toDate } from '@/core/format'
import type { MyAppointment, MyTravelBooking } from '../records'

const STATES = new Map([
  ['pending', 'Pendiente'],
  ['confirmed', 'Confirmado'],
  ['preparing', 'Preparando'],
  ['ready', 'Listo'],
  ['completed', 'Completado'],
  ['cancelled', 'Cancelado'],
  ['void', 'Anulado'],
  ['paid', 'Pagado'],
  ['unpaid', 'Sin pagar'],
  ['draft', 'Borrador'],
  ['active', 'Activo'],
])

/** A state in Spanish; one that we don't know, as it came. */
export function stateText(state: unknown, whenMissing = 'pending'): string {
  const text = String(displayText(state) || whenMissing)
  return STATES.get(text) ?? text
}

export const storeText = ({ store_name }: { store_name?: unknown }) =>
  displayText(store_name) || 'Tienda'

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

/** "29 dic., 10:30"; nothing for a time that can't be read. */
export function momentText(value: string | null | undefined): string {
  const date = toDate(value)
  return date ? moment.format(date).replace('-', ' ') : ''
}
