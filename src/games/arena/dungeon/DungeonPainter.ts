/*
 * Draws one frame of the dungeon from the state of the runner and its engine. The floor, the map
 * and the darkness are painted once into canvases of their own, and `paint` then copies them and
 * draws the moving things between them. Places come in tiles and pass through `pointOf` or
 * `middleOf`, which subtract the camera, so the camera has to move before anything is drawn.
 * Helpers share one context, and those that change its opacity set it back to 1 for the next.
 */
import { prefersNoMotion } from '@/core/device/prefersNoMotion'
import type { Point } from '../play/points'
import { paintOnce, Stamps } from '../play/stamps'
import { CANVAS, type DungeonRunner, GRID, TILE } from './DungeonRunner'
import type { Enemy } from './foes'
import { PALETTE } from './palette'
import { paintMap, paintOnMap, paintReadiness } from './panels'
import type { Sprites } from './sprites'
import { paintTiles } from './tiles'

type Context = CanvasRenderingContext2D

const FULL_TURN = 2 * Math.PI
/**
 * How much of the floor is visible, by the distance from the lamp and from the picture's middle: 1
 * is all of it.
 */
const LAMP: [radius: number, clear: number][] = [
  [1.5 * TILE, 1],
  [3.9 * TILE, 0.7],
  [5.5 * TILE, 0.08],
]
/**
 * With a canvas 720 px wide, the picture is clear up to 216 px from the middle and falls to 0.6 at
 * 504 px.
 */
const EDGE: [radius: number, clear: number][] = [
  [0.3 * CANVAS.width, 1],
  [0.7 * CANVAS.width, 0.6],
]

/**
 * Goes in a straight line from one stop to the next and stays level outside them. For `LAMP`,
 * 129.6 px is halfway between 72 and 187.2 px, so the result is halfway between 1 and 0.7: 0.85.
 */
function clearAt(stops: [number, number][], radius: number): number {
  // The first stop beyond the radius. 0 means the radius is before all stops, and -1 that it is
  // past the last one.
  const next = stops.findIndex(([end]) => radius < end)
  if (next === 0) return stops[0]![1]
  if (next < 0) return stops.at(-1)![1]
  const [[start, from], [end, to]] = [stops[next - 1]!, stops[next]!]
  return from + ((to - from) * (radius - start)) / (end - start)
}

/**
 * The dark around the player's lamp and at the picture's edge, in one picture: each pass over the
 * whole canvas takes a phone as long as everything that moves. It is large enough to cover the
 * canvas around any place of the player, so it needs no scaling, which takes even longer.
 */
const paintDarkness = () =>
  paintOnce(2 * CANVAS.width, 2 * CANVAS.height, (context) => {
    // Half of the doubled picture is one canvas, so (x, y) is its middle, and x also serves as the
    // radius of the gradient.
    const { width: x, height: y } = CANVAS
    const light = context.createRadialGradient(x, y, 0, x, y, x)
    for (let share = 0; share <= 1; share += 0.02) {
      // Both shares of light are multiplied. Far out they are 0.08 and 0.6, which leaves 0.048 of
      // the light, so even there the dark is not quite solid.
      const dark = 1 - clearAt(LAMP, share * x) * clearAt(EDGE, share * x)
      const opacity = Math.round(255 * dark).toString(16)
      // The opacity becomes the last two digits of a #rrggbbaa colour, so `PALETTE.dark` has to
      // have six digits. Without the padding, an opacity below 16 would give one digit and an
      // invalid colour.
      light.addColorStop(share, PALETTE.dark + opacity.padStart(2, '0'))
    }
    context.fillStyle = light
    context.fillRect(0, 0, 2 * x, 2 * y)
  })

function dot(context: Context, { x, y }: Point, radius: number, colour: string): void {
  context.fillStyle = colour
  context.beginPath()
  context.arc(x, y, radius, 0, FULL_TURN)
  context.fill()
}

/** Draws a game. Everything that doesn't change is painted when the game begins. */
export class DungeonPainter {
  private readonly tiles: HTMLCanvasElement
  private readonly map: HTMLCanvasElement
  private readonly darkness = paintDarkness()
  private readonly stamps = new Stamps(1)
  /**
   * Read once for each painter, so a changed setting counts from the next game on.
   */
  private readonly shakes = !prefersNoMotion()

  constructor(
    private readonly context: Context,
    private readonly run: DungeonRunner,
    private readonly sprites: Sprites,
  ) {
    // The grid has to be complete by now, as the floor is not painted again.
    this.tiles = paintOnce(GRID.w * TILE, GRID.h * TILE, (own) =>
      paintTiles(own, run.engine.grid, sprites),
    )
    this.map = paintMap(run.engine)
  }

  /** The canvas pixel of an exact place, as bombs have it. */
  private pointOf({ x, y }: Point): Point {
    // With the camera at x = 5, a place at x = 7.5 is drawn 2.5 tiles from the left, at 120 px.
    const { camera } = this.run
    return { x: (x - camera.x) * TILE, y: (y - camera.y) * TILE }
  }

