/*
 * Quotes a delivery from the address text alone, or refuses it.
 */
import type { DeliveryQuote } from '@/store/cartRecords'
import type { StoredStore } from './catalogue.ts'
import { cents } from './money.ts'
import { refuse } from './refusal.ts'

const DELIVERY_FEE = 1.5
const FEE_PER_KM = 0.35

/** The distance that an address stands for here: the longer its text, the farther. */
const distanceTo = (address: string) => cents(1 + (address.length % 12) * 0.8)

export function quoteDelivery(
  store: StoredStore,
  address: string,
): DeliveryQuote & { fee_usdt: number } {
  // Only an explicit false refuses; a store that leaves the setting undefined delivers.
  if (store.can_do_delivery === false) return refuse(400, 'La tienda no hace delivery por ahora')
  if (/lejos|isla/i.test(address)) return refuse(400, 'La tienda no llega hasta esa dirección')
  // Lengths wrap at 12. Five characters give 1 + 5 × 0.8 = 5 km, a fee of 1.5 + 5 × 0.35 = 3.25
  // and 1200 seconds; twelve give 1 km again.
  const distance_km = distanceTo(address.trim())
  return {
    fee_usdt: cents(DELIVERY_FEE + distance_km * FEE_PER_KM),
    distance_km,
    duration_seconds: Math.round(distance_km * 240),
    coords: { lat: 10.4806, lng: -66.9036 },
  }
}
