/*
 * Checks which group of options sets the price when a product itself costs 0, and that each of its
 * options becomes a quotable product.
 */
import { expect, test } from 'vitest'
import { quotable } from './quoteLines'

test('a product that only its sizes price is quoted by size, without its extras', () => {
  const option = (name: string, price_adjustment_usdt: number, fields = {}) => ({
    id: name,
    name,
    group_name: 'Tamaño',
    price_adjustment_usdt,
    ...fields,
  })
  // Spread last in option, so its group_name replaces the usual one. Langosta must not appear,
  // although it comes first and costs most.
  const extra = { group_name: 'Extras', max_selection: 3 }
  const pizza = { id: 'p', name: 'Pizza', price_usdt: 0 }
  const quoted = (...modifiers: ReturnType<typeof option>[]) =>
    quotable({ ...pizza, modifiers }).map(({ name, price_usdt }) => [name, price_usdt])
  expect(
    quoted(option('Langosta', 20, extra), option('Pequeña', 9), option('Familiar', 17)),
  ).toEqual([
    ['Pizza, Pequeña', 9],
    ['Pizza, Familiar', 17],
  ])
  // Stock-tracked sizes still carry the price, even with max_selection 5.
  const size = { tracks_stock: true, max_selection: 5 }
  const wrapping = { group_name: 'Empaque' }
  expect(
    quoted(option('S', 9, size), option('Bolsa', 1, wrapping), option('Caja', 2, wrapping)),
  ).toEqual([['Pizza, S', 9]])
  expect(quoted(option('Única', 9))).toEqual([['Pizza, Única', 9]])
})
