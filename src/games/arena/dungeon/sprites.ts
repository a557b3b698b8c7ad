import type { Point } from '../play/points'
import { paintOnce } from '../play/stamps'
import art from '../story/dungeonArt.svg?raw'

type Context = CanvasRenderingContext2D

const NAMES = (
  'floor floor2 floor3 grate wall front lamp cables pillar entrance exit ' +
  'hero crawler leaper spitter boss eye bomb spit'
).split(' ')
/** In px. A drawing is as large as a tile, and its light or shadow falls on the tiles around it. */
const DRAWING = 48
const CELL = 3 * DRAWING
const COLUMNS = 5
/** Finer than shown, so that drawings stay sharp when they are turned or enlarged. */
const RATIO = 2

/** The middle of a drawing on the sheet. */
const middleOf = (name: string): Point => {
  const index = NAMES.indexOf(name)
  return {
    x: ((index % COLUMNS) + 0.5) * CELL,
    y: (Math.floor(index / COLUMNS) + 0.5) * CELL,
  }
}

function sheetText(): string {
  const drawings = NAMES.map((name) => {
    const { x, y } = middleOf(name)
    const place = `x="${x - DRAWING / 2}" y="${y - DRAWING / 2}" width="${DRAWING}" height="${DRAWING}"`
    return `<use href="#dg-${name}" ${place}/>`
  })
  const [width, height] = [COLUMNS * CELL, Math.ceil(NAMES.length / COLUMNS) * CELL]
  return art
    .replace(
      '<svg ',
      `<svg width="${width * RATIO}" height="${height * RATIO}" viewBox="0 0 ${width} ${height}" `,
    )
    .replace('</svg>', `${drawings.join('')}</svg>`)
}

let loading: Promise<Sprites> | undefined
/** Loaded once, for all games. */
export const loadSprites = () => (loading ??= Sprites.load())

/** How far a drawing's light reaches from its middle, in drawings. On tiles it is a lamp's. */
const REACH = { tile: 1.5, figure: 1 }

/** Our drawings as pictures for a canvas. */
export class Sprites {
  private readonly figures = new Map<string, HTMLCanvasElement>()

  private constructor(private readonly sheet: HTMLCanvasElement) {}

  static async load(): Promise<Sprites> {
    const image = new Image()
    image.src = `data:image/svg+xml,${encodeURIComponent(sheetText())}`
    await image.decode()
    const { width, height } = image
    return new Sprites(paintOnce(width, height, (context) => context.drawImage(image, 0, 0)))
  }

  /** Draws a picture around a point. It is `size` px wide, without its light. */
  draw(
    context: Context,
    name: string,
    { x, y }: Point,
    size = DRAWING,
    reach = REACH.figure,
  ): void {
    const middle = middleOf(name)
    const from = DRAWING * reach
    const to = size * reach
    context.drawImage(
      this.sheet,
      (middle.x - from) * RATIO,
      (middle.y - from) * RATIO,
      2 * from * RATIO,
      2 * from * RATIO,
      x - to,
      y - to,
      2 * to,
      2 * to,
    )
  }

  drawTile(context: Context, name: string, middle: Point): void {
    this.draw(context, name, middle, DRAWING, REACH.tile)
  }

  /**
   * Draws an upright figure, in a single colour after a hit. It is stored in this size: scaling
   * each figure in each frame takes longer than everything else.
   */
  stamp(context: Context, name: string, { x, y }: Point, size = DRAWING, colour?: string): void {
    const half = Math.ceil(size * REACH.figure)
    const key = `${name} ${half} ${colour}`
    let figure = this.figures.get(key)
    if (!figure) {
      figure = paintOnce(2 * half, 2 * half, (own) => {
        this.draw(own, name, { x: half, y: half }, size)
        if (!colour) return
        own.globalCompositeOperation = 'source-atop'
        own.fillStyle = colour
        own.fillRect(0, 0, 2 * half, 2 * half)
      })
      this.figures.set(key, figure)
    }
    context.drawImage(figure, Math.round(x) - half, Math.round(y) - half)
  }
}
