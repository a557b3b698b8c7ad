import type { Coordinates } from '@/core/places/coordinates'
import type { WireId, WireNumber } from '@/core/wire'
import type { Appointment } from '@/store/people/appointmentRecords'
import type { PaymentMethodId, ProductModifier } from '@/store/records'
import type { AppointmentHold, CartLine, DocFormEntry, TravelBooking } from './cartRecords'

/** The rates an order is priced with: Bs and Fires per dollar. */
export interface CurrencySnapshot {
  bs: number
  fires: number
}

export type OrderType = 'delivery' | 'pickup' | 'dine_in'
export type OrderStatus =
  | 'pending'
  | 'confirmed'
  | 'preparing'
  | 'ready'
  | 'completed'
  | 'cancelled'
  | 'void'

/** The payment of an order: one amount per method, in the method's own currency. */
export interface OrderPayment extends Partial<Record<PaymentMethodId, number>> {
  source: 'storefront' | 'pos' | 'pos_qr' | 'global_cart_checkout' | 'seller'
  /** All bolívares together; only the till's request means the transfer alone (`PosPaymentFields`). */
  bs?: number
  /** The one method of a purchase in several stores. */
  method?: PaymentMethodId
  meta?: {
    proof_cash_bill_image_base64?: string | null
    transfer_reference?: string | null
    usdt_tron_hash?: string | null
    client_request_id?: string
    /** The version of the table's account that this sale goes on with; other sales have none. */
    table_version?: number
    /** The number of the invoice that this sale replaces; staff still have to void that one. */
    corrects?: number
    /** Copies of the order's own fields, which some back ends drop (`keptInPayment`). */
    scheduled_for?: string
    change_fires?: number
  }
  reference?: string | null
  notes?: string | null
  ogt_claim_id?: WireId
}

/** Where an order is delivered. If the buyer gave only a link, `address` holds it too. */
export interface OrderPlace {
  address?: string | null
  link?: string | null
  coords?: Coordinates | null
}

/** `scheduled_for` is an hour as the store's clock shows it: "2026-12-28T10:00". */
export interface ScheduledOrder {
  enabled: boolean
  scheduled_for?: string
}

export interface DeliveryQuoteRequest {
  store_id: WireId
  subtotal_usdt: number
  delivery_info: { address: string; coords?: Coordinates }
  costing?: 'auto'
}

export interface OrderCreateItem {
  product_id: WireId
  quantity: number
  modifiers: ProductModifier[]
  doc_forms: DocFormEntry[]
  cv_builder_id: WireId | null
  travel_booking?: TravelBooking
  appointment?: AppointmentHold
  /** The offer by which this line was claimed. Each line of an order may have its own. */
  ogt_claim_id?: WireId
}

export interface OrderCreateRequest {
  store_id: WireId
  items: OrderCreateItem[]
  type: OrderType
  payment_method: OrderPayment
  currency_snapshot: CurrencySnapshot
  /** Only the till sends one. */
  table_number?: string
  customer_id: string | null
  delivery_info: {
    guest?: { name: string | null; phone: string | null; email: string | null }
    address?: string
    coords?: Coordinates
  } | null
  scheduled_order: ScheduledOrder
  /** The same for every retry of one checkout, so that it makes one order. */
  client_request_id?: string
  change_to_fires: { enabled: boolean; change_usdt?: number; change_fires?: number }
}

/** The amounts at the till, as they were typed. `bs` is only the mobile payment or transfer here. */
export type PosPaymentFields = Record<Exclude<PaymentMethodId, 'bs_transfer'> | 'bs', string>

export interface PosOrderRequest extends Omit<
  OrderCreateRequest,
  'items' | 'payment_method' | 'delivery_info' | 'scheduled_order'
