/*
 * Replays successive lists through `rowsInPlace`, each call given the `places` that the last one
 * returned, so every expectation depends on the calls before it.
 */
import { expect, test } from 'vitest'
import { rowsInPlace } from './useRowsInPlace'

interface Row {
  id: string
  state: string
}
const row = (id: string, state = 'open'): Row => ({ id, state })

test('a row that is being changed stays as it was until its answer has come', () => {
  let changing: string[] = []
  let places: ReturnType<typeof rowsInPlace<Row>>['places'] = []
  const show = (...rows: Row[]) => {
    const next = rowsInPlace(rows, places, {
      keyOf: ({ id }) => id,
      isChanging: ({ id }) => changing.includes(id),
    })
    places = next.places
    return next.shown.map(({ id, state }) => (state === 'open' ? id : `${id} ${state}`)).join(', ')
  }
  const [a, b, c, d] = [row('a'), row('b'), row('c'), row('d')]
  expect(show(a, b, c, d)).toBe('a, b, c, d')
  changing = ['b']
  expect(show(a, b, c, d)).toBe('a, b, c, d')
  // b moves, then leaves, and then a new row comes before it.
  expect(show(a, c, d, row('b', 'accepted'))).toBe('a, b, c, d')
  expect(show(a, c, d)).toBe('a, b, c, d')
  // b is put back at its stored index 1, not beside its old neighbour, so it lands between the new
  // row and a.
  expect(show(row('new'), a, c, d)).toBe('new, b, a, c, d')
  changing = ['b', 'c']
  // c's place is taken from the list with b already put back: index 2, not the 1 it has in these
  // rows.
  expect(show(a, c, d)).toBe('a, b, c, d')
  expect(show(a)).toBe('a, b, c')
  // The answer about b has come, then the one about c.
  changing = ['c']
  expect(show(a, row('b', 'accepted'))).toBe('a, b accepted, c')
  changing = []
  expect(show(a)).toBe('a')
  expect(places).toEqual([])
})
