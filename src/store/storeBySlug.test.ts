/*
 * Checks that `readCatalogue` gives one shape for a wrapped store and a bare one, with absent
 * lists as empty arrays.
 */
import { expect, test } from 'vitest'
import { readCatalogue } from './storeBySlug'

const store = { id: 's1', slug: 'la-espiga', name: 'La Espiga' }
const products = [{ id: 'p1', name: 'Pan' }]

test.each([
  [
    { store, products },
    { store, categories: [], products },
  ],
  [store, { store, categories: [], products: [] }],
])('a store answered as %j', (answer, catalogue) => {
  expect(readCatalogue(answer)).toEqual(catalogue)
})
