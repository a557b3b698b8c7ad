/*
 * Turns each snapshot of a match into a frame on a canvas. Positions arrive in tiles and are
 * multiplied by the tile's size; the context is shifted by the camera, so that the world's parts
 * draw in the world's own pixels, and shifted back before the small map and the combo. The field
 * and the map's background are painted once and reused until the grid's content or the tile size
 * changes. Between frames the renderer also remembers where bombs were heading, as a landing shows
 * only by a bomb's absence from the next snapshot.
 */
import { sameId } from '@/core/wire'
import type { ArenaFighter, ArenaSnapshot, Spot, Team } from '../matchRecords'
import { paintOnce, Stamps } from '../play/stamps'
import { PALETTE, TEAM_COLOURS } from './palette'

type Context = CanvasRenderingContext2D

const TILE = 48
const MAP_WIDTH = 80
const MAP_TOP = 16
const FULL_TURN = 2 * Math.PI
/**
 * A team without a colour of its own gets that of team 2.
 */
const teamColour = (team: Team) => TEAM_COLOURS[team] ?? TEAM_COLOURS[2]

function disc(context: Context, x: number, y: number, radius: number, colour: string): void {
  context.fillStyle = colour
  context.beginPath()
  context.arc(x, y, radius, 0, FULL_TURN)
  context.fill()
}

function ring(context: Context, { x, y }: Spot, radius: number, colour: string, width: number) {
  context.strokeStyle = colour
  context.lineWidth = width
  context.beginPath()
  context.arc(x, y, radius, 0, FULL_TURN)
  context.stroke()
}

function write(context: Context, text: string, x: number, y: number, colour: string, font: string) {
  context.font = font
  context.fillStyle = colour
  context.fillText(text, x, y)
}

/**
 * `x` and `y` are the cell's top left corner in pixels. Whatever is neither wall nor pillar, an
 * empty string too, becomes floor.
 */
function paintCell(context: Context, cell: string | undefined, x: number, y: number, tile: number) {
  const fill = (colour: string, inset = 0, corner = 0) => {
    context.fillStyle = colour
    context.beginPath()
    context.roundRect(x + inset, y + inset, tile - 2 * inset, tile - 2 * inset, corner)
    context.fill()
  }
  if (cell === 'wall') {
    fill(PALETTE.wall)
    fill(PALETTE.wallTop, 2, 4)
  } else if (cell === 'pillar') {
    fill(PALETTE.floor)
    fill(PALETTE.pillarTop, 8, 8)
  } else {
    fill(PALETTE.floor)
    context.strokeStyle = PALETTE.floorLine
    context.lineWidth = 1
    context.strokeRect(x + 0.5, y + 0.5, tile - 1, tile - 1)
  }
}

/** Each side glows in its team's colour. */
function paintLights(context: Context, width: number, height: number, tile: number): void {
  const light = context.createLinearGradient(0, 0, width, 0)
  // The last two digits are the opacity: `2b` is 43 of 255, about 17%. This needs team colours of
  // six hex digits. The middle 30% of the field stays without light.
  light.addColorStop(0, `${TEAM_COLOURS[1]}2b`)
  light.addColorStop(0.35, `${TEAM_COLOURS[1]}00`)
  light.addColorStop(0.65, `${TEAM_COLOURS[2]}00`)
  light.addColorStop(1, `${TEAM_COLOURS[2]}2b`)
  context.fillStyle = light
  context.fillRect(0, 0, width, height)
  ring(context, { x: width / 2, y: height / 2 }, 3.5 * tile, 'rgba(255,255,255,0.08)', 2)
}

/** The parts of a match that don't move, painted when it begins. */
class Ground {
  readonly field: HTMLCanvasElement
  readonly map: HTMLCanvasElement
  readonly mapHeight: number
  readonly cols: number
  readonly rows: number

  constructor(
    readonly key: string,
    grid: string[][],
    tile: number,
  ) {
    // The first row sets the width for all. An empty grid has 0 columns.
    const [cols, rows] = [(this.cols = grid[0]?.length ?? 0), (this.rows = grid.length)]
    const eachCell = (paint: (cell: string, col: number, row: number) => void) =>
      grid.forEach((cells, row) => cells.forEach((cell, col) => paint(cell, col, row)))
    // Keeps the grid's proportions: 28 by 18 tiles give 80 * 18 / 28, about 51 px. Without columns
    // it divides by 1 instead of 0.
    const height = (this.mapHeight = (MAP_WIDTH * rows) / (cols || 1))
    this.field = paintOnce(cols * tile, rows * tile, (context) => {
      eachCell((cell, col, row) => paintCell(context, cell, col * tile, row * tile, tile))
      paintLights(context, cols * tile, rows * tile, tile)
    })
    this.map = paintOnce(MAP_WIDTH, height, (context) => {
      context.fillStyle = 'rgba(10,15,26,0.85)'
      context.fillRect(0, 0, MAP_WIDTH, height)
      eachCell((cell, col, row) => {
        // Walls stay as dark as the background, so only places to walk and pillars stand out.
        if (cell === 'wall') return
        context.fillStyle = cell === 'pillar' ? PALETTE.mapPillar : 'rgba(255,255,255,0.15)'
        context.fillRect((col * MAP_WIDTH) / cols, (row * height) / rows, 2.5, 2.5)
      })
      context.strokeStyle = 'rgba(255,255,255,0.1)'
      context.strokeRect(0.5, 0.5, MAP_WIDTH - 1, height - 1)
    })
  }
}

