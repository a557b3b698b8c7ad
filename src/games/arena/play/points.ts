export interface Point {
  x: number
  y: number
}

/**
 * How a board is shown on its canvas: the zoom, and the place of the board's corner in canvas
 * pixels.
 */
export interface View {
  zoom: number
  offset: Point
}

export const clamp = (value: number, least: number, most: number) =>
  Math.min(most, Math.max(least, value))

/** The vector's direction with length 1; null when it is shorter than `least`. */
export function directionOf({ x, y }: Point, least = 0): Point | null {
  const length = Math.hypot(x, y)
  return length > least ? { x: x / length, y: y / length } : null
}

/**
 * The pointer's place on an element. On a canvas it is in canvas pixels, whatever size it is shown
 * in.
 */
export function pointOn(
  element: Element,
  { clientX, clientY }: { clientX: number; clientY: number },
): Point {
  const box = element.getBoundingClientRect()
  const [x, y] = [clientX - box.left, clientY - box.top]
  if (!(element instanceof HTMLCanvasElement)) return { x, y }
  return { x: (x * element.width) / (box.width || 1), y: (y * element.height) / (box.height || 1) }
}

/** A canvas pixel as a board pixel. */
export const toBoard = ({ zoom, offset }: View, { x, y }: Point): Point => ({
  x: (x - offset.x) / zoom,
  y: (y - offset.y) / zoom,
})

/** Zooms within the limits, around the point `at`. */
export function zoomAbout(view: View, factor: number, at: Point, least: number, most: number) {
  const under = toBoard(view, at)
  view.zoom = clamp(view.zoom * factor, least, most)
  view.offset = { x: at.x - under.x * view.zoom, y: at.y - under.y * view.zoom }
}

/**
 * The visible part along each side. With this, more than half of the board stays visible even at a
 * corner.
 */
const LEAST_IN_SIGHT = 0.75

/**
 * Where a board begins along one side of its frame, so that it can't be moved out of sight. A much
 * larger board always fills the frame.
 */
export function keepInSight(start: number, length: number, frame: number): number {
  const least = Math.min(LEAST_IN_SIGHT * length, frame)
  return clamp(start, least - length, frame - least)
}
