/*
 * Checks what a sale on the counter keeps and what it loses as its cart, customer or table
 * changes. Most tests put a sale through a real counter or one of the pure functions around it,
 * and compare the whole result or the fields that matter. They share one loaf, one set of entered
 * amounts and one customer, none of which a test alters. The last ones cover the delivery of a
 * corrected order and the word for sold-out goods.
 */
import { expect, test } from 'vitest'
import { extractCoordsFromText } from '@/core/places/typedPlace'
import { soldOutWord } from '@/store/stock/stock'
import { deliveryDue } from '../invoices/correctInvoice'
import { UNREAD_ACCOUNT } from './account'
import { type Cart, lineOf } from './cart'
import { keptSale } from './keptSale'
import { createCounter, isNextOrder, newSale, NO_PAYMENTS, type Sale, soldTo } from './sale'
import { withoutSold } from './useDrafts'

/**
 * `lineOf` fills in a quantity of 1, so a sale of this loaf with the delivery fee of 3 below
 * totals 5.
 */
const bread = lineOf({ id: 'pan', name: 'Pan', price_usdt: 2 })
/**
 * `inserted` names only the transfer, so the 5 in cash counts as typed by hand.
 */
const entered = {
  payments: { ...NO_PAYMENTS, bs_transfer: '490.20', cash_usdt: '5' },
  inserted: ['bs_transfer'] as const,
  transferReference: '0042',
  giveChangeInFires: true,
  delivery: { address: 'Calle 1', link: '', fee: 3 },
}
const ana = soldTo({ id: 'ana', full_name: 'Ana' })

/**
 * The order of the two changes matters, because a new total empties inserted amounts. Cart and fee
 * first raise the total from 0 to 5; the amounts then arrive at an unchanged 5. In a single
 * change, the 490.20 would be lost at once.
 */
function counterWith(cart: Cart) {
  const counter = createCounter(newSale('Mesa 1'))
  counter.change({ cart, delivery: entered.delivery })
  counter.change({ ...entered, ...ana })
  return counter
}

test('what was typed to pay a cart goes with its last line; its customer stays', () => {
  const counter = counterWith([bread])
  const { saleKey } = counter.sale()
  counter.change({ cart: [] })
  const now = counter.sale()
  // The new key is random, so the expected sale borrows it.
  expect(now).toEqual({ ...newSale('Mesa 1'), ...ana, saleKey: now.saleKey })
  // A new key, so that an unanswered payment of the first sale takes no lines off the next one.
  expect(now.saleKey).not.toBe(saleKey)
})

test('an inserted amount holds for one total, a typed one for any', () => {
  const counter = counterWith([bread])
  counter.change({ customerPhone: '0412' })
  expect(counter.sale().payments.bs_transfer).toBe('490.20')
  // The total goes from 2 + 3 = 5 to 4 + 3 = 7, which empties the transfer. The phone number above
  // left it at 5.
  counter.change({ cart: [{ ...bread, quantity: 2 }] })
  expect(counter.sale()).toMatchObject({
    payments: { ...NO_PAYMENTS, cash_usdt: '5' },
    transferReference: '0042',
  })
})

test.each<[what: string, change: Partial<Sale>, isNext: boolean]>([
  ['the rest of their table', {}, false],
  ['that rest, after a look at another', { saleKey: 'other' }, false],
  ['what a waiter has added there', { account: { lines: [bread, bread], version: 3 } }, false],
  [
    'the same sale, whose account was read late',
    { account: { lines: [bread], version: 9, wasCharged: true } },
    false,
  ],
  ['nothing', { cart: [], saleKey: 'other' }, false],
  ['something that is rung up', { cart: [bread, bread] }, true],
  ['an invoice that was set aside', { saleKey: 'other', account: UNREAD_ACCOUNT }, true],
  ['what another table has', { table_label: 'Mesa 2', saleKey: 'other' }, false],
])('whether the next order has begun, beside %s', (_, change, isNext) => {
  // Each case is laid over `left`, so whatever it doesn't name is equal. Under the same key only
  // added lines begin a next order: two loaves against one on the account leave one over.
  const left = { ...newSale('Mesa 1'), cart: [bread], account: { lines: [bread], version: 2 } }
  expect(isNextOrder(left, { ...left, ...change })).toBe(isNext)
})

