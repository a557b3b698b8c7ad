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
  /** They hold for what is added to its fare, too. */
  terms: CommissionTerms
  pricing_snapshot: ReturnType<typeof sharesOf> & { boost_fires_total: number }
  /** The store that pays a delivery. */
  store_id?: WireId
  /** What the platform keeps of the payer's Fires until the trip ends. */
  held_fires: number
  /** Who paid its driver's invoice. What is held is theirs from then on. */
  payer_id?: string
  /** Of one for later: both have read that its hour comes. */
  is_reminded?: boolean
  /** Where its driver was last, whether they have been where it begins, and since when where it ends. */
  driver_track?: { position: LatLng; seen_at: number; has_fetched: boolean; came_at?: number }
  /** Its passenger has read that the driver is at the door. */
  is_called?: boolean
}

export interface TransportState {
  /** Rides and deliveries, the newest first. */
  rides: StoredRide[]
  rideBills: (Bill & { request_id: string })[]
  savedLocations: (SavedLocation & { user_id: string })[]
}

declare module '../server/world.ts' {
  interface World extends TransportState {}
}

export const rideIn = ({ rides }: World, id: string): StoredRide =>
  rides.find((ride) => ride.id === id) ?? refuse(404, 'Solicitud no encontrada')

/** The order that a delivery brings; a ride brings none. */
export const orderOn = ({ orders }: Pick<World, 'orders'>, ride: Pick<StoredRide, 'order_id'>) =>
  orders.find(({ id }) => id === ride.order_id)

/** The delivery that carries an order, or has carried it. */
export const deliveryOf = ({ rides }: World, orderId: string): StoredRide | undefined =>
  rides.find(({ order_id, status }) => order_id === orderId && status !== 'cancelled')

/** Its driver is at the store, carries it, or has brought it and waits for the store to say so. */
export const isCarried = (ride: StoredRide | undefined): boolean =>
  ride !== undefined && !['open', 'accepted'].includes(ride.status) && !isOver(ride.status)

/** It has left its driver's hands, whether or not the store has agreed. */
export const isDelivered = ({ status }: StoredRide): boolean =>
  status === 'delivered_pending' || isOver(status)

export const toLatLon = ({ lat, lng }: LatLng): LatLon => ({ lat, lon: lng })

/** Whether an order's goods are where they were to go, by a driver or by the store itself. */
export function hasArrived(world: World, order: StoredOrder): boolean {
  const ride = deliveryOf(world, order.id)
  return ride ? isDelivered(ride) : order.status === 'completed' || order.had_arrived === true
}

/** The fields in which a request tells its fare. */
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
