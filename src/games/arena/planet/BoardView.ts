import { clamp, type Point } from '../play/points'

const MIN_ZOOM = 0.4
const MAX_ZOOM = 2.5

/** How far the board is zoomed when it opens: a phone sees nearly all of it. */
export const openingZoom = (windowWidth: number) =>
  windowWidth <= 480 ? 0.35 : windowWidth <= 768 ? 0.5 : 0.8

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

  showIn({ style }: HTMLElement): void {
    style.setProperty('--zoom', String(this.zoom))
    style.setProperty('--x', `${this.offset.x}px`)
    style.setProperty('--y', `${this.offset.y}px`)
  }
}
