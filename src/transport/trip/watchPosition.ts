import { keepWatched } from '@/core/places/devicePosition'
import type { PositionReport } from '../records'

const REPORT_EVERY_MS = 4000
/** Most tunnels take less time. */
const LOST_AFTER_MS = 60_000
const PERMISSION_DENIED = 1

export const reportOf = (coords: GeolocationCoordinates): PositionReport => {
  const { latitude: lat, longitude: lng, accuracy, heading, speed } = coords
  return { lat, lng, accuracy, heading, speed }
}

/**
 * Reports the device's position, at most every four seconds, until the returned function is called.
 * `mayReturn`: access wasn't refused, so positions may come again, as after a tunnel or a start indoors.
 */
export function watchPosition(
  report: (position: PositionReport) => void,
  onFailure: (mayReturn: boolean) => void,
): () => void {
  let rest: ReturnType<typeof setTimeout> | undefined
  // A device that stands still reports nothing new, so the last position of a pause is sent, too.
  let unsent: PositionReport | null = null
  const send = () => {
    rest = unsent ? setTimeout(send, REPORT_EVERY_MS) : undefined
    if (unsent) report(unsent)
    unsent = null
  }
  let isFound = false
  let lost: ReturnType<typeof setTimeout> | undefined
  const watch = navigator.geolocation.watchPosition(
    ({ coords }) => {
      isFound = true
      clearTimeout(lost)
      lost = undefined
      keepWatched(coords)
      unsent = reportOf(coords)
      if (rest === undefined) send()
    },
    ({ code }) => {
      keepWatched(null)
      if (code === PERMISSION_DENIED) onFailure(false)
      // Before the first position this is said at once: the user can still switch it on.
      else lost ??= setTimeout(onFailure, isFound ? LOST_AFTER_MS : 0, true)
    },
    { enableHighAccuracy: true, maximumAge: 2000, timeout: 15_000 },
  )
  return () => {
    keepWatched(null)
    navigator.geolocation.clearWatch(watch)
    clearTimeout(rest)
    clearTimeout(lost)
  }
}
