/*
 * Converts delivery prices between the stored record and the texts of a form. valuesOf fills in
 * whatever the record lacks, and pricingOf turns the texts back into numbers for saving.
 */
import { toNumber } from '@/core/numbers'
import type { DeliveryMode, DeliveryPricing } from '../priceRecords'

export const MODES: { value: DeliveryMode; label: string }[] = [
  { value: 'flat', label: 'Tarifa fija' },
  { value: 'per_km', label: 'Por km' },
  { value: 'bands', label: 'Bandas' },
]

/**
 * Both are texts, so a field can be empty or half typed while it is edited.
 */
export interface BandValues {
  max_km: string
  fee_usdt: string
}
/**
 * Stands in when a record has no bands or an empty list, so the form starts with one row. It has
 * numbers like a stored band and goes through the same conversion, becoming '3' and '1'.
 */
const FIRST_BAND = { max_km: 3, fee_usdt: 1 }
export const NEXT_BAND: BandValues = { max_km: '5', fee_usdt: '2' }

/**
 * Nullish defaults keep a stored 0: a maximum fee of 0 becomes '0', while a missing one becomes an
 * empty text, so a free delivery and no limit stay apart.
 */
export const valuesOf = (pricing: Partial<DeliveryPricing>) => ({
  enabled: pricing.enabled ?? false,
  mode: pricing.mode || 'flat',
  flat_fee_usdt: String(pricing.flat_fee_usdt ?? 0),
  base_fee_usdt: String(pricing.base_fee_usdt ?? 0),
  per_km_usdt: String(pricing.per_km_usdt ?? 0),
  max_fee_usdt: String(pricing.max_fee_usdt ?? ''),
  free_delivery_from_usdt: String(pricing.free_delivery_from_usdt ?? ''),
  fallback_fee_usdt: String(pricing.fallback_fee_usdt ?? 0),
  max_delivery_distance_km: String(pricing.max_delivery_distance_km ?? ''),
  bands: (pricing.bands?.length ? pricing.bands : [FIRST_BAND]).map(
    ({ max_km, fee_usdt }): BandValues => ({
      max_km: String(max_km ?? ''),
      fee_usdt: String(fee_usdt ?? ''),
    }),
  ),
})
/**
 * Derived from valuesOf, so a field added there must also be handled wherever these values are
 * built.
 */
export type DeliveryValues = ReturnType<typeof valuesOf>

/** The whole record, including the fields of modes that aren't chosen. */
export const pricingOf = (values: DeliveryValues): DeliveryPricing => ({
  enabled: values.enabled,
  mode: values.mode,
  flat_fee_usdt: toNumber(values.flat_fee_usdt),
  base_fee_usdt: toNumber(values.base_fee_usdt),
  per_km_usdt: toNumber(values.per_km_usdt),
  max_fee_usdt: toNumber(values.max_fee_usdt, null),
  free_delivery_from_usdt: toNumber(values.free_delivery_from_usdt, null),
  fallback_fee_usdt: toNumber(values.fallback_fee_usdt),
  max_delivery_distance_km: toNumber(values.max_delivery_distance_km, null),
  bands: values.bands.map(({ max_km, fee_usdt }) => ({
    max_km: toNumber(max_km),
    fee_usdt: toNumber(fee_usdt),
  })),
})
