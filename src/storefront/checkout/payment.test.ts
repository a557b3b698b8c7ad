/*
 * Follows a payment through its rules: what the entered amounts are worth against the total, when
 * an inserted amount is dropped, when a transfer counts as begun, which methods a store leaves to
 * choose from, and which price changes the buyer is told. The rates are per dollar, so 40
 * bolívares or 10 Fires make one. Most cases sit right at a limit, where rounding would change the
 * outcome.
 */
import { expect, test } from 'vitest'
import { paymentMethodOptions } from '@/store/money/paymentMethods'
import { amountFor } from '@/store/money/tender'
import type { CartLine } from '@/store/orders/cartRecords'
import type { PaymentMethodId } from '@/store/records'
import type { Basket } from './basket'
import { EMPTY_PAYMENT } from './emptyPayment'
import {
  amountsAt,
  firesCap,
  isTransferring,
  lostTransfer,
  offeredLines,
  type PaymentData,
  paymentFigures,
  pricedIn,
  priceChanges,
  pricesOf,
} from './payment'

const rates = { bs: 40, fires: 10 }
/**
 * Gives each amount a line of its own, because an amount without a line counts as 0. The cap is 0
 * unless given, so Fires then pay nothing.
 */
const pay = (amounts: PaymentData['amounts'], total: number, cap = 0) =>
  paymentFigures(
    {
      lines: Object.keys(amounts).map((id, index) => ({
        id: index,
        method: id as PaymentMethodId,
      })),
      amounts,
    },
    { total, rates, cap },
  )

// A missing cent still completes the payment, two don't. In the mixed case 200 bolívares at 40 are
// 5 dollars, and 5 in cash make up the 10.
test.each<[PaymentData['amounts'], total: number, remaining: number, isComplete: boolean]>([
  [{ cash_usdt: '9.99' }, 10, 0.01, true],
  [{ cash_usdt: '9.98' }, 10, 0.02, false],
  // 2.02 - 0.01 is 2.0100000000000002.
  [{ cash_usdt: '2.01' }, 2.02, 0.01, true],
  [{ bs_transfer: '200', cash_usdt: '5' }, 10, 0, true],
  [{ cash_usdt: '' }, 10, 10, false],
])('%j pays %d dollars but for %d', (amounts, total, remaining, isComplete) => {
  expect(pay(amounts, total)).toMatchObject({ remaining, isComplete })
})

test('Fires pay no more than their products cost, and what is too much is change', () => {
  // The cap cuts 800 Fires to 500, which at 10 per dollar pay 50 of the 60.
  expect(pay({ fires: '800' }, 60, 500)).toMatchObject({ paid: 50, remaining: 10 })
  expect(pay({ fires: '800' }, 60)).toMatchObject({ paid: 0 })
  expect(pay({ cash_usdt: '12' }, 10)).toMatchObject({ paid: 12, remaining: 0, change: 2 })
})

test('an amount only counts while its method is in use', () => {
  // The 10 in cash stays typed but has no line, so it comes out as 0.
  const amounts = { cash_usdt: '10', usdt_tron: '5' }
  const lines = [{ id: 1, method: 'usdt_tron' as const }]
  const figures = paymentFigures({ lines, amounts }, { total: 10, rates, cap: 0 })
  expect(figures).toMatchObject({ paid: 5, amounts: { cash_usdt: 0, usdt_tron: 5 } })
})

test('an inserted total goes once the order costs less, so that nobody transfers too much', () => {
  // The inserted 13.85 dollars at 40 are the 554 bolívares. The cash has no inserted total, which
  // marks it as typed by the buyer.
  const data: PaymentData = {
    ...EMPTY_PAYMENT,
    amounts: { bs_transfer: '554', cash_usdt: '1' },
    inserted: { bs_transfer: 13.85 },
  }
  // A quote of 'none' counts as priced, so 12 against 13.85 drops the transfer. At exactly 13.85
  // it stays, since only a lower total outgrows it.
  const cheaper = { total: 12, quote: { state: 'none' } } as const
  expect(amountsAt(cheaper, data)).toEqual({ cash_usdt: '1' })
  expect(amountsAt({ ...cheaper, total: 13.85 }, data)).toEqual(data.amounts)
  // After a reload the delivery's price is still being asked for.
  expect(amountsAt({ ...cheaper, quote: { state: 'asking' } }, data)).toEqual(data.amounts)
  // An amount that was sent already stays, and so does one that was typed.
  expect(amountsAt(cheaper, { ...data, transferReference: '004512' })).toEqual(data.amounts)
  expect(amountsAt(cheaper, { ...data, inserted: {} })).toEqual(data.amounts)
  // The same if the total was also inserted for cash.
  const both = { ...data, amounts: { bs_transfer: '554', cash_usdt: '13.85' } }
  // A reference protects only its own method: the transfer stays, while the inserted cash still
  // goes.
  const inserted = { bs_transfer: 13.85, cash_usdt: 13.85 }
  expect(amountsAt(cheaper, { ...both, inserted })).toEqual({})
  expect(amountsAt(cheaper, { ...both, inserted, transferReference: '004512' })).toEqual({
    bs_transfer: '554',
  })
})

