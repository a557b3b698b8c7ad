import { clamp, type Point } from '../play/points'
import { paintOnce, Stamps } from '../play/stamps'
import { DEFENDER_BOARD_HEIGHT, DEFENDER_BOARD_WIDTH, WAYPOINTS } from './board'
import { paintBoard, paintLane } from './boardPicture'
import { type DefenderEngine, WAVE_PAUSE_MS } from './DefenderEngine'
import { paintEnemy, paintLifeBar, SPIN } from './enemyPicture'
import type { Enemy, Tower } from './entities'
import { pictureOf } from './pictures'

type Context = CanvasRenderingContext2D

const FONT = 'Figtree, Inter, sans-serif'
const CORE = WAYPOINTS.at(-1)!
const CENTRE = { x: DEFENDER_BOARD_WIDTH / 2, y: DEFENDER_BOARD_HEIGHT / 2 }
/** A phone shows the board at half its size, and its texts should still be read there. */
const LARGEST_TEXT = 1.6

const PROMPT = '⚡ Coloca tu primera torre para iniciar...'
const BAR = { width: 28, height: 4 }
const POISONED = { fill: '#32cd32', glow: '#32cd32' }
const SLOWED = { fill: '#a5f2f3', glow: '#00ffff' }

const fillDisc = (context: Context, { x, y }: Point, radius: number) => {
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

function lightOf({ color, effects }: Enemy) {
  if (effects.poisonTimer > 0) return POISONED
  return effects.slowTimer > 0 ? SLOWED : { fill: color, glow: color }
}

/** Shows a game as it stands. Whatever moves goes by the game's own time, so a pause is still. */
export class Picture {
  private readonly stamps = new Stamps()
  private readonly boards = new Map<number, HTMLCanvasElement>()
  private lane?: HTMLCanvasElement
  private bars?: HTMLCanvasElement[]

  constructor(private readonly canvas: HTMLCanvasElement) {}

  draw(game: DefenderEngine): void {
    const { canvas } = this
    const context = canvas.getContext('2d')
    if (!context) return
    const { zoom, offset } = game
    context.setTransform(1, 0, 0, 1, 0, 0)
    context.clearRect(0, 0, canvas.width, canvas.height)
    context.setTransform(zoom, 0, 0, zoom, offset.x, offset.y)
    const textScale = clamp(DEFENDER_BOARD_WIDTH / (canvas.clientWidth || 1), 1, LARGEST_TEXT)
    const layers = [
      () => this.drawBoard(context, game),
      () => this.drawTowers(context, game, textScale),
      () => this.drawEnemies(context, game),
      () => this.drawBullets(context, game),
      () => this.drawParticles(context, game),
      () => this.drawUIInfo(context, game, textScale),
    ]
    for (const drawLayer of layers) {
      context.save()
      drawLayer()
      context.restore()
    }
  }

  /** Ground, lane and grid stand still, so they are one picture; only the lane's light breathes. */
  private drawBoard(context: Context, { zoom, globalTime }: DefenderEngine): void {
    const size = [DEFENDER_BOARD_WIDTH, DEFENDER_BOARD_HEIGHT] as const
    const ratio = zoom > 1 ? 2 : 1
    const board = this.boards.get(ratio) ?? paintOnce(...size, paintBoard, ratio)
    this.boards.set(ratio, board)
    this.lane ??= paintOnce(...size, paintLane, 0.5)
    context.drawImage(board, 0, 0, ...size)
    context.globalAlpha = 0.75 + 0.25 * Math.sin(0.002 * globalTime)
    context.drawImage(this.lane, 0, 0, ...size)
    context.globalAlpha = 1
    this.stamps.glow(context, '#3ddc97', CORE, 40)
    this.layDrawing(context, 'core', CORE, 62)
  }

  private drawTowers(context: Context, game: DefenderEngine, textScale: number): void {
    const { towers } = game.entities
    const light = 25 + 3 * Math.sin(0.003 * game.globalTime)
    const selected = towers.find(({ id }) => id === game.selectedTowerId)
    if (selected) this.drawSelection(context, selected)
    for (const tower of towers) {
      this.stamps.glow(context, tower.color, tower, light)
      this.layDrawing(context, tower.towerKey, tower, 40)
    }
    context.font = `bold ${10 * textScale}px ${FONT}`
    context.textAlign = 'center'
    context.fillStyle = '#ffcc00'
    for (const { level, x, y } of towers) if (level > 1) context.fillText(`★${level}`, x, y + 26)
  }

  private drawSelection(context: Context, tower: Tower): void {
    context.fillStyle = 'rgb(255 255 255 / 8%)'
    fillDisc(context, tower, tower.range)
    this.stamps.glow(context, '#ffffff', tower, 34)
    context.strokeStyle = '#ffffff'
    context.lineWidth = 2
    context.strokeRect(tower.x - 19, tower.y - 19, 38, 38)
    context.lineWidth = 1
    context.globalAlpha = 0.4
    context.setLineDash([5, 5])
    context.stroke()
    context.globalAlpha = 1
  }

  private layDrawing(
    context: Context,
    name: Parameters<typeof pictureOf>[0],
    at: Point,
    size: number,
  ): void {
    const drawing = pictureOf(name)
    if (!drawing) return
    this.stamps.lay(context, name, at, size, (own) =>
      own.drawImage(drawing, -size / 2, -size / 2, size, size),
    )
  }

  private drawEnemies(context: Context, { entities, globalTime }: DefenderEngine): void {
    this.bars ??= [0.2, 0.4, 1].map((share) =>
      paintOnce(BAR.width, BAR.height, (own) => paintLifeBar(own, share, BAR)),
    )
    for (const enemy of entities.enemies) {
      const { x, y, radius, type } = enemy
      const { fill, glow } = lightOf(enemy)
      this.stamps.glow(context, glow, enemy, radius + 12)
      context.save()
      context.translate(x, y)
      context.rotate(SPIN[type] * globalTime)
      this.stamps.lay(context, `${type} ${fill}`, { x: 0, y: 0 }, 2 * radius + 4, (own) =>
        paintEnemy(own, type, radius, fill),
      )
      context.restore()
    }
    context.fillStyle = 'rgb(0 0 0 / 60%)'
    for (const { x, y, radius, hp, maxHp } of entities.enemies) {
      const [left, top] = [x - BAR.width / 2, y - radius - 8]
      context.fillRect(left - 1, top - 1, BAR.width + 2, BAR.height + 2)
      const share = hp / maxHp
      const bar = this.bars[share > 0.5 ? 2 : share > 0.25 ? 1 : 0]!
      if (share > 0) context.drawImage(bar, left, top, BAR.width * share, BAR.height)
    }
  }

  private drawBullets(context: Context, { entities }: DefenderEngine): void {
    for (const bullet of entities.bullets) {
      const [radius, blur] = bullet.type === 'aoe' ? [5, 12] : [3, 6]
      this.stamps.glow(context, bullet.color, bullet, radius + blur)
      context.fillStyle = bullet.color
      fillDisc(context, bullet, radius)
    }
  }

  private drawParticles(context: Context, { particles }: DefenderEngine): void {
    for (const particle of particles) {
      const { life, maxLife, size, color } = particle
      const left = Math.max(0, life / maxLife)
      context.globalAlpha = left
      this.stamps.glow(context, color, particle, size * left + 3)
    }
  }

  private drawUIInfo(context: Context, game: DefenderEngine, textScale: number): void {
    const { wave, waveTimer, globalTime, baseHealth } = game
    if (!game.hasStarted) {
      context.textAlign = 'center'
      context.font = `bold ${18 * textScale}px ${FONT}`
      context.globalAlpha = 0.8 + 0.2 * Math.sin(0.003 * globalTime)
      context.fillStyle = '#ff8c00'
      context.strokeStyle = 'rgb(16 20 31 / 80%)'
      context.lineWidth = 6
      context.lineJoin = 'round'
      context.strokeText(PROMPT, CENTRE.x, CENTRE.y)
      context.fillText(PROMPT, CENTRE.x, CENTRE.y)
      return
    }
    const seconds = Math.ceil((WAVE_PAUSE_MS - waveTimer) / 1000)
    const isPlain = game.isWaveActive || game.gameOver
    context.font = `${16 * textScale}px ${FONT}`
    context.fillStyle = 'rgb(255 255 255 / 80%)'
    context.fillText(
      isPlain ? `Oleada: ${wave}` : `Oleada ${wave} superada. Próxima en ${seconds}s...`,
      20,
      14 + 16 * textScale,
    )
    if (baseHealth < 1 || baseHealth > 5) return
    context.globalAlpha = 0.3 + 0.2 * Math.sin(0.005 * globalTime)
    context.fillStyle = '#ff0000'
    fillDisc(context, CORE, 25)
  }
}