test('a sale that is set in place of another keeps its own amounts', () => {
  const counter = counterWith([bread])
  const parked = { ...newSale('POS-1'), ...entered, cart: [{ ...bread, quantity: 3 }] }
  // The total rises from 5 to 9, yet the transfer stays: `parked` has its own `saleKey`, and
  // amounts are cleared only within one sale.
  counter.change(parked)
  expect(counter.sale()).toEqual(parked)
})

test('an invoice that an earlier release set aside keeps its transfer and its correction', () => {
  const flat = { corrects: 7, earlier: null, goesTo: '', mayBePaid: true }
  const old = { payments: { bs: '490.20', cash_usdt: '5' }, inserted: ['bs'], ...flat }
  expect(keptSale(old)).toMatchObject({
    payments: entered.payments,
    inserted: entered.inserted,
    correction: { of: 7, terms: null, table: '', mayBePaid: true },
  })
  // A sale in today's form must survive being stored as JSON. That drops undefined fields such as
  // `typed`, which `toEqual` ignores.
  const today = { ...newSale('Mesa 1'), cart: [bread] }
  expect(keptSale(JSON.parse(JSON.stringify(today)))).toEqual(today)
})

test('an invoice that was sold while it was set aside keeps only what was added since', () => {
  const sold = { ...newSale('POS-1'), ...entered, cart: [bread] }
  const other = newSale('POS-1')
  const three = [{ ...bread, quantity: 3 }]
  const atTable = { ...sold, cart: three, account: { lines: three, version: 2 } }
  // The paid loaf, a waiter's that is still owed there, and one more.
  const joined = { ...atTable, account: { lines: [bread], version: 2 } }
  // All but `other` share the key of `sold`. The ids are the positions in this list, so the result
  // shows which drafts are left.
  const drafts = [sold, { ...sold, ...ana, cart: three }, other, atTable, joined].map(
    (sale, at) => ({
      ...sale,
      id: String(at),
      created_at: '',
      store_id: 's',
      slug: 's',
    }),
  )
  // Draft 1 keeps 3 - 1 = 2 loaves, and draft 4 keeps 3 - 1 paid - 1 on the account = 1. An array
  // in `toMatchObject` must match in length, so drafts 0 and 3 have to be gone.
  const left = withoutSold(drafts, sold)
  expect(left).toMatchObject([
    { id: '1', customerName: 'Ana', cart: [{ quantity: 2 }], payments: NO_PAYMENTS },
    { id: '2' },
    { id: '4', cart: [{ quantity: 1 }] },
  ])
  // With the old key it counts as the sale that is paid.
  expect(left[0]!.saleKey).not.toBe(sold.saleKey)
})

test('a corrected order from the web shop still goes to its buyer’s pin', () => {
  const coords = { lat: 10.48, lng: -66.9 }
  const place = { address: 'Calle 1', coords }
  const due = deliveryDue({ id: '1', type: 'delivery', delivery_info: place })!
  expect(due.address).toBe('Calle 1')
  expect(extractCoordsFromText(due.link)).toEqual(coords)
})

test.each([
  ['on its way', { status: 'confirmed', pickup_photo_url: '/p.jpg' }, 4.37],
  ['delivered', { status: 'completed' }, 4.37],
  ['sold by QR, on its way', { status: 'confirmed', payment_method: { source: 'pos_qr' } }, 4.37],
  // The buyer has paid the driver.
  ['sold by QR, arrived', { delivery_photo_url: '/d.jpg', payment_method: { source: 'pos_qr' } }],
  ['eaten here', { status: 'completed', type: 'dine_in' }],
] as const)('a corrected order that was %s is charged its delivery once', (_, invoice, fee?) => {
  const delivery_info = { address: 'Calle 1' }
  // `invoice` is spread last, so that a case can replace the type. Without a fee in its row, a
  // case passes whether no delivery is due or one without a fee.
  const due = deliveryDue({
    id: '1',
    type: 'delivery',
    delivery_info,
    delivery_fee_usdt: 4.37,
    ...invoice,
  })
  expect(due?.fee).toBe(fee)
})

test('a product with a stock below 0 is sold out, and one without a count never is', () => {
  const wordFor = (stock: number | null) => soldOutWord({ id: 'cuarto', name: 'Cuarto', stock })
  expect([-1, 0, 1, null].map(wordFor)).toEqual(['Agotado', 'Agotado', null, null])
})
