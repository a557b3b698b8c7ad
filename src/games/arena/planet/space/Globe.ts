import type { Projected } from './Camera'
import { DISC } from './disc'

type Context = CanvasRenderingContext2D

const radians = (degrees: number) => (degrees * Math.PI) / 180
/** In degrees. A smaller turn isn't visible. */
const LEAST_TURN = 1
/** With a larger difference in size, the old picture looks blurred. */
const LEAP = 0.1
/** Canvases grow in steps of this many pixels. */
const ROOM = 32

/**
 * A planet painted in its current size, so that each frame only copies it: turning and scaling
 * fifty discs takes a cheap phone longer than a frame.
 */
export class Globe {
  private readonly canvas = document.createElement('canvas')
  private size = 0
  private turn = 0
  /** The painted part of the canvas, in its pixels. */
  private width = 0

  /** `ratio` is that of the canvas on which it is drawn. */
  constructor(private readonly ratio: number) {
    this.canvas.width = this.canvas.height = 0
  }

  /** Draws the planet. A small change of size or turn waits until `isRenewed`. */
  lay(
    target: Context,
    disc: HTMLCanvasElement,
    { x, y, size }: Projected,
    turn: number,
    isRenewed: boolean,
  ): void {
    // Drawn directly: only a few planets are this near, and their pictures are large.
    if (size > DISC) {
      target.save()
      target.translate(x, y)
      target.rotate(radians(turn))
      target.drawImage(disc, -size / 2, -size / 2, size, size)
      target.restore()
      return
    }
    const hasChanged = size !== this.size || turn > this.turn + LEAST_TURN
    if ((isRenewed && hasChanged) || Math.abs(size - this.size) > LEAP * size) {
      this.paint(disc, size, turn)
    }
    const { canvas, ratio, width } = this
    const side = width / ratio
    const onPixel = (middle: number) => Math.round((middle - side / 2) * ratio) / ratio
    target.drawImage(canvas, 0, 0, width, width, onPixel(x), onPixel(y), side, side)
  }

  private paint(disc: HTMLCanvasElement, size: number, turn: number): void {
    const { canvas, ratio } = this
    const width = Math.ceil(size * ratio)
    Object.assign(this, { size, turn, width })
    // Grows in steps, as the browser takes time for the memory of each new size.
    if (canvas.width < width) canvas.width = canvas.height = Math.ceil(width / ROOM) * ROOM
    const context = canvas.getContext('2d')!
    context.resetTransform()
    context.clearRect(0, 0, width, width)
    context.translate(width / 2, width / 2)
    context.rotate(radians(turn))
    context.scale(ratio, ratio)
    context.drawImage(disc, -size / 2, -size / 2, size, size)
  }
}
