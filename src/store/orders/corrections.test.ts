/*
 * Checks that a sale which corrects an invoice keeps the terms of that invoice. `soldTermsOf`
 * reads them, `termsWith` lays them over today's, and `stillOwed` tells how much of the new total
 * may wait. Rate, discount and fee differ between the two fixtures, so each result shows which
 * side won.
 */
import { expect, test } from 'vitest'
import { soldTermsOf, stillOwed, termsWith } from './corrections'
import type { Invoice } from './orderRecords'

/**
 * 2400 bolívares for 10 dollars give the rate of 240 expected below.
 */
const INVOICE: Invoice = {
  id: 'i',
  type: 'delivery',
  status: 'confirmed',
  payment_status: 'paid',
  payment_method: { source: 'pos', bs_pos: 2400, bs: 2400 },
  total_usdt: 10,
  total_bsv: 2400,
  customer_id: 'ana',
  discount_percentage: 10,
  delivery_info: { address: 'Calle Sucre' },
  delivery_fee_usdt: 2,
}
const TODAY = {
  bs: 245.1,
  customer_id: 'ana',
  discount_percentage: 5,
  address: 'Calle Sucre',
  fee: 3,
}

// The lower fee wins: min(2, 3) is 2, min(2, 1) is 1. Two missing buyers don't count as the same
// one.
test.each([
  ['the same buyer and place', {}, {}, { bs: 240, discount_percentage: 10, fee: 2 }],
  ['a fee that has fallen since', {}, { fee: 1 }, { fee: 1 }],
  ['another place', {}, { address: 'Chacao' }, { fee: 3 }],
  ['another buyer', {}, { customer_id: 'luis' }, { discount_percentage: 5 }],
  ['no buyer named', { customer_id: null }, { customer_id: null }, { discount_percentage: 5 }],
  [
    'an invoice that lacks its discount',
    { discount_percentage: undefined },
    {},
    { discount_percentage: 5 },
  ],
  ['an unpaid invoice', { payment_status: 'unpaid', payment_method: null }, {}, { bs: 245.1 }],
] as const)('a correction keeps the terms of its invoice: %s', (_, fields, today, terms) => {
  const before = soldTermsOf({ ...INVOICE, ...fields })
  expect(termsWith(before, { ...TODAY, ...today })).toMatchObject(terms)
})

test('the terms hold only what was asked for', () => {
  expect(termsWith(null, { fee: 3 })).toEqual({ fee: 3 })
  expect(termsWith(soldTermsOf(INVOICE), { bs: null })).toEqual({ bs: 240 })
})

test('nothing may stay owed while a transfer is still to be looked up', () => {
  const payment_method = {
    source: 'storefront',
    bs_transfer: 1200,
    meta: { transfer_reference: '998877' },
  }
  // A pickup, since a delivery owes nothing later. At 240 the transfer covers 5 of the 10 dollars.
  const order = { ...INVOICE, payment_status: 'unpaid', type: 'pickup', payment_method } as Invoice
  const owedAt = (status: Invoice['status']) => soldTermsOf({ ...order, status }).owed
  expect(owedAt('pending')).toBe(0)
  expect(owedAt('confirmed')).toBe(5)
})

test.each([
  ['all that was owed', 8, 5],
  ['less, as something is given back', 6, 3],
  ['nothing, where a cent more would be owed', 8.01, 0],
  ['nothing, where that was paid before', 3, 0],
])('a correction may leave to pay later %s', (_, total, later) => {
  // With 3 paid, 8 leaves exactly the 5 owed; 8.01 leaves 501 cents against 500, so all is due
  // now.
  expect(stillOwed({ ...soldTermsOf(INVOICE), owed: 5, paid: 3 }, total)).toBe(later)
})
