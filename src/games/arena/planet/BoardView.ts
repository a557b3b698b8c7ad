import { clamp, keepInSight, type Point } from '../play/points'

const MIN_ZOOM = 0.4
const MAX_ZOOM = 2.5

/** The zoom when the board opens: a phone shows nearly all of it. */
export const openingZoom = (windowWidth: number) =>
  windowWidth <= 480 ? 0.35 : windowWidth <= 768 ? 0.5 : 0.8

/** The size of the ground at a zoom of 1, seen from above at an angle. */
const GROUND = { width: 1414, height: 1000 }

/**
 * The offset along one side, limited so that the board stays in view. 0 is the middle of the frame.
 */
function offsetInSight(offset: number, length: number, frame: number): number {
  const middle = (frame - length) / 2
  return keepInSight(middle + offset, length, frame) - middle
}

/** The board's zoom and offset. They are written into the page at once, without a render. */
export class BoardView {
  zoom: number
  offset: Point = { x: 0, y: 0 }

  constructor(windowWidth: number) {
    this.zoom = openingZoom(windowWidth)
  }

  pan(dx: number, dy: number): void {
    this.offset = { x: this.offset.x + dx, y: this.offset.y + dy }
  }

  /** The first zoom may be below the lower limit, which holds from the first step on. */
  zoomBy(factor: number): void {
    this.zoom = clamp(this.zoom * factor, MIN_ZOOM, MAX_ZOOM)
  }

  /** Shows the board in its frame, never out of view. */
  showIn({ style, clientWidth, clientHeight }: HTMLElement): void {
    this.offset = {
      x: offsetInSight(this.offset.x, GROUND.width * this.zoom, clientWidth),
      y: offsetInSight(this.offset.y, GROUND.height * this.zoom, clientHeight),
    }
    style.setProperty('--zoom', String(this.zoom))
    style.setProperty('--x', `${this.offset.x}px`)
    style.setProperty('--y', `${this.offset.y}px`)
  }
}
