import { expect, test } from 'vitest'
import type { CartLine } from '@/store/orders/cartRecords'
import { commonMethods } from './bulkOrder'

const lines = (...currencies: (string[] | undefined)[]) =>
  currencies.map((store_display_currencies) => ({ store_display_currencies }) as CartLine)

test.each<[string, CartLine[], string[]]>([
  ['an empty cart', [], []],
  ['older lines', lines(undefined, ['usdt']), ['cash_usdt', 'usdt_tron']],
  ['one currency in common', lines(['ves', 'usdt'], ['fires', 'usdt']), ['cash_usdt', 'usdt_tron']],
  ['bolívares only', lines(['ves']), ['bs_cash', 'bs_pos', 'bs_transfer']],
  ['nothing in common', lines(['ves', 'usdt'], ['fires']), []],
])('the ways to pay for %s', (_, cart, ids) => {
  expect(commonMethods(cart).map(({ id }) => id)).toEqual(ids)
})
