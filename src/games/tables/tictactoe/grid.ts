/*
 * Gives the geometry of the three-by-three board and the length of a turn.
 */
import type { Board, Cell, WinningLine } from './records'

export const TURN_SECONDS = 15

const PLACES = [0, 1, 2]

/** All cells, row by row from the top left. */
export const CELLS: Cell[] = PLACES.flatMap((row) => PLACES.map((col) => ({ row, col })))

/**
 * A missing board or row reads as an empty cell, so a room without a board can still be drawn.
 */
export const markAt = (board: Board | null | undefined, { row, col }: Cell) =>
  board?.[row]?.[col] ?? null

export function isOnLine({ row, col }: Cell, { type, index }: WinningLine): boolean {
  // Diagonal 0 starts at the top left, where row and column are equal; the other holds (0,2),
  // (1,1) and (2,0), which each add up to 2.
  if (type === 'diag') return index === 0 ? row === col : row + col === 2
  return index === (type === 'row' ? row : col)
}
