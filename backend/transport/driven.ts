import { isForLater } from '@/transport/activeRide'
import { tripEnds } from '@/transport/locations'
import { haversineKm } from '@/transport/points'
import type { LatLng } from '@/transport/records'
import type { StoredRide } from './state.ts'

/** A phone between houses may be this far off, and a street's entrance this far from its number. */
const THERE_KM = 0.5
/** Seen from the door. */
const NEAR_KM = 0.15
/** Who hears nothing of the driver for so long may be standing in the street. */
const SILENCE_MS = 15 * 60_000

const isAt = (place: LatLng | null, driver: LatLng, withinKm = THERE_KM) =>
  (haversineKm(driver, place) ?? Infinity) <= withinKm

/** Where the driver is tells later whether anybody was fetched. */
export function noteDriver(ride: StoredRide, position: LatLng): void {
  ride.driver_track = {
    ...ride.driver_track,
    position,
    seen_at: Date.now(),
    has_fetched: ride.driver_track?.has_fetched || isAt(tripEnds(ride).from, position),
  }
  if (isArriving(ride)) ride.driver_track.came_at ??= Date.now()
}

/** The driver has come for a passenger who waits now. */
export const isAtTheDoor = (ride: StoredRide): boolean =>
  ride.kind === 'ride' &&
  ride.status === 'accepted' &&
  !isForLater(ride) &&
  ride.driver_track !== undefined &&
  isAt(tripEnds(ride).from, ride.driver_track.position, NEAR_KM)

/** The driver has been at the start and is at the destination now: whoever sits beside them owes the fare. */
export function isArriving(ride: StoredRide): boolean {
  const { driver_track: track } = ride
  if (ride.kind !== 'ride' || !track?.has_fetched) return false
  const { from, to } = tripEnds(ride)
  const isHeard = Date.now() - track.seen_at < SILENCE_MS
  return isHeard && isAt(to, track.position) && !isAt(from, track.position)
}
