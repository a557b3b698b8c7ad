import { expect, test } from 'vitest'
import type { CartLine } from '@/store/cartRecords'
import { atCurrentPrices, basketOf, withoutOrdered } from './basket'

const line = (signature: string, quantity: number) =>
  ({ signature, quantity, modifiers: [], product: { price_usdt: 2 } }) as unknown as CartLine

test('what was added while the order was on its way stays in the cart', () => {
  const ordered = [line('bread', 2), line('coffee', 1)]
  const cart = [line('bread', 3), line('coffee', 1), line('juice', 1)]
  expect(withoutOrdered(cart, ordered)).toMatchObject([
    { signature: 'bread', quantity: 1, totalPrice: 2 },
    { signature: 'juice', quantity: 1 },
  ])
})

test('an old line costs what the store asks now', () => {
  const cheese = { id: 'cheese', name: 'Queso', price_adjustment_usdt: 0.5 }
  const old = { ...line('bread-cheese', 2), store_id: 's1', modifiers: [cheese] }
  old.product = { id: '1', name: 'Pan', price_usdt: 2 }
  const product = {
    ...old.product,
    price_usdt: 3,
    modifiers: [{ ...cheese, price_adjustment_usdt: 1 }],
  }
  expect(basketOf([old], 's1').subtotal).toBe(5)
  expect(basketOf(atCurrentPrices([old], 's1', [product]), 's1').subtotal).toBe(8)
  expect(atCurrentPrices([old], 's2', [product])).toEqual([old])
})
