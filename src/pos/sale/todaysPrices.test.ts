/*
 * Checks how a cart is repriced against today's products while what a table's account already
 * holds keeps its price. The first table compares the lines and the number of changes that
 * atTodaysPrices returns; the later tests look at the price in Fires and the name of a merged
 * line.
 */
import { expect, test } from 'vitest'
import { addToPosCart, atTodaysPrices, type Cart, lineOf } from './cart'

const roll = { id: 'golfeado', name: 'Golfeado', price_usdt: 1.5 }
const large = { id: 'g', name: 'Grande', group_name: 'Tamaño', price_adjustment_usdt: 0.5 }
const coffee = { id: 'cafe', name: 'Café', price_usdt: 1, modifiers: [large] }
const products = [roll, coffee]

/**
 * A golfeado rung up at another price: `price` replaces the 1.5 of today.
 */
const at = (price: number, quantity = 1) => ({
  ...lineOf({ ...roll, price_usdt: price }),
  quantity,
})
const shown = (cart: Cart) => cart.map((line) => [line.quantity, line.name, line.price_usdt])

// The columns are title, cart, account, expected lines and number of changes. With 3 in the cart
// and 2 on the account, 2 stay at 1.2 and 1 goes to 1.5.
test.each<[string, Cart, Cart, unknown[], number]>([
  [
    'a line rung up before the change takes the new price',
    [at(1.2, 2)],
    [],
    [[2, 'Golfeado', 1.5]],
    1,
  ],
  ["a table's line keeps its own", [at(1.2, 2)], [at(1.2, 2)], [[2, 'Golfeado', 1.2]], 0],
  [
    'units added to it cost what they do today',
    [at(1.2, 3)],
    [at(1.2, 2)],
    [
      [2, 'Golfeado', 1.2],
      [1, 'Golfeado', 1.5],
    ],
    1,
  ],
  ['lines that cost the same again are one', [at(1.2), at(1.5)], [], [[2, 'Golfeado', 1.5]], 1],
  [
    'answers belong to a line of their own',
    [{ ...at(1.2), doc_forms: [{ template_id: 't' } as never] }],
    [at(1.2)],
    [[1, 'Golfeado', 1.5]],
    1,
  ],
  [
    'an option takes its new price too',
    [lineOf(coffee, { modifiers: [{ ...large, price_adjustment_usdt: 0.2 }] })],
    [],
    [[1, 'Café', 1.5]],
    1,
  ],
  [
    'what the store no longer has stays as it is',
    [lineOf({ id: 'x', name: 'Torta', price_usdt: 3 })],
    [],
    [[1, 'Torta', 3]],
    0,
  ],
])('%s', (_, cart, account, expected, changes) => {
  const priced = atTodaysPrices(cart, account, products)
  expect(shown(priced.cart)).toEqual(expected)
  expect(priced.changes).toHaveLength(changes)
})

// Today the dish costs 1.5 and 120 Fires. A line at 1.5 ends with 120 even if it carried none; one
// at 1.2 ends with null, though it carried 90.
test.each([
  ['as it was tapped', { price_fires: 120 }, 1.5, 120],
  ['as another table left it', {}, 1.5, 120],
  ['that was cheaper then, as it was tapped', { price_fires: 90 }, 1.2, null],
])("a table's dish %s has one price in Fires", (_, fields, price, fires) => {
  const cart = [{ ...at(price), ...fields }]
  const priced = atTodaysPrices(cart, [at(price)], [{ ...roll, price_fires: 120 }])
  expect(priced.cart).toMatchObject([{ price_usdt: price, price_fires: fires }])
})

test('a dish with a new name has that name on its table, as in the kitchen', () => {
  const today = lineOf({ ...roll, name: 'Pasta con camarones' })
  expect(shown(addToPosCart([lineOf(roll)], [today]))).toEqual([[2, 'Pasta con camarones', 1.5]])
})
