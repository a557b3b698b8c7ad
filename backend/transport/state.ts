import type { WireId } from '@/core/wire'
import type { LatLng, LatLon, SavedLocation, TransportRequest } from '@/transport/records'
import { isOver } from '@/transport/statuses'
import { refuse } from '../server/refusal.ts'
import type { World } from '../server/world.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import type { Bill } from '../wallet/bills.ts'
import { type CommissionTerms, sharesOf } from './fareRules.ts'

export interface StoredRide extends TransportRequest {
  fare_fires: number
  /** The terms of the day of the order. They also hold for later additions to the fare. */
  terms: CommissionTerms
  pricing_snapshot: ReturnType<typeof sharesOf> & { boost_fires_total: number }
  /** The store that pays for a delivery. */
  store_id?: WireId
  /** The payer's Fires, which the platform keeps until the trip ends. */
  held_fires: number
  /** The person who paid the driver's invoice: the held Fires are then theirs. */
  payer_id?: string
  /** Whether both were reminded of a scheduled trip. */
  is_reminded?: boolean
  /** The driver's last position, whether they have been at the start, and since when at the destination. */
  driver_track?: { position: LatLng; seen_at: number; has_fetched: boolean; came_at?: number }
  /** Whether the passenger was told that the driver is at the door. */
  is_called?: boolean
}

export interface TransportState {
  /** Rides and deliveries, newest first. */
  rides: StoredRide[]
  rideBills: (Bill & { request_id: string })[]
  savedLocations: (SavedLocation & { user_id: string })[]
}

declare module '../server/world.ts' {
  interface World extends TransportState {}
}

export const rideIn = ({ rides }: World, id: string): StoredRide =>
  rides.find((ride) => ride.id === id) ?? refuse(404, 'Solicitud no encontrada')

/** The order that a delivery brings. A ride has none. */
export const orderOn = ({ orders }: Pick<World, 'orders'>, ride: Pick<StoredRide, 'order_id'>) =>
  orders.find(({ id }) => id === ride.order_id)

/** The present or finished delivery of an order. Cancelled ones don't count. */
export const deliveryOf = ({ rides }: World, orderId: string): StoredRide | undefined =>
  rides.find(({ order_id, status }) => order_id === orderId && status !== 'cancelled')

/** Whether a driver is at the store, has the goods, or has delivered them and waits for the confirmation. */
export const isCarried = (ride: StoredRide | undefined): boolean =>
  ride !== undefined && !['open', 'accepted'].includes(ride.status) && !isOver(ride.status)

/** Whether the driver has handed the goods over, confirmed or not. */
export const isDelivered = ({ status }: StoredRide): boolean =>
  status === 'delivered_pending' || isOver(status)

export const toLatLon = ({ lat, lng }: LatLng): LatLon => ({ lat, lon: lng })

/** Whether an order's goods have reached their buyer, by a driver or by the store itself. */
export function hasArrived(world: World, order: StoredOrder): boolean {
  const ride = deliveryOf(world, order.id)
  return ride ? isDelivered(ride) : order.status === 'completed' || order.had_arrived === true
}

/** The fields of a trip that depend on its fare. */
export function fareFields(
  fires: number,
  rate: number,
  terms: CommissionTerms,
  boost_fires_total = 0,
) {
  const shares = sharesOf(fires, rate, terms)
  return {
    fare_fires: fires,
    terms,
    fare_usdt: shares.gross_fare_usdt,
    pricing_snapshot: { ...shares, boost_fires_total },
  }
}
