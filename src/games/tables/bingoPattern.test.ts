/*
 * Runs checkPatternComplete on marks written as short strings and checks the verdict for each mode
 * and pattern. The same marks are then tried without a grid, which must lose.
 */
import { expect, test } from 'vitest'
import { checkPatternComplete } from './bingoPattern'

/**
 * Lacks the centre, 22, which counts as marked on a square card, and 44, which the tests add to
 * complete it.
 */
const FULL_SQUARE = '00 01 02 03 04 10 11 12 13 14 20 21 23 24 30 31 32 33 34 40 41 42 43'
/**
 * Five marks each in rows 0 and 1 of a 3 by 9 card.
 */
const TWO_ROWS = '00 02 04 06 08 11 13 15 17 18'

test.each([
  ['75', 'line', '20 21 23 24', true],
  ['75', 'line', '10 11 13 14', false],
  ['75', 'line', '03 13 23 33 43', true],
  ['90-in-5x5', 'line', '04 13 31 40', true],
  ['75', 'corners', '00 04 40 44', true],
  ['75', 'corners', '00 04 40 43', false],
  ['75', 'fullcard', FULL_SQUARE, false],
  ['75', 'fullcard', `${FULL_SQUARE} 44`, true],
  ['75', 'other', `${FULL_SQUARE} 44`, false],
  ['90', 'fullcard', `${TWO_ROWS} 20 21 23 24`, false],
  ['90', 'fullcard', `${TWO_ROWS} 20 21 23 24 28`, true],
  ['90', 'line', '00 02 04 06 08', true],
] as const)('%s, %s: "%s" wins: %s', (mode, pattern, marks, wins) => {
  // '04' becomes row 0, col 4.
  const marked_positions = marks.split(' ').map((at) => ({ row: +at[0]!, col: +at[1]! }))
  expect(checkPatternComplete({ grid: [], marked_positions }, pattern, mode)).toBe(wins)
  expect(checkPatternComplete({ marked_positions }, pattern, mode)).toBe(false)
})
