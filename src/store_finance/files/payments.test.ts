/*
 * Checks how a payment is written in one cell and how the payments of several orders are summed by
 * method.
 */
import { expect, test } from 'vitest'
import { collectedRows, paymentCell } from './payments'

const paid = (amounts: object) => ({ payment_method: { source: 'pos' as const, ...amounts } })

// A part of 0 is not named. The reference is trimmed, and is written once although it comes both
// directly and in `meta`.
test('a payment names each of its parts; one stored as a text has none', () => {
  expect(paymentCell(paid({ bs_pos: 365, cash_usdt: 10, fires: 0 }))).toBe(
    'Efectivo USD $10.00 + POS Bs 365.00',
  )
  expect(paymentCell({ payment_method: 'mercantil_red' })).toBe('-')
  const meta = { transfer_reference: ' 00112233 ' }
  expect(paymentCell(paid({ bs_transfer: 365, reference: '00112233', meta, cash_usdt: 1 }))).toBe(
    'Efectivo USD $1.00 + Transf. Bs 365.00 ref. 00112233',
  )
  // The same payment in the fields that the till uses.
  expect(paymentCell(paid({ bs: '365', bs_cash: '100', meta }))).toBe(
    'Efectivo Bs 100.00 + Transf. Bs 365.00 ref. 00112233',
  )
})

// The second payment lists fires before dollars, yet dollars come first in the result, so the
// order of fields within one payment does not count. 0.1 and 0.2 must read as 0,30.
test('each method is summed in its own currency, in the order of first use', () => {
  const orders = [{ bs_cash: 1200 }, { fires: 50, cash_usdt: 0.1 }, { cash_usdt: 0.2 }].map(paid)
  expect(collectedRows(orders)).toEqual([
    ['Efectivo (Bs)', 'Bs 1.200,00'],
    ['Efectivo (USD)', '$0,30 USD'],
    ['Fuegos', '50,00 Fuegos'],
  ])
})
