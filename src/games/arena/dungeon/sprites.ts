import type { Point } from '../play/points'
import { paintOnce } from '../play/stamps'
import art from '../story/dungeonArt.svg?raw'

type Context = CanvasRenderingContext2D

const NAMES = (
  'floor floor2 floor3 grate wall front lamp cables pillar entrance exit ' +
  'hero crawler leaper spitter boss eye bomb spit'
).split(' ')
/** A drawing has the size of a tile, and its light or shadow falls on those around it. */
const DRAWING = 48
const CELL = 3 * DRAWING
const COLUMNS = 5
/** So that they stay sharp when they are turned or drawn larger. */
const RATIO = 2

/** Its middle on the sheet. */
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
/** The same ones for every run. */
export const loadSprites = () => (loading ??= Sprites.load())

/** How far a drawing's light reaches from its middle, in drawings: a lamp's, or anybody else's. */
const REACH = { tile: 1.5, figure: 1 }

/** Our drawings as pictures that a canvas can stamp. */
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

  /** Lays a drawing around a point, `size` px wide without its light; at any angle. */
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
   * Stamps an upright figure, all in one colour if somebody was just hit. It is kept in its size:
   * to scale each of them in each frame would cost more than all else.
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
