import type { Coordinates } from '@/core/coordinates'
import type { WireId, WireNumber } from '@/core/wire'

export type StoreDeliverySettings = Partial<
  Record<'customKmRate' | 'customTotalFare' | 'customValhallaFare', WireNumber | null>
>

export interface GlobalTransporter {
  /** The driver's user id. */
  id: WireId
  username: string
  display_name?: string | null
}

export type QuotedPlace = { address: string; label: string } & Partial<Coordinates>

export interface RouteQuoteRequest {
  kind: 'delivery'
  store_id: WireId
  /** Without it, the way begins at the store. */
  from_location?: QuotedPlace
  to_location: QuotedPlace
}

export interface RouteQuote {
  distance_km?: WireNumber | null
  duration_seconds?: WireNumber | null
  fare_fires?: WireNumber | null
  fare_usdt?: WireNumber | null
}
