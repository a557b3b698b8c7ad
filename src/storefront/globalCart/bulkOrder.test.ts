import { expect, test } from 'vitest'
import type { CartLine, CartStoreGroup, DeliveryLocation } from '@/store/cartRecords'
import { commonMethods, toBulkOrder } from './bulkOrder'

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

const coords = { lat: 10.5, lng: -66.9 }
test.each<[DeliveryLocation | null, number | null | undefined, object]>([
  [null, undefined, { delivery_fee_usdt: 0, total_usdt: 5.1, delivery_info: null }],
  ['', undefined, { delivery_info: null }],
  ['Chacao', null, { delivery_fee_usdt: 0, delivery_info: { address: 'Chacao' } }],
  [{ address: 'Chacao', coords }, 2.2, { total_usdt: 7.3, delivery_info: { coords } }],
])('an order to %j with a fee of %j', (location, fee, expected) => {
  const group = { store_id: '1', subtotal: 5.1, items: [] as CartLine[] } as CartStoreGroup
  expect(toBulkOrder(group, location, fee, 'id')).toMatchObject(expected)
})
