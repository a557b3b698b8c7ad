import type { Coordinates } from './coordinates'

export const hasGeolocation = (): boolean => Boolean(navigator.geolocation)

/** What a screen says for each way in which a position is not to be had. */
export type PositionFailureTexts = { otherwise: string } & Partial<
  Record<'unsupported' | 'denied' | 'unavailable' | 'timeout', string>
>

const REASONS = { 1: 'denied', 2: 'unavailable', 3: 'timeout' } as const

/** Asks once, and exactly, where the device is. */
export function readPosition(
  patience: Pick<PositionOptions, 'maximumAge' | 'timeout'>,
  texts: PositionFailureTexts,
): Promise<
  | { point: Coordinates; coords: GeolocationCoordinates; failure?: never }
  | { point?: never; coords?: never; failure: string }
> {
  return new Promise((resolve) => {
    const fail = (reason: keyof PositionFailureTexts = 'otherwise') =>
      resolve({ failure: texts[reason] ?? texts.otherwise })
    if (!hasGeolocation()) return fail('unsupported')
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve({ point: { lat: coords.latitude, lng: coords.longitude }, coords }),
      ({ code }) => fail(REASONS[code as keyof typeof REASONS]),
      { enableHighAccuracy: true, ...patience },
    )
  })
}
