import type { LocationSelection } from '@/core/places/LocationSearchInput'
import type { WireId, WireNumber } from '@/core/wire'

export type PostType = 'product' | 'service'
export type LobbyTypeFilter = 'all' | PostType
export type GarageSaleEditorMode = 'create' | 'edit'

/** A locality that posts belong to; the platform's staff keeps the list. */
export interface GarageSaleCommunity {
  id: WireId
  name: string
  status?: string
}

/** A post as its seller reads it. */
export interface GarageSaleProduct {
  id: WireId
  name: string
  description?: string | null
  price_usdt?: WireNumber | null
  product_type?: PostType
  /** Some records have it in place of `product_type`. */
  type?: PostType
  stock?: WireNumber | null
  image_url?: string | null
  image_urls?: string[] | null
  /** The id of its community. */
  location_id?: WireId | null
  community_name?: string | null
  /** The one titled "location_address" carries a free address in `url`. */
  links?: { title?: string; url: string }[] | null
  views?: WireNumber
  created_at?: string
  /** "pending" waits for the platform's staff, "rejected" was refused by it; neighbours see neither. */
  moderation_status?: string
}

export interface GarageSalePostPayload {
  name: string
  description: string
  price_usdt: string
  product_type: PostType
  stock: number
  location_id: WireId | null
  /** A photo is the address that came with the post, or the data URL of a new one. */
  image_url: string
  image_urls: string[]
}

export type SellerLocation = string | LocationSelection | null

export interface GarageSaleStoreInfo {
  contact_name: string
  contact_phone: string
  contact_email: string
  location: SellerLocation
}

export interface GarageSaleStats {
  views?: WireNumber
  clicks?: WireNumber
  /** This month's, in dollars. */
  revenue?: WireNumber
}

export interface GarageSaleDashboardData {
  store?: {
    name?: string | null
    contact_phone?: string | null
    contact_email?: string | null
    location?: SellerLocation
  } | null
  products?: GarageSaleProduct[] | null
  stats?: GarageSaleStats | null
}

/** A post as the neighbours read it. */
export interface CommunityLobbyListing {
  product_id: WireId
  product_name: string
  description?: string | null
  price_usdt?: WireNumber | null
  image_url?: string | null
  product_type?: PostType
  store_id: WireId
  store_name?: string
  contact_phone?: string | null
  contact_email?: string | null
  location?: string | null
  views_count?: WireNumber
}
