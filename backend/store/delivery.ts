import { extractCoordsFromText } from '@/core/places/typedPlace'
import type { DeliveryQuote } from '@/store/orders/cartRecords'
import { validPoint } from '@/transport/points'
import type { LatLng } from '@/transport/records'
import { cents } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredStore } from '../server/world.ts'
import { locate } from '../transport/places.ts'
import { pointAtRoadKm, roadKm, secondsFor } from '../transport/roads.ts'

const DELIVERY_FEE = 1.5
const FEE_PER_KM = 0.35
const CHACAO = { lat: 10.4959, lng: -66.8533 }

export const deliveryFeeFor = (km: number) => cents(DELIVERY_FEE + km * FEE_PER_KM)

export const pointOfStore = ({ location }: StoredStore): LatLng =>
  validPoint(location) ?? locate(location?.address ?? '') ?? CHACAO

/** Where an address without coordinates lies here: the longer its text, the farther. */
const standInFor = (address: string, from: LatLng) =>
  pointAtRoadKm(from, 1 + (address.length % 12) * 0.8)

/** The shop, the till and the driver's request all come to this price for one address. */
export function quoteDelivery(
  store: StoredStore,
  address: string,
  known: { from?: LatLng | null; to?: LatLng | null } = {},
): DeliveryQuote & { fee_usdt: number; coords: LatLng } {
  if (store.can_do_delivery === false) return refuse(400, 'La tienda no hace delivery por ahora')
  if (/lejos|isla/i.test(address)) return refuse(400, 'La tienda no llega hasta esa dirección')
  const from = known.from ?? pointOfStore(store)
  const coords = known.to ?? extractCoordsFromText(address) ?? standInFor(address.trim(), from)
  const distance_km = roadKm(from, coords)
  return {
    fee_usdt: deliveryFeeFor(distance_km),
    distance_km,
    duration_seconds: secondsFor(distance_km),
    coords,
  }
}
