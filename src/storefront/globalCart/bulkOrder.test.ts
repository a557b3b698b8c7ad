import { expect, test } from 'vitest'
import type { CartLine } from '@/store/orders/cartRecords'
import { commonMethods } from './bulkOrder'

const lines = (...currencies: (string[] | undefined)[]) =>
  currencies.map(
    (store_display_currencies) => ({ store_display_currencies, product: {} }) as CartLine,
  )
const forFires = lines(['fires']).map((line) => ({
  ...line,
  product: { ...line.product, accepts_fires: true },
}))

test.each<[string, CartLine[], string[], number?]>([
  ['an empty cart', [], []],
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
