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

/** A line with the CV that its buyer chose for it. */
export type StoredItem = OrderItem & Partial<Pick<OrderCreateItem, 'cv_builder_id'>>

export interface StoredOrder extends Order {
  items: StoredItem[]
  invoice_number: number
  payment_method: OrderPayment
  invoice: Invoice
  customer_id: string | null
  /** The buyer, where the store has registered them without an account. */
  guest_id?: string
  /** The staff member who sold it, if any. */
  seller_id?: string
  /** The staff member who gives each booked service. */
  served_by?: { product_id: WireId; user_id: string }[]
  /** The platform's percentage on the day of the sale. */
  commission_percentage: number
  /** Each staff member's percentage on that day, by user id. A correction keeps those of its order. */
  staff_percentages?: Record<string, number>
  /** What the staff earns with it, in dollars and by user id; due once the order is paid. */
  staff_shares?: Record<string, number>
  /**
   * Fires already paid to staff for this order or its corrections when those were undone or given
   * to another seller. The staff keep them. By user id.
   */
  kept_by_staff?: Record<string, number>
  /** The invoice's changes and its void, newest first. */
  audit?: InvoiceAuditEntry[]
  credit_note_number?: number
  /** The delivery's cost for the store, whatever the buyer pays. */
  delivery_cost_usdt?: number
  /** The id of the order that this one replaces once that is voided. */
  corrects?: string
  /** Whether another order was made to replace this one. */
  is_corrected?: boolean
  /**
   * Whether it was charged without amounts: the money that had come for the corrected order then
   * counts here.
   */
  takes_over?: boolean
  /**
   * Kept at the first order of a chain of corrections. By product id: how many units were reported
   * as sold, and to which joint owners.
   */
  told_owners?: Record<string, { units: number; owners: JointOwner[] }>
  /** The id of the checkout that made the order: a retry finds it by that. */
  client_request_id?: string
  rates: CurrencySnapshot
  paid_at?: string
  /** Part payments that staff entered while the order was unpaid. */
  parts?: { at: string; paid: Tender }[]
  /** The bolívares among the part payments, each with that day's rate. */
  bolivars?: { amount: number; rate: number }[]
  /** Whether the store's desk was reminded that the order is due soon. */
  is_desk_reminded?: boolean
  /** Whether the buyer was told that nobody has accepted the order yet. */
  is_doubt_told?: boolean
  /** The staff member at desk, kitchen or till who cancelled the order or handed it over. */
  ended_by?: string
  /** When the order was cancelled or voided, and its money given back. */
  undone_at?: string
  /** Whether the goods had reached the buyer by then. */
  had_arrived?: boolean
  /** The part of `change_fires` that the store pays once it has the money. */
  change_fires_due?: number
  /**
   * The Fires that a cancellation gives back, and their payer. Later changes to the invoice don't
   * touch them.
   */
  fires_paid?: { user_id: string; amount: number }
}

export interface NewOrder extends Discounted {
  storeId: WireId
  items: OrderCreateItem[]
  /** For each item, the terms at which its table or the corrected invoice had it. */
  earlier?: EarlierTerms[]
  /**
   * Without amounts, the order takes over the payment of the invoice that it corrects, and its
   * buyer pays the rest later.
   */
  isUntyped?: boolean
  /** The sale was to settle a table's account that another till has already charged in full. */
  isPaidElsewhere?: boolean
  payment: OrderPayment
  type: Order['type']
  customer: StoredUser | undefined
  /** The person who sells at the counter. */
  seller?: StoredUser
  corrects?: string
  table?: string | null
  guest?: { name?: string | null; phone?: string | null; email?: string | null; ci?: string | null }
  place?: OrderPlace | null
  scheduled?: ScheduledOrder
  /** The rates at which the buyer paid. */
  rates?: CurrencySnapshot
  /** The total that the buyer agreed to, where the sale has no amounts. */
  agreedTotal?: number
  requestId?: string
  /** At the counter the money comes before the order. */
  isPaid?: boolean
  /** All its amounts are already paid; any rest comes with the goods. */
  hasCome?: boolean
  /** The amounts must cover the total. The excess is returned, in Fires if the buyer asks for it. */
  isPaidInFull?: boolean
  guestId?: string
  wantsChangeInFires?: boolean
}

/** The time for which the buyer wants the order, if not at once. */
export const dueAt = ({
  scheduled_order,
}: Pick<StoredOrder, 'scheduled_order'>): string | undefined =>
  storeInstantOf(scheduled_order?.scheduled_for)

export const isAtTheTill = ({ source }: OrderPayment) => source === 'pos' || source === 'pos_qr'

/** Whether an order may be prepared and brought. A sale by QR needs no accepting, but has to be paid first. */
export const isAccepted = ({ status, payment_method, payment_status }: StoredOrder): boolean =>
  payment_method.source === 'pos_qr' ? payment_status === 'paid' : status !== 'pending'

/**
 * The status of an order paid at the counter. It needs no accepting, and is complete at once,
 * except in a restaurant or when it is for another day.
 */
export function statusAtTheTill(
  store: Store,
  order: Pick<StoredOrder, 'type' | 'scheduled_order'>,
): OrderStatus {
  const isForLater = Date.parse(dueAt(order) ?? '') > Date.now()
  return isRestaurant(store) || order.type === 'delivery' || isForLater ? 'confirmed' : 'completed'
}

/** The name of the messages about an order's progress: each takes the place of the one before. */
export const stepsOf = ({ id }: StoredOrder) => `steps:${id}`
