import type { Point } from '../play/points'
import { paintOnce } from '../play/stamps'
import art from '../story/dungeonArt.svg?raw'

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

const cellOf = (name: string): Point => {
  const index = NAMES.indexOf(name)
  return { x: (index % COLUMNS) * CELL, y: Math.floor(index / COLUMNS) * CELL }
}

function sheetText(): string {
  const drawings = NAMES.map((name) => {
    const { x, y } = cellOf(name)
    const place = `x="${x + DRAWING}" y="${y + DRAWING}" width="${DRAWING}" height="${DRAWING}"`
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

/** Our drawings as pictures that a canvas can stamp. */
export class Sprites {
  private readonly tinted = new Map<string, HTMLCanvasElement>()

  private constructor(private readonly sheet: HTMLCanvasElement) {}

  static async load(): Promise<Sprites> {
    const image = new Image()
    image.src = `data:image/svg+xml,${encodeURIComponent(sheetText())}`
    await image.decode()
    const { width, height } = image
    return new Sprites(paintOnce(width, height, (context) => context.drawImage(image, 0, 0)))
  }

  /** Lays a drawing around a point, `size` px wide without its light. */
  lay(context: CanvasRenderingContext2D, name: string, { x, y }: Point, size = DRAWING): void {
    const from = cellOf(name)
    const whole = (size * CELL) / DRAWING
    const cell = CELL * RATIO
    context.drawImage(
      this.sheet,
      ...([from.x * RATIO, from.y * RATIO, cell, cell] as const),
      ...([x - whole / 2, y - whole / 2, whole, whole] as const),
    )
  }

  /** The same, all in one colour: somebody who was just hit. */
  layTinted(
    context: CanvasRenderingContext2D,
    name: string,
    colour: string,
    { x, y }: Point,
    size = DRAWING,
  ): void {
    const key = `${name} ${colour}`
    let picture = this.tinted.get(key)
    if (!picture) {
      const paint = (own: CanvasRenderingContext2D) => {
        this.lay(own, name, { x: CELL / 2, y: CELL / 2 })
        own.globalCompositeOperation = 'source-atop'
        own.fillStyle = colour
        own.fillRect(0, 0, CELL, CELL)
      }
      picture = paintOnce(CELL, CELL, paint, RATIO)
      this.tinted.set(key, picture)
    }
    const whole = (size * CELL) / DRAWING
    context.drawImage(picture, x - whole / 2, y - whole / 2, whole, whole)
  }
}