  /**
   * The canvas pixel of a figure's middle. The place of a figure is the corner of its tile-sized
   * square.
   */
  private middleOf(place: Point): Point {
    const { x, y } = this.pointOf(place)
    return { x: Math.floor(x) + TILE / 2, y: Math.floor(y) + TILE / 2 }
  }

  paint(): void {
    const { context, run } = this
    const { engine, player } = run
    // Each call moves the camera a step further, so call `paint` once per frame.
    run.moveCamera()
    context.save()
    const shake = this.shakes ? engine.shakeIntensity : 0
    if (shake > 0) {
      context.translate((2 * Math.random() - 1) * shake, (2 * Math.random() - 1) * shake)
    }
    context.fillStyle = PALETTE.dark
    // Filled beyond the canvas by the length of the shake, or the shifted picture would leave a
    // strip of the last frame at an edge.
    context.fillRect(-shake, -shake, CANVAS.width + 2 * shake, CANVAS.height + 2 * shake)
    const corner = this.pointOf({ x: 0, y: 0 })
    context.drawImage(this.tiles, Math.floor(corner.x), Math.floor(corner.y))

    for (const foe of engine.enemies) this.paintFoe(foe)
    this.paintPlayer()
    this.paintBombs()
    this.paintShots()
    if (engine.exitUnlocked) this.paintExit()

    // The darkness comes after the figures, so it dims them with the floor. Texts and readiness
    // follow it and stay bright.
    const lamp = this.middleOf(player)
    context.drawImage(this.darkness, lamp.x - CANVAS.width, lamp.y - CANVAS.height)
    this.paintTexts()
    paintReadiness(context, engine, player)
    // Ends the shake, so the map in the next line stands still.
    context.restore()
    paintOnMap(context, this.map, engine, player)
  }

  private paintFoe(foe: Enemy): void {
    const { context, sprites } = this
    const at = this.middleOf(foe)
    // One tile of margin keeps a boss, two tiles wide, in the picture until it has left it
    // completely.
    const isInView =
      at.x > -TILE && at.x < CANVAS.width + TILE && at.y > -TILE && at.y < CANVAS.height + TILE
    if (!isInView) return
    const size = foe.isBoss ? 2 * TILE : TILE
    sprites.stamp(context, foe.kind, at, size, foe.hitFlash > 0 ? '#ffffff' : undefined)

    const { player } = this.run
    const radius = foe.radius * TILE
    const [dx, dy] = [player.x - foe.x, player.y - foe.y]
    // Moves the eye 0.4 of the radius towards the player. With a radius of 24 px and the player 3
    // and 4 tiles away, the share is 9.6 / 5 = 1.92, and the eye moves by 5.76 and 7.68 px. On the
    // same place the distance is 0, and the 1 prevents a division by it.
    const share = (0.4 * radius) / (Math.hypot(dx, dy) || 1)
    // The drawing of the eye fills most of its picture.
    const eye = { x: at.x + dx * share, y: at.y + dy * share }
    sprites.stamp(context, 'eye', eye, radius * (foe.isBoss ? 1.1 : 1.3))

    const [left, top, width] = [at.x - 0.4 * TILE, at.y - TILE / 2 - 8, 0.8 * TILE]
    // Health below 0 would give the bar a negative width and draw it to the left.
    const life = Math.max(0, foe.hp / foe.maxHp)
    const { full, half, low, track } = PALETTE.life
    context.fillStyle = '#00000080'
    context.fillRect(left - 1, top - 1, width + 2, 7)
    context.fillStyle = track
    context.fillRect(left, top, width, 5)
    context.fillStyle = life > 0.5 ? full : life > 0.25 ? half : low
    context.fillRect(left, top, width * life, 5)
  }

  private paintPlayer(): void {
    const { context, sprites, stamps } = this
    const { player } = this.run
    const at = this.middleOf(player)
    const isDashing = player.dashDuration > 0
    const isHurt = player.hitFlash > 0

    // A hit outranks the time without harm, so its stronger glow shows even when both run.
    context.globalAlpha = isHurt ? 0.8 : player.iframe > 0 ? 0.6 : 0.3
    const aura = 0.3 * TILE + (isDashing ? 12 : 6)
    stamps.glow(context, isHurt ? PALETTE.hurt : PALETTE.player, at, 2 * aura)
    if (isDashing) {
      const behind = 0.3 * TILE
      const ghost = { x: at.x - player.facing.x * behind, y: at.y - player.facing.y * behind }
      context.globalAlpha = 0.2
      dot(context, ghost, 0.25 * TILE, PALETTE.player)
    }
    context.globalAlpha = 1

    context.save()
    context.translate(at.x, at.y)
    // The angle is 0 when the player looks right, so the drawing has to face that way. Facing (0,
    // 1) turns it a quarter clockwise, as y grows downwards.
    context.rotate(Math.atan2(player.facing.y, player.facing.x))
    const middle = { x: 0, y: 0 }
    if (isHurt) sprites.stamp(context, 'hero', middle, TILE, PALETTE.hurt)
    else sprites.draw(context, 'hero', middle)
    if (isDashing) dot(context, middle, 0.15 * TILE, '#ffffff')
    context.restore()

    if (player.attackAnim > 0) {
      // One number drives the angle, size and opacity of the half circle: 1 gives a radius of 28.8
      // px at opacity 0.5, and 0.5 gives 14.4 px at 0.25.
      const start = player.attackAnim * Math.PI
      context.globalAlpha = 0.5 * player.attackAnim
      context.strokeStyle = PALETTE.player
      context.lineWidth = 3
      context.beginPath()
      context.arc(at.x, at.y, 0.6 * TILE * player.attackAnim, start, start + Math.PI)
      context.stroke()
      context.globalAlpha = 1
    }
  }

