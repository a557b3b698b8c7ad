import { clamp, type Point } from '../play/points'
import type { Tile } from './layout'

/** A figure on the tile-sized square whose top-left corner is (x, y). */
export interface Body extends Point {
  /** In tiles. */
  radius: number
}

export const distanceOf = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

/** The largest radius that counts for walls, so that every figure fits through a gap of one tile. */
const STOUTEST = 0.42

/** The tile below a figure's middle. */
export const tileOf = ({ x, y }: Point): Point => ({
  x: Math.floor(x + 0.5),
  y: Math.floor(y + 0.5),
})

/** Where a figure can walk, see, and find a way. */
export class Ground {
  /** The number of steps from each tile to `goal`, the last tile that was searched for. */
  private steps: number[][] = []
  private goal = ''

  constructor(private readonly grid: Tile[][]) {}

  tileAt(x: number, y: number): Tile {
    return this.grid[Math.floor(y)]?.[Math.floor(x)] ?? 'wall'
  }

  isWalkable(x: number, y: number): boolean {
    const tile = this.tileAt(x, y)
    return tile !== 'wall' && tile !== 'pillar'
  }

  private hasRoomFor({ x, y, radius }: Body): boolean {
    const half = Math.min(radius, STOUTEST)
    const [left, right, top, bottom] = [
      x + 0.5 - half,
      x + 0.5 + half,
      y + 0.5 - half,
      y + 0.5 + half,
    ]
    return (
      this.isWalkable(left, top) &&
      this.isWalkable(right, top) &&
      this.isWalkable(left, bottom) &&
      this.isWalkable(right, bottom)
    )
  }

  /** Each axis is moved separately, so a figure slides along a wall. */
  move(body: Body, dx: number, dy: number): void {
    if (this.hasRoomFor({ ...body, x: body.x + dx })) body.x += dx
    if (this.hasRoomFor({ ...body, y: body.y + dy })) body.y += dy
  }

  /** Whether there is no obstacle between two figures. */
  sees(from: Point, to: Point): boolean {
    const [dx, dy] = [to.x - from.x, to.y - from.y]
    const samples = Math.ceil(Math.hypot(dx, dy) * 8)
    for (let index = 1; index < samples; index++) {
      const share = index / samples
      if (!this.isWalkable(from.x + 0.5 + dx * share, from.y + 0.5 + dy * share)) return false
    }
    return true
  }

  /** The neighbouring tile through which the shortest way leads. */
  nextOnTheWay(from: Point, to: Point): Point {
    const goal = tileOf(to)
    if (this.goal !== `${goal.x} ${goal.y}`) this.measure(goal)
    const here = tileOf(from)
    const stepsAt = ({ x, y }: Point) => this.steps[y]?.[x] ?? Infinity
    let next = here
    for (const tile of neighboursOf(here)) if (stepsAt(tile) < stepsAt(next)) next = tile
    return next
  }

  private measure(goal: Point): void {
    this.goal = `${goal.x} ${goal.y}`
    this.steps = this.grid.map((row) => row.map(() => Infinity))
    this.steps[goal.y]![goal.x] = 0
    const reached = [goal]
    for (const tile of reached) {
      const steps = this.steps[tile.y]![tile.x]! + 1
      for (const next of neighboursOf(tile)) {
        if (!this.isWalkable(next.x, next.y) || this.steps[next.y]![next.x]! <= steps) continue
        this.steps[next.y]![next.x] = steps
        reached.push(next)
      }
    }
  }

  /** Where a bomb lands. It flies over pillars, but stops at walls. */
  landing(from: Point, direction: Point, distance: number): Point {
    const at = (way: number) => ({ x: from.x + direction.x * way, y: from.y + direction.y * way })
    let reached = 0
    for (let way = 0; way < distance + 0.1; way += 0.1) {
      const { x, y } = at(clamp(way, 0, distance))
      if (this.tileAt(x, y) === 'wall') break
      reached = clamp(way, 0, distance)
    }
    return at(reached)
  }
}

const neighboursOf = ({ x, y }: Point): Point[] => [
  { x: x + 1, y },
  { x: x - 1, y },
  { x, y: y + 1 },
  { x, y: y - 1 },
]
