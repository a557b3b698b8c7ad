import type { Point } from '../play/points'

export type Tile = 'wall' | 'floor' | 'entrance' | 'exit' | 'pillar'

/** The room's floor, in tiles. */
export interface Room {
  x: number
  y: number
  w: number
  h: number
}

export interface Layout {
  /** Read as `grid[y][x]`. */
  grid: Tile[][]
  /** In the order in which the player comes through them. */
  rooms: Room[]
  entrance: Point
  exit: Point
}

/** With more rooms, the usual grid has no place for their floors. */
const MOST_ROOMS = 18
const LARGEST = { w: 9, h: 7 }

/** Where the room's corridors begin. They are two tiles wide, to the right and below. */
const middleOf = ({ x, y, w, h }: Room): Point => ({
  x: x + Math.floor((w - 1) / 2),
  y: y + Math.floor((h - 1) / 2),
})

/** Rooms in rows, back and forth. A corridor, two tiles wide, joins each to the next. */
export function layOut(
  gridW: number,
  gridH: number,
  roomCount: number,
  chance: () => number,
): Layout {
  const count = Math.min(MOST_ROOMS, Math.max(1, Math.round(roomCount)))
  const rows = count <= 3 ? 1 : count <= 8 ? 2 : 3
  const columns = Math.ceil(count / rows)
  const [cellW, cellH] = [Math.floor(gridW / columns), Math.floor(gridH / rows)]
  const upTo = (most: number) => Math.floor(chance() * (most + 1))

  const grid = Array.from({ length: gridH }, () => Array<Tile>(gridW).fill('wall'))
  const dig = (first: Point, last: Point) => {
    for (let y = first.y; y <= last.y; y++) grid[y]!.fill('floor', first.x, last.x + 1)
  }
  /** A corridor, two tiles wide. */
  const digWay = (a: Point, b: Point) =>
    dig(
      { x: Math.min(a.x, b.x), y: Math.min(a.y, b.y) },
      { x: Math.max(a.x, b.x) + 1, y: Math.max(a.y, b.y) + 1 },
    )

  const rooms = Array.from({ length: count }, (_, index): Room => {
    const row = Math.floor(index / columns)
    const place = index % columns
    const column = row % 2 === 0 ? place : columns - 1 - place
    const w = Math.min(cellW - 2, LARGEST.w - upTo(2))
    const h = Math.min(cellH - 2, LARGEST.h - upTo(1))
    return {
      x: column * cellW + 1 + upTo(cellW - 2 - w),
      y: row * cellH + 1 + upTo(cellH - 2 - h),
      w,
      h,
    }
  })
  for (const [index, room] of rooms.entries()) {
    dig(room, { x: room.x + room.w - 1, y: room.y + room.h - 1 })
    const before = rooms[index - 1]
    if (!before) continue
    const [from, to] = [middleOf(before), middleOf(room)]
    const corner = { x: to.x, y: from.y }
    digWay(from, corner)
    digWay(corner, to)
  }
  for (const { x, y, w, h } of rooms) {
    if (w < 7 || h < 6 || chance() < 0.25) continue
    for (const column of [x + 2, x + w - 3]) {
      for (const row of [y + 1, y + h - 2]) grid[row]![column] = 'pillar'
    }
  }

  const [first, last, beforeLast] = [rooms[0]!, rooms.at(-1)!, rooms.at(-2)]
  const entrance = { x: first.x, y: middleOf(first).y }
  const comesFromRight = beforeLast !== undefined && beforeLast.x > last.x
  const exit = { x: comesFromRight ? last.x : last.x + last.w - 1, y: middleOf(last).y }
  grid[entrance.y]![entrance.x] = 'entrance'
  grid[exit.y]![exit.x] = 'exit'
  return { grid, rooms, entrance, exit }
}
