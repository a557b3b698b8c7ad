/*
 * Checks the Spanish texts about an order's money that staff, drivers and buyers read. Each case
 * spreads a few fields over one unpaid order, then passes it to paymentsDue for the instructions,
 * or to cashFromDriver and owedOnReceipt for the plain sums that come with the goods. The amounts
 * fit together at 245.1 bolívares and 100 Fires to the dollar, so changing one means working out
 * the others again.
 */
import { expect, test } from 'vitest'
import type { Order, OrderPayment } from './orderRecords'
import { cashFromDriver, owedOnReceipt, paymentsDue } from './paymentsDue'

/**
 * The two totals are the same price: 1.2 × 245.1 = 294.12. With change_fires at 0 the order says
 * that no change goes back in Fires, so texts about change carry no proviso.
 */
const ORDER: Partial<Order> = {
  status: 'pending',
  payment_status: 'unpaid',
  total_usdt: 1.2,
  total_bsv: '294.12',
  change_fires: 0,
}

// Change is the cash less the total in the same currency: 5 − 1.20 = 3.80 dollars, 300 − 294.12 =
// 5.88 bolívares. Without total_bsv the second can't be worked out, so the text names none.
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
  [
    'change that the buyer may have asked for in Fires',
    { cash_usdt: 5 },
    { change_fires: undefined },
    'Cobra $5,00 al entregar y da $3,80 de cambio, si no lo pidió en Fuegos',
  ],
  [
    'change for a guest, who has no Fires',
    { cash_usdt: 5 },
    { change_fires: undefined, customer_id: null },
    'Cobra $5,00 al entregar y da $3,80 de cambio',
  ],
])('cash to collect names its change: %s', (_, paid, fields, text) => {
  // The source matters: only a storefront order with change_fires unset gets the proviso about
  // Fires, and a customer_id of null, unlike a missing one, marks a guest and drops it.
  const order = { ...ORDER, ...fields, payment_method: { source: 'storefront', ...paid } } as Order
  expect(paymentsDue(order).map((due) => due.text)).toEqual([text])
})

test('change counts what was paid in Fires, and leaves out what goes back in Fires', () => {
  const firstOf = (payment_method: object, fields?: Partial<Order>) =>
    paymentsDue({ ...ORDER, ...fields, payment_method } as Order)[0]!.text
  const rates = { bs: 245.1, fires: 100 }
  const withFires = { cash_usdt: 5, fires: 20 }
  // The 20 Fires cover $0.20, which leaves $1.00 to take from the $5 in cash, hence $4.00 back.
  expect(firstOf(withFires, { rates })).toBe('Cobra $5,00 al entregar y da $4,00 de cambio')
  expect(firstOf(withFires), 'without its rates').toBe('Cobra $5,00 al entregar')
  // 380 Fires are the whole $3.80, so no cash goes back. Only the first text is read here; a
  // further one about the Fires would go unnoticed.
  expect(firstOf({ cash_usdt: 5 }, { rates, change_fires: 380 })).toBe('Cobra $5,00 al entregar')
})

test('what was paid too much is given back, even after the transfer was seen', () => {
  const rates = { bs: 245.1, fires: 100 }
  const payment_method = { source: 'storefront', bs_transfer: 318.63 }
  const order = { ...ORDER, rates, payment_method } as Order
  // 318.63 − 294.12 = 24.51 bolívares too much.
  const back = { text: 'Devuelve Bs 24,51: pagó de más' }
  expect(paymentsDue(order)).toMatchObject([{ text: 'Revisa el pago de Bs 318,63' }, back])
  const accepted: Order = { ...order, status: 'confirmed', payment_status: 'paid' }
  expect(paymentsDue(accepted)).toMatchObject([back])
  // Completing the order ends the reminder to give money back.
  expect(paymentsDue({ ...accepted, status: 'completed' })).toEqual([])
})