/** Draws snapshots, with the player's own fighter in the middle. */
export class ArenaRenderer {
  private readonly stamps = new Stamps(1)
  private ground?: Ground
  /**
   * The grid object of the last frame, to skip comparing contents when it is the same one.
   */
  private gridSeen?: string[][]
  /** Where the bombs of the last frame were going to land. */
  private landings: Spot[] = []

  constructor(
    private readonly userId: string | undefined,
    /** Called with the point of the window where a bomb has landed. */
    private readonly onLanding: (x: number, y: number) => void,
  ) {}

  draw(context: Context, snapshot: ArenaSnapshot): void {
    // Without a grid the last picture stays, as nothing has been cleared yet.
    if (!snapshot.grid) return
    const { canvas } = context
    const { width, height } = canvas
    context.clearRect(0, 0, width, height)
    const own = snapshot.players.find(({ id }) => sameId(id, this.userId))
    if (!own) return
    const { tile = TILE, gridW = 28, gridH = 18 } = snapshot
    // A fighter without a usable position leaves the camera at the middle of the grid, by default
    // at 14, 9.
    const hasPlace = Number.isFinite(own.x) && Number.isFinite(own.y)
    const centre = hasPlace ? own : { x: gridW / 2, y: gridH / 2 }
    // Whole pixels: a picture between two pixels is drawn more slowly.
    const camera = {
      x: Math.round(centre.x * tile - width / 2),
      y: Math.round(centre.y * tile - height / 2),
    }
    const ground = this.groundOf(snapshot.grid, tile)

    const shake = Number(snapshot.shakeIntensity) || 0
    // A strength of 5 gives a whole number from -5 to 5. Each call draws a new one, so both
    // directions shake independently.
    const shift = () => (shake > 0 ? Math.round((2 * Math.random() - 1) * shake) : 0)
    context.save()
    context.translate(shift() - camera.x, shift() - camera.y)
    context.drawImage(ground.field, 0, 0)
    context.textAlign = 'center'
    // Two tiles more than the canvas shows, so that things don't vanish while their edge is still
    // visible. With 800 px and tiles of 48 px that is 496 px, about 10 tiles, to each side. A
    // position that isn't a number fails the test and is left out.
    const isInSight = ({ x, y }: Spot) =>
      Math.abs(x - centre.x) * tile < width / 2 + 2 * tile &&
      Math.abs(y - centre.y) * tile < height / 2 + 2 * tile
    // Later drawings cover earlier ones: fighters lie above bombs and power-ups, and those above
    // shots.
    this.drawShots(context, snapshot, tile, isInSight)
    this.drawThings(context, snapshot, tile, isInSight)
    // Gets the camera without the shake, so a landing is reported at its steady place.
    this.noticeLandings(canvas, snapshot, tile, camera)
    for (const fighter of snapshot.players.filter(isInSight)) {
      this.drawFighter(context, fighter, tile, fighter === own)
    }
    // From here on positions are pixels of the canvas again: the map and the combo neither scroll
    // nor shake.
    context.restore()

    drawMap(context, ground, snapshot, own)
    drawCombo(context, snapshot.comboCount ?? 0, tile)
  }

  /** Each snapshot brings a new grid with the same content. */
  private groundOf(grid: string[][], tile: number): Ground {
    if (this.ground && grid === this.gridSeen) return this.ground
    this.gridSeen = grid
    // The tile size is part of the key, as the same grid in another size needs new pictures.
    const key = `${tile} ${grid.map((row) => row.join()).join(';')}`
    if (this.ground?.key !== key) this.ground = new Ground(key, grid, tile)
    return this.ground
  }

