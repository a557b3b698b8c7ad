import type { Point, View } from '../play/points'
import { Stamps } from '../play/stamps'

type Context = CanvasRenderingContext2D

export const FONT = 'Figtree, Inter, sans-serif'

/** From here on, drawing is in board pixels. */
export const lookAt = (context: Context, { zoom, offset }: View) =>
  context.setTransform(zoom, 0, 0, zoom, offset.x, offset.y)

export function fillDisc(context: Context, { x, y }: Point, radius: number): void {
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

const plain = new Stamps(1)
const enlarged = new Stamps(2)
/** The pictures that fit the zoom: a picture is drawn fastest in its own size. */
export const stampsFor = ({ zoom }: View): Stamps => (zoom > 1 ? enlarged : plain)

/** A soft light around (0, 0), which ends at `radius`. */
export function paintGlow(context: Context, colour: string, radius: number): void {
  const light = context.createRadialGradient(0, 0, 0, 0, 0, radius)
  light.addColorStop(0, colour)
  light.addColorStop(0.5, `${colour}66`)
  light.addColorStop(1, `${colour}00`)
  context.fillStyle = light
  context.fillRect(-radius, -radius, 2 * radius, 2 * radius)
}
