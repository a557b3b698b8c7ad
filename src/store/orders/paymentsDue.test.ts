import { expect, test } from 'vitest'
import type { Order } from './orderRecords'
import { paymentsDue } from './paymentsDue'

const ORDER: Partial<Order> = {
  status: 'pending',
  payment_status: 'unpaid',
  total_usdt: 1.2,
  total_bsv: '294.12',
}

test.each([
  ['dollars', { cash_usdt: 5 }, {}, 'Cobra $5,00 al entregar y da $3,80 de cambio'],
  ['bolívares', { bs_cash: 300 }, {}, 'Cobra Bs 300,00 al entregar y da Bs 5,88 de cambio'],
  ['the exact sum', { cash_usdt: 1.2 }, {}, 'Cobra $1,20 al entregar'],
  [
    'an old order in bolívares',
    { bs_cash: 300 },
    { total_bsv: null },
    'Cobra Bs 300,00 al entregar',
  ],
])('whoever takes cash knows the change: %s', (_, paid, fields, text) => {
  const order = { ...ORDER, ...fields, payment_method: { source: 'storefront', ...paid } } as Order
  expect(paymentsDue(order).map((due) => due.text)).toEqual([text])
})

test('two ways to pay, or change in Fires, leave no change to be reckoned', () => {
  const textsOf = (payment_method: object, change_fires?: number) =>
    paymentsDue({ ...ORDER, change_fires, payment_method } as Order).map(({ text }) => text)
  expect(textsOf({ cash_usdt: 5, fires: 20 })).toEqual(['Cobra $5,00 al entregar'])
  expect(textsOf({ cash_usdt: 5 }, 380)[0]).toBe('Cobra $5,00 al entregar')
})
