/*
 * Checks the pure calculations behind the economy page with small inputs: the value metrics, the
 * payment slices, the ranking of products and the line about the rate. Totals come both as numbers
 * and as texts, since the functions must take either.
 */
import { expect, test } from 'vitest'
import { bcvLineOf, mostSold, paymentSlicesOf, valueMetricsOf } from './figures'

// In the second case, 100 over 3 orders is 33,33, a profit of 40 over 100 is 40,0%, and 36 over a
// cost of 60 is 60%.
test.each([
  [{ total_sales_usdt: 0, order_count_completed: 2 }, ['0,00 USD', '0,0%', '0,00 USD', '0%']],
  [
    {
      total_sales_usdt: '100',
      gross_profit_usdt: 40,
      order_count_completed: 3,
      cogs_usdt: 60,
      net_profit_usdt: 36,
      commission_usdt: 4,
    },
    ['33,33 USD', '40,0%', '4,00 USD', '60%'],
  ],
])('value metrics of %o', (kpis, values) => {
  expect(valueMetricsOf(kpis).map(({ value }) => value)).toEqual(values)
})

// At these rates 3500 / 350 is 10 dollars and 500 / 100 is 5; the method with two zeros gives no
// slice.
test('payments are compared in dollars, and written in their own currency', () => {
  const methods = [
    { method: 'bs_pos', label: 'Punto', total_usdt: 0, total_currency: '3500' },
    { method: 'cash_usdt', label: 'Efectivo', total_usdt: 20 },
    { method: 'fires', label: 'Fuegos', total_usdt: 0, total_currency: 500 },
    { method: 'bs_cash', label: 'Sin uso', total_usdt: 0, total_currency: 0 },
  ]
  expect(paymentSlicesOf(methods, { bs: 350, fires: 100 })).toEqual([
    { name: 'Punto', value: 10, text: 'Bs 3.500,00' },
    { name: 'Efectivo', value: 20, text: '$20,00' },
    { name: 'Fuegos', value: 5, text: '500,00 🔥' },
  ])
})

// Five products share each count from 0 to 4, so the ten are those with 4 and then those with 3.
test('the ten most sold products keep the order of the report if they are equal', () => {
  const products = Array.from({ length: 25 }, (_, at) => ({ product_id: at, units_sold: at % 5 }))
  expect(mostSold(products).map(({ product_id }) => product_id)).toEqual([
    4, 9, 14, 19, 24, 3, 8, 13, 18, 23,
  ])
})

test("the line about the rate keeps the rate's day, and is missing without a rate", () => {
  expect(bcvLineOf({ ves_per_usd: '245.1', rate_date: '2025-03-15' })).toBe(
    'BCV: 1 USD = 245,10 Bs (día 15/03/2025)',
  )
  expect(bcvLineOf({ rate_date: '2025-03-15' })).toBeNull()
})