test('an order paid in cash still names its transfer to look up', () => {
  const meta = { transfer_reference: '00112233' }
  // Half the price comes each way: 147.06 / 245.1 = 0.60 dollars, beside 0.60 in cash.
  const payment_method = { source: 'storefront', bs_transfer: 147.06, cash_usdt: 0.6, meta }
  const order = { ...ORDER, payment_method, payment_status: 'paid' } as Order
  const text = 'Revisa el pago de Bs 147,06, ref. 00112233'
  expect(paymentsDue(order)).toEqual([{ comesWith: 'acceptance', text }])
  // The look-up belongs to the acceptance, so a confirmed order no longer asks for it, and neither
  // does a sale from the till.
  expect(paymentsDue({ ...order, status: 'confirmed' })).toEqual([])
  const atTheTill = { ...payment_method, source: 'pos' } as Order['payment_method']
  expect(paymentsDue({ ...order, payment_method: atTheTill })).toEqual([])
})

test('a sale by QR says that it awaits its payment, as other orders from the till are paid', () => {
  const order = { ...ORDER, payment_method: { source: 'pos_qr', fires: 0 } } as Order
  expect(paymentsDue(order)).toMatchObject([{ text: 'Espera el pago por QR' }])
  expect(paymentsDue({ ...order, payment_status: 'paid' })).toEqual([])
})

// Only cash counts, less its change: 5 − 3.80 = 1.20. Change in Fires leaves the driver with the
// full $5, and card or transfer adds nothing. A completed order still counts while it is unpaid.
test.each([
  ['without the change given', { cash_usdt: 5 }, {}, '$1,20'],
  ['in both currencies', { cash_usdt: 1, bs_cash: 49.02 }, {}, '$1,00 y Bs 49,02'],
  ['whose change comes in Fires', { cash_usdt: 5 }, { change_fires: 380 }, '$5,00'],
  ['completed before it was counted', { cash_usdt: 1.2 }, { status: 'completed' }, '$1,20'],
  ['paid by card and transfer', { bs_pos: 200, bs_transfer: 94.12 }, {}, ''],
  ['counted already', { cash_usdt: 1.2 }, { payment_status: 'paid' }, ''],
])('a driver brings the cash of an order %s', (_, payment_method, fields, sum) => {
  expect(cashFromDriver({ ...ORDER, payment_method, ...fields } as Order)).toBe(sum)
})

test('a buyer who pays in parts reads the rest that is due on receipt', () => {
  const payment_method: OrderPayment = {
    source: 'storefront',
    bs_transfer: 122.55,
    cash_usdt: 0.5,
    bs_pos: 49.02,
  }
  // The transfer of 122.55 covers $0.50 and is left out; the cash and the 49.02 by card make up
  // the other $0.70.
  expect(owedOnReceipt({ ...ORDER, payment_method })).toBe('$0,50 y Bs 49,02')
  expect(owedOnReceipt({ ...ORDER, payment_method, payment_status: 'paid' })).toBe('')
  const entered: OrderPayment = { source: 'storefront', cash_usdt: 0.5, bs_transfer: 49.02 }
  const order = { ...ORDER, payment_method: entered } as Order
  // Together the parts make $0.70 of $1.20. An open rest is returned before the single methods are
  // looked at, so both functions give the same sum.
  expect([owedOnReceipt(order), cashFromDriver(order)]).toEqual(['$0,50', '$0,50'])
  expect(paymentsDue(order).map(({ text }) => text)).toEqual(['Cobra $0,50 al entregar'])
  const [first] = paymentsDue({ ...order, corrected_by: 7 })
  expect(first!.text, 'nor may it be paid twice').toContain('Ya se facturó la #7')
})

test("a field seller's client isn't asked to pay on receipt: no step would count it", () => {
  const owing = (paid: object) =>
    ({ ...ORDER, payment_method: { source: 'seller', ...paid } }) as Order
  const part = owing({ cash_usdt: 0.5, bs_transfer: 49.02 })
  expect(paymentsDue(part)).toEqual([{ comesWith: null, text: 'Debe $0,50' }])
  expect(owedOnReceipt(part)).toBe('')
  expect(paymentsDue(owing({})).map(({ text }) => text)).toEqual(['Debe $1,20'])
})
