/*
 * Describes the records that the market exchanges with the backend: groups of stores, products
 * shown outside their store, and the requests for short links and store interest. Places and
 * franchises share one base, so the same header and contact card can draw both.
 */
import type { WireId, WireNumber } from '@/core/wire'
import type { PublicStoreSummary } from '@/store/publicStores'
import type { Product } from '@/store/records'

/** What places and franchises have in common: a page that gathers stores. */
export interface StoreGroup {
  id: WireId
  slug: string
  name: string
  description?: string | null
  logo_url?: string | null
  cover_url?: string | null
  contact_phone?: string | null
  contact_email?: string | null
  website_url?: string | null
  map_url?: string | null
  location?: { city?: string | null; address?: string | null } | null
  /**
   * It may be absent or null, so it is tested with positive before it is shown.
   */
  capacity?: WireNumber | null
  status?: 'active' | 'inactive' | 'archived'
}

export type PlaceKind = 'mall' | 'fair' | 'event' | 'global'

export interface Place extends StoreGroup {
  place_type: PlaceKind
  event_start_date?: string | null
  /**
   * Null means that no end is known, and isOver then answers false.
   */
  event_end_date?: string | null
}

export interface Franchise extends StoreGroup {
  store_count?: WireNumber
}

export interface PlaceDetail {
  place?: Place | null
  stores?: PublicStoreSummary[]
}

/**
 * The stores sit beside the franchise's own fields, whereas PlaceDetail keeps the place in a field
 * of its own. The detail query evens out the two shapes.
 */
export interface FranchiseDetail extends Franchise {
  stores?: PublicStoreSummary[]
}

/** A product that is shown outside its store, and therefore names it. */
export interface ListedProduct extends Product {
  store_id: WireId
  store_slug: string
  store_name: string
}

export interface ProductSearchHit extends ListedProduct {
  can_do_delivery?: boolean
}

export interface PublicTrip extends ListedProduct {
  external_link?: string | null
}

export interface ShortLinkRequest {
  target_url: string
  metadata: { type: 'store_referral'; store_id: WireId | null; store_slug: string }
}

export type HeardFromChannel =
  | 'instagram'
  | 'facebook'
  | 'amigo'
  | 'volante'
  | 'youtube'
  | 'telegram'
  | 'otro'

export interface StoreInterestRequest {
  email: string
  store_concept: string
  interested_services: string
  heard_from: HeardFromChannel
  /**
   * Required in the form only when heard_from is 'otro', and otherwise usually ''.
   */
  heard_from_other: string
}
