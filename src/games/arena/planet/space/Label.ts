import { atName } from '@/core/format'
import type { Projected } from './Camera'
import type { PlacedPlanet } from './placement'

const MAX_WIDTH = 180
const LINE = 15
const GAP = 4
const NAME_FONT = '700 12px Figtree, sans-serif'
const SMALL_FONT = '11px Figtree, sans-serif'
const SMALL_COLOUR = '#9fb0cc'

/** The text below a planet. It is painted again only when the distance changes. */
export class Label {
  private readonly canvas = document.createElement('canvas')
  private readonly context = this.canvas.getContext('2d')!
  readonly width: number
  /** Includes the gap above it. */
  readonly height = GAP + 3 * LINE
  private depth?: number

  constructor(
    { name, owner_name }: PlacedPlanet,
    /** That of the canvas on which it is drawn: scaling text in each frame takes too long. */
    private readonly ratio: number,
  ) {
    const { canvas, context } = this
    const [title, owner] = [name?.toUpperCase() ?? '', atName(owner_name)]
    context.font = NAME_FONT
    const longest = Math.max(context.measureText(title).width, context.measureText(owner).width)
    this.width = Math.min(MAX_WIDTH, Math.max(50, Math.ceil(longest)))
    canvas.width = this.width * ratio
    canvas.height = 3 * LINE * ratio
    context.scale(ratio, ratio)
    context.textAlign = 'center'
    context.textBaseline = 'top'
    context.fillStyle = '#eef3fb'
    context.font = NAME_FONT
    context.fillText(title, this.width / 2, 0, this.width)
    context.fillStyle = SMALL_COLOUR
    context.font = SMALL_FONT
    context.fillText(owner, this.width / 2, LINE, this.width)
  }

  /**
   * Draws the label below its planet. A new distance waits until `isCounted`, as painting text
   * takes long.
   */
  lay(target: CanvasRenderingContext2D, planet: Projected, isCounted: boolean): void {
    const { canvas, context, width, ratio } = this
    const depth = Math.floor(planet.depth)
    if (this.depth === undefined || (isCounted && depth !== this.depth)) {
      this.depth = depth
      context.clearRect(0, 2 * LINE, width, LINE)
      context.fillText(`Z: ${depth}`, width / 2, 2 * LINE)
    }
    const [left, top] = [
      Math.round(planet.x - width / 2),
      Math.round(planet.y + planet.size / 2 + GAP),
    ]
    target.drawImage(canvas, left, top, canvas.width / ratio, canvas.height / ratio)
  }
}
