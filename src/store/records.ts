import type { WireId, WireNumber } from '@/core/wire'

export type StoreKind =
  | 'papeleria'
  | 'restaurante'
  | 'joyeria'
  | 'estetica'
  | 'minorista'
  | 'viajes'
  | 'otro'

export type PaymentMethodId =
  | 'bs_cash'
  | 'bs_pos'
  | 'bs_transfer'
  | 'cash_usdt'
  | 'usdt_tron'
  | 'fires'

export interface PaymentMethodSetting {
  /** False hides the method at the checkout. */
  enabled?: boolean
  label?: string
  instructions?: string
}

export interface StoreSettings {
  payment_methods?: Partial<Record<PaymentMethodId, PaymentMethodSetting>>
  catalog_display_currencies?: string[]
  catalog_display_currency?: string
  header_layout?: HeaderLayout
  /** Read it with `tablesCountOf`, as older stores have the number in `tablesCount`. */
  tables_count?: WireNumber
  tablesCount?: WireNumber
  /** Whether customers can write to the store, and which roles are told of it. */
  messaging?: { enabled?: boolean; notify_roles?: string[] }
  seller_commissions?: SellerCommissions
  /** A text or any JSON value. Older stores have it in `marketingPlan`. */
  marketing_plan?: unknown
  marketingPlan?: unknown
  /** Older stores have their `operating_hours` here. */
  open_hours?: { summary?: string }
}

export type HeaderLayout = 'compact' | 'normal' | 'full'

/** Percentages of a sale. A role without an entry of its own earns `default`. */
export interface SellerCommissions {
  default?: number
  by_role?: Record<string, number>
  by_user?: Record<string, number>
}

export interface Store {
  id: WireId
  slug: string
  name: string
  description?: string | null
  store_type?: StoreKind
  level?: number
  is_hidden?: boolean
  /** The platform's share of the store's sales. */
  commission_percentage?: WireNumber | null
  /** A list, or a list as text. */
  allowed_currencies?: string[] | string | null
  currency_config?: string | { base?: string; accepted?: string[] } | null
  logo_url?: string | null
  cover_url?: string | null
  cover_thumb_url?: string | null
  franchise_id?: WireId | null
  /** Only `false` keeps it out of the market's "Global" tab. */
  is_global_listing?: boolean
  updated_at?: string
  subscription_status?: string
  subscription_next_due_date?: string | null
  subscription_grace_period_days?: WireNumber | null
  subscription_notify_days_before?: WireNumber | null
  operating_hours?: { schedule?: string | null } | null
  contact_phone?: string | null
  /** `rif` and `phone` stand at the top of its printed purchases. */
  rif?: string | null
  phone?: string | null
  contact_email?: string | null
  website_url?: string | null
  /** Older stores have it instead of `location`. */
  address?: string | null
  can_do_delivery?: boolean
  location?: {
    address?: string | null
    label?: string
    city?: string
    maps_url?: string | null
    google_maps_url?: string
    lat?: WireNumber | null
    lng?: WireNumber | null
  } | null
  settings?: StoreSettings
  /** The facts from which the store's AI agent answers; `agent_prompt` tells it how to behave. */
  public_info?: string | null
  agent_prompt?: string | null
}

/** Absent fields stay as they are; the two patches are merged key by key. */
export interface StoreSettingsUpdate extends Pick<
  Store,
  'logo_url' | 'cover_url' | 'public_info' | 'agent_prompt'
> {
  settings_patch?: StoreSettings
  location_patch?: {
    address: string | null
    maps_url: string | null
    lat?: number
    lng?: number
    latitude?: number
    longitude?: number
  }
}

export interface StoreRole {
  id: WireId
  role_key: string
  display_name?: string | null
  description?: string | null
  /** "*" grants everything. */
  permissions?: string[] | null
  is_system?: boolean
}

/** A store, as its staff read it. */
export interface OwnedStore {
  store?: Store | null
  categories?: ProductCategory[]
}

export interface StoreMetrics {
  views_count?: WireNumber
  customers_count?: WireNumber
}

export interface StoreLoyaltyConfig {
  loyalty_enabled?: boolean
  loyalty_type?: 'per_order' | 'per_product' | 'per_share'
  loyalty_fires_reward?: number
  loyalty_share_limit?: number
  loyalty_commission_mode?: string
  loyalty_customers_count?: WireNumber
  loyalty_fires_given?: WireNumber
}

