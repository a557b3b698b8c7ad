import { highestNumber, isSquare } from '@/games/tables/bingoPattern'
import type { BingoGrid, BingoMode } from '@/games/tables/bingoRecords'
import { type Chance, shuffled } from '../../server/chance.ts'

export const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, step) => from + step)

/** A card of five columns, each with numbers from its own fifth of the range. The centre is free. */
function squareGrid(mode: BingoMode, chance: Chance): BingoGrid {
  const width = highestNumber(mode) / 5
  const columns = range(0, 4).map((col) =>
    shuffled(range(col * width + 1, (col + 1) * width), chance),
  )
  return range(0, 4).map((row) =>
    columns.map((numbers, col) => ({ value: row === 2 && col === 2 ? 'FREE' : numbers[row] })),
  )
}

/** The places of the numbers on a British card: five in each row, at least one in each column. */
function britishLayout(chance: Chance): number[][] {
  const rows = range(0, 2).map(() => shuffled(range(0, 8), chance).slice(0, 5))
  return new Set(rows.flat()).size === 9 ? rows : britishLayout(chance)
}

/**
 * A British card: one column for each ten (1 to 9, 10 to 19, … 80 to 90), with the numbers rising
 * downwards.
 */
function britishGrid(chance: Chance): BingoGrid {
  const layout = britishLayout(chance)
  const columns = range(0, 8).map((col) =>
    shuffled(range(Math.max(1, col * 10), col === 8 ? 90 : col * 10 + 9), chance)
      .slice(0, layout.filter((used) => used.includes(col)).length)
      .toSorted((a, b) => a - b),
  )
  return layout.map((used) =>
    columns.map((numbers, col) => ({ value: used.includes(col) ? numbers.shift() : null })),
  )
}

export const makeGrid = (mode: BingoMode, chance: Chance): BingoGrid =>
  isSquare(mode) ? squareGrid(mode, chance) : britishGrid(chance)
