import type { Coordinates } from './coordinates'

export const hasGeolocation = (): boolean => Boolean(navigator.geolocation)

/** What a screen says for each reason why there is no position. */
export type PositionFailureTexts = { otherwise: string } & Partial<
  Record<'unsupported' | 'denied' | 'unavailable' | 'timeout', string>
>

const REASONS = { 1: 'denied', 2: 'unavailable', 3: 'timeout' } as const

/**
 * A position that may be farther off than this is too rough: the driver would wait in another
 * street. It comes from a cell tower, or from a phone that allows only rough ones.
 */
const ROUGH_M = 500
const ASK_AGAIN_MS = 1000

interface Patience {
  maximumAge: number
  /** How long the device may take, from when its user allows it. */
  timeout: number
  /** How long the user may take as well, from now on: the question may never be answered. */
  answersWithin?: number
  /** Takes the first position, however rough: enough for a distance in kilometres. */
  mayBeRough?: boolean
}

let watched: GeolocationCoordinates | null = null

/**
 * Takes each position that a running watch finds, and null once it is lost or the watch ends.
 * Meanwhile a device that stands still answers no other request: it has nothing new to report.
 */
export function keepWatched(coords: GeolocationCoordinates | null): void {
  watched = coords
}

/** Asks once for the device's exact position. */
export function readPosition(
  { maximumAge, timeout, answersWithin, mayBeRough }: Patience,
  texts: PositionFailureTexts,
): Promise<
  | { point: Coordinates; coords: GeolocationCoordinates; failure?: never }
  // `about` is the rough position, all that many computers know: a map can open in the right town.
  | { point?: never; coords?: never; failure: string; about?: Coordinates }
> {
  return new Promise((resolve) => {
    let about: Coordinates | undefined
    const fail = (reason: keyof PositionFailureTexts = 'otherwise') =>
      resolve({ failure: texts[reason] ?? texts.otherwise, about })
    if (!hasGeolocation()) return fail('unsupported')
    if (answersWithin) setTimeout(fail, answersWithin, 'timeout')
    // Satellites take a phone some seconds longer than a cell tower.
    let roughSince: number | undefined
    const askAgain = () => {
      roughSince ??= Date.now()
      const age = Date.now() - roughSince
      if (age < timeout) setTimeout(ask, ASK_AGAIN_MS, age)
      else fail('unavailable')
    }
    const take = (coords: GeolocationCoordinates) => {
      const { latitude: lat, longitude: lng, accuracy } = coords
      about = { lat, lng }
      if (accuracy > ROUGH_M && !mayBeRough) askAgain()
      else resolve({ point: about, coords })
    }
    const ask = (oldest: number) => {
      if (watched) return take(watched)
      navigator.geolocation.getCurrentPosition(
        ({ coords }) => take(coords),
        ({ code }) => (roughSince ? askAgain() : fail(REASONS[code as keyof typeof REASONS])),
        { enableHighAccuracy: true, timeout, maximumAge: oldest },
      )
    }
    ask(maximumAge)
  })
}
