/*
 * Runs `byNewRow` on a live array, so pushed rows act as later additions to the list.
 */
import { expect, test } from 'vitest'
import { byNewRow } from './byNewRow'

test('the result of a write is a row that fits and is new', async () => {
  const old = { id: 1, total: 5 }
  const list = [old]
  const { before, find } = byNewRow({
    read: async () => list,
    fits: ({ total }, sent: { total: number }) => total === sent.total,
  })
  const known = await before({ total: 5 })
  list.push({ id: 2, total: 7 })
  // Row 1 fits but was known; row 2 is new but totals 7.
  expect(await find({ total: 5 }, known)).toBeNull()
  const made = { id: 3, total: 5 }
  list.push(made)
  expect(await find({ total: 5 }, known)).toBe(made)
})
