import { haversineKm } from '../points'
import type { LatLng } from '../records'

/** A device between houses strays by less. */
const STRAYS_KM = 0.5

const areApart = (one: LatLng, other: LatLng) => (haversineKm(one, other) ?? 0) > STRAYS_KM

/**
 * Each device with the board open tells where its driver is, also the tablet that was left at home. The
 * one that moves is with them: one that lies still is silent from when they are heard on the way
 * elsewhere until it moves, too.
 */
export function createDriverDevice() {
  let start: LatLng | undefined
  let startElsewhere: LatLng | undefined
  let hasMoved = false
  let isLeftBehind = false
  return {
    /** Where the driver was, as any of their devices told it. */
    hear: (position: LatLng) => {
      if (start && !areApart(start, position)) return
      startElsewhere ??= position
      isLeftBehind ||= areApart(startElsewhere, position)
    },
    /** Whether this position of the device is the driver's, as far as one can know. */
    isWithDriver: (position: LatLng): boolean => {
      start ??= position
      hasMoved ||= areApart(start, position)
      return hasMoved || !isLeftBehind
    },
  }
}
