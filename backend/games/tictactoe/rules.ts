import { CELLS, isOnLine, markAt } from '@/games/tables/tictactoe/grid'
import type { Board, Cell, Difficulty, Mark, WinningLine } from '@/games/tables/tictactoe/records'
import { type Chance, pick } from '../../server/chance.ts'

const LINES = (['row', 'col', 'diag'] as const)
  .flatMap((type) => (type === 'diag' ? [0, 1] : [0, 1, 2]).map((index) => ({ type, index })))
  .map((line) => ({ line, cells: CELLS.filter((cell) => isOnLine(cell, line)) }))

export const emptyBoard = (): Board => [0, 1, 2].map(() => [null, null, null])
export const rivalOf = (mark: Mark): Mark => (mark === 'X' ? 'O' : 'X')
export const freeCells = (board: Board) => CELLS.filter((cell) => !markAt(board, cell))
/** X begins. */
export const toMove = (board: Board): Mark => (freeCells(board).length % 2 === 1 ? 'X' : 'O')

export const played = (board: Board, { row, col }: Cell, mark = toMove(board)): Board =>
  board.with(row, board[row]!.with(col, mark))

/** How a game has ended; undefined while it goes on. A draw has no winner. */
export function outcomeOf(board: Board): { winner?: Mark; line?: WinningLine } | undefined {
  for (const { line, cells } of LINES) {
    const [winner, ...others] = cells.map((cell) => markAt(board, cell))
    if (winner && others.every((mark) => mark === winner)) return { winner, line }
  }
  return freeCells(board).length === 0 ? {} : undefined
}

const worths = new Map<string, number>()

/**
 * The value of a board for the player who has just moved, if both play perfectly. A faster win is
 * worth more.
 */
function worthOf(board: Board): number {
  const key = board.join()
  if (!worths.has(key)) {
    const [outcome, free] = [outcomeOf(board), freeCells(board)]
    const ended = outcome?.winner ? 1 + free.length : 0
    worths.set(key, outcome ? ended : -Math.max(...free.map((one) => worthOf(played(board, one)))))
  }
  return worths.get(key)!
}

/**
 * Bexo's move. At the easy level it is random, at medium Bexo wins or blocks if it can, at hard it
 * never loses.
 */
export function moveOfBexo(board: Board, difficulty: Difficulty, chance: Chance): Cell {
  const free = freeCells(board)
  if (difficulty === 'easy') return pick(free, chance)
  if (difficulty === 'medium') {
    const winFor = (mark: Mark) => free.find((cell) => outcomeOf(played(board, cell, mark))?.winner)
    return winFor(toMove(board)) ?? winFor(rivalOf(toMove(board))) ?? pick(free, chance)
  }
  const worth = (cell: Cell) => worthOf(played(board, cell))
  const best = Math.max(...free.map(worth))
  return pick(
    free.filter((cell) => worth(cell) === best),
    chance,
  )
}
