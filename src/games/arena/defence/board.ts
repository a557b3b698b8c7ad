import type { Point } from '../play/points'

/** In board pixels, like all places, ranges and speeds of the game. */
export const DEFENDER_CELL_SIZE = 50
export const DEFENDER_BOARD_WIDTH = 750
export const DEFENDER_BOARD_HEIGHT = 500

const COLUMNS = DEFENDER_BOARD_WIDTH / DEFENDER_CELL_SIZE
const ROWS = DEFENDER_BOARD_HEIGHT / DEFENDER_CELL_SIZE

/** A column and a row. */
export type Cell = readonly [column: number, row: number]

/** The corners of the enemies' path. The core that they attack is at the last one. */
export const DEFENDER_PATH: readonly Cell[] = [
  [0, 5],
  [4, 5],
  [4, 2],
  [10, 2],
  [10, 8],
  [14, 8],
]

export const centreOf = ([column, row]: Cell): Point => ({
  x: (column + 0.5) * DEFENDER_CELL_SIZE,
  y: (row + 0.5) * DEFENDER_CELL_SIZE,
})
export const WAYPOINTS = DEFENDER_PATH.map(centreOf)

export const cellAt = ({ x, y }: Point): Cell => [
  Math.floor(x / DEFENDER_CELL_SIZE),
  Math.floor(y / DEFENDER_CELL_SIZE),
]

export const isOnBoard = ([column, row]: Cell) =>
  column >= 0 && column < COLUMNS && row >= 0 && row < ROWS

const isBetween = (value: number, a: number, b: number) =>
  value >= Math.min(a, b) && value <= Math.max(a, b)

export const isOnPath = ([column, row]: Cell) =>
  DEFENDER_PATH.some((to, index) => {
    const from = DEFENDER_PATH[index - 1] ?? to
    return isBetween(column, from[0], to[0]) && isBetween(row, from[1], to[1])
  })
