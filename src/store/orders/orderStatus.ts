import { backendDate } from '@/core/dates/backendClock'
import { storeClock } from '@/core/dates/venezuela'
import { displayText, formatMoment, toDate } from '@/core/format'
import type { Tone } from '@/ui/Badge'
import type { Invoice, Order, OrderStatus, OrderType } from './orderRecords'
import { type Paid, paymentIn, sourceOf } from './paymentIn'
import { formatSchedule, scheduledTime, scheduleText } from './schedule'

export const STATUS_TONES: Record<OrderStatus, Tone> = {
  pending: 'warning',
  confirmed: 'accent',
  preparing: 'accent',
  ready: 'good',
  completed: 'good',
  cancelled: 'bad',
  void: 'bad',
}

/** An invoice that was voided counts like an order that was cancelled. */
export const isCancelled = (status: OrderStatus | undefined): boolean =>
  status === 'cancelled' || status === 'void'

/** The one rule of what counts as sold, so that desk, cash box, day close and reports agree. */
export const isSale = ({
  status,
  payment_status,
}: Partial<Pick<Order, 'status' | 'payment_status'>>): boolean =>
  payment_status === 'paid' && !isCancelled(status)

export const hasEnded = (status: OrderStatus | undefined): boolean =>
  status === 'completed' || isCancelled(status)

export const hasDriver = ({ transport_driver_user_id, transport_driver_username }: Order) =>
  Boolean(transport_driver_user_id || transport_driver_username)

/** The driver says that it arrived, and is paid once the store agrees. */
export const awaitsDeliveryCheck = ({ status, transport_status }: Order): boolean =>
  transport_status === 'delivered_pending' && !isCancelled(status)

/** A sale by QR was rung up by the store itself: it only waits to be paid. */
export const awaitsAcceptance = (order: Paid & Partial<Pick<Order, 'status'>>): boolean =>
  order.status === 'pending' && sourceOf(order) !== 'pos_qr'

/** What who registers by SMS is called until they choose a name: nobody at the door knows it. */
const GENERATED_NAME = /^u\d{6,}$/

/** Whom the staff call out, or ring up: by their phone, while an account has no name yet. */
export function buyerOf({
  customer_name,
  customer,
}: Pick<Order, 'customer_name' | 'customer'>): string {
  const name = String(displayText(customer_name))
  return (GENERATED_NAME.test(name) && customer?.phone) || name
}

/** Tells an order from the others, after a step or before a question: "#21", "María Pérez". */
export const namesOf = (order: Order) => {
  const number = order.invoice_number || order.code
  return [number && `#${number}`, buyerOf(order)] as const
}

export interface OrderStep {
  status: OrderStatus
  /** Of the button that takes it. */
  label: string
}

const STEPS: Partial<Record<OrderStatus, OrderStep>> = {
  pending: { status: 'confirmed', label: 'Aceptar' },
  confirmed: { status: 'preparing', label: 'Cocinar' },
  preparing: { status: 'ready', label: 'Marcar listo' },
  ready: { status: 'completed', label: 'Completar' },
}

/** Only a restaurant cooks; any other store hands over what it has accepted. */
export const nextOrderStatus = (status: OrderStatus, isRestaurant: boolean): OrderStep | null =>
  status === 'confirmed' && !isRestaurant
    ? { status: 'completed', label: 'Entregar' }
    : (STEPS[status] ?? null)

/** The number of the invoice that a sale corrects, which counts as well until it is voided. */
export const correctedIn = (order: Paid) => paymentIn(order)?.meta?.corrects

/**
 * Until it is voided, its money would be counted beside that of the sale which corrects it, or owed twice.
 */
export const correctionNote = ({ corrected_by: next }: Pick<Order, 'corrected_by'>) =>
  next ? `Ya se facturó la #${next}, que corrige esta. Si la reemplaza, anula esta.` : null

/** One transfer pays one order: in brackets, where else its reference stands. */
export const alsoPaying = ({ same_reference: others }: Pick<Order, 'same_reference'>) =>
  others?.length ? ` (también en la ${others.map((number) => `#${number}`).join(', ')})` : ''

export const chargedAnew = (order: Order): string | null =>
  order.payment_status === 'unpaid' ? correctionNote(order) : null