  private drawShots(
    context: Context,
    { bullets, particles }: ArenaSnapshot,
    tile: number,
    isInSight: (spot: Spot) => boolean,
  ): void {
    for (const bullet of bullets.filter(isInSight)) {
      const { x, y, radius, color = TEAM_COLOURS[1], trail = [] } = bullet
      disc(context, x * tile, y * tile, (radius || 0.15) * tile, color)
      if (trail.length < 2) continue
      context.strokeStyle = `${color}40`
      context.lineWidth = 2
      context.beginPath()
      // On an empty path the first `lineTo` only sets the starting point, so no `moveTo` is
      // needed.
      for (const spot of trail) context.lineTo(spot.x * tile, spot.y * tile)
      context.stroke()
    }
    for (const { x, y, size, life, color } of particles.filter(isInSight)) {
      // In pixels, not tiles: size 3 has radius 3 at a life of 0.5 and 1.5 at 0.25. A life below 0
      // must become 0, since `arc` throws on a negative radius.
      const radius = ((size || 3) * Math.max(0, life)) / 0.5
      disc(context, x * tile, y * tile, radius, color || 'rgba(255,255,255,0.5)')
    }
  }

  private drawThings(
    context: Context,
    snapshot: ArenaSnapshot,
    tile: number,
    isInSight: (spot: Spot) => boolean,
  ): void {
    const textFont = `bold ${Math.floor(0.5 * tile)}px sans-serif`
    for (const { x, y, text, color } of snapshot.floatingTexts.filter(isInSight)) {
      write(context, text, x * tile, y * tile, color || TEAM_COLOURS[1], textFont)
    }
    for (const { x, y, type } of snapshot.powerups.filter(isInSight)) {
      const isMultishot = type === 'multishot'
      const at = { x: x * tile, y: y * tile }
      // The name tells the two pictures apart, so each kind needs its own.
      this.stamps.lay(context, `power-up ${isMultishot}`, at, 0.5 * tile + 48, (own) =>
        paintPowerUp(own, isMultishot, 0.5 * tile),
      )
    }
    for (const { x, y, progress } of snapshot.bombs.filter(isInSight)) {
      // Shrinks the bomb along its way, from full size at 0 to 70% at 1. Halfway it is 0.85.
      const scale = 1 - 0.3 * progress
      const at = { x: x * tile, y: y * tile }
      disc(context, at.x, at.y, 0.25 * tile * scale, PALETTE.bomb)
      ring(context, at, 0.25 * tile * scale, PALETTE.bombRim, 2 * scale)
      disc(context, at.x, at.y - 0.2 * tile * scale, 0.08 * tile * scale, PALETTE.fuse)
    }
  }

  private drawFighter(context: Context, fighter: ArenaFighter, tile: number, isOwn: boolean) {
    const at = { x: fighter.x * tile, y: fighter.y * tile }
    context.globalAlpha = 0.3
    this.stamps.glow(context, teamColour(fighter.team), at, 0.8 * tile)
    // Set after the glow, which has 0.3 for everyone. The function called next sets no opacity
    // itself, so a dead fighter fades as a whole, with name and bar.
    context.globalAlpha = fighter.alive ? 1 : 0.35
    drawFighter(context, fighter, tile, isOwn)
    context.globalAlpha = 1
  }

  /**
   * Compares the targets of the last frame with those of this one. A target that no bomb has any
   * more counts as a landing. The bomb's own position can't serve for this, as it changes in
   * flight.
   */
  private noticeLandings(
    canvas: HTMLCanvasElement,
    { bombs }: ArenaSnapshot,
    tile: number,
    camera: Spot,
  ): void {
    const isNear = (a: number, b: number) => Math.abs(a - b) < 0.01
    const landed = this.landings.filter(
      ({ x, y }) => !bombs.some((bomb) => isNear(bomb.targetX, x) && isNear(bomb.targetY, y)),
    )
    // Replaced after the comparison but before the early return: otherwise new bombs would go
    // unnoticed and a landing would be reported in each frame.
    this.landings = bombs.map(({ targetX: x, targetY: y }) => ({ x, y }))
    if (landed.length === 0) return
    const box = canvas.getBoundingClientRect()
    for (const { x, y } of landed) {
      // From the world's pixels to the canvas's, then scaled to the size shown in the window. With
      // a canvas of 800 px shown 400 px wide, 448 becomes 224 px from its left edge.
      this.onLanding(
        box.left + ((x * tile - camera.x) * box.width) / canvas.width,
        box.top + ((y * tile - camera.y) * box.height) / canvas.height,
      )
    }
  }
}

/**
 * Paints around the point 0, 0, so the caller must put the origin in the picture's middle.
 */
function paintPowerUp(context: Context, isMultishot: boolean, side: number): void {
  const colour = isMultishot ? PALETTE.multishot : PALETTE.otherPowerUp
  context.fillStyle = colour
  context.shadowColor = colour
  context.shadowBlur = 12
  context.fillRect(-side / 2, -side / 2, side, side)
  // Ends the glow, or the letter would have one too.
  context.shadowBlur = 0
  context.textAlign = 'center'
  context.textBaseline = 'middle'
  const font = `bold ${Math.floor(0.6 * side)}px sans-serif`
  write(context, isMultishot ? 'M' : 'S', 0, 2, PALETTE.floor, font)
}