> {
  items: Omit<OrderCreateItem, 'cv_builder_id'>[]
  payment_method:
    | (PosPaymentFields & { source: 'pos'; meta: OrderPayment['meta'] })
    | {
        source: 'pos_qr'
        fires: 0
        meta: { mode: 'qr_fires_only' } & Pick<
          NonNullable<OrderPayment['meta']>,
          'table_version' | 'corrects' | 'scheduled_for'
        >
      }
  delivery_info: {
    customer?: { name: string | null; phone: string | null }
    address?: string | null
    link?: string | null
  } | null
}

/** One store's part of a purchase in several stores. */
export interface BulkOrder {
  store_id: WireId
  subtotal_usdt: number
  delivery_fee_usdt: number
  total_usdt: number
  items: CartLine[]
  delivery_info: { address: string; coords?: Coordinates | null } | null
  client_request_id?: string
}

export interface BulkRequest {
  orders: BulkOrder[]
  payment_method: OrderPayment
}

export interface BulkAnswer {
  success?: boolean
  orders?: Order[]
}

export interface OrderItem {
  id: WireId
  product_id: WireId
  product_name?: string
  /** The line's name in the list of active orders. */
  name?: string
  quantity: number
  /** The price of one unit with its options. */
  price_usdt: number
  modifiers?: (Partial<ProductModifier> | null)[]
  /** What the buyer wrote in the product's forms, such as the text on a cake. */
  answers?: string[]
  /** The addresses of photos that the buyer sent, to be printed on the product. */
  photos?: string[]
  /** The travellers, on a line that sells a trip. */
  travel_booking?: TravelBooking | null
  ogt_claim_id?: WireId
  /** The price already includes the buyer's discount, as all prices in the web shop do. */
  holds_discount?: boolean
}

/** An hour that an order has booked. */
export type BookedHour = Pick<Appointment, 'id' | 'service_name' | 'start_at'> & {
  staff_name?: string | null
}

export interface Order {
  id: string
  store_id: WireId
  /** Names an order that has no invoice number. */
  code?: string | null
  invoice_number: number | null
  status: OrderStatus
  payment_status: 'paid' | 'unpaid'
  /** Older orders say "table" for "dine_in". */
  type: OrderType | 'table'
  table_number?: string | null
  created_at: string
  updated_at?: string
  total_usdt: number
  /** The total in bolívares, at the rate of the sale. */
  total_bsv?: WireNumber | null
  /** A bare text for a payment made outside the methods: "mercantil_red". */
  payment_method?: OrderPayment | string | null
  /** The rates by which the order was paid. */
  rates?: Partial<CurrencySnapshot>
  /** The change that the buyer gets in Fires instead of cash. */
  change_fires?: number
  items: OrderItem[]
  notes?: string | null
  customer_id?: string | null
  customer_name?: string | null
  customer_ci?: string | null
  customer_address?: string | null
  /** Only the phone is read from here: the fields above hold the rest. */
  customer?: { phone?: string | null } | null
  seller_display_name?: string | null
  seller_username?: string | null
  delivery_address?: string | null
  delivery_info?: (OrderPlace & { driver_id?: string | null }) | null
  /** When the buyer wants the order, if not at once. */
  scheduled_order?: ScheduledOrder | null
  /** Without cancelled ones; only open orders and invoices have this field. */
  appointments?: BookedHour[]
  /** The state of the delivery. */
  transport_status?: string | null
  transport_driver_username?: string | null
  transport_driver_user_id?: string | null
  pickup_photo_url?: string | null
  delivery_photo_url?: string | null
  qr_session_id?: string | null
  qr_expires_at?: string | null
  total_fires?: WireNumber | null
  /** The number of the paid invoice that corrects this one. If this one is cancelled, that may be unpaid. */
  corrected_by?: number | null
  /** The payment counts for the invoice that corrects this one, so nothing goes back to the buyer. */
  money_passed_on?: boolean
  /**
   * Other orders that name the same transfer, for staff alone: their numbers, or "12 de Salón Aurora" for
   * another store of the same owner.
   */
  same_reference?: (number | string)[] | null
}

export interface OrderHistoryPage {
  rows: Order[]
  /** The number of orders on all pages. */
  total: number
}

