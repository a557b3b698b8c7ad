import type { Coordinates } from './coordinates'

export const hasGeolocation = (): boolean => Boolean(navigator.geolocation)

/** What a screen says for each way in which a position is not to be had. */
export type PositionFailureTexts = { otherwise: string } & Partial<
  Record<'unsupported' | 'denied' | 'unavailable' | 'timeout', string>
>

const REASONS = { 1: 'denied', 2: 'unavailable', 3: 'timeout' } as const

/** Farther off, a driver waits in another street: by a cell tower alone, or where only about is allowed. */
const ROUGH_M = 500
const ASK_AGAIN_MS = 1000

interface Patience {
  maximumAge: number
  /** Counts from when its owner lets the device tell. */
  timeout: number
  /** Counts from now: whoever is asked for that may never answer. */
  answersWithin?: number
  /** The first answer will do, as where kilometres are told. */
  mayBeRough?: boolean
}

/** Asks once, and exactly, where the device is. */
export function readPosition(
  { maximumAge, timeout, answersWithin, mayBeRough }: Patience,
  texts: PositionFailureTexts,
): Promise<
  | { point: Coordinates; coords: GeolocationCoordinates; failure?: never }
  // Many computers never know more than `about`: a map then opens in the right town.
  | { point?: never; coords?: never; failure: string; about?: Coordinates }
> {
  return new Promise((resolve) => {
    let about: Coordinates | undefined
    const fail = (reason: keyof PositionFailureTexts = 'otherwise') =>
      resolve({ failure: texts[reason] ?? texts.otherwise, about })
    if (!hasGeolocation()) return fail('unsupported')
    if (answersWithin) setTimeout(fail, answersWithin, 'timeout')
    // Satellites take a phone some seconds longer than the next tower.
    let roughSince: number | undefined
    const askAgain = () => {
      roughSince ??= Date.now()
      const age = Date.now() - roughSince
      if (age < timeout) setTimeout(ask, ASK_AGAIN_MS, age)
      else fail('unavailable')
    }
    const ask = (oldest: number) =>
      navigator.geolocation.getCurrentPosition(
        ({ coords }) => {
          const { latitude: lat, longitude: lng, accuracy } = coords
          about = { lat, lng }
          if (accuracy > ROUGH_M && !mayBeRough) askAgain()
          else resolve({ point: about, coords })
        },
        ({ code }) => (roughSince ? askAgain() : fail(REASONS[code as keyof typeof REASONS])),
        { enableHighAccuracy: true, timeout, maximumAge: oldest },
      )
    ask(maximumAge)
  })
}
