import type { PositionReport } from '../records'

const REPORT_EVERY_MS = 4000
/** Most tunnels are shorter. */
const LOST_AFTER_MS = 60_000
const PERMISSION_DENIED = 1

export const reportOf = (coords: GeolocationCoordinates): PositionReport => {
  const { latitude: lat, longitude: lng, accuracy, heading, speed } = coords
  return { lat, lng, accuracy, heading, speed }
}

let found: PositionReport | null = null

/**
 * Where a watch that is running has found the device. One that stands still says nothing more, and may
 * leave a question for its position unanswered, too.
 */
export const watchedPosition = (): PositionReport | null => found

/**
 * Hands on the device's position, at most every four seconds, until the result is called. Unless it was
 * refused, it comes by itself, also after a jam in a tunnel, or once a trip begun indoors is in the
 * street: `mayReturn`.
 */
export function watchPosition(
  report: (position: PositionReport) => void,
  onFailure: (mayReturn: boolean) => void,
): () => void {
  let rest: ReturnType<typeof setTimeout> | undefined
  // A device that stands still says nothing more, so the last position of a rest is kept.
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
      unsent = found = reportOf(coords)
      if (rest === undefined) send()
    },
    ({ code }) => {
      found = null
      if (code === PERMISSION_DENIED) onFailure(false)
      // Where none was found yet, its owner may still switch it on.
      else lost ??= setTimeout(onFailure, isFound ? LOST_AFTER_MS : 0, true)
    },
    { enableHighAccuracy: true, maximumAge: 2000, timeout: 15_000 },
  )
  return () => {
    found = null
    navigator.geolocation.clearWatch(watch)
    clearTimeout(rest)
    clearTimeout(lost)
  }
}
