/*
 * Paints one frame of the defence on the visible canvas. The slow layer with board and towers
 * comes ready from StillPicture, and enemies, bullets, particles and text go over it in that
 * order. Glowing things are laid as stamps under a key that names their look, so each painter
 * draws around (0, 0) and the stamp is placed at the thing's position. Nothing here changes the
 * game; the only state kept is the still layer and the painted life bars.
 */
import { clamp } from '../play/points'
import { paintOnce } from '../play/stamps'
import { DEFENDER_BOARD_HEIGHT, DEFENDER_BOARD_WIDTH, WAYPOINTS } from './board'
import { fillDisc, FONT, lookAt, paintGlow, stampsFor } from './brushes'
import type { DefenderEngine } from './DefenderEngine'
import { paintEnemy, paintLifeBar, turnOf } from './enemyPicture'
import type { Enemy } from './entities'
import { WAVE_PAUSE_MS } from './kinds'
import { StillPicture } from './StillPicture'

type Context = CanvasRenderingContext2D

const CENTRE = { x: DEFENDER_BOARD_WIDTH / 2, y: DEFENDER_BOARD_HEIGHT / 2 }
const PROMPT = '⚡ Coloca tu primera torre para iniciar...'
/** Text is drawn at most this much larger: a phone shows the board at half its size. */
const LARGEST_TEXT = 1.6

const BAR = { width: 28, height: 4 }
const POISONED = { fill: '#32cd32', glow: '#32cd32' }
const SLOWED = { fill: '#a5f2f3', glow: '#00ffff' }

/**
 * Poison wins over slowness: an enemy with both effects is shown green.
 */
function lightOf({ color, effects }: Enemy) {
  if (effects.poisonTimer > 0) return POISONED
  return effects.slowTimer > 0 ? SLOWED : { fill: color, glow: color }
}

/**
 * Rounding up keeps the countdown from showing 0 while time is left: 2100 ms give 3s, and the last
 * millisecond still gives 1s. A game that gets its waves from outside shows just the number, since
 * its own wave timer says nothing about them.
 */
function waveLine(game: DefenderEngine): string {
  const { wave, waveTimer } = game
  if (!game.hasOwnWaves) return `Oleada ${wave}`
  if (game.isWaveActive || game.gameOver) return `Oleada: ${wave}`
  const seconds = Math.ceil((WAVE_PAUSE_MS - waveTimer) / 1000)
  return `Oleada ${wave} superada. Próxima en ${seconds}s...`
}

/**
 * Draws the game as it stands. All movement follows the game's own time, so a paused game is still.
 */
export class Picture {
  /**
   * Made in the first draw that gets a context, and kept because it holds the painted boards.
   */
  private still?: StillPicture
  /** The painted life bars, by their length. */
  private readonly lifeBars: HTMLCanvasElement[] = []

  constructor(private readonly canvas: HTMLCanvasElement) {}

  draw(game: DefenderEngine): void {
    const { canvas } = this
    const context = canvas.getContext('2d')
    if (!context) return
    this.still ??= new StillPicture(canvas)
    // A board shown 750 or more pixels wide gives 1, one of 600 gives 1.25, and one of 375 would
    // give 2 but stops at 1.6. A canvas without a width yet counts as 1 pixel wide, which also
    // ends at 1.6.
    const textScale = clamp(DEFENDER_BOARD_WIDTH / (canvas.clientWidth || 1), 1, LARGEST_TEXT)
    context.save()
    // The picture replaces the last frame, which is faster than to clear the canvas and blend.
    context.globalCompositeOperation = 'copy'
    // Drawn before lookAt, because the still picture already contains zoom and offset and would
    // otherwise get them twice.
    context.drawImage(this.still.of(game, textScale), 0, 0)
    // Must be set back before anything else is drawn, as in copy mode each further drawing would
    // wipe out the picture below it.
    context.globalCompositeOperation = 'source-over'
    lookAt(context, game)
    this.drawEnemies(context, game)
    this.drawBullets(context, game)
    this.drawParticles(context, game)
    this.drawUIInfo(context, game, textScale)
    context.restore()
  }

