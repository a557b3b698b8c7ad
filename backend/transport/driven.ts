import { isForLater } from '@/transport/activeRide'
import { tripEnds } from '@/transport/locations'
import { haversineKm } from '@/transport/points'
import type { LatLng } from '@/transport/records'
import type { StoredRide } from './state.ts'

/**
 * A driver this near counts as being there: a phone's position can be wrong, and so can a house's
 * on the map.
 */
const THERE_KM = 0.5
/** Near enough to be seen from the door. */
const NEAR_KM = 0.15
/** After this time without a sign of the driver, the passenger may cancel: they may be left in the street. */
const SILENCE_MS = 15 * 60_000

const isAt = (place: LatLng | null, driver: LatLng, withinKm = THERE_KM) =>
  (haversineKm(driver, place) ?? Infinity) <= withinKm

/** Keeps the driver's position: it shows later whether the passenger was picked up. */
export function noteDriver(ride: StoredRide, position: LatLng): void {
  ride.driver_track = {
    ...ride.driver_track,
    position,
    seen_at: Date.now(),
    has_fetched: ride.driver_track?.has_fetched || isAt(tripEnds(ride).from, position),
  }
  if (isArriving(ride)) ride.driver_track.came_at ??= Date.now()
}

/** Whether the driver was last seen where the trip begins. */
export const isNearStart = (ride: StoredRide, withinKm = THERE_KM): boolean =>
  ride.driver_track !== undefined && isAt(tripEnds(ride).from, ride.driver_track.position, withinKm)

/** Whether the driver has reached a passenger who is waiting now. */
export const isAtTheDoor = (ride: StoredRide): boolean =>
  ride.kind === 'ride' &&
  ride.status === 'accepted' &&
  !isForLater(ride) &&
  isNearStart(ride, NEAR_KM)

/** Whether the driver has been at the start and is now at the destination: the passenger can't cancel then. */
export function isArriving(ride: StoredRide): boolean {
  const { driver_track: track } = ride
  if (ride.kind !== 'ride' || !track?.has_fetched) return false
  const { from, to } = tripEnds(ride)
  const isHeard = Date.now() - track.seen_at < SILENCE_MS
  return isHeard && isAt(to, track.position) && !isAt(from, track.position)
}
