import type { OfferPricing } from '@/storefront/records'
import type { Family } from './backend.ts'

export interface OffersState {
  /** What each claim is for, by its id. */
  offerClaims: Map<string, OfferPricing & { product_id: string }>
}

export const offersState = (): OffersState => ({ offerClaims: new Map() })

export const offers: Family = {}