const line = (price_usdt: number, accepts_fires: boolean) =>
  ({
    product: { id: '1', name: '', price_usdt, accepts_fires },
    quantity: 1,
    modifiers: [],
  }) as unknown as CartLine

test('a transfer begins with its amount or its copied account, and ends with another method', () => {
  // No store is given, so the methods of all currencies are considered.
  const isBegun = (entered: Partial<PaymentData>) =>
    isTransferring({ ...EMPTY_PAYMENT, ...entered }, undefined)
  expect(isBegun({})).toBe(false)
  expect(isBegun({ amounts: { bs_transfer: '554' } })).toBe(true)
  expect(isBegun({ copied: 'bs_transfer' })).toBe(true)
  // The copied account no longer counts here, because no line uses its method.
  expect(isBegun({ copied: 'bs_transfer', lines: [{ id: 1, method: 'cash_usdt' }] })).toBe(false)
})

test('the cap counts the products that are sold for Fires, in whole ones', () => {
  // The two products for Fires cost 2.50 together, which makes 25, and the one for 9 is left out.
  // Below, 0.35 makes 3.5 Fires, and the half is dropped.
  expect(firesCap([line(1.25, true), line(1.25, true), line(9, false)], rates)).toBe(25)
  expect(firesCap([line(0.35, true)], rates)).toBe(3)
  // 0.29 × 100 is 28.999999999999996.
  expect(firesCap([line(0.29, true)], { bs: 40, fires: 100 })).toBe(29)
})

test('a method pays the rest in its own currency', () => {
  // Fires are cut to whole ones, then to the cap: 1.19 gives 11.9 and so 11, while 9 would take 90
  // and stops at 12. With nothing left to pay the field stays empty rather than showing a zero.
  const limits = { rates, cap: 12 }
  expect(amountFor({ currency: 'ves' }, 2.02, limits)).toBe('80.80')
  expect(amountFor({ currency: 'usdt' }, 0, limits)).toBe('')
  expect(amountFor({ currency: 'fires' }, 1.19, limits)).toBe('11')
  expect(amountFor({ currency: 'fires' }, 9, limits)).toBe('12')
})

test('a store offers what it shows and has not switched off, in its own words', () => {
  // A blank label falls back to the built-in one. Switching a method off removes it although its
  // currency is shown.
  const settings = {
    payment_methods: {
      cash_usdt: { label: '  ', instructions: ' Billetes sanos ' },
      usdt_tron: { enabled: false },
      fires: { label: 'Fueguitos' },
    },
  }
  expect(paymentMethodOptions(settings, ['usdt', 'fires'])).toMatchObject([
    { id: 'cash_usdt', label: 'Efectivo (USD)', instructions: 'Billetes sanos' },
    { id: 'fires', label: 'Fueguitos', instructions: '' },
  ])
})

test('lines whose method the store does not offer take the free ones', () => {
  const methods = paymentMethodOptions({}, ['usdt'])
  const lines = (['bs_transfer', 'cash_usdt', 'fires'] as const).map((method, id) => ({
    id,
    method,
  }))
  // The cash line keeps its method although it comes second, because offered methods are marked as
  // taken before any is handed out. The first line therefore gets usdt_tron, and the third finds
  // none free and is dropped.
  expect(offeredLines(lines, methods)).toEqual([
    { id: 0, method: 'usdt_tron' },
    { id: 1, method: 'cash_usdt' },
  ])
  expect(offeredLines(lines, [])).toEqual([])
  // Only money that may have been sent already counts.
  expect(lostTransfer({ lines, amounts: { fires: '80' } }, methods)).toBeUndefined()
  expect(lostTransfer({ lines, amounts: { bs_transfer: '245' } }, methods)).toMatchObject({
    id: 'bs_transfer',
  })
})

test('a buyer who has transferred reads that the delivery costs more, unless they chose another place', () => {
  const to = (words: string, fee: number | null) =>
    pricedIn({ items: [], place: { words }, quote: { fee } } as unknown as Basket)
  // The place is part of the delivery's key, so Petare finds no earlier price to compare with. A
  // fee of null adds no delivery line at all.
  const prices = pricesOf(to('Plaza Altamira', 2))
  const change = { name: 'Delivery', from: 2, to: 13.24 }
  expect(priceChanges(to('Plaza Altamira', 13.24), prices)).toEqual([change])
  expect(priceChanges(to('Petare', 13.24), prices)).toEqual([])
  expect(priceChanges(to('Plaza Altamira', null), prices)).toEqual([])
})
