import type { LocationSelection } from '@/core/places/LocationSearchInput'
import type { WireId, WireNumber } from '@/core/wire'

export type PostType = 'product' | 'service'
export type LobbyTypeFilter = 'all' | PostType
export type GarageSaleEditorMode = 'create' | 'edit'

/** A locality that posts belong to. The platform's staff keep the list. */
export interface GarageSaleCommunity {
  id: WireId
  name: string
  status?: string
}

/** A post as its seller sees it. */
export interface GarageSaleProduct {
  id: WireId
  name: string
  description?: string | null
  price_usdt?: WireNumber | null
  product_type?: PostType
  /** Some records have this in place of `product_type`. */
  type?: PostType
  stock?: WireNumber | null
  image_url?: string | null
  image_urls?: string[] | null
  /** The id of the post's community. */
  location_id?: WireId | null
  community_name?: string | null
  /** The link titled "location_address" holds a free address in `url`. */
  links?: { title?: string; url: string }[] | null
  views?: WireNumber
  created_at?: string
  /**
   * "pending" waits for the platform's staff, "rejected" was refused by them. Neighbours see
   * neither.
   */
  moderation_status?: string
}

export interface GarageSalePostPayload {
  name: string
  description: string
  price_usdt: string
  product_type: PostType
  stock: number
  location_id: WireId | null
  /** An existing photo is an address, a new one a data URL. */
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
  /** In dollars, of this month. */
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

/** A post as the neighbours see it. */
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
