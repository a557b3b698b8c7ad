import { clamp, keepInSight, type Point } from '../play/points'

const MIN_ZOOM = 0.4
const MAX_ZOOM = 2.5

/** How far the board is zoomed when it opens: a phone sees nearly all of it. */
export const openingZoom = (windowWidth: number) =>
  windowWidth <= 480 ? 0.35 : windowWidth <= 768 ? 0.5 : 0.8

/** What the ground covers at a zoom of 1, as it is seen from above at an angle. */
const GROUND = { width: 1414, height: 1000 }

/** In the middle of its frame it has an offset of 0. */
function offsetInSight(offset: number, length: number, frame: number): number {
  const middle = (frame - length) / 2
  return keepInSight(middle + offset, length, frame) - middle
}

/** Where the board lies. It is written into the page at once, without a render. */
export class BoardView {
  zoom: number
  offset: Point = { x: 0, y: 0 }

  constructor(windowWidth: number) {
    this.zoom = openingZoom(windowWidth)
  }

  pan(dx: number, dy: number): void {
    this.offset = { x: this.offset.x + dx, y: this.offset.y + dy }
  }

  /** The opening zoom may lie below the limits; the first step brings it within them. */
  zoomBy(factor: number): void {
    this.zoom = clamp(this.zoom * factor, MIN_ZOOM, MAX_ZOOM)
  }

  /** However it was swiped or zoomed, it stays in sight. */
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
