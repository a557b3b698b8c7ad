import type { Coordinates } from '@/core/places/coordinates'
import type { WireId, WireNumber } from '@/core/wire'
import type { Product, ProductModifier } from '@/store/records'

/** A buyer's answers to one document template, which the store turns into a document later. */
export interface DocFormEntry {
  template_id: WireId
  template_name: string
  trigger_keyword: string
  field_values: Record<string, string>
}

/** A service slot that is kept for the buyer until the order confirms it. */
export interface AppointmentHold {
  hold_id: string
  staff_id?: WireId | null
  /** Kept on this device; older holds lack it. */
  staff_name?: string
  start_at?: string | null
  end_at?: string | null
  /** When the hold ends, in ms by this device's clock; missing if the back end didn't say. */
  held_until?: number
  /** It replaces an hour already sold, which the client keeps until that invoice is voided. */
  isMoved?: boolean
}

export interface Passenger {
  full_name: string
  document_id: string
}

export interface TravelBooking {
  seats: number
  passengers: Passenger[]
  metadata: Record<string, unknown> & { departure_at?: string | null }
}

/** How an accepted offer changes its product's price. */
export interface OfferPricing {
  offer_id: WireId
  claim_id: WireId
  /** The most units that the offer covers; older cart lines lack it. */
  quantity?: number
  unit_price_override_usdt?: WireNumber | null
  discount_percent?: WireNumber | null
}

/** Where a line comes from, if that changes its price or its order. */
export interface LineExtra {
  cv_builder_id?: WireId
  travel_booking?: TravelBooking
  ogt?: OfferPricing
}

export interface DeliveryQuote {
  fee_usdt?: WireNumber | null
  distance_km?: WireNumber
  duration_seconds?: WireNumber
  coords?: Coordinates | null
}

/** One line of the cart, as it is kept in the browser. */
export interface CartLine {
  signature: string
  product: Product
  product_id: WireId
  name: string
  image_url: string | null
  image_thumb_url: string | null
  price: number
  unitPrice: number
  quantity: number
  modifiers: ProductModifier[]
  doc_forms: DocFormEntry[] | Record<string, never>
  appointment: AppointmentHold | null
  extra: LineExtra | null
  totalPrice: number
  currency: string
  store_id: WireId
  store_slug: string
  store_name: string
  store_display_currencies: string[]
  added_at: string
  /** The store's delivery fee, carried as a line of its own. */
  is_delivery?: boolean
  delivery_address?: string
  delivery_quote?: DeliveryQuote | null
}

export interface CartStoreGroup {
  store_id: WireId
  store_slug: string
  store_name: string
  items: CartLine[]
  subtotal: number
}
