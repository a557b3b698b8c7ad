/*
 * Checks the store search and the order's sums against the demo stores themselves, so changing
 * their names, prices or order can break these tests.
 */
import { expect, test } from 'vitest'
import {
  findStores,
  optionLabel,
  orderFrom,
  totalsOf,
  TUTORIAL_DEMO_STORES,
} from './marketPractice'

const [restaurant, grocery] = TUTORIAL_DEMO_STORES

test.each([
  ['', ['quindara', 'abasto-la-ceiba']],
  ['  HAMBURGUESA ', ['quindara']],
  ['víveres', ['abasto-la-ceiba']],
  ['zapatos', []],
])('the search for %j finds %j', (search, ids) => {
  expect(findStores(search).map(({ id }) => id)).toEqual(ids)
})

// Two burgers with chips: (5.50 + 1.00) × 2 = 13, plus 1.50 for delivery. The basket's first
// option has no price.
test('an option adds its price to each piece, and the delivery is charged once', () => {
  const order = { ...orderFrom(restaurant!), quantity: 2 }
  expect(order.option).toBe('Papas +1.00')
  expect(optionLabel(order.option)).toBe('Papas +1,00')
  expect(totalsOf(order)).toEqual({ subtotal: 13, total: 14.5 })
  expect(totalsOf(orderFrom(grocery!))).toEqual({ subtotal: 14.9, total: 16.9 })
})
