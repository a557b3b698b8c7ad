export interface Point {
  x: number
  y: number
}

/** How a board lies on its canvas: the zoom, and where the board's corner is, in canvas pixels. */
export interface View {
  zoom: number
  offset: Point
}

export const clamp = (value: number, least: number, most: number) =>
  Math.min(most, Math.max(least, value))

/** Its unit vector; none for a pull that is shorter than `least`. */
export function directionOf({ x, y }: Point, least = 0): Point | null {
  const length = Math.hypot(x, y)
  return length > least ? { x: x / length, y: y / length } : null
}

/** Where a pointer is on an element. A canvas counts its own pixels, however large it is shown. */
export function pointOn(
  element: Element,
  { clientX, clientY }: { clientX: number; clientY: number },
): Point {
  const box = element.getBoundingClientRect()
  const [x, y] = [clientX - box.left, clientY - box.top]
  if (!(element instanceof HTMLCanvasElement)) return { x, y }
  return { x: (x * element.width) / (box.width || 1), y: (y * element.height) / (box.height || 1) }
}

/** A canvas pixel to a pixel of the board. */
export const toBoard = ({ zoom, offset }: View, { x, y }: Point): Point => ({
  x: (x - offset.x) / zoom,
  y: (y - offset.y) / zoom,
})

/** Zooms within the limits; what lies under `at` stays there. */
export function zoomAbout(view: View, factor: number, at: Point, least: number, most: number) {
  const under = toBoard(view, at)
  view.zoom = clamp(view.zoom * factor, least, most)
  view.offset = { x: at.x - under.x * view.zoom, y: at.y - under.y * view.zoom }
}

/** Along each side, so that over half of the board is left also where it hangs out at a corner. */
const LEAST_IN_SIGHT = 0.75

/**
 * Where a board begins along one side of its frame, once it may not be swiped out of it. One that is
 * much larger always fills the frame.
 */
export function keepInSight(start: number, length: number, frame: number): number {
  const least = Math.min(LEAST_IN_SIGHT * length, frame)
  return clamp(start, least - length, frame - least)
}
