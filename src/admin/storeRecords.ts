import type { WireId, WireNumber } from '@/core/wire'
import type { StoreInterestRequest } from '@/market/records'
import type { StoreKind } from '@/store/records'

interface Hours {
  /** As customers read it: "Lun-Vie 8:00-18:00". */
  schedule: string
}

/** A store's contact data. Empty texts are left out, so the stored ones stay. */
interface ContactDetails {
  contact_phone?: string
  contact_email?: string
  website_url?: string
  operating_hours?: Hours
}

export interface Whereabouts {
  city?: string
  address?: string
}

export interface StoreCreatePayload extends ContactDetails {
  name: string
  slug: string
  description: string
  currency_config: 'coins' | 'fires' | 'both'
  store_type: StoreKind
  commission_percentage: number
  level: number
  allowed_currencies: string[]
  franchise_id?: WireId
  place_ids?: WireId[]
  location: Whereabouts
}

/** The fields of a store that only the platform's owner can change. */
export interface StoreSubscription {
  subscription_status: string
  /** A day, "2027-01-15". */
  subscription_next_due_date: string | null
  subscription_grace_period_days: number
  subscription_notify_days_before: number
}

/** The fields of a store that the console can change. Missing ones stay as they are. */
export interface StoreAdminSettings extends ContactDetails, Partial<StoreSubscription> {
  name?: string
  description?: string
  logo_url?: string
  cover_url?: string
  is_hidden: boolean
  store_type: StoreKind
  commission_percentage: number
  allowed_currencies: string[]
  level: number
  location_patch: Whereabouts
}

export interface StoreFranchiseLink {
  franchise_id: WireId | null
  is_global_listing: boolean
}

export interface StorePlaceMembership {
  place_id: WireId
  membership_type: 'primary'
}

/** A place to which a store belongs. */
export type StorePlaceLink = { id: WireId }

export type StorePlan = 'starter' | 'professional' | 'enterprise'

/** The plans under which the platform sells stores. */
export interface StorePlansConfig {
  is_enabled: boolean
  plans: Record<StorePlan, { price_usd: WireNumber; description: string }>
}

/** A person who asked in the market for a store of their own. */
export interface StoreLead extends StoreInterestRequest {
  id: WireId
  user_username?: string | null
  created_at?: string
}
