/*
 * Checks the order of fallbacks in proposedQuantity and how priceExtremes treats ties and missing
 * costs.
 */
import { expect, test } from 'vitest'
import { priceExtremes, proposedQuantity } from './shoppingRules'

test.each([
  [4, 10, 20, 6],
  [12, 10, '12', 12],
  [12, 10, null, 1],
  [-3, 0, null, 1],
  [0.7, 1, null, 0.3],
])(
  'a stock of %s under a minimum of %s, usually %s, asks for %s',
  (stock, minimum, usual, asked) => {
    const history = { suggested_quantity: usual }
    expect(proposedQuantity({ stock, min_stock_alert: minimum }, history)).toBe(asked)
  },
)

test.each([
  [[2, '1.5', 1.5, 3, 3], 1, 3],
  [[null, 2], 1, undefined],
  [[null, null], undefined, undefined],
])('with the costs %j, the cheapest is %s and the dearest %s', (costs, low, high) => {
  // The position serves as supplier id: with 2, 1.5, 1.5, 3, 3 the first 1.5 is at 1 and the first
  // 3 at 3.
  const { cheapest, dearest } = priceExtremes(
    costs.map((unit_cost_usdt, supplier_id) => ({ supplier_id, unit_cost_usdt })),
  )
  expect([cheapest?.supplier_id, dearest?.supplier_id]).toEqual([low, high])
})