/**
 * The limits belong to the lower step: exactly half is yellow, exactly a quarter red.
 */
const healthColour = (share: number) =>
  share > 0.5 ? '#22c55e' : share > 0.25 ? '#eab308' : '#ef4444'

function drawFighter(context: Context, fighter: ArenaFighter, tile: number, isOwn: boolean): void {
  const { facing, hitFlash, dashDuration, attackAnim, hp, maxHp } = fighter
  const at = { x: fighter.x * tile, y: fighter.y * tile }
  const { x, y } = at
  const colour = teamColour(fighter.team)
  context.fillStyle = 'rgba(0,0,0,0.4)'
  context.beginPath()
  context.ellipse(x, y + 6, 0.25 * tile, 0.12 * tile, 0, 0, FULL_TURN)
  context.fill()
  if (hitFlash > 0) {
    const light = `rgba(255,255,255,${0.65 * hitFlash})`
    ring(context, at, 0.35 * tile + 4 * hitFlash, light, 2 + 2 * hitFlash)
  }
  if (dashDuration > 0) disc(context, x, y, 0.38 * tile, 'rgba(34,211,238,0.15)')
  disc(context, x, y, 0.28 * tile, `${colour}30`)
  ring(context, at, 0.28 * tile, colour, isOwn ? 3 : 2)
  disc(context, x, y, 0.12 * tile, dashDuration > 0 ? '#ffffff' : PALETTE.core)
  if (facing) {
    context.strokeStyle = `${colour}AA`
    context.lineWidth = 2
    context.beginPath()
    context.moveTo(x, y)
    context.lineTo(x + facing.x * 0.5 * tile, y + facing.y * 0.5 * tile)
    context.stroke()
  }
  if (attackAnim > 0) {
    // A half circle that turns and shrinks as the value falls: at 1 it starts at 180° with a
    // radius of 0.6 tiles, at 0.5 at 90° with 0.3.
    const angle = attackAnim * Math.PI
    context.strokeStyle = `${colour}60`
    context.lineWidth = 3
    context.beginPath()
    context.arc(x, y, 0.6 * tile * attackAnim, angle, angle + Math.PI)
    context.stroke()
  }

  // Kept from 0 to 1, so that the bar never leaves its frame. A maximum of 0 is replaced by 1 to
  // avoid dividing by it.
  const share = Math.min(1, Math.max(0, hp / (maxHp || 1)))
  const [left, top, width] = [x - 0.35 * tile, y - 0.45 * tile, 0.7 * tile]
  context.fillStyle = PALETTE.bar
  context.fillRect(left, top, width, 4)
  context.fillStyle = healthColour(share)
  context.fillRect(left, top, width * share, 4)
  const [name, nameColour] = isOwn
    ? ['TU', '#ffffff']
    : [fighter.username || 'Jugador', PALETTE.name]
  write(context, name, x, y - 0.5 * tile, nameColour, '10px sans-serif')
}

function drawMap(context: Context, ground: Ground, snapshot: ArenaSnapshot, own: ArenaFighter) {
  const { cols, rows, mapHeight } = ground
  const left = context.canvas.width - MAP_WIDTH - 16
  context.drawImage(ground.map, left, MAP_TOP)
  const dot = ({ x, y }: Spot, colour: string, size: number) => {
    context.fillStyle = colour
    // From tiles to the map's pixels: column 14 of 28 is 40 px from its left edge.
    const [right, down] = [(x * MAP_WIDTH) / cols, (y * mapHeight) / rows]
    context.fillRect(left + right, MAP_TOP + down, size, size)
  }
  // Colours here set the player's own fighter apart from everyone else and don't show teams.
  // Fighters out of sight are on the map too.
  for (const fighter of snapshot.players) dot(fighter, TEAM_COLOURS[fighter === own ? 1 : 2], 3)
  for (const powerUp of snapshot.powerups) {
    const isMultishot = powerUp.type === 'multishot'
    dot(powerUp, isMultishot ? PALETTE.multishot : PALETTE.otherPowerUp, 2)
  }
}

function drawCombo(context: Context, count: number, tile: number): void {
  if (count <= 1) return
  // A combo of 2 has the colour of team 1, 3 and 4 are purple, and 5 or more amber.
  const colour = count >= 5 ? '#f59e0b' : count >= 3 ? '#a855f7' : TEAM_COLOURS[1]
  const { width, height } = context.canvas
  const font = `bold ${Math.floor(0.8 * tile)}px sans-serif`
  // Needed again, as `restore` has undone the alignment set for the world.
  context.textAlign = 'center'
  write(context, `${count}x COMBO`, width / 2, 0.25 * height, colour, font)
}
