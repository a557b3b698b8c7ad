/*
 * Checks which names `backOnSale` gives when one cancelled unit returns, with and without a
 * variant's own stock.
 */
import { expect, test } from 'vitest'
import type { Product } from '@/store/records'
import { backOnSale } from './stock'

const shoe = (left: number) =>
  ({ id: 'v', name: '38', tracks_stock: true, modifier_stock: left }) as NonNullable<
    Product['modifiers']
  >[number]

// With one unit returned, only a stock of exactly 1 counts: 2 was on sale anyway. In the shoe's
// case the product's 9 fails, but its variant's 1 passes.
test.each<[string, Partial<Product>, string[]]>([
  ['the only one', { stock: 1 }, ['Vasija']],
  ['one of several', { stock: 2 }, []],
  ['sold again by the invoice that corrects it', { stock: 0 }, []],
  ['the last pair of a size', { stock: 9, modifiers: [shoe(1)] }, ['Vasija (38)']],
  ['a letter', { stock: null }, []],
])('what is for sale again only because an order was cancelled: %s', (_, product, back) => {
  const line = { product_id: 'p', quantity: 1, modifiers: [{ id: 'v' }] }
  expect(backOnSale([{ id: 'p', name: 'Vasija', ...product }], [line])).toEqual(back)
})
