/*
 * Checks which currencies and ways to pay are left when several baskets are paid together. The
 * first table gives baskets without a store, so the lines decide; the second adds store settings,
 * which must win over the lines.
 */
import { expect, test } from 'vitest'
import type { CartLine } from '@/store/orders/cartRecords'
import type { Store, StoreSettings } from '@/store/records'
import { commonCurrencies, commonMethods } from './bulkOrder'

const OFF = { enabled: false }

/**
 * Makes one line for each list. A line with undefined counts as showing only usdt, which is why it
 * shares cash_usdt with a line that says so.
 */
const lines = (...currencies: (string[] | undefined)[]) =>
  currencies.map(
    (store_display_currencies) => ({ store_display_currencies, product: {} }) as CartLine,
  )
const forFires = lines(['fires']).map((line) => ({
  ...line,
  product: { ...line.product, accepts_fires: true },
}))

// The optional last value is the delivery fee. With 2.5 to pay for delivery, Fires drop out, and
// lines that show only Fires have nothing left.
test.each<[string, CartLine[], string[], number?]>([
  ['older lines', lines(undefined, ['usdt']), ['cash_usdt']],
  ['one currency in common', lines(['ves', 'usdt'], ['fires', 'usdt']), ['cash_usdt']],
  ['bolívares only', lines(['ves']), ['bs_cash', 'bs_pos']],
  ['nothing in common', lines(['ves', 'usdt'], ['fires']), []],
  ['what is sold for Fires', forFires, ['fires']],
  ['what only in part is', [...forFires, ...lines(['fires'])], []],
  ['what has to be brought', forFires, [], 2.5],
])('the ways to pay for %s', (_, cart, ids, fee = 0) => {
  expect(commonMethods([{ lines: cart, fee }]).map(({ id }) => id)).toEqual(ids)
})

const storeWith = (settings: StoreSettings) => ({ store: { id: '1', settings } as Store, fee: 0 })

test.each<[string, StoreSettings[], string[], string[]]>([
  ['only bolívares', [{ catalog_display_currencies: ['ves'] }], ['ves'], ['bs_cash', 'bs_pos']],
  [
    'one method less',
    [
      { catalog_display_currencies: ['usdt', 'ves'] },
      { catalog_display_currencies: ['ves', 'usdt'], payment_methods: { bs_cash: OFF } },
    ],
    ['usdt', 'ves'],
    ['bs_pos', 'cash_usdt'],
  ],
  ['no cash', [{ payment_methods: { cash_usdt: OFF } }], ['usdt'], []],
])('what stores take counts over what their lines say: %s', (_, settings, currencies, ids) => {
  // The lines say usdt in each case, so a result of "ves" can come only from the settings.
  const baskets = settings.map((own) => ({ ...storeWith(own), lines: lines(['usdt']) }))
  expect(commonCurrencies(baskets)).toEqual(currencies)
  expect(commonMethods(baskets).map(({ id }) => id)).toEqual(ids)
})
