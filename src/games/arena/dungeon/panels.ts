/*
 * Draws the small map and the readiness display onto the game's canvas. `paintMap` makes a picture
 * of the unchanging tiles once; `paintOnMap` then copies it for each frame and adds what changes:
 * the open exit, the enemies and the player. Both work out the same scale from `MAP.width`, so
 * they must change together. `paintReadiness` reads combo and cooldowns from the engine and the
 * player, and changes neither.
 */
import type { Point } from '../play/points'
import { paintOnce } from '../play/stamps'
import type { Tile } from './layout'
import { PALETTE } from './palette'
import { DASH, type Player } from './player'
import { BOMB, type UnifiedGameEngine } from './UnifiedGameEngine'

const MAP = { left: 12, top: 12, width: 90 }
const BAR = { left: 10, width: 60, height: 6 }

type Context = CanvasRenderingContext2D

/** The dungeon's map, painted once: the rooms never change. */
export function paintMap({ grid }: UnifiedGameEngine): HTMLCanvasElement {
  // A grid of 30 by 20 tiles gives 3 pixels for each tile and a map 60 high.
  const scale = MAP.width / grid[0]!.length
  const height = scale * grid.length
  const colours: Partial<Record<Tile, string>> = {
    floor: PALETTE.map.floor,
    pillar: PALETTE.map.floor,
    entrance: PALETTE.map.entrance,
    exit: PALETTE.map.exit,
  }
  const paint = (context: Context) => {
    // A margin of 2 pixels for the backdrop and the frame; `paintOnMap` takes it off again when
    // placing the picture.
    context.translate(2, 2)
    context.fillStyle = '#00000099'
    context.fillRect(-2, -2, MAP.width + 4, height + 4)
    context.fillStyle = '#00000066'
    context.fillRect(0, 0, MAP.width, height)
    for (const [y, row] of grid.entries()) {
      for (const [x, tile] of row.entries()) {
        // Walls have no colour in the table and stay transparent.
        context.fillStyle = colours[tile] ?? '#00000000'
        context.fillRect(x * scale, y * scale, 2.5, 2.5)
      }
    }
    // The last two digits are the opacity: hex 66 is 40 percent.
    context.strokeStyle = `${PALETTE.player}66`
    context.strokeRect(-0.5, -0.5, MAP.width + 1, height + 1)
  }
  return paintOnce(MAP.width + 4, height + 4, paint)
}

/** The figures on the map. */
export function paintOnMap(
  context: Context,
  map: HTMLCanvasElement,
  engine: UnifiedGameEngine,
  player: Player,
): void {
  const scale = MAP.width / engine.grid[0]!.length
  const mark = ({ x, y }: Point, size: number, colour: string) => {
    context.fillStyle = colour
    context.fillRect(MAP.left + x * scale, MAP.top + y * scale, size, size)
  }
  context.drawImage(map, MAP.left - 2, MAP.top - 2)
  const { openExit, foe, boss } = PALETTE.map
  // Covers the exit in the finished picture, which can't change its colour.
  if (engine.exitUnlocked) mark({ x: engine.exitX, y: engine.exitY }, 2.5, openExit)
  for (const enemy of engine.enemies) mark(enemy, 3, enemy.isBoss ? boss : foe)
  context.fillStyle = PALETTE.player
  context.beginPath()
  // The 1.5 is half of a 3 pixel tile, so the dot sits in the middle of the player's square on a
  // grid 30 wide.
  context.arc(
    MAP.left + player.x * scale + 1.5,
    MAP.top + player.y * scale + 1.5,
    2.5,
    0,
    2 * Math.PI,
  )
  context.fill()
}

function paintCooldown(context: Context, top: number, left: number, whole: number, colour: string) {
  if (left <= 0) return
  context.fillStyle = colour
  // Fills up as the wait runs out: with 0.7 of 2.8 seconds left, 60 × 0.75 = 45 pixels. At 0 the
  // whole bar vanishes.
  context.fillRect(BAR.left, top, BAR.width * (1 - left / whole), BAR.height)
  context.strokeStyle = `${colour}99`
  context.lineWidth = 1
  context.strokeRect(BAR.left - 0.5, top - 0.5, BAR.width + 1, BAR.height + 1)
}

/** The combo, and how soon the dash and the bomb are ready. */
export function paintReadiness(context: Context, engine: UnifiedGameEngine, player: Player): void {
  const { width, height } = context.canvas
  const { comboCount, comboTimer } = engine
  if (comboCount >= 2) {
    // Fades during the last 0.3 seconds: at 0.15 the text is half transparent.
    context.globalAlpha = Math.min(1, comboTimer / 0.3)
    context.fillStyle = comboCount >= 5 ? PALETTE.bomb : PALETTE.player
    context.font = 'bold 22px Figtree, sans-serif'
    context.textAlign = 'center'
    context.fillText(`${comboCount}x COMBO!`, width / 2, height - 30)
    // Without this, the bars below and later drawings would be faded too.
    context.globalAlpha = 1
  }
  paintCooldown(context, height - 30, player.dashCooldown, DASH.cooldown, PALETTE.player)
  paintCooldown(context, height - 18, player.bombCooldown, BOMB.cooldown, PALETTE.bomb)
}
