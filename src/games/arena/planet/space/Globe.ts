import type { Projected } from './Camera'
import { DISC } from './disc'

type Context = CanvasRenderingContext2D

const radians = (degrees: number) => (degrees * Math.PI) / 180
/** Nobody sees a smaller turn, in degrees. */
const LEAST_TURN = 1
/** With more of a difference in size its old picture would be seen for what it is. */
const LEAP = 0.1
/** Canvases grow in steps of so many pixels. */
const ROOM = 32

/**
 * A planet in the size in which it shows, to be laid down pixel for pixel: turning and scaling
 * fifty discs in every frame takes a cheap phone longer than the frame.
 */
export class Globe {
  private readonly canvas = document.createElement('canvas')
  private size = 0
  private turn = 0
  /** In pixels of its canvas, which may be larger. */
  private width = 0

  /** `ratio`: that of the canvas that it is laid on. */
  constructor(private readonly ratio: number) {
    this.canvas.width = this.canvas.height = 0
  }

  /** Its size and turn may stay as they were, but for `isRenewed`. */
  lay(
    target: Context,
    disc: HTMLCanvasElement,
    { x, y, size }: Projected,
    turn: number,
    isRenewed: boolean,
  ): void {
    // So near are only a few, and their pictures would be large.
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
    // Each new size makes the browser ask for memory, and wait for it.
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
