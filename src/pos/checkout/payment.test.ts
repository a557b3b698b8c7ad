/*
 * Checks the arithmetic of paying a sale: how typed amounts add up against its total, what is left
 * to pay, what change is due and what a QR payment costs in Fires. Most cases start from one
 * ten-dollar sale, of which only the five-dollar Pan accepts Fires, so at 100 Fires per dollar no
 * more than 500 count. Some also build the counter charge, so that the order agrees with the
 * figures.
 */
import { expect, test } from 'vitest'
import { lineOf } from '../sale/cart'
import { newSale, NO_PAYMENTS, type Sale } from '../sale/sale'
import { counterCharge } from './charge'
import { fillRemainingAmount, paymentOf, qrFiresTotal, qrRefusal } from './payment'

const rates = { bs: 245.1, fires: 100 }
const terms = { rates, allowsFires: true }
const saleOf = (payments: Partial<Sale['payments']>): Sale => ({
  ...newSale('POS-1'),
  cart: [
    lineOf({ id: 1, name: 'Pan', price_usdt: 5, accepts_fires: true }),
    lineOf({ id: 2, name: 'Malta', price_usdt: '5.00' }),
  ],
  payments: { ...NO_PAYMENTS, ...payments },
})

// A cent short still passes: 9.99 is enough. In the second row the comma reads as a point and -300
// counts as 0, leaving 9.98. The 1000 Fires are cut to the cap of 500, worth 5 dollars.
test.each([
  [{ cash_usdt: '9.99' }, true],
  [{ cash_usdt: '9,98', bs_transfer: '-300' }, false],
  [{ fires: '1000' }, false],
  [{ fires: '500', bs_pos: '1225.50' }, true],
])('ten dollars, half of them for Fires: %o is enough: %s', (payments, isComplete) => {
  expect(paymentOf(saleOf(payments), terms).isComplete).toBe(isComplete)
})

// The field being filled is left out of what is already paid. So 2000 in another bolívar field
// leaves 2451 - 2000 = 451, but 2000 in the same field is replaced by the whole 2451.
test.each([
  ['bs_transfer', { bs_cash: '2000' }, '451.00'],
  ['bs_transfer', { bs_transfer: '2000' }, '2451.00'],
  ['fires', {}, '500'],
  ['cash_usdt', { usdt_tron: '10' }, ''],
] as const)('%s fills what %o leaves: "%s"', (field, payments, text) => {
  expect(fillRemainingAmount(field, saleOf(payments), terms)).toBe(text)
})

test('the change is what was paid less the total, and travels in Fires as unrounded', () => {
  const sale = { ...saleOf({ bs_cash: '3000' }), selectedCustomer: { id: 'ana' } }
  const { change } = paymentOf(sale, terms)
  // Rounding the change to 2.24 dollars first would give 549.02.
  expect((change * rates.bs).toFixed(2)).toBe('549.00')
  const { order } = counterCharge('s', { ...sale, giveChangeInFires: true }, terms)
  const change_to_fires = { enabled: true, change_usdt: change, change_fires: change * rates.fires }
  expect(order).toMatchObject({ change_to_fires })
})

test('Fires that were not counted are not sent', () => {
  const { order } = counterCharge('s', saleOf({ fires: '200', cash_usdt: '10' }), {
    rates,
    allowsFires: false,
  })
  expect(order.payment_method.fires).toBe('')
})

test("a customer's discount comes off the goods, in every currency", () => {
  const sale: Sale = {
    ...saleOf({}),
    cart: [lineOf({ id: 1, name: 'Pan', price_usdt: 2.05, accepts_fires: true })],
    selectedCustomer: { id: 'ana', discount_percentage: '10' },
    delivery: { address: 'Calle 1', link: '', fee: 3 },
  }
  // 10% of 2,05 is 0,205, and a discount is whole cents: 0,21.
  expect(paymentOf(sale, terms)).toMatchObject({ total: 4.84, cap: 184 })
  // 205 Fires times 1.84 / 2.05; the delivery fee of 3 is not part of it.
  expect(qrFiresTotal(sale, rates)).toBe(184)
  expect(fillRemainingAmount('bs_transfer', sale, terms)).toBe((4.84 * 245.1).toFixed(2))
})

test('without its rate a currency neither counts nor is sent, whatever was typed before', () => {
  const sale = saleOf({ bs_transfer: '2451', fires: '500', cash_usdt: '4' })
  const unread = { rates: { bs: null, fires: null }, allowsFires: true }
  expect(paymentOf(sale, unread)).toMatchObject({ paid: 4, cap: 0, isComplete: false })
  expect(fillRemainingAmount('cash_usdt', sale, unread)).toBe('10.00')
  const { order } = counterCharge('s', sale, unread)
  expect(order.payment_method).toMatchObject({ bs: '', fires: '', cash_usdt: '4' })
  expect(order.currency_snapshot).toEqual({ bs: 38.5, fires: 10 })
})

test('by QR an option counts once, and every line must take Fires', () => {
  const modifiers = [
    { id: 'm', name: 'Queso', price_adjustment_usdt: 0.5, price_adjustment_fires: 50 },
  ]
  const totalAt = (price_fires: number | null) =>
    qrFiresTotal(
      {
        ...saleOf({}),
        cart: [
          lineOf(
            { id: 1, name: 'Pan', price_usdt: 5, price_fires, accepts_fires: true },
            { quantity: 2, modifiers },
          ),
        ],
      },
      rates,
    )
  // With its own price: (400 + 50) * 2. Without one, the 5.50 dollars already include the option:
  // 5.50 * 100 * 2.
  expect([totalAt(400), totalAt(null)]).toEqual([900, 1100])
  expect(qrRefusal(saleOf({}), rates)).toMatch(/100% con Fires/)
})