/** The parts of an order in a live event. Each field may have either of its two names. */
export interface StoreOrderEvent {
  storeId?: WireId
  store_id?: WireId
  orderId?: WireId
  order_id?: WireId
  status?: OrderStatus
  paymentStatus?: Order['payment_status']
  payment_status?: Order['payment_status']
}

/** The fields of an invoice that can be edited. Lines and totals can't. */
export interface InvoiceEdit {
  notes: string
  table_number: string
  customer_id: string | null
  payment_method: Record<string, unknown> | string
  /** The payment as it was when the amounts were typed, so that a part entered since isn't lost. */
  payment_seen?: Pick<Order, 'payment_method' | 'payment_status'>
  delivery_info: Record<string, unknown>
}

export interface CreditNoteAnswer {
  credit_note?: { credit_note_number?: WireId | null }
}

export interface InvoiceAuditEntry {
  id: WireId
  /** "void", or anything else for an edit. */
  action: string
  actor_display_name?: string | null
  actor_username?: string | null
  actor_user_id?: string | null
  reason?: string | null
  created_at?: string
}

/** An order as its public invoice shows it. */
export interface Invoice extends Partial<
  Pick<
    Order,
    | 'status'
    | 'customer_id'
    | 'payment_status'
    | 'payment_method'
    | 'change_fires'
    | 'total_bsv'
    | 'rates'
    | 'qr_session_id'
    | 'qr_expires_at'
    | 'total_fires'
    | 'scheduled_order'
    | 'corrected_by'
    | 'money_passed_on'
    | 'appointments'
    | 'same_reference'
    | 'transport_status'
  >
> {
  id: string
  store_name?: string
  created_at?: string
  customer?: { name?: string; ci?: string; phone?: string; email?: string } | null
  type?: string
  table_number?: string | null
  seller?: { name?: string; username?: string } | null
  customer_cv?: { pdf_url?: string; last_generated_at?: string } | null
  delivery_info?: OrderPlace | null
  items?: OrderItem[]
  pickup_photo_url?: string | null
  delivery_photo_url?: string | null
  subtotal_usdt?: number
  tax_usdt?: number
  delivery_fee_usdt?: number
  discount_usdt?: number
  /** The discount of a buyer at the till. */
  discount_percentage?: WireNumber | null
  total_usdt?: number
}

/** A store's request to be paid in Fires for one unpaid order. */
export interface QrPaymentSession {
  qr_session_id: string
  store_id: WireId
  store_slug: string
  store_name?: string
  total_fires?: WireNumber
  qr_expires_at?: string
  is_expired?: boolean
  payment_status?: 'unpaid' | 'paid'
  invoice_number?: number
  /** Whether the signed-in user has paid it, in Fires. */
  is_payer?: boolean
}

/** A driver's request to be paid in Fires for a ride or a delivery. */
export interface TransportPaymentSession {
  total_fires?: WireNumber
  /** "paid", "expired", or anything else while it can be paid. */
  status?: string
  is_expired?: boolean
  /** Whether the signed-in user has paid it. */
  is_payer?: boolean
}

/** An offer, as its lookup answers. */
export interface OgtOffer {
  id: WireId
  product_id: WireId
  quantity?: WireNumber
  modifiers?: ProductModifier[]
  price_override_usdt?: WireNumber | null
  discount_percent?: WireNumber | null
  title?: string
  body?: string
  hero_image_url?: string
  lobby_image_url?: string
  image_url?: string
  is_active?: boolean
  /** Only the platform's own offers have one: the higher, the earlier in the lobby. */
  priority?: WireNumber
}

export interface NewOgtOffer {
  title: string
  body: string | null
  hero_image_url: string | null
  lobby_image_url: string | null
  product_id: string
  quantity: number
  discount_percent: number | null
  price_override_usdt: number | null
}

export interface StoreOffers {
  offers?: OgtOffer[]
  /** One link for all of a store's offers. It comes with the first offer and never changes. */
  short_link?: { short_url?: string } | null
}