  private drawEnemies(context: Context, game: DefenderEngine): void {
    const stamps = stampsFor(game)
    for (const enemy of game.entities.enemies) {
      const { radius, type } = enemy
      const { fill, glow } = lightOf(enemy)
      const turn = turnOf(type, game.globalTime)
      // The stamp is just wide enough for the glow, which ends 12 pixels outside the body: a
      // radius of 10 gives a stamp of 44.
      stamps.lay(context, `${type} ${fill} ${turn}`, enemy, 2 * (radius + 12), (own) => {
        paintGlow(own, glow, radius + 12)
        paintEnemy(own, type, { radius, fill, turn })
      })
    }
    // A second pass, so that no enemy's body covers the life bar of another.
    for (const { x, y, radius, hp, maxHp } of game.entities.enemies) {
      // Whole pixels, so that a bar can be reused for every enemy with the same length. Rounding
      // up leaves a living enemy at least one pixel: 1 of 100 hp gives 0.28, drawn as 1. Health
      // below zero gives an empty bar.
      const length = Math.ceil(Math.max(0, hp / maxHp) * BAR.width)
      const bar = (this.lifeBars[length] ??= paintOnce(BAR.width + 2, BAR.height + 2, (own) =>
        paintLifeBar(own, length, BAR),
      ))
      // The extra 1 makes up for the margin of one pixel around the bar in its canvas. Rounding
      // places it on whole board pixels.
      context.drawImage(bar, Math.round(x - BAR.width / 2 - 1), Math.round(y - radius - 9))
    }
  }

  private drawBullets(context: Context, game: DefenderEngine): void {
    const stamps = stampsFor(game)
    for (const bullet of game.entities.bullets) {
      const { type, color } = bullet
      // Radius and the width of the glow around it: an aoe shot needs a stamp of 34 pixels, the
      // others one of 18.
      const [radius, blur] = type === 'aoe' ? [5, 12] : [3, 6]
      stamps.lay(context, `shot ${color}`, bullet, 2 * (radius + blur), (own) => {
        paintGlow(own, color, radius + blur)
        own.fillStyle = color
        fillDisc(own, { x: 0, y: 0 }, radius)
      })
    }
  }

  private drawParticles(context: Context, game: DefenderEngine): void {
    const stamps = stampsFor(game)
    for (const particle of game.particles) {
      // Falls towards 0 as the particle ages, and drives both opacity and size. A particle of size
      // 4 at half its life is drawn at 50% with 5; the added 3 keeps the glow from shrinking to
      // nothing.
      const left = particle.life / particle.maxLife
      context.globalAlpha = left
      stamps.glow(context, particle.color, particle, particle.size * left + 3)
    }
    // The text that follows would otherwise take the opacity of the last particle.
    context.globalAlpha = 1
  }

  private drawUIInfo(context: Context, game: DefenderEngine, textScale: number): void {
    if (!game.hasStarted) {
      // A game with restored towers begins with a button, so it needs no hint.
      if (game.entities.towers.length === 0) this.drawPrompt(context, game, textScale)
      return
    }
    const { globalTime, baseHealth } = game
    context.font = `${16 * textScale}px ${FONT}`
    context.fillStyle = 'rgb(255 255 255 / 80%)'
    // The baseline moves down with the text size, from 30 at scale 1 to 39.6 at 1.6, so larger
    // text doesn't grow out of the top.
    context.fillText(waveLine(game), 20, 14 + 16 * textScale)
    // The core pulses red only on its last 5 health points, and no longer once the base is lost.
    if (baseHealth < 1 || baseHealth > 5) return
    // Swings between 0.1 and 0.5, about once in 1.3 seconds of game time. The restore at the end
    // of draw takes this opacity back.
    context.globalAlpha = 0.3 + 0.2 * Math.sin(0.005 * globalTime)
    context.fillStyle = '#ff0000'
    fillDisc(context, WAYPOINTS.at(-1)!, 25)
  }

  private drawPrompt(context: Context, { globalTime }: DefenderEngine, textScale: number): void {
    context.globalAlpha = 0.8 + 0.2 * Math.sin(0.003 * globalTime)
    context.textAlign = 'center'
    context.font = `bold ${18 * textScale}px ${FONT}`
    context.fillStyle = '#ff8c00'
    // The text crosses the lane, so it has a dark outline.
    context.strokeStyle = 'rgb(16 20 31 / 80%)'
    context.lineWidth = 6
    context.lineJoin = 'round'
    // The outline comes first, since half of its 6 pixels lies inside the letters and would cover
    // the fill.
    context.strokeText(PROMPT, CENTRE.x, CENTRE.y)
    context.fillText(PROMPT, CENTRE.x, CENTRE.y)
  }
}