const aheadOf = (times: (string | null | undefined)[] = [], now: Date): Date[] =>
  times
    .flatMap((time) => toDate(time) ?? [])
    .filter((time) => time > now)
    .toSorted((one, other) => one.getTime() - other.getTime())

/** When its trips leave, or left. */
export const departuresOf = ({ items }: Pick<Invoice, 'items'>) =>
  items?.map(({ travel_booking }) => storeClock(travel_booking?.metadata?.departure_at))

/** A wedding in May is one press away from "Entregado", which counts its debt as cash of today. */
function questionAhead(order: Order, status: OrderStatus, now: Date) {
  const hours = aheadOf(
    order.appointments?.map(({ start_at }) => start_at),
    now,
  )
  if (hours.length > 0) {
    const times = hours.map(formatMoment).join(' y el ')
    const [are, them] = hours.length > 1 ? ['Las citas son', 'las'] : ['La cita es', 'la']
    const asked = isCancelled(status) ? `¿Cancelar${them}?` : `¿Ya ${them} atendiste?`
    return [`${are} el ${times}.`, asked]
  }
  const [departure] = aheadOf(departuresOf(order), now)
  // A ticket may be handed over as soon as it is paid.
  if (departure && (isCancelled(status) || order.payment_status !== 'paid')) {
    // One of its travellers may stay at home: the trip itself goes on.
    const asked = isCancelled(status) ? '¿Cancelar este pedido?' : '¿Ya te lo pagaron todo?'
    return [`El viaje sale el ${formatMoment(departure)}.`, asked]
  }
  const due = scheduledTime(order)
  const isAnotherDay = due && due > now && !scheduleText(order, now).startsWith('Para hoy')
  // Whoever refuses a new order has just read it.
  if (!isAnotherDay || (isCancelled(status) && order.status === 'pending')) return null
  const asked = isCancelled(status) ? '¿Cancelar este pedido?' : '¿Ya lo entregaste?'
  return [`Es para el ${formatSchedule(due, now)}.`, asked]
}

/**
 * Asked before a slip that nobody could take back: a day that is still ahead is gone, no driver comes for
 * an order that has ended, and whoever carries one goes unpaid.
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
  // One that was corrected hands its driver on, fare and all.
  const leavesDriver = order.transport_status === 'picked_up' && !order.corrected_by
  if (status === 'cancelled' && leavesDriver) {
    return 'El transportista ya lleva este pedido, y no cobrará por el viaje. ¿Cancelarlo?'
  }
  if (status !== 'completed' || order.type !== 'delivery') return null
  if (order.transport_status === 'accepted') {
    return 'El transportista aún no ha llegado por este pedido. ¿Ya lo llevó la tienda al cliente? Se cancelará su viaje.'
  }
  return hasDriver(order)
    ? null
    : 'Ningún transportista ha tomado este pedido. ¿Ya lo entregó la tienda?'
}

const TYPES: Record<Order['type'], string> = {
  pickup: 'Pickup',
  delivery: 'Delivery',
  dine_in: 'Mesa',
  table: 'Mesa',
}

/** What the till of a store without tables writes as the table. */
export const COUNTER = 'POS-1'
export const AT_THE_COUNTER = 'En tienda'

/**
 * An unknown type reads as it came, a missing one as "". Without a table, the till has corrected an
 * order from the shop.
 */
export const orderTypeLabel = ({
  type,
  table_number: table,
}: Pick<Order, 'type' | 'table_number'>): string =>
  (table === COUNTER && kindOf(type) === 'dine_in') || (!table && type === 'dine_in')
    ? AT_THE_COUNTER
    : (TYPES[type] ?? String(displayText(type)))

/** The till's labels are "Mesa 3" already, and whoever corrects an invoice writes "3". */
export const tableNameOf = ({ table_number }: Pick<Order, 'table_number'>): string =>
  String(displayText(table_number)).replace(/^mesa\s+/i, '')

/** Older orders say "table" for "dine_in". */
export const kindOf = (type: string) => (type === 'table' ? 'dine_in' : type)

/** The types by which reports can be narrowed, under the names that they have there. */
export const REPORT_TYPES: readonly { value: OrderType; label: string }[] = [
  { value: 'dine_in', label: 'En salón' },
  { value: 'pickup', label: 'Para llevar' },
  { value: 'delivery', label: 'Delivery' },
]
