import { haversineKm } from '@/transport/points'
import type { LatLng, RouteLine } from '@/transport/records'

/** There is no map of streets here: a road is this many times as long as the straight line. */
const WINDING = 1.3
const KM_PER_DEGREE = (6371 * Math.PI) / 180
const SECONDS_PER_KM = 240

/** Roughly: Cúcuta counts as inside, Bogotá and Medellín don't. */
export const isInVenezuela = ({ lat, lng }: LatLng) =>
  lat > 0.6 && lat < 12.3 && lng > -73.4 && lng < -59.7

export const roadKm = (from: LatLng, to: LatLng, detour = 1) =>
  Number((haversineKm(from, to)! * WINDING * detour).toFixed(3))

export const pointAtRoadKm = ({ lat, lng }: LatLng, km: number): LatLng => ({
  lat: Number((lat - km / WINDING / KM_PER_DEGREE).toFixed(7)),
  lng,
})

export const secondsFor = (km: number) => Math.round(km * SECONDS_PER_KM)

/**
 * A line with a bend at each third of the way. `bend` is its distance from the straight line, as a
 * part of the length.
 */
export function roadLine(from: LatLng, to: LatLng, bend: number): RouteLine {
  const [east, north] = [to.lng - from.lng, to.lat - from.lat]
  const at = (along: number, aside: number) =>
    [from.lng + east * along - north * aside, from.lat + north * along + east * aside].map(
      (degrees) => Number(degrees.toFixed(6)),
    )
  return {
    type: 'LineString',
    coordinates: [at(0, 0), at(0.3, bend), at(0.65, -bend / 2), at(1, 0)],
  }
}
