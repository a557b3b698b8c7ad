/*
 * Keeps a canvas with the board, the core and the towers, and repaints it only when something
 * visible in it has changed. Each call describes the wanted look as a string and compares it with
 * that of the last painting; if they match, the same canvas is returned untouched. A repaint goes
 * from the bottom up: board and core, the selection, the towers, then their levels. The lane and
 * tower lights move in steps, which limits both the repaints and the number of boards and stamps
 * to keep.
 */
import type { Point } from '../play/points'
import { paintOnce } from '../play/stamps'
import { DEFENDER_BOARD_HEIGHT, DEFENDER_BOARD_WIDTH, WAYPOINTS } from './board'
import { paintBoard } from './boardPicture'
import { fillDisc, FONT, lookAt, paintGlow, stampsFor } from './brushes'
import type { DefenderEngine } from './DefenderEngine'
import type { Tower } from './entities'
import { loadedPictures, pictureOf } from './pictures'

type Context = CanvasRenderingContext2D

/** The number of steps between a light's weakest and its strongest. */
const LIGHTS = 6
/** The step that belongs to a sine value. */
const lightAt = (wave: number) => Math.round(((wave + 1) / 2) * (LIGHTS - 1))

/**
 * Board and towers. Only their light changes by itself, a few times in a second, so they are
 * painted no more often: a cheap phone needs its time for what moves.
 */
export class StillPicture {
  private readonly picture: HTMLCanvasElement
  /**
   * By ratio and light step. Two ratios and six steps make at most 12 boards.
   */
  private readonly boards = new Map<string, HTMLCanvasElement>()
  private shown = ''

  constructor({ width, height }: HTMLCanvasElement) {
    this.picture = paintOnce(width, height, () => {})
  }

  of(game: DefenderEngine, textScale: number): HTMLCanvasElement {
    const { zoom, offset, selectedTowerId, globalTime, entities } = game
    // A whole step from 0 to 5: a sine of -1 gives 0, and a sine of 0 gives 2.5, rounded to 3. The
    // lane and the towers pulse at different speeds.
    const laneLight = lightAt(Math.sin(0.002 * globalTime))
    const towerLight = lightAt(Math.sin(0.003 * globalTime))
    // Whatever can change the painting has to be in here, or the old picture stays on the screen.
    // The range counts because the selection shows it, and the loaded pictures because a building
    // without a drawing is left out.
    const look = [
      [zoom, offset.x, offset.y, textScale],
      [laneLight, towerLight, selectedTowerId, loadedPictures()],
      ...entities.towers.map(({ id, level, range }) => [id, level, range]),
    ].join()
    const context = this.picture.getContext('2d')
    if (look === this.shown || !context) return this.picture
    this.shown = look
    context.save()
    // Cleared before lookAt, while the sizes still mean canvas pixels. Under zoom and offset the
    // same rectangle could miss a part of the canvas.
    context.clearRect(0, 0, this.picture.width, this.picture.height)
    lookAt(context, game)
    this.drawBoard(context, game, laneLight)
    // The glow's radius runs from 22 to 27, so each kind of tower needs six stamps at most for a
    // zoom level.
    this.drawTowers(context, game, 22 + towerLight)
    this.drawLevels(context, game, textScale)
    context.restore()
    return this.picture
  }

  private drawBoard(context: Context, game: DefenderEngine, light: number): void {
    const size = [DEFENDER_BOARD_WIDTH, DEFENDER_BOARD_HEIGHT] as const
    const ratio = game.zoom > 1 ? 2 : 1
    const name = `${ratio} ${light}`
    const board =
      this.boards.get(name) ??
      paintOnce(...size, (own) => paintBoard(own, light / (LIGHTS - 1), ratio), ratio)
    this.boards.set(name, board)
    // The size is given because the board's canvas may have two pixels for each board pixel. It
    // covers 750 by 500 either way.
    context.drawImage(board, 0, 0, ...size)
    const look = { size: 62, colour: '#3ddc97', glow: 40 }
    this.layBuilding(context, game, 'core', WAYPOINTS.at(-1)!, look)
  }

  private drawTowers(context: Context, game: DefenderEngine, glow: number): void {
    const { towers } = game.entities
    const selected = towers.find(({ id }) => id === game.selectedTowerId)
    // Before the loop, so that the range disc and the frame lie below all towers.
    if (selected) this.drawSelection(context, game, selected)
    for (const tower of towers) {
      const look = { size: 40, colour: tower.color, glow }
      this.layBuilding(context, game, tower.towerKey, tower, look)
    }
  }

  private drawLevels(context: Context, { entities }: DefenderEngine, textScale: number): void {
    context.font = `bold ${10 * textScale}px ${FONT}`
    context.textAlign = 'center'
    context.fillStyle = '#ffcc00'
    for (const { level, x, y } of entities.towers) {
      // A tower of level 1 has no star.
      if (level > 1) context.fillText(`★${level}`, x, y + 26)
    }
  }

  private drawSelection(context: Context, game: DefenderEngine, tower: Tower): void {
    context.save()
    context.fillStyle = 'rgb(255 255 255 / 8%)'
    fillDisc(context, tower, tower.range)
    context.strokeStyle = 'rgb(255 255 255 / 40%)'
    context.setLineDash([5, 5])
    // Strokes the edge of the range disc, whose path fillDisc has left in place.
    context.stroke()
    // Ends the dashes, so the frame below has solid lines.
    context.restore()
    stampsFor(game).glow(context, '#ffffff', tower, 34)
    context.strokeStyle = '#ffffff'
    context.lineWidth = 2
    context.strokeRect(tower.x - 19, tower.y - 19, 38, 38)
  }

  private layBuilding(
    context: Context,
    game: DefenderEngine,
    name: Parameters<typeof pictureOf>[0],
    at: Point,
    { size, colour, glow }: { size: number; colour: string; glow: number },
  ): void {
    const drawing = pictureOf(name)
    // Without a drawing, nothing is laid, not even the glow, so no stamp is kept that lacks its
    // building.
    if (!drawing) return
    stampsFor(game).lay(context, `${name} ${glow}`, at, 2 * glow, (own) => {
      paintGlow(own, colour, glow)
      own.drawImage(drawing, -size / 2, -size / 2, size, size)
    })
  }
}
