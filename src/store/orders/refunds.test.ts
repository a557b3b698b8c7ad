/*
 * Checks the sentences that tell buyer and staff what money goes back once an order is undone. A
 * table of payments runs through `refundAdvice` and `refundDue` together, so the two texts can't
 * drift apart on a sum. Two further tests cover the void of a sale at the till and the notice
 * about returned Fires. All orders here are spread from one small base order, and the expected
 * strings are compared to the letter, with their punctuation.
 */
import { expect, test } from 'vitest'
import type { Order } from './orderRecords'
import { firesGivenBack, refundAdvice, refundDue, refundOnVoid } from './refunds'

/**
 * The two totals imply 245.10 Bs to the dollar, and the sums for change and overpayment below rest
 * on that. Unpaid is the default, so a row that doesn't say `paid` expects the staff's text to end
 * in "si te llegó su pago".
 */
const ORDER: Partial<Order> = { payment_status: 'unpaid', total_usdt: 1.2, total_bsv: '294.12' }

test.each<[object, string, string]>([
  [
    { payment_status: 'paid', payment_method: { fires: 910, usdt_tron: 3.81 } },
    'Si ya pagaste, pídele $3,81 a la tienda.',
    'Devuelve $3,81 a maria.',
  ],
  [
    { status: 'void', payment_status: 'paid', payment_method: { bs_transfer: 900, usdt_tron: 1 } },
    'Si ya pagaste y no lo contaron en otra factura, pídele Bs 900,00 y $1,00 a la tienda.',
    'Devuelve Bs 900,00 y $1,00 a maria si no lo contaste en otra factura.',
  ],
  [
    { payment_method: { cash_usdt: 0.5, bs_transfer: 49.02 } },
    'Si ya pagaste, pídele Bs 49,02 y $0,50 a la tienda.',
    'Devuelve Bs 49,02 y $0,50 a maria si te llegó su pago.',
  ],
  // A corrected order that was cancelled at the desk instead of voided.
  [
    { payment_status: 'paid', payment_method: { bs_transfer: 900 }, corrected_by: 7 },
    'Si ya pagaste y no lo contaron en otra factura, pídele Bs 900,00 a la tienda.',
    'Devuelve Bs 900,00 a maria si no lo contaste en otra factura.',
  ],
  // The buyer has named the same transfer for another booking.
  [
    { payment_method: { bs_transfer: 49.02 }, same_reference: [4] },
    'Si ya pagaste y no lo contaron en otra factura, pídele Bs 49,02 a la tienda.',
    'Devuelve Bs 49,02 a maria si te llegó su pago y no lo contaste en otra factura.',
  ],
  // An announced transfer may never have come.
  [
    { payment_method: { usdt_tron: 5 }, change_fires: 380 },
    'Si ya pagaste, pídele $5,00 a la tienda.',
    'Devuelve $5,00 a maria si te llegó su pago.',
  ],
  [
    {
      payment_status: 'paid',
      payment_method: { fires: 100, usdt_tron: 5 },
      change_fires: 480,
    },
    'Si ya pagaste, pídele $5,00, menos 380,00 🔥 de cambio, a la tienda.',
    'Devuelve $5,00, menos 380,00 🔥 de cambio, a maria.',
  ],
  // The till gives change at once, and takes it from the cash that it got.
  [
    { payment_status: 'paid', payment_method: { source: 'pos', bs_transfer: 400, bs_cash: 10 } },
    'Si ya pagaste, pídele Bs 400,00 a la tienda y devuélvele los Bs 105,88 de cambio.',
    'Devuelve Bs 400,00 a maria y recibe los Bs 105,88 de cambio.',
  ],
  [{ payment_status: 'paid', payment_method: { source: 'pos', cash_usdt: 5, fires: 100 } }, '', ''],
  // Cash that was paid to the store or the driver still has to go back; at the till it is returned at once.
  [
    { payment_status: 'paid', payment_method: { source: 'storefront', cash_usdt: 5 } },
    'Si ya pagaste, pídele $1,20 a la tienda.',
    'Devuelve $1,20 a maria.',
  ],
  [
    { delivery_photo_url: '/1.jpg', payment_method: { source: 'storefront', cash_usdt: 0.5 } },
    'Si ya pagaste, pídele $1,20 a la tienda.',
    'Devuelve $1,20 a maria si te llegó su pago.',
  ],
  [
    { payment_status: 'paid', payment_method: { source: 'storefront', bs_transfer: 318.63 } },
    'Si ya pagaste, pídele Bs 318,63 a la tienda. Resta los Bs 24,51 de más si ya te los devolvió.',
    'Devuelve Bs 318,63 a maria. Resta los Bs 24,51 de más si ya se los devolviste.',
  ],
])('money that must go back has a sum: %o', (fields, toBuyer, toStaff) => {
  // `fields` is spread last, so a row can replace the status, as the voided one does.
  const order = { ...ORDER, status: 'cancelled', ...fields } as Order
  expect([refundAdvice(order), refundDue(order, 'maria')]).toEqual([toBuyer, toStaff])
})

// 50 Bs pay about $0.20 of the $1.20, so the store keeps $1.00 of the $5 note. That cash is named
// although the sale is from the till, because `refundOnVoid` marks the order as still standing.
test('voiding a sale that was paid in two ways names both, less the change', () => {
  const payment_method = { source: 'pos', cash_usdt: 5, bs_transfer: 50 }
  const sale = { ...ORDER, payment_status: 'paid', payment_method } as Order
  expect(refundOnVoid(sale, 'maria')).toBe(
    'Devuelve Bs 50,00 y $1,00 a maria si no lo contaste en otra factura.',
  )
})

// 500 Fires paid less 380 given as change leaves 120. An order without Fires gives an empty text.
test('a buyer who paid in Fires reads that they are back, less the change', () => {
  const undone = (fields: object) => ({ ...ORDER, status: 'cancelled', ...fields }) as Order
  const paid = { payment_status: 'paid', payment_method: { fires: 500 }, change_fires: 380 }
  expect(firesGivenBack(undone(paid))).toMatch(/^Los 120,00 🔥 ya volvieron/)
  expect(firesGivenBack(undone({ payment_method: { cash_usdt: 5 } }))).toBe('')
})
