/*
 * Runs one small catalogue through search and category pairs, comparing the ids in order, so both
 * filtering and kept order are checked.
 */
import { expect, test } from 'vitest'
import type { Product } from '@/store/records'
import { EVERYTHING, findProducts } from './catalogue'

const PRODUCTS: Product[] = [
  { id: 1, name: 'Café marrón', category_id: 7, stock: '12' },
  { id: 2, name: 'Torta', description: 'Con CAFÉ y nata', category_id: '8', stock: null },
  { id: 3, name: 'Pan', category_id: 7, stock: '0' },
  { id: 4, name: 'Corte', category_id: 7, stock: 0, product_type: 'service' },
  { id: 5, name: "Papas Lay's", stock: 'mucho' },
]

// Product 3 is missing throughout because its stock is '0'. ' cafe ' finds product 2 despite
// category 7, and three spaces hold no words, so everything available passes.
test.each([
  ['', EVERYTHING, [1, 2, 4, 5]],
  ['', '7', [1, 4]],
  ['', '9', []],
  [' cafe ', '7', [1, 2]],
  ['nata torta', EVERYTHING, [2]],
  ['   ', '7', [1, 2, 4, 5]],
  ['pan', EVERYTHING, []],
  ['lays', EVERYTHING, [5]],
  ['lay’s papas', EVERYTHING, [5]],
])('"%s" in category %s', (search, category, ids) => {
  expect(findProducts(PRODUCTS, search, category).map(({ id }) => id)).toEqual(ids)
})
