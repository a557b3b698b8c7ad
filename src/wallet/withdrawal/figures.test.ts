/*
 * Checks the withdrawal arithmetic with plain rate objects, without a server or a component.
 */
import { expect, test } from 'vitest'
import { mostWithdrawable, withdrawalFigures } from './figures'

test('a withdrawal costs 5% and is paid at the official rate alone', () => {
  const fiat = { bcvRate: { rate: '40' }, operationalRate: { rate: 50 } }
  expect(withdrawalFigures('100', fiat)).toMatchObject({ fee: 5, total: 105, usd: 1, bs: 40 })
  expect(withdrawalFigures('100', { ...fiat, bcvRate: null }).bs).toBeNull()
  expect(withdrawalFigures('', fiat)).toMatchObject({ total: 0, usd: 0, bs: null })
  // 105 / 1.05 is exactly 100, while 104.99 gives 99.99 and is cut to 99.
  expect([792, 105, 104.99].map(mostWithdrawable)).toEqual([754, 100, 99])
})
