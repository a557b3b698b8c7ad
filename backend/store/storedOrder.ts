import type { WireId } from '@/core/wire'
import type { Discounted } from '@/store/money/discount'
import type { Tender } from '@/store/money/tender'
import type {
  CurrencySnapshot,
  Invoice,
  InvoiceAuditEntry,
  Order,
  OrderCreateItem,
  OrderItem,
  OrderPayment,
  OrderPlace,
  OrderStatus,
  ScheduledOrder,
} from '@/store/orders/orderRecords'
import type { EarlierTerms } from '@/store/orders/soldLines'
import type { JointOwner, Store } from '@/store/records'
import { isRestaurant } from '@/store/storeTraits'
import { storeInstantOf } from '../server/storeDays.ts'
import type { StoredUser } from '../server/world.ts'

/** With the CV that its buyer chose for it. */
export type StoredItem = OrderItem & Partial<Pick<OrderCreateItem, 'cv_builder_id'>>

export interface StoredOrder extends Order {
  items: StoredItem[]
  invoice_number: number
  payment_method: OrderPayment
  invoice: Invoice
  customer_id: string | null
  /** Who bought, where that is somebody of the store's register without an account. */
  guest_id?: string
  /** Who sold it, where that was somebody of the staff. */
  seller_id?: string
  /** Who gives the services that it has booked, for each of its hours. */
  served_by?: { product_id: WireId; user_id: string }[]
  /** The platform's share, as it was that day. */
  commission_percentage: number
  /** What each of the staff earned that day, by user id. One that corrects another keeps those of that one. */
  staff_percentages?: Record<string, number>
  /** What the staff earns with it, in dollars and by user id; due once the order is paid. */
  staff_shares?: Record<string, number>
  /**
   * Fires that staff had been paid for it, or for a correction of it, when that was undone or became
   * another's: they stay with them. By user id.
   */
  kept_by_staff?: Record<string, number>
  /** Its edits and its void, newest first. */
  audit?: InvoiceAuditEntry[]
  credit_note_number?: number
  /** What its delivery costs the store, whatever the buyer pays for it. */
  delivery_cost_usdt?: number
  /** The id of the order that it replaces, once that is voided. */
  corrects?: string
  /** Some other one was to replace it. */
  is_corrected?: boolean
  /** It was charged without amounts: what had come for that order counts here. */
  takes_over?: boolean
  /** The first of its corrections holds, by product id, of how many units which joint owners know. */
  told_owners?: Record<string, { units: number; owners: JointOwner[] }>
  /** The checkout that made it, so that a retry finds it again. */
  client_request_id?: string
  rates: CurrencySnapshot
  paid_at?: string
  /** What staff entered while it was unpaid, as it came. */
  parts?: { at: string; paid: Tender }[]
  /** The bolívares among them, each at the rate of its day. */
  bolivars?: { amount: number; rate: number }[]
  /** Its desk has read that its hour is near. */
  is_desk_reminded?: boolean
  /** Its buyer has read that nobody has accepted it. */
  is_doubt_told?: boolean
  /** Who of the staff cancelled it or gave its buyer the goods, where desk, kitchen or till noted it. */
  ended_by?: string
  /** When it was cancelled or voided, and its money went back. */
  undone_at?: string
  /** Whether its goods had come by then. */
  had_arrived?: boolean
  /** The part of `change_fires` that waits until the store has the money. */
  change_fires_due?: number
  /** What a cancellation gives back, and to whom, however the invoice was edited since. */
  fires_paid?: { user_id: string; amount: number }
}

export interface NewOrder extends Discounted {
  storeId: WireId
  items: OrderCreateItem[]
  /** For each item, what its table's guests or its invoice had it for. */
  earlier?: EarlierTerms[]
  /** Without amounts it takes over those of the invoice that it corrects, whose buyer pays the rest later. */
  isUntyped?: boolean
  /** It was to settle a table's account, of which another till has left nothing. */
  isPaidElsewhere?: boolean
  payment: OrderPayment
  type: Order['type']
  customer: StoredUser | undefined
  /** Who sells it at the counter. */
  seller?: StoredUser
  corrects?: string
  table?: string | null
  guest?: { name?: string | null; phone?: string | null; email?: string | null; ci?: string | null }
  place?: OrderPlace | null
  scheduled?: ScheduledOrder
  /** The rates that the buyer paid by. */
  rates?: CurrencySnapshot
  /** The total that the buyer agreed to, where no amounts are entered. */
  agreedTotal?: number
  requestId?: string
  /** At the counter the money is there before the order. */
  isPaid?: boolean
  /** All its amounts are there; what they leave to pay comes with the goods. */
  hasCome?: boolean
  /** The amounts must cover the total; what is more comes back, as Fires when asked for. */
  isPaidInFull?: boolean
  guestId?: string
  wantsChangeInFires?: boolean
}

/** When its buyer wants it, if not at once. */
export const dueAt = ({
  scheduled_order,
}: Pick<StoredOrder, 'scheduled_order'>): string | undefined =>
  storeInstantOf(scheduled_order?.scheduled_for)

export const isAtTheTill = ({ source }: OrderPayment) => source === 'pos' || source === 'pos_qr'

/** Nobody brings or prepares it before. The store itself rings up a sale by QR: that waits to be paid. */
export const isAccepted = ({ status, payment_method, payment_status }: StoredOrder): boolean =>
  payment_method.source === 'pos_qr' ? payment_status === 'paid' : status !== 'pending'

/**
 * What is paid at the counter needs no accepting, and only a restaurant has more to do with it, unless it is
 * for another day.
 */
export function statusAtTheTill(
  store: Store,
  order: Pick<StoredOrder, 'type' | 'scheduled_order'>,
): OrderStatus {
  const isForLater = Date.parse(dueAt(order) ?? '') > Date.now()
  return isRestaurant(store) || order.type === 'delivery' || isForLater ? 'confirmed' : 'completed'
}

/** What tells its buyer how far an order is, until the next step or its end. */
export const stepsOf = ({ id }: StoredOrder) => `steps:${id}`
