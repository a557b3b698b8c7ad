import { backendDate } from '@/core/dates/backendClock'
import { momentInVenezuela, storeTime } from '@/core/dates/venezuela'
import type { Order, OrderStatus } from './orderRecords'
import { alsoPaying, chargedAnew, departuresOf, hasEnded, isCancelled } from './orderStatus'
import { scheduledTime, scheduleText } from './schedule'

const aheadOf = (times: (string | null | undefined)[] = [], now: Date): Date[] =>
  times
    .flatMap((time) => storeTime(time) ?? [])
    .filter((time) => time > now)
    .toSorted((one, other) => one.getTime() - other.getTime())

/** Asks before an order for a later day is ended: "Entregado" would count its debt as cash of today. */
function questionAhead(order: Order, status: OrderStatus, now: Date) {
  const hours = aheadOf(
    order.appointments?.map(({ start_at }) => start_at),
    now,
  )
  if (hours.length > 0) {
    const times = hours.map(momentInVenezuela).join(' y el ')
    const [are, them] = hours.length > 1 ? ['Las citas son', 'las'] : ['La cita es', 'la']
    const asked = isCancelled(status) ? `¿Cancelar${them}?` : `¿Ya ${them} atendiste?`
    return [`${are} el ${times}.`, asked]
  }
  const [departure] = aheadOf(departuresOf(order), now)
  // A ticket may be handed over as soon as it is paid.
  if (departure && (isCancelled(status) || order.payment_status !== 'paid')) {
    // The question names the order, as the trip itself isn't cancelled.
    const asked = isCancelled(status) ? '¿Cancelar este pedido?' : '¿Ya te lo pagaron todo?'
    return [`El viaje sale el ${momentInVenezuela(departure)}.`, asked]
  }
  const due = scheduledTime(order)
  const text = scheduleText(order, now)
  const isAnotherDay = due && due > now && !text.startsWith('Para hoy')
  // A new order can be refused without a question: staff have just read its day.
  if (!isAnotherDay || (isCancelled(status) && order.status === 'pending')) return null
  const asked = isCancelled(status) ? '¿Cancelar este pedido?' : '¿Ya lo entregaste?'
  return [`Es ${text.replace('P', 'p')}.`, asked]
}

/**
 * The question before a step that nobody can take back. The step may give up a booked day, leave a delivery
 * without a driver, or leave the driver unpaid.
 */
export function questionBefore(
  order: Order,
  status: OrderStatus,
  now = backendDate(),
): string | null {
  const [ahead, asked] = (hasEnded(status) && questionAhead(order, status, now)) || []
  const question = questionOfStep(order, status) ?? asked
  return question ? [ahead, question].filter(Boolean).join(' ') : null
}

function questionOfStep(order: Order, status: OrderStatus): string | null {
  const isCounted = status === 'completed' || (order.status === 'pending' && !isCancelled(status))
  const charged = isCounted && chargedAnew(order)
  if (charged) return `${charged} ¿Cobrar también esta?`
  const others = order.status === 'pending' && !isCancelled(status) && alsoPaying(order)
  if (others) return `Revisa la referencia de su pago${others}: ¿te llegaron dos?`
  // A corrected order passes its driver on to the new one, with the fare.
  const leavesDriver = order.transport_status === 'picked_up' && !order.corrected_by
  if (status === 'cancelled' && leavesDriver) {
    return 'El transportista ya lleva este pedido, y no cobrará por el viaje. ¿Cancelarlo?'
  }
  if (status !== 'completed' || order.type !== 'delivery') return null
  if (order.transport_status === 'accepted') {
    return 'El transportista aún no ha llegado por este pedido. ¿Ya lo llevó la tienda al cliente? Se cancelará su viaje.'
  }
  return order.transport_status === 'open'
    ? 'Ningún transportista ha tomado este pedido. ¿Ya lo entregó la tienda?'
    : null
}
