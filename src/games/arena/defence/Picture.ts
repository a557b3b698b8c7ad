import { clamp, type Point } from '../play/points'
import { paintOnce, Stamps } from '../play/stamps'
import { DEFENDER_BOARD_HEIGHT, DEFENDER_BOARD_WIDTH, WAYPOINTS } from './board'
import { paintBoard } from './boardPicture'
import { type DefenderEngine, WAVE_PAUSE_MS } from './DefenderEngine'
import { paintEnemy, paintGlow, paintLifeBar, turnOf } from './enemyPicture'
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

/** How many steps a light that breathes takes from its weakest to its strongest. */
const LIGHTS = 6
/** Which of them it is at, for a wave between -1 and 1. */
const lightAt = (wave: number) => Math.round(((wave + 1) / 2) * (LIGHTS - 1))

/**
 * Shows a game as it stands. Whatever moves goes by the game's own time, so a pause is still.
 * A cheap phone has little time for a frame: what can be painted ahead, with its light, is one stamp.
 */
export class Picture {
  private readonly stamps = { plain: new Stamps(1), enlarged: new Stamps(2) }
  private readonly boards = new Map<string, HTMLCanvasElement>()
  /** By their length. */
  private readonly bars: HTMLCanvasElement[] = []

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

  private stampsFor({ zoom }: DefenderEngine): Stamps {
    return zoom > 1 ? this.stamps.enlarged : this.stamps.plain
  }

  private drawBoard(context: Context, game: DefenderEngine): void {
    const size = [DEFENDER_BOARD_WIDTH, DEFENDER_BOARD_HEIGHT] as const
    const light = lightAt(Math.sin(0.002 * game.globalTime))
    const ratio = game.zoom > 1 ? 2 : 1
    const name = `${ratio} ${light}`
    const board =
      this.boards.get(name) ??
      paintOnce(...size, (own) => paintBoard(own, light / (LIGHTS - 1), ratio), ratio)
    this.boards.set(name, board)
    context.drawImage(board, 0, 0, ...size)
    this.layBuilding(context, game, 'core', CORE, { size: 62, colour: '#3ddc97', glow: 40 })
  }

  private drawTowers(context: Context, game: DefenderEngine, textScale: number): void {
    const { towers } = game.entities
    const glow = 22 + lightAt(Math.sin(0.003 * game.globalTime))
    const selected = towers.find(({ id }) => id === game.selectedTowerId)
    if (selected) this.drawSelection(context, game, selected)
    for (const tower of towers) {
      const look = { size: 40, colour: tower.color, glow }
      this.layBuilding(context, game, tower.towerKey, tower, look)
    }
    context.font = `bold ${10 * textScale}px ${FONT}`
    context.textAlign = 'center'
    context.fillStyle = '#ffcc00'
    for (const { level, x, y } of towers) if (level > 1) context.fillText(`★${level}`, x, y + 26)
  }

  private drawSelection(context: Context, game: DefenderEngine, tower: Tower): void {
    context.fillStyle = 'rgb(255 255 255 / 8%)'
    fillDisc(context, tower, tower.range)
    this.stampsFor(game).glow(context, '#ffffff', tower, 34)
    context.strokeStyle = '#ffffff'
    context.lineWidth = 2
    context.strokeRect(tower.x - 19, tower.y - 19, 38, 38)
    context.lineWidth = 1
    context.globalAlpha = 0.4
    context.setLineDash([5, 5])
    context.stroke()
    context.globalAlpha = 1
  }

  private layBuilding(
    context: Context,
    game: DefenderEngine,
    name: Parameters<typeof pictureOf>[0],
    at: Point,
    { size, colour, glow }: { size: number; colour: string; glow: number },
  ): void {
    const drawing = pictureOf(name)
    if (!drawing) return
    this.stampsFor(game).lay(context, `${name} ${glow}`, at, 2 * glow, (own) => {
      paintGlow(own, colour, glow)
      own.drawImage(drawing, -size / 2, -size / 2, size, size)
    })
  }

  private drawEnemies(context: Context, game: DefenderEngine): void {
    const { entities, globalTime } = game
    const stamps = this.stampsFor(game)
    for (const enemy of entities.enemies) {
      const { radius, type } = enemy
      const { fill, glow } = lightOf(enemy)
      const turn = turnOf(type, globalTime)
      stamps.lay(context, `${type} ${fill} ${turn}`, enemy, 2 * (radius + 12), (own) => {
        paintGlow(own, glow, radius + 12)
        paintEnemy(own, type, { radius, fill, turn })
      })
    }
    for (const { x, y, radius, hp, maxHp } of entities.enemies) {
      const bar = this.lifeBar(Math.ceil(Math.max(0, hp / maxHp) * BAR.width))
      context.drawImage(bar, Math.round(x - BAR.width / 2 - 1), Math.round(y - radius - 9))
    }
  }

  private lifeBar(length: number): HTMLCanvasElement {
    return (this.bars[length] ??= paintOnce(BAR.width + 2, BAR.height + 2, (own) =>
      paintLifeBar(own, length, BAR),
    ))
  }

  private drawBullets(context: Context, game: DefenderEngine): void {
    const stamps = this.stampsFor(game)
    for (const bullet of game.entities.bullets) {
      const { type, color } = bullet
      const [radius, blur] = type === 'aoe' ? [5, 12] : [3, 6]
      stamps.lay(context, `shot ${color}`, bullet, 2 * (radius + blur), (own) => {
        paintGlow(own, color, radius + blur)
        own.fillStyle = color
        fillDisc(own, { x: 0, y: 0 }, radius)
      })
    }
  }

  private drawParticles(context: Context, game: DefenderEngine): void {
    const stamps = this.stampsFor(game)
    for (const particle of game.particles) {
      const { life, maxLife, size, color } = particle
      const left = Math.max(0, life / maxLife)
      context.globalAlpha = left
      stamps.glow(context, color, particle, size * left + 3)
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
