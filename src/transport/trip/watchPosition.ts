import type { PositionReport } from '../records'

const REPORT_EVERY_MS = 4000

export const reportOf = (coords: GeolocationCoordinates): PositionReport => {
  const { latitude: lat, longitude: lng, accuracy, heading, speed } = coords
  return { lat, lng, accuracy, heading, speed }
}

/** Hands on the device's position, at most every four seconds, until the result is called. */
export function watchPosition(
  report: (position: PositionReport) => void,
  onFailure: () => void,
): () => void {
  let rest: ReturnType<typeof setTimeout> | undefined
  // A device that stands still says nothing more, so the last position of a rest is kept.
  let unsent: PositionReport | null = null
  const send = () => {
    rest = unsent ? setTimeout(send, REPORT_EVERY_MS) : undefined
    if (unsent) report(unsent)
    unsent = null
  }
  const watch = navigator.geolocation.watchPosition(
    ({ coords }) => {
      unsent = reportOf(coords)
      if (rest === undefined) send()
    },
    onFailure,
    { enableHighAccuracy: true, maximumAge: 2000, timeout: 15_000 },
  )
  return () => {
    navigator.geolocation.clearWatch(watch)
    clearTimeout(rest)
  }
}
