import type { Point } from './points'

type Context = CanvasRenderingContext2D

const GLOW_SIZE = 64

/**
 * Paints something once, and draws it with `drawImage` in every frame: tiles, a minimap, the dark
 * around a lamp. Shadows, blurs and gradients take a cheap phone too long for each frame.
 */
export function paintOnce(
  width: number,
  height: number,
  paint: (context: Context) => void,
  /** How much finer the picture is, for one that is shown enlarged. */
  ratio = 1,
): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(width * ratio)
  canvas.height = Math.ceil(height * ratio)
  const context = canvas.getContext('2d')
  context?.scale(ratio, ratio)
  if (context) paint(context)
  return canvas
}

/** Pictures that a game draws again and again. Each is painted when it is first needed. */
export class Stamps {
  private readonly painted = new Map<string, HTMLCanvasElement>()

  constructor(private readonly ratio = 2) {}

  /** Draws the picture with this name around a point. `paint` makes it, around (0, 0). */
  lay(context: Context, name: string, at: Point, size: number, paint: (context: Context) => void) {
    this.stamp(context, this.pictureOf(name, size, paint), at, size)
  }

  /** A soft light in a colour such as "#22d3ee", which fades out at `radius`. */
  glow(context: Context, colour: string, at: Point, radius: number): void {
    const paint = (own: Context) => {
      const light = own.createRadialGradient(0, 0, 0, 0, 0, GLOW_SIZE / 2)
      light.addColorStop(0, colour)
      light.addColorStop(0.5, `${colour}44`)
      light.addColorStop(1, `${colour}00`)
      own.fillStyle = light
      own.fillRect(-GLOW_SIZE / 2, -GLOW_SIZE / 2, GLOW_SIZE, GLOW_SIZE)
    }
    this.stamp(context, this.pictureOf(`glow ${colour}`, GLOW_SIZE, paint), at, 2 * radius)
  }

  private stamp(context: Context, picture: HTMLCanvasElement, { x, y }: Point, size: number): void {
    context.drawImage(picture, x - size / 2, y - size / 2, size, size)
  }

  private pictureOf(name: string, size: number, paint: (context: Context) => void) {
    const known = this.painted.get(name)
    if (known) return known
    const paintCentred = (own: Context) => {
      own.translate(size / 2, size / 2)
      paint(own)
    }
    const picture = paintOnce(size, size, paintCentred, this.ratio)
    this.painted.set(name, picture)
    return picture
  }
}
