import { expect, test } from 'vitest'
import type { Order, OrderPayment } from './orderRecords'
import {
  cashFromDriver,
  leftToPay,
  owedOnReceipt,
  paidOf,
  paymentsDue,
  refundAdvice,
  refundDue,
  refundOnVoid,
} from './paymentsDue'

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

test('also of a delivery beside goods that were bought with Fires; change in Fires is no cash', () => {
  const firstOf = (payment_method: object, fields?: Partial<Order>) =>
    paymentsDue({ ...ORDER, ...fields, payment_method } as Order)[0]!.text
  const rates = { bs: 245.1, fires: 100 }
  const withFires = { cash_usdt: 5, fires: 20 }
  expect(firstOf(withFires, { rates })).toBe('Cobra $5,00 al entregar y da $4,00 de cambio')
  expect(firstOf(withFires), 'without its rates').toBe('Cobra $5,00 al entregar')
  expect(firstOf({ cash_usdt: 5 }, { rates, change_fires: 380 })).toBe('Cobra $5,00 al entregar')
})

test('what was sent beyond the total is given back, also once its transfer was seen', () => {
  const rates = { bs: 245.1, fires: 100 }
  const payment_method = { source: 'storefront', bs_transfer: 318.63 }
  const order = { ...ORDER, rates, payment_method } as Order
  const back = { text: 'Devuelve Bs 24,51: pagó de más' }
  expect(paymentsDue(order)).toMatchObject([{ text: 'Revisa el pago de Bs 318,63' }, back])
  const accepted: Order = { ...order, status: 'confirmed', payment_status: 'paid' }
  expect(paymentsDue(accepted)).toMatchObject([back])
  expect(paymentsDue({ ...accepted, status: 'completed' })).toEqual([])
})

test('a sale by QR is not taken for paid, as all else that the till sends to the kitchen', () => {
  const order = { ...ORDER, payment_method: { source: 'pos_qr', fires: 0 } } as Order
  expect(paymentsDue(order)).toMatchObject([{ text: 'Espera el pago por QR' }])
  expect(paymentsDue({ ...order, payment_status: 'paid' })).toEqual([])
})

test.each([
  ['without the change given', { cash_usdt: 5 }, {}, '$1,20'],
  ['in both currencies', { cash_usdt: 1, bs_cash: 49.02 }, {}, '$1,00 y Bs 49,02'],
  ['whose change comes in Fires', { cash_usdt: 5 }, { change_fires: 380 }, '$5,00'],
  ['ticked off before it was counted', { cash_usdt: 1.2 }, { status: 'completed' }, '$1,20'],
  ['paid by card and transfer', { bs_pos: 200, bs_transfer: 94.12 }, {}, ''],
  ['counted already', { cash_usdt: 1.2 }, { payment_status: 'paid' }, ''],
])('a driver brings the cash of an order %s', (_, payment_method, fields, sum) => {
  expect(cashFromDriver({ ...ORDER, payment_method, ...fields } as Order)).toBe(sum)
})

test.each([
  ['that is announced', { bs_transfer: 122.55, cash_usdt: 0.7 }, 'pending', 1.2],
  ['whose transfer was seen', { bs_transfer: 122.55, cash_usdt: 0.7 }, 'confirmed', 0.7],
  ['with a part that was entered', { cash_usdt: 0.5 }, 'confirmed', 0.7],
  ['handed over on credit', {}, 'completed', 1.2],
  ['whose driver has its cash', { cash_usdt: 5 }, 'completed', 1.2],
])('what is unpaid leaves out what has come, for an order %s', (_, paid, status, left) => {
  const order = { ...ORDER, status, payment_method: { source: 'storefront', ...paid } } as Order
  expect(leftToPay(order)).toBeCloseTo(left)
})

test.each([
  ['paid', { cash_usdt: 5 }, { payment_status: 'paid' }, 1.2],
  [
    'paid with Fires, which go back',
    { fires: 70, cash_usdt: 0.5 },
    { payment_status: 'paid' },
    0.5,
  ],
  ['paid by QR', { source: 'pos_qr', fires: 110 }, { payment_status: 'paid' }, 0],
  ['of which a part has come', { cash_usdt: 0.5 }, {}, 0.5],
  ['of which nothing has come', { cash_usdt: 5 }, {}, 0],
])('who corrects an order reads what counts again, of one %s', (_, paid, fields, sum) => {
  const payment_method = { source: 'storefront', ...paid }
  const rates = { bs: 245.1, fires: 100 }
  expect(paidOf({ ...ORDER, rates, ...fields, payment_method } as Order)).toBeCloseTo(sum)
})

test('whoever pays in parts reads what is left to pay on receipt', () => {
  const payment_method: OrderPayment = {
    source: 'storefront',
    bs_transfer: 122.55,
    cash_usdt: 0.5,
    bs_pos: 49.02,
  }
  expect(owedOnReceipt({ ...ORDER, payment_method })).toBe('$0,50 y Bs 49,02')
  expect(owedOnReceipt({ ...ORDER, payment_method, payment_status: 'paid' })).toBe('')
  const entered: OrderPayment = { source: 'seller', cash_usdt: 0.5, bs_transfer: 49.02 }
  const order = { ...ORDER, payment_method: entered } as Order
  expect([owedOnReceipt(order), cashFromDriver(order)]).toEqual(['$0,50', '$0,50'])
  expect(paymentsDue(order).map(({ text }) => text)).toEqual(['Cobra $0,50 al entregar'])
  const [first] = paymentsDue({ ...order, corrected_by: 7 })
  expect(first!.text, 'nor may it be paid twice').toContain('Ya se cobró la #7')
})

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
  // Cancelled at the desk, where voiding it lies in a menu.
  [
    { payment_status: 'paid', payment_method: { bs_transfer: 900 }, corrected_by: 7 },
    'Si ya pagaste y no lo contaron en otra factura, pídele Bs 900,00 a la tienda.',
    'Devuelve Bs 900,00 a maria si no lo contaste en otra factura.',
  ],
  // What its buyer says was transferred may never have come.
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
  // The till hands its change out at once; what came in cash covers that first.
  [
    { payment_status: 'paid', payment_method: { source: 'pos', bs_transfer: 400, bs_cash: 10 } },
    'Si ya pagaste, pídele Bs 400,00 a la tienda y devuélvele los Bs 105,88 de cambio.',
    'Devuelve Bs 400,00 a maria y recibe los Bs 105,88 de cambio.',
  ],
  [{ payment_status: 'paid', payment_method: { source: 'pos', cash_usdt: 5, fires: 100 } }, '', ''],
  // Whoever left cash at the store, or gave it to the driver, stands at no till.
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
  const order = { ...ORDER, status: 'cancelled', ...fields } as Order
  expect([refundAdvice(order), refundDue(order, 'maria')]).toEqual([toBuyer, toStaff])
})

test('who voids a sale that was paid in two ways reads both, less the change', () => {
  const payment_method = { source: 'pos', cash_usdt: 5, bs_transfer: 50 }
  const sale = { ...ORDER, payment_status: 'paid', payment_method } as Order
  expect(refundOnVoid(sale, 'maria')).toBe(
    'Devuelve Bs 50,00 y $1,00 a maria si no lo contaste en otra factura.',
  )
})
