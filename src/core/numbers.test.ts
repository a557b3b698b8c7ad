/*
 * Checks how loose wire values become numbers, positive rates and whole cents, down to the text of
 * an amount.
 */
import { expect, test } from 'vitest'
import { positive, toAmountText, toCents, toNumber } from './numbers'

test.each([
  ['12.50', 12.5],
  [7, 7],
  ['', 0],
  [' ', 0],
  ['abc', 0],
  [null, 0],
  [Number.NaN, 0],
  [true, 0],
])('reads %j from the wire as %d', (value, number) => {
  expect(toNumber(value)).toBe(number)
})

test('without a number, the given fallback counts', () => {
  expect(toNumber('', null)).toBeNull()
  // An explicit `undefined` differs from leaving the argument out, which would give 0.
  expect(toNumber('', undefined)).toBeUndefined()
})

test('only a rate above 0 counts', () => {
  expect(['0', -3, 'x', '40.1'].map(positive)).toEqual([null, null, null, 40.1])
})

test('money is whole cents, whatever binary fractions make of it', () => {
  expect(toCents(0.29)).toBe(29)
  expect(toCents(1.005)).toBe(101)
  expect(toCents(-1.005)).toBe(-101)
  expect(toCents(0.1 + 0.2)).toBe(toCents('0.3'))
  // The product is about 1.6665, so 166.65 cents round to 167.
  expect(toAmountText(33.33 * 0.05)).toBe('1.67')
})