export interface StoreStaffMember {
  /** The id of the staff row, not of the user. */
  id: WireId
  user_id?: string | null
  username?: string | null
  display_name?: string | null
  user_name?: string | null
  email?: string | null
  role: string
  accepts_appointments?: boolean
  is_active?: boolean
}

export interface ProductCategory {
  id: WireId
  name: string
  /** Its place in the menu, smaller first. */
  sort_order?: number | null
}

/** One option of a product. Options with the same group name are chosen together. */
export interface ProductModifier {
  id: WireId
  group_name?: string | null
  /** May carry a colour and a "#" keyword that opens a form. */
  name: string
  max_selection?: number | null
  is_required?: boolean
  tracks_stock?: boolean
  modifier_stock?: WireNumber | null
  /** How much the option adds to the price. It covers the whole linked quantity. */
  price_adjustment_usdt?: WireNumber | null
  price_adjustment?: WireNumber | null
  price_adjustment_fires?: WireNumber | null
  linked_product_id?: WireId | null
  linked_product_qty?: WireNumber | null
  linked_product_unit?: string | null
}

export interface TravelPlan {
  id?: WireId
  promo_badge?: string
  destination?: string
  transport_type?: string
  departure_at?: string | null
  return_at?: string | null
  duration_days?: WireNumber | null
  total_capacity?: WireNumber
  booked_count?: WireNumber
  highlights?: string[]
  includes?: string[]
  excludes?: string[]
  itinerary?: string[]
  meeting_point?: string
  cancellation_policy?: string
  hero_image_url?: string | null
  gallery_urls?: string[] | string | null
  origin?: string
  min_participants?: WireNumber | null
  max_participants?: WireNumber | null
  booking_deadline?: string | null
  instagram_url?: string
  whatsapp_url?: string
  telegram_url?: string
  tiktok_url?: string
  facebook_url?: string
  recommendations?: string[]
  accessibility_info?: string
  external_links?: unknown[]
  faq?: unknown[]
  testimonials?: unknown[]
  contact_info?: object
  metadata?: object
  /** Only `false` keeps it from taking bookings. */
  is_active?: boolean
  is_public_visible?: boolean
  /** Only the list of a store's plans names their products. */
  product_id?: WireId
  product_name?: string
}

/** Shows a product only to the customers of a tier, or hides it from them. */
export interface TierAssignment {
  tier_id: WireId
  mode: 'include' | 'exclude'
}

/** A user to whom a product also belongs, and who is told of its sales. */
export interface JointOwner {
  id: WireId
  display_name?: string | null
}

export interface Product {
  id: WireId
  name: string
  description?: string | null
  category_id?: WireId | null
  category_name?: string | null
  price_usdt?: WireNumber | null
  /** The price without a discount, where the reader has one. */
  list_price_usdt?: number
  /** The market's search gives short records, which have their price here. */
  price?: WireNumber | null
  price_fires?: WireNumber | null
  stock?: WireNumber | null
  /** An emergency figure that the inventory dialog shows in place of `stock` while above 0. */
  override_stock?: WireNumber | null
  min_stock_alert?: WireNumber | null
  is_available?: boolean
  /** The unit in which the store buys and counts it. */
  unit?: string | null
  sku?: string | null
  is_menu_item?: boolean
  has_modifiers?: boolean
  default_duration_minutes?: WireNumber | null
  assigned_tiers?: TierAssignment[] | null
  tier_visibility_affects_pos?: boolean
  conjunto_users?: JointOwner[] | null
  /** Older records have one joint owner. */
  conjunto_user_id?: WireId | null
  conjunto_user_name?: string | null
  product_type?: 'product' | 'service'
  /** "travel_plan" for a trip. */
  service_subtype?: string | null
  travel_plan_details?: TravelPlan | null
  accepts_fires?: boolean
  is_active?: boolean
  has_calendar?: boolean
  image_url?: string | null
  image_thumb_url?: string | null
  /** Lists of addresses, or a list as text. */
  image_urls?: string[] | string | null
  images?: string[] | string | null
  gallery?: string[] | string | null
  updated_at?: string
  links?: { url: string; title?: string }[] | null
  modifiers?: ProductModifier[] | null
  currency?: string
  /** Only listings of the market name their store and seller. */
  store_id?: WireId
  store_slug?: string
  store_name?: string
  store_location?: string
  store_contact_phone?: string
  store_contact_email?: string
}
