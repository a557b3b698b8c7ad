import type { PlacedPlanet } from './placement'

export const FOCAL = 800
const WHEEL_STEP = 120
const PAN = 2.5
const PINCH = 3
/** Planets that are nearer than this aren't drawn. */
const CLIP = 50
const PLANET_SIZE = 140
/** A jump ends this far in front of a planet. */
const STAND_OFF = 600

export interface Size {
  width: number
  height: number
}

export interface Projected {
  x: number
  y: number
  size: number
  opacity: number
  /** The distance to the planet. */
  depth: number
}

/** The viewer's place. Handlers move it, and the next frame shows it. */
export class Camera {
  x = 0
  y = 0
  z = 0

  pan(dx: number, dy: number): void {
    this.x -= PAN * dx
    this.y -= PAN * dy
  }

  pinch(before: number, now: number): void {
    this.z += PINCH * (before - now)
  }

  turnWheel(turn: number): void {
    this.z += turn > 0 ? WHEEL_STEP : -WHEEL_STEP
  }

  jumpTo({ wx, wy, wz }: PlacedPlanet): void {
    Object.assign(this, { x: wx, y: wy, z: wz - STAND_OFF })
  }

  /** Where a planet appears on the canvas; undefined when it is behind the camera or too near. */
  project({ wx, wy, wz }: PlacedPlanet, { width, height }: Size): Projected | undefined {
    const depth = wz - this.z
    if (depth < CLIP) return undefined
    const scale = FOCAL / depth
    return {
      x: width / 2 + (wx - this.x) * scale,
      y: height / 2 + (wy - this.y) * scale,
      size: PLANET_SIZE * scale,
      opacity: Math.min(1, Math.max(0.15, 1 - (0.7 * depth) / 3500)),
      depth,
    }
  }
}
