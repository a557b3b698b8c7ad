import { storeClock } from '@/core/dates/venezuela'
import { displayText } from '@/core/format'
import { calledName } from '@/store/people/calledName'
import type { Tone } from '@/ui/Badge'
import type { Invoice, Order, OrderStatus, OrderType } from './orderRecords'
import { type Paid, paymentIn, sourceOf } from './paymentIn'

export const STATUS_TONES: Record<OrderStatus, Tone> = {
  pending: 'warning',
  confirmed: 'accent',
  preparing: 'accent',
  ready: 'good',
  completed: 'good',
  cancelled: 'bad',
  void: 'bad',
}

/** A voided invoice counts as a cancelled order. */
export const isCancelled = (status: OrderStatus | undefined): boolean =>
  status === 'cancelled' || status === 'void'

/** The one rule for what counts as sold, so that order desk, cash box, day close and reports agree. */
export const isSale = ({
  status,
  payment_status,
}: Partial<Pick<Order, 'status' | 'payment_status'>>): boolean =>
  payment_status === 'paid' && !isCancelled(status)

export const hasEnded = (status: OrderStatus | undefined): boolean =>
  status === 'completed' || isCancelled(status)

export const hasDriver = ({ transport_driver_user_id, transport_driver_username }: Order) =>
  Boolean(transport_driver_user_id || transport_driver_username)

/** The driver has reported the delivery, and is paid once the store confirms it. */
export const awaitsDeliveryCheck = ({ status, transport_status }: Order): boolean =>
  transport_status === 'delivered_pending' && !isCancelled(status)

/** Whether the store has to accept the order first. A sale by QR only awaits its payment. */
export const awaitsAcceptance = (order: Paid & Partial<Pick<Order, 'status'>>): boolean =>
  order.status === 'pending' && sourceOf(order) !== 'pos_qr'

interface Bought {
  /** Lists name the buyer here, invoices in `customer`. */
  customer_name?: string | null
  customer?: { name?: string | null; phone?: string | null } | null
}

/** The buyer's name, as staff use it. */
export const buyerOf = ({ customer_name, customer }: Bought): string =>
  calledName(customer_name ?? customer?.name, customer?.phone)

/** Names an order in messages and questions: "#21", "María Pérez". */
export const namesOf = (order: Order) => {
  const number = order.invoice_number || order.code
  return [number && `#${number}`, buyerOf(order)] as const
}

export interface OrderStep {
  status: OrderStatus
  /** The text of its button. */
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

/** The number of the invoice that a sale corrects. Both count until that invoice is voided. */
export const correctedNumber = (order: Paid) => paymentIn(order)?.meta?.corrects

/** Asks staff to void an invoice that another one replaces: until then its money counts twice. */
export const correctionNote = ({ corrected_by: next }: Pick<Order, 'corrected_by'>) =>
  next ? `Ya se facturó la #${next}, que corrige esta. Si la reemplaza, anula esta.` : null

/** Names the other orders with the same transfer, in brackets, to stand behind its reference. */
export const alsoPaying = ({ same_reference: others }: Pick<Order, 'same_reference'>) =>
  others?.length ? ` (también en la ${others.map((number) => `#${number}`).join(', ')})` : ''

export const chargedAnew = (order: Order): string | null =>
  order.payment_status === 'unpaid' ? correctionNote(order) : null

/** When the trips of an order leave, or left. */
export const departuresOf = ({ items }: Pick<Invoice, 'items'>) =>
  items?.map(({ travel_booking }) => storeClock(travel_booking?.metadata?.departure_at))

const TYPES: Record<Order['type'], string> = {
  pickup: 'Pickup',
  delivery: 'Delivery',
  dine_in: 'Mesa',
  table: 'Mesa',
}

/** The table's name in sales of a till without tables. */
export const COUNTER = 'POS-1'
export const AT_THE_COUNTER = 'En tienda'

/** An unknown type reads as it came. A "dine_in" without a table is a web order that the till corrected. */
export const orderTypeLabel = ({
  type,
  table_number: table,
}: Pick<Order, 'type' | 'table_number'>): string =>
  (table === COUNTER && kindOf(type) === 'dine_in') || (!table && type === 'dine_in')
    ? AT_THE_COUNTER
    : (TYPES[type] ?? displayText(type))

/** The table without the word "Mesa": the till stores "Mesa 3", an edited invoice perhaps "3". */
export const tableNameOf = ({ table_number }: Pick<Order, 'table_number'>): string =>
  displayText(table_number).replace(/^mesa\s+/i, '')

/** Older orders say "table" for "dine_in". */
export const kindOf = (type: string) => (type === 'table' ? 'dine_in' : type)

/** The types of order by which reports can be filtered, with the labels used there. */
export const REPORT_TYPES: readonly { value: OrderType; label: string }[] = [
  { value: 'dine_in', label: 'En salón' },
  { value: 'pickup', label: 'Para llevar' },
  { value: 'delivery', label: 'Delivery' },
]
