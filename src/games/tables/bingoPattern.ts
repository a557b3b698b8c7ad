/*
 * Decides whether a bingo card's marks complete a pattern. Square cards are compared with lists of
 * cells that are built once on load, while a 3 by 9 card is judged by the number of marks in its
 * rows. The numbers in the grid play no part.
 */
import type { BingoCardData, BingoMode, BingoPosition } from './bingoRecords'

const FIVE = [0, 1, 2, 3, 4]
/**
 * Makes five cells from steps 0 to 4: [step, 4 - step] gives 04, 13, 22, 31 and 40.
 */
const lineOf = (cellAt: (step: number) => [row: number, col: number]) => FIVE.map(cellAt)
const ROWS = FIVE.map((row) => lineOf((col) => [row, col]))

/** The figures of each pattern on a square card. Any one of them wins. */
const FIGURES: Record<string, [row: number, col: number][][]> = {
  line: [
    ...ROWS,
    ...FIVE.map((col) => lineOf((row) => [row, col])),
    lineOf((step) => [step, step]),
    lineOf((step) => [step, 4 - step]),
  ],
  corners: [
    [
      [0, 0],
      [0, 4],
      [4, 0],
      [4, 4],
    ],
  ],
  fullcard: [ROWS.flat()],
}

export const hasPosition = (marks: readonly BingoPosition[], { row, col }: BingoPosition) =>
  marks.some((mark) => mark.row === row && mark.col === col)

export const isSquare = (mode: BingoMode) => mode === '75' || mode === '90-in-5x5'
export const highestNumber = (mode: BingoMode) => (mode === '75' ? 75 : 90)

/** Whether a card's marks win in this room. The back end uses this function too. */
export function checkPatternComplete(
  { grid, marked_positions: marks }: Omit<BingoCardData, 'id'>,
  pattern: string,
  mode: BingoMode = '75',
): boolean {
  if (!grid || !marks) return false
  const isMarked = (row: number, col: number) => hasPosition(marks, { row, col })
  if (!isSquare(mode)) {
    // Counts columns, not marks, so that a position sent twice counts once.
    const isFull = (row: number) =>
      [...FIVE, 5, 6, 7, 8].filter((col) => isMarked(row, col)).length >= 5
    // On this card any pattern but 'fullcard' is judged as a line.
    return pattern === 'fullcard' ? [0, 1, 2].every(isFull) : [0, 1, 2].some(isFull)
  }
  // A pattern without figures, such as 'other', loses. The centre needs no mark, so 20 21 23 24
  // completes row 2.
  return (FIGURES[pattern] ?? []).some((figure) =>
    figure.every(([row, col]) => (row === 2 && col === 2) || isMarked(row, col)),
  )
}
