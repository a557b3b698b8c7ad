/*
 * Checks search through joint owners: the unaccented "gomez" finds Carmen Gómez in either form of
 * ownership, a stock of 0 hides nothing, and matches come sorted by name, ascending.
 */
import { expect, test } from 'vitest'
import { buildFilteredProducts } from './filteredProducts'

test("a joint owner's name finds all their products, also those sold out", () => {
  const carmen = { id: 'c', display_name: 'Carmen Gómez' }
  const shown = buildFilteredProducts(
    [
      { id: 1, name: 'Vestido', stock: 0, conjunto_users: [carmen] },
      { id: 2, name: 'Bolso', stock: 1, conjunto_user_id: 'c', conjunto_user_name: 'Carmen Gómez' },
      { id: 3, name: 'Cinturón' },
    ],
    { search: 'gomez', category: '', sort: { key: 'name', isDescending: false } },
  )
  expect(shown.map(({ name }) => name)).toEqual(['Bolso', 'Vestido'])
})
