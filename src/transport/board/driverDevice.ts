import { haversineKm } from '../points'
import type { LatLng } from '../records'

/** A device indoors strays by less than this. */
const STRAYS_KM = 0.5

const areApart = (one: LatLng, other: LatLng) => (haversineKm(one, other) ?? 0) > STRAYS_KM

/**
 * Tells which of a driver's devices is with them: the one that moves. A device that lies still
 * stops reporting when another is heard on the way, until it moves, too.
 */
export function createDriverDevice() {
  let start: LatLng | undefined
  let startElsewhere: LatLng | undefined
  let hasMoved = false
  let isLeftBehind = false
  return {
    /** Takes in a position that any of the driver's devices has reported. */
    hear: (position: LatLng) => {
      if (start && !areApart(start, position)) return
      startElsewhere ??= position
      isLeftBehind ||= areApart(startElsewhere, position)
    },
    /** Whether this device's position is the driver's, as far as one can know. */
    isWithDriver: (position: LatLng): boolean => {
      start ??= position
      hasMoved ||= areApart(start, position)
      return hasMoved || !isLeftBehind
    },
  }
}
