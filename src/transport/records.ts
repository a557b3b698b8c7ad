import type { Coordinates } from '@/core/places/coordinates'
import type { WireId, WireNumber } from '@/core/wire'

export type LatLng = Coordinates

/** A point as live events and route snapshots carry it; `toPoint` reads it. */
export interface LatLon {
  lat: WireNumber
  lon: WireNumber
}

/** Where a trip begins or ends. Its point may be in any of these fields: see `locationCoords`. */
export interface TransportLocation {
  label?: string | null
  address?: string | null
  link?: string | null
  coords?: Partial<Record<keyof LatLng, WireNumber | null>> | null
  lat?: WireNumber | null
  lng?: WireNumber | null
  lon?: WireNumber | null
}

export type TransportKind = 'ride' | 'delivery'

export type TransportStatus =
  | 'open'
  | 'accepted'
  | 'arrived_at_store'
  | 'picked_up'
  | 'delivered_pending'
  | 'completed'
  | 'cancelled'

/** GeoJSON, with positions as [longitude, latitude]. */
export interface RouteLine {
  type: 'LineString'
  coordinates: number[][]
}

export interface TransportQuoteRequest {
  kind: TransportKind
  /** The default for a delivery is its store. */
  from_location?: TransportLocation
  to_location: TransportLocation
  vehicle_type?: string
  notes?: string
  max_alternatives?: number
  route_index?: number
  store_id?: WireId | null
  subtotal_usdt?: number
}

export interface RouteAlternative {
  distance_km?: WireNumber | null
  duration_seconds?: WireNumber | null
  gross_fare_fires?: WireNumber | null
  platform_commission_fires?: WireNumber | null
  driver_payout_fires?: WireNumber | null
  geometry?: unknown
}

/** A price. Its own figures are those of the first route. */
export interface TransportQuote extends Omit<RouteAlternative, 'geometry'> {
  routes?: RouteAlternative[] | null
  fare_fires?: WireNumber | null
  fare_usdt?: WireNumber | null
  fires_per_usdt?: WireNumber | null
  from?: { coords?: LatLng | null } | null
  to?: { coords?: LatLng | null } | null
  /** Only for deliveries. */
  store_fires_balance?: WireNumber | null
}

export interface TransportCreateRequest {
  kind: 'ride'
  source: 'manual'
  vehicle_type: string
  from_location: TransportLocation
  to_location: TransportLocation
  notes: string | null
  route_index: number
  max_alternatives: number
  scheduled_at: string | null
  quote_snapshot: TransportQuote
  store_id: WireId | null
}

export type TransportPricingSnapshot = Partial<
  Record<
    | 'gross_fare_fires'
    | 'platform_commission_fires'
    | 'driver_payout_fires'
    | 'boost_fires_total'
    | 'fires_per_usdt'
    | 'gross_fare_usdt'
    | 'driver_payout_usdt',
    WireNumber | null
  >
>

export interface RouteSnapshot {
  geometry?: unknown
  from?: LatLon | null
  to?: LatLon | null
  /** Where each of the two was last seen. */
  driver?: LatLon | null
  requester?: LatLon | null
}

/** One ride, or one delivery of a store's order. */
export interface TransportRequest {
  id: string
  kind: TransportKind
  status: TransportStatus
  requester_user_id: string
  requester_username?: string | null
  requester_display_name?: string | null
  driver_user_id?: string | null
  /** Set if the back end tells it. */
  driver_username?: string | null
  /** The user who cancelled it, if the back end tells it. */
  cancelled_by_user_id?: string | null
  store_name?: string | null
  order_id?: string | null
  order_items?: { product_name: string; quantity: WireNumber }[] | null
  from_location?: TransportLocation | null
  to_location?: TransportLocation | null
  scheduled_at?: string | null
  /** What the requester wants the driver to know. */
  notes?: string | null
  route_snapshot?: RouteSnapshot | null
  /** When the driver's last position arrived. */
  driver_seen_at?: string
  pricing_snapshot?: TransportPricingSnapshot | null
  fare_fires?: WireNumber | null
  fare_usdt?: WireNumber | null
  pickup_photo_url?: string | null
  delivery_photo_url?: string | null
  created_at?: string
}

/** An order that waits for a driver. */
export interface StoreDeliveryOrder {
  id: string
  code?: string | null
  /** "pending" until a driver has taken it. */
  status: string
  store_name?: string | null
  store_location?: TransportLocation | null
  delivery_info?: TransportLocation | string | null
  delivery_fee_usdt?: WireNumber | null
  /** What to collect at the door, and the change to bring. */
  notes?: string | null
  items?: { name: string; quantity: WireNumber }[] | null
  /** When its buyer wants it, if the back end tells it; null for now. */
  scheduled_at?: string | null
  created_at?: string
}

/** "transport:location" */
export interface TransportLocationEvent extends Pick<RouteSnapshot, 'driver' | 'requester'> {
  request_id?: string
}

/** "transport:new_request" */
export interface NewTransportRequestEvent {
  store_name?: string | null
  fare_usdt?: WireNumber | null
}

export interface PositionReport extends LatLng {
  accuracy: number
  heading: number | null
  speed: number | null
}

/** The answer to starting a driver's invoice. */
export interface StartedPayment {
  session_id?: string
  expires_at?: string | null
}

export interface MapLinkAnswer {
  url?: string | null
  coords?: LatLng | null
  place_name?: string | null
}

/** A place as the back end's geocoder finds it. */
export interface GeocodedPlace
  extends
    Partial<Record<keyof LatLng | 'osm_id', WireNumber | null>>,
    Partial<
      Record<
        'osm_type' | 'label' | 'name' | 'street' | 'housenumber' | 'city' | 'state' | 'country',
        string | null
      >
    > {}

export interface SavedLocation {
  id: WireId
  name: string
  location: { label: string; address: string; coords: LatLng | null }
  created_at?: string
  updated_at?: string
}
