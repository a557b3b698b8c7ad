import type { UniversePlanet } from '@/games/arena/planetRecords'

/** The universe's width and height, around (0, 0). */
export const SPAN = 4000
const NEAREST = 400
const DEPTH = 3000
export const FARTHEST = NEAREST + DEPTH

export interface PlacedPlanet extends UniversePlanet {
  wx: number
  wy: number
  wz: number
  /** The current turn in degrees, and how much it grows with each frame. */
  rot: number
  vr: number
}

/** A planet's place follows from its id, so it is always the same. */
export function placed(planet: UniversePlanet): PlacedPlanet {
  const text = String(planet.id)
  let [h1, h2, h3] = [0, 0, 0]
  for (let place = 0; place < text.length; place++) {
    // Not `codePointAt`: a planet must be at the same place in every browser.
    // oxlint-disable-next-line unicorn/prefer-code-point
    const code = text.charCodeAt(place)
    // The shift wraps to 32 bits, the sum doesn't.
    h1 = (h1 << 5) - h1 + code
    h2 = (h2 << 7) - h2 + code
    h3 = (h3 << 3) - h3 + code
  }
  const across = (hash: number) => ((Math.abs(hash) % 2000) / 2000 - 0.5) * SPAN
  const depth = Math.abs(h3)
  return {
    ...planet,
    wx: across(h1),
    wy: across(h2),
    wz: NEAREST + (depth % DEPTH),
    rot: depth % 360,
    vr: 0.015 + (depth % 30) / 1000,
  }
}
