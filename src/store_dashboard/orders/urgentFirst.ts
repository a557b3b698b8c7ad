import { dayOf } from '@/core/dates/dayRange'
import { storeTime } from '@/core/dates/venezuela'
import { sameId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'
import { awaitsAcceptance, departuresOf, isCancelled } from '@/store/orders/orderStatus'
import { scheduledTime } from '@/store/orders/schedule'

/** Whether an order of an earlier day is due today, or was before: goods, an appointment or a trip. */
function isDue(order: Order, now: Date): boolean {
  const hour = order.appointments?.[0]?.start_at ?? departuresOf(order)?.find(Boolean)
  const due = scheduledTime(order) ?? storeTime(hour)
  return due !== null && dayOf(due) <= dayOf(now) && dayOf(order.created_at) < dayOf(due)
}

/**
 * Sorts the most urgent orders to the top: first the one opened from a message, then those to accept, then
 * those that are due. Newer orders would otherwise hide them.
 */
export const urgentFirst = (now: Date, asked: string | null) => (orders: Order[]) => {
  const urgency = (order: Order) => {
    if (sameId(order.invoice_number, asked)) return 3
    return awaitsAcceptance(order) ? 2 : Number(isDue(order, now))
  }
  return orders
    .filter(({ status }) => !isCancelled(status))
    .toSorted(
      (a, b) => urgency(b) - urgency(a) || Date.parse(b.created_at) - Date.parse(a.created_at),
    )
}
