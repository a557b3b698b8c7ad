import type { WireId } from '@/core/wire'
import type { LatLng } from '@/transport/records'

/** The amounts that make up a ride's price and the platform's commission: dollars, and one fraction. */
export const RIDE_AMOUNTS = [
  'base_fee_usdt',
  'per_km_usdt',
  'per_min_usdt',
  'min_fee_usdt',
  'platform_commission_rate',
  'platform_commission_fixed_usdt',
  'platform_commission_min_usdt',
] as const
/** The upper limits of price and commission; null for no limit. */
export const RIDE_CAPS = ['max_fee_usdt', 'platform_commission_max_usdt'] as const

export type RideAmount = (typeof RIDE_AMOUNTS)[number]
export type RideCap = (typeof RIDE_CAPS)[number]

export type RideRates = Record<RideAmount, number> & Record<RideCap, number | null>

/** The prices of one kind of vehicle. Those that it lacks are the general ones. */
export interface VehiclePricingOverride extends Partial<RideRates> {
  /** Only `false` switches this kind of vehicle off. */
  enabled?: boolean
}

export interface TransportPricing extends RideRates {
  is_enabled: boolean
  /** By kind of vehicle: "moto". */
  vehicle_pricing: Partial<Record<string, VehiclePricingOverride>>
}

/** The fee for all distances up to `max_km`. */
export interface DeliveryBand {
  max_km: number
  fee_usdt: number
}

export type DeliveryMode = 'flat' | 'per_km' | 'bands'

/** What a store's buyers pay for a delivery, in dollars. */
export interface DeliveryPricing {
  enabled: boolean
  mode: DeliveryMode
  flat_fee_usdt: number
  base_fee_usdt: number
  per_km_usdt: number
  max_fee_usdt: number | null
  /** Orders from this sum on are delivered free. */
  free_delivery_from_usdt: number | null
  fallback_fee_usdt: number
  max_delivery_distance_km: number | null
  bands: DeliveryBand[]
}

export interface StoreDeliveryPricing {
  config: DeliveryPricing
  /** Missing until the store has a location. */
  store_location?: LatLng
}

export interface DeliveryPricingChange {
  store_id: WireId
  config_patch: DeliveryPricing
}

export interface AdminDeliveryQuoteRequest {
  store_id: WireId
  to_address: string
  subtotal_usdt: number
  costing: 'auto'
}

export interface AdminDeliveryQuote {
  distance_km?: number
  from?: LatLng
  to?: LatLng
  fee_usdt?: number
  route?: { provider?: string; durationSeconds?: number; geometry?: unknown }
}
