/*
 * Checks how the requested count is read, how a card is laid out, and that a batch holds no
 * duplicates.
 */
import { expect, test } from 'vitest'
import { bingoCardKey, cardCountOf, generateBingo75Card, makeBatch } from './cards'

test.each([
  ['', 1],
  ['0', 1],
  ['-4', 1],
  ['seis', 1],
  [' 2.9', 2],
  ['500', 120],
])('"%s" asks for %i cards', (text, count) => expect(cardCountOf(text)).toBe(count))

test('each column rises within its own range, around a free centre', () => {
  for (const { grid, allNumbers } of makeBatch(120)) {
    expect(grid[2]![2]).toEqual({ value: 'FREE', free: true })
    expect(new Set(allNumbers).size).toBe(24)
    for (const column of [0, 1, 2, 3, 4]) {
      const numbers = grid.map((row) => row[column]!.value).filter((value) => value !== 'FREE')
      expect(numbers).toEqual(numbers.toSorted((a, b) => a - b))
      // Fifteen numbers to a column: 15 gives 1 and 16 gives 2.
      expect(numbers.every((number) => Math.ceil(number / 15) === column + 1)).toBe(true)
    }
  }
})

test('a card that repeats an earlier one is drawn again', () => {
  const [one, other] = [generateBingo75Card(), generateBingo75Card()]
  // Two repeats follow the first card, so the second accepted one is the fourth draw. Its index is
  // still 2.
  const draws = [one, one, one, other]
  const batch = makeBatch(2, () => draws.shift()!)
  expect(batch.map(bingoCardKey)).toEqual([one, other].map(bingoCardKey))
  expect(batch.map(({ index }) => index)).toEqual([1, 2])
})
