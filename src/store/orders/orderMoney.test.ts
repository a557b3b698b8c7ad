/*
 * Merges payments and order fields from tables of cases over one unpaid base order of 1.2 dollars
 * and checks the sums made from them. The first table covers how `moneyOf` splits the amounts into
 * announced, received and returned. The other three check figures derived from that split, so a
 * change to its rules can break them too.
 */
import { expect, test } from 'vitest'
import { leftToPay, type Money, moneyOf, paidOf, restOf } from './orderMoney'
import type { Order } from './orderRecords'

/**
 * The totals stand at 294.12 / 1.2 = 245.1 Bs per dollar, the rate in `FIRES` too, so 122.55 Bs
 * make 0.5 dollars. Changing one total alone shifts the expected amounts.
 */
const ORDER: Partial<Order> = {
  status: 'pending',
  payment_status: 'unpaid',
  total_usdt: 1.2,
  total_bsv: '294.12',
}
const PAID = { payment_status: 'paid', status: 'completed' }
const FIRES = { rates: { bs: 245.1, fires: 100 } }

test.each<[string, object, object, { announced?: object; received?: object; returned?: object }]>([
  [
    'a web order before it is accepted',
    { bs_transfer: 122.55, cash_usdt: 0.7 },
    {},
    { announced: { bs_transfer: 122.55, cash_usdt: 0.7 } },
  ],
  [
    'the same once its transfer was seen',
    { bs_transfer: 122.55, cash_usdt: 0.7 },
    { status: 'confirmed' },
    { announced: { cash_usdt: 0.7 }, received: { bs_transfer: 122.55 } },
  ],
  [
    'one whose transfer is still to be looked up, beside cash that came',
    { bs_transfer: 122.55, cash_usdt: 0.3, meta: { transfer_reference: '00112233' } },
    {},
    { announced: { bs_transfer: 122.55 }, received: { cash_usdt: 0.3 } },
  ],
  [
    'a delivery completed before its driver brings the cash',
    { cash_usdt: 5 },
    { type: 'delivery', status: 'completed' },
    { announced: { cash_usdt: 5 }, returned: { cash_usdt: 3.8 } },
  ],
  [
    'a sale at the till, whose change is more than its dollars',
    { source: 'pos', cash_usdt: 1, bs_transfer: 300 },
    PAID,
    { received: { cash_usdt: 1, bs_transfer: 300 }, returned: { cash_usdt: 1, bs_cash: 5.88 } },
  ],
  [
    'the same as it was typed, partly in cash',
    { source: 'pos', bs: '194.12', bs_cash: '100', bs_pos: '' },
    PAID,
    { received: { bs_cash: 100, bs_transfer: 194.12 } },
  ],
  ["a field seller's client", { source: 'seller' }, {}, {}],
  [
    'the same with a part paid',
    { source: 'seller', cash_usdt: 0.5 },
    {},
    { received: { cash_usdt: 0.5 } },
  ],
  [
    'a correction that costs more than was paid before',
    { source: 'pos', cash_usdt: 0.8 },
    { type: 'delivery', status: 'confirmed' },
    { received: { cash_usdt: 0.8 } },
  ],
  [
    'one partly in Fires',
    { fires: 70, cash_usdt: 0.5 },
    FIRES,
    { announced: { cash_usdt: 0.5 }, received: { fires: 70 } },
  ],
  [
    'one whose change comes in Fires',
    { cash_usdt: 5 },
    { ...FIRES, change_fires: 380 },
    { announced: { cash_usdt: 5 }, returned: { fires: 380 } },
  ],
  [
    'a sale by QR, which costs what its goods do in Fires',
    { source: 'pos_qr', fires: 150 },
    { ...PAID, ...FIRES },
    { received: { fires: 150 } },
  ],
  [
    'an old order, which only has the sum of its bolívares',
    { bs: 294.12 },
    {},
    { announced: { bs_transfer: 294.12 } },
  ],
  ['one paid outside', {}, { payment_method: 'mercantil_red' }, {}],
])('what has become of the money: %s', (_, paid, fields, expected) => {
  // The spreads come last so that a case can replace the source here, and below even the whole
  // payment by a bare text.
  const payment_method = { source: 'storefront', ...paid }
  const money = moneyOf({ ...ORDER, payment_method, ...fields } as Order)
  const amounts = (list: Money[]) =>
    Object.fromEntries(list.map(({ way, amount }) => [way.id, Number(amount.toFixed(2))]))
  // The empty defaults make a case fail on money that it doesn't name.
  expect({
    announced: amounts(money.announced),
    received: amounts(money.received),
    returned: amounts(money.returned),
  }).toEqual({ announced: {}, received: {}, returned: {}, ...expected })
})

// Announced money counts like received money. 291.7 Bs are worth 1.19 dollars, and the one missing
// cent is dropped. Without a rate the worth is infinite, so nothing is left.
test.each([
  ['is announced, whatever it is worth by now', { cash_usdt: 5 }, {}, 0],
  ['came in parts', { cash_usdt: 0.5 }, {}, 0.7],
  ['was entered by mistake and taken out again', {}, {}, 1.2],
  ['lacks a cent that the currencies lost', { bs_transfer: 291.7 }, {}, 0],
  ['is paid, though its price has risen', { cash_usdt: 1 }, PAID, 0],
  ['has no known rate', { bs_transfer: 100 }, { total_bsv: null }, 0],
])('what is left to pay when the money %s', (_, paid, fields, rest) => {
  const payment_method = { source: 'storefront', ...paid }
  expect(restOf({ ...ORDER, payment_method, ...fields } as Order)).toBe(rest)
})

// Here only received money counts: a transfer that was seen takes off 0.5 and leaves 0.7, while
// the driver's cash takes off nothing yet.
test.each([
  ['that is announced', { bs_transfer: 122.55, cash_usdt: 0.7 }, 'pending', 1.2],
  ['whose transfer was seen', { bs_transfer: 122.55, cash_usdt: 0.7 }, 'confirmed', 0.7],
  ['with a part that was entered', { cash_usdt: 0.5 }, 'confirmed', 0.7],
  ['handed over on credit', {}, 'completed', 1.2],
  ['whose driver has its cash', { cash_usdt: 5 }, 'completed', 1.2],
])('what an order %s still brings its store', (_, paid, status, left) => {
  const order = { ...ORDER, status, payment_method: { source: 'storefront', ...paid } } as Order
  expect(leftToPay(order)).toBeCloseTo(left)
})

// What was received is capped at the total, so 5 in cash counts as 1.2; then Fires are taken off:
// 1.2 - 70 / 100 = 0.5.
test.each([
  ['paid', { cash_usdt: 5 }, { payment_status: 'paid' }, 1.2],
  [
    'paid with Fires, which go back',
    { fires: 70, cash_usdt: 0.5 },
    { payment_status: 'paid' },
    0.5,
  ],
  ['paid by QR', { source: 'pos_qr', fires: 110 }, { payment_status: 'paid' }, 0],
  ['paid, whose price rose meanwhile', { cash_usdt: 1 }, { payment_status: 'paid' }, 1],
  ['of which a part has come', { cash_usdt: 0.5 }, {}, 0.5],
  ['of which nothing has come', { cash_usdt: 5 }, {}, 0],
])('what counts for the sale that corrects an order %s', (_, paid, fields, sum) => {
  const payment_method = { source: 'storefront', ...paid }
  const rates = { bs: 245.1, fires: 100 }
  expect(paidOf({ ...ORDER, rates, ...fields, payment_method } as Order)).toBeCloseTo(sum)
})
