/*
 * Pure helpers that turn a store or typed text into places for a quote, and a quote into prices.
 * Unusable numbers come out as null, which the cards show as a missing figure.
 */
import { positive, toNumber } from '@/core/numbers'
import { extractCoordsFromText } from '@/core/places/typedPlace'
import type { Store } from '@/store/records'
import type { TransportQuote } from '@/transport/records'
import type { QuotedPlace } from '../deliveryRecords'

export const addressOfStore = ({ location, address }: Store): string =>
  location?.address || location?.label || address || ''

/** The store as the start of a trip. Its map link is the most exact. */
export const originOfStore = ({ location, address }: Store): string =>
  location?.maps_url ||
  [location?.label, location?.address].filter(Boolean).join(' - ') ||
  address ||
  ''

/**
 * When no coordinates are found the spread adds nothing, and the place consists of address and
 * label.
 */
export const placeOf = (address: string, label: string, located: string): QuotedPlace => ({
  address,
  label,
  ...extractCoordsFromText(located),
})

/**
 * A fare of 12 over 4 km gives 3. Without a positive distance the divisor is 1, so the whole fare
 * is returned and no division by zero occurs.
 */
export function pricePerKm(quote: TransportQuote | null): number | null {
  const fare = toNumber(quote?.fare_fires, null)
  const distance = toNumber(quote?.distance_km, null)
  return fare === null || distance === null ? null : fare / (positive(distance) ?? 1)
}

/**
 * A rate of '2.5' over 4 km gives 10.
 */
export function suggestedTotal(kmRate: string, distance: unknown): number | null {
  const rate = toNumber(kmRate, null)
  const km = positive(distance)
  return rate === null || km === null ? null : rate * km
}
