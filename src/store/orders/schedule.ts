import { backendDate } from '@/core/dates/backendClock'
import { clockInVenezuela, clockNote, storeClock, storeTime } from '@/core/dates/venezuela'
import { formatDateTime, formatMoment, toDate } from '@/core/format'
import type { Order } from './orderRecords'

type Scheduled = Pick<Order, 'scheduled_order'>

/** When the buyer wants the order; null for an order that is for now. */
export const scheduledTime = ({ scheduled_order }: Scheduled): Date | null =>
  scheduled_order?.enabled ? storeTime(scheduled_order.scheduled_for) : null

/** Whether an order for a later time still waits to be prepared. */
export const isWaitingForItsHour = (order: Scheduled & Pick<Order, 'status'>): boolean =>
  Boolean(scheduledTime(order)) && ['pending', 'confirmed'].includes(order.status)

/** "Hoy, 16:00", by the store's clock; the date in place of "Hoy" where the viewer has another day. */
export function formatSchedule(moment: string | null | undefined, now = backendDate()): string {
  const today = new Date(clockInVenezuela(now.getTime()))
  const time = storeClock(moment)
  if (today.getDate() === now.getDate()) return formatDateTime(time, today)
  return toDate(time) ? formatMoment(time) : ''
}

/** "09:00 con Yuli": the client may want that person and no other. */
export const hourWith = (time: string, attendant: string | null | undefined): string =>
  attendant ? `${time} con ${attendant}` : time

/**
 * "Para hoy, 16:00" or "Para el 28/12, 10:00", abroad with a note that this is Venezuela's time; "" for an
 * order that is for now.
 */
export function scheduleText({ scheduled_order }: Scheduled, now?: Date): string {
  const text = scheduled_order?.enabled && formatSchedule(scheduled_order.scheduled_for, now)
  if (!text) return ''
  return (/^\d/.test(text) ? `Para el ${text}` : `Para ${text.toLowerCase()}`) + clockNote(now)
}
