/*
 * Scatters stars through a box of space once, then projects them from the camera's current place
 * at each `draw`. Sideways movement is damped to 0.3, so stars shift less than planets at the same
 * depth.
 */
import { type Camera, FOCAL, type Size } from './Camera'

const PIXELS_PER_STAR = 5000
const SPREAD = 8000
/**
 * A second draw halves the remaining 0.4 between yellow and white.
 */
const CYAN_SHARE = 0.6
/** Smaller stars are squares: they look the same and are drawn much faster. */
const ROUND_FROM = 1

interface Star {
  x: number
  y: number
  z: number
  size: number
  colour: string
}

/** The stars that show the viewer's movement. They are made anew for each size of the window. */
export class Stars {
  private readonly stars: Star[]

  constructor(
    private readonly window: Size,
    chance: () => number,
  ) {
    const { width, height } = window
    // A window of 1000 by 800 gets 160 stars.
    this.stars = Array.from({ length: Math.floor((width * height) / PIXELS_PER_STAR) }, () => ({
      x: (chance() - 0.5) * SPREAD,
      y: (chance() - 0.5) * SPREAD,
      z: 200 + chance() * 5000,
      size: 0.4 + chance() * 1.5,
      colour: chance() < CYAN_SHARE ? '#00e5ff' : chance() < 0.5 ? '#ffd500' : '#ffffff',
    }))
  }

  draw(context: CanvasRenderingContext2D, camera: Camera): void {
    const { width, height } = this.window
    for (const { x, y, z, size, colour } of this.stars) {
      const depth = z - camera.z
      // Skips stars behind the camera or almost at it, where the scale would be negative or huge.
      if (depth < 10) continue
      const scale = FOCAL / depth
      const [left, top] = [
        width / 2 + (x - camera.x) * scale * 0.3,
        height / 2 + (y - camera.y) * scale * 0.3,
      ]
      if (left < -10 || top < -10 || left > width + 10 || top > height + 10) continue
      const radius = Math.max(0.3, size * scale * 0.15)
      context.globalAlpha = Math.min(0.8, Math.max(0.05, 1 - depth / 6000))
      context.fillStyle = colour
      if (radius < ROUND_FROM) {
        // Gives the square the same area as the circle it replaces.
        const side = radius * Math.sqrt(Math.PI)
        context.fillRect(left - side / 2, top - side / 2, side, side)
        continue
      }
      context.beginPath()
      context.arc(left, top, radius, 0, 2 * Math.PI)
      context.fill()
    }
    // Alpha stays set on the context, so later drawing would be faint without this.
    context.globalAlpha = 1
  }
}
