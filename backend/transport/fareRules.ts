import type { RideRates, TransportPricing } from '@/admin/priceRecords'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'

/** How much of a fare the platform keeps. A trip keeps the terms of the day on which it was ordered. */
export type CommissionTerms = Pick<
  RideRates,
  | 'platform_commission_rate'
  | 'platform_commission_fixed_usdt'
  | 'platform_commission_min_usdt'
  | 'platform_commission_max_usdt'
>

export const USUAL_COMMISSION: CommissionTerms = {
  platform_commission_rate: 0.1,
  platform_commission_fixed_usdt: 0,
  platform_commission_min_usdt: 0,
  platform_commission_max_usdt: null,
}

/** The prices for a kind of vehicle: its own or, where it has none, the general ones. */
export function ratesOf(pricing: TransportPricing, vehicle = ''): RideRates {
  const { is_enabled, vehicle_pricing, ...general } = pricing
  if (!is_enabled) return refuse(409, 'Los viajes no están disponibles por ahora')
  const own = vehicle_pricing[vehicle.trim().toLowerCase()]
  if (own?.enabled === false) {
    return refuse(409, 'Este tipo de vehículo no está disponible por ahora')
  }
  return { ...general, ...own }
}

const within = (amount: number, least: number, most: number | null) =>
  Math.min(Math.max(amount, least), most ?? Infinity)

export const rideFareFor = (rates: RideRates, km: number, seconds: number): number =>
  cents(
    within(
      rates.base_fee_usdt + km * rates.per_km_usdt + (seconds / 60) * rates.per_min_usdt,
      rates.min_fee_usdt,
      rates.max_fee_usdt,
    ),
  )

/** The platform's and the driver's parts of a fare. */
export function sharesOf(gross_fare_fires: number, fires_per_usdt: number, terms: CommissionTerms) {
  const commission = within(
    (gross_fare_fires / fires_per_usdt) * terms.platform_commission_rate +
      terms.platform_commission_fixed_usdt,
    terms.platform_commission_min_usdt,
    terms.platform_commission_max_usdt,
  )
  // A short trip may cost less than the minimum commission.
  const platform_commission_fires = Math.min(gross_fare_fires, cents(commission * fires_per_usdt))
  const driver_payout_fires = cents(gross_fare_fires - platform_commission_fires)
  return {
    gross_fare_fires,
    platform_commission_fires,
    driver_payout_fires,
    fires_per_usdt,
    gross_fare_usdt: cents(gross_fare_fires / fires_per_usdt),
    driver_payout_usdt: cents(driver_payout_fires / fires_per_usdt),
  }
}
