import type { Spot, Team } from '@/games/arena/matchRecords'

/** The left half of the field. The right half is its mirror image. */
const LEFT_HALF = `
  ##############
  #.............
  #.............
  #...##....o...
  #...#.........
  #.........##..
  #..o..........
  #.............
  #......#...o..
  #......#...o..
  #.............
  #..o..........
  #.........##..
  #...#.........
  #...##....o...
  #.............
  #.............
  ##############`

const CELLS: Record<string, string> = { '#': 'wall', o: 'pillar' }

export const GRID: string[][] = LEFT_HALF.trim()
  .split(/\s+/)
  .map((row) =>
    (row + row.split('').toReversed().join('')).split('').map((sign) => CELLS[sign] ?? ''),
  )
export const WIDTH = GRID[0]!.length
export const HEIGHT = GRID.length

/** The places where a team enters, the middle one first. */
export const entrancesOf = (team: Team): Spot[] =>
  [9, 5.5, 12.5, 2, 16].map((y) => ({ x: team === 1 ? 1.8 : WIDTH - 1.8, y }))

export const isSolid = (x: number, y: number): boolean =>
  (GRID[Math.floor(y)]?.[Math.floor(x)] ?? 'wall') !== ''

export const distance = (a: Spot, b: Spot): number => Math.hypot(a.x - b.x, a.y - b.y)

/** The vector with length 1; undefined for one without a length. */
export function unit(x: number, y: number): Spot | undefined {
  const length = Math.hypot(x, y)
  return length > 0.01 ? { x: x / length, y: y / length } : undefined
}

/** Moves a body as far as walls allow. Along a wall, it slides. */
export function walk(body: Spot, dx: number, dy: number, radius: number): void {
  const fits = (x: number, y: number) =>
    [-radius, radius].every((right) =>
      [-radius, radius].every((down) => !isSolid(x + right, y + down)),
    )
  if (fits(body.x + dx, body.y)) body.x += dx
  if (fits(body.x, body.y + dy)) body.y += dy
}

export function canSee(from: Spot, to: Spot): boolean {
  const steps = Math.ceil(distance(from, to) * 3)
  return Array.from({ length: steps }, (_, step) => step / steps).every(
    (share) => !isSolid(from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share),
  )
}

const SIDES = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
] as const

/**
 * The middle of the next cell on the shortest way to the goal, or the goal itself if that is in the
 * same cell.
 */
export function nextCellTo(goal: Spot, from: Spot): Spot {
  const cellOf = ({ x, y }: Spot) => Math.floor(y) * WIDTH + Math.floor(x)
  const [start, end] = [cellOf(from), cellOf(goal)]
  if (start === end) return goal
  // The search begins at the goal: the cell from which it reaches the start is the next one on the way.
  const reached = new Set([end])
  for (const cell of reached) {
    const [x, y] = [cell % WIDTH, Math.floor(cell / WIDTH)]
    for (const [right, down] of SIDES) {
      const next = (y + down) * WIDTH + x + right
      if (next === start) return { x: x + 0.5, y: y + 0.5 }
      if (!isSolid(x + right, y + down)) reached.add(next)
    }
  }
  return goal
}
