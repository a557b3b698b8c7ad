import { clockInVenezuela } from '@/core/dates/venezuela'
import { formatDateTime, toDate } from '@/core/format'
import type { Order } from './orderRecords'

type Scheduled = Pick<Order, 'scheduled_order'>

/** When its buyer wants an order that isn't for now. */
export const scheduledTime = ({ scheduled_order }: Scheduled): Date | null =>
  scheduled_order?.enabled ? toDate(scheduled_order.scheduled_for) : null

/** "Hoy, 16:00", where today is the store's: a clock elsewhere may stand at another day already. */
export const formatSchedule = (moment: Parameters<typeof toDate>[0], now = new Date()): string =>
  formatDateTime(moment, new Date(clockInVenezuela(now.getTime())))

/** "Para hoy, 16:00", "Para el 28/12, 10:00"; "" for an order that is for now. */
export function scheduleText(order: Scheduled, now?: Date): string {
  const text = formatSchedule(scheduledTime(order), now)
  return text && (/^\d/.test(text) ? `Para el ${text}` : `Para ${text.toLowerCase()}`)
}