  private paintBombs(): void {
    const { context, sprites } = this
    const { player, engine } = this.run
    if (player.bombPreviewTarget) {
      const from = this.middleOf(player)
      const to = this.pointOf(player.bombPreviewTarget)
      // The curve's control point, not its top: a quadratic curve rises only half as far, here 0.8
      // tiles above the middle of the line.
      const raised = (from.y + to.y) / 2 - 1.6 * TILE
      context.strokeStyle = PALETTE.bomb
      context.lineWidth = 2
      context.setLineDash([8, 6])
      context.beginPath()
      context.moveTo(from.x, from.y)
      context.quadraticCurveTo((from.x + to.x) / 2, raised, to.x, to.y)
      context.stroke()
      // Dashes stay set on the context and would otherwise break up the landing circle and later
      // strokes.
      context.setLineDash([])
      context.strokeStyle = PALETTE.hurt
      context.beginPath()
      context.arc(to.x, to.y, 0.28 * TILE, 0, FULL_TURN)
      context.stroke()
    }
    for (const { x, y, targetX, targetY, startTime, duration } of engine.bombs) {
      // Measured by the clock, not by frames. The limit holds a bomb at its target once its time
      // is over.
      const part = Math.min((Date.now() - startTime) / duration, 1)
      // In tiles: 0 at both ends of the flight and 0.5 halfway.
      const lift = 2 * part * (1 - part)
      const place = { x: x + (targetX - x) * part, y: y + (targetY - y) * part - lift }
      sprites.stamp(context, 'bomb', this.pointOf(place), 0.7 * TILE)
    }
  }

  private paintShots(): void {
    const { context, sprites, stamps } = this
    const { engine } = this.run
    for (const { x, y, color, trail } of engine.bullets) {
      const at = this.middleOf({ x, y })
      if (!trail) {
        sprites.stamp(context, 'spit', at, TILE / 2)
        continue
      }
      for (const [index, point] of trail.entries()) {
        // Later points are stronger: four of them get 0, 0.1, 0.2 and 0.3.
        context.globalAlpha = (0.4 * index) / trail.length
        dot(context, this.middleOf(point), 2, PALETTE.player)
      }
      context.globalAlpha = 1
      stamps.glow(context, PALETTE.player, at, 12)
      dot(context, at, 4, color)
    }
    for (const particle of engine.particles) {
      // Fades and shrinks in the last half second: with 0.25 s left, opacity and size are halved.
      const fade = Math.min(1, Math.max(0, particle.life / 0.5))
      context.globalAlpha = fade
      dot(context, this.middleOf(particle), particle.size * fade, particle.color)
    }
    context.globalAlpha = 1
  }

  private paintExit(): void {
    const { context } = this
    const { exitX, exitY } = this.run.engine
    const { x, y } = this.middleOf({ x: exitX, y: exitY })
    // Swings between 0.4 and 1, about once in 1.26 seconds.
    const pulse = 0.3 * Math.sin(Date.now() / 200) + 0.7
    context.globalAlpha = 0.4 * pulse
    context.fillStyle = PALETTE.map.exit
    context.fillRect(x - TILE, y - TILE, 2 * TILE, 2 * TILE)
    context.globalAlpha = 0.9 * pulse
    context.fillStyle = '#ffffff'
    context.font = 'bold 12px Figtree, sans-serif'
    context.textAlign = 'center'
    context.fillText('SALIDA', x, y - TILE / 2 - 8)
    context.globalAlpha = 1
  }

  private paintTexts(): void {
    const { context } = this
    context.font = 'bold 14px Figtree, sans-serif'
    context.textAlign = 'center'
    for (const { text, color, life, ...place } of this.run.engine.floatingTexts) {
      const { x, y } = this.middleOf(place)
      context.globalAlpha = Math.min(1, life / 0.2)
      context.fillStyle = color
      context.fillText(text, x, y)
    }
    context.globalAlpha = 1
  }
}
