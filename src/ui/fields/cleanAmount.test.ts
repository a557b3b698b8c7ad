/*
 * Pins down how `cleanAmount` tells decimals from thousands, and how `groupAmount` writes the
 * result.
 */
import { expect, test } from 'vitest'
import { cleanAmount, groupAmount } from './cleanAmount'

test.each([
  ['2.941,20', '2 2 2.9 2.94 2941 2941 2941.2 2941.20'],
  ['1,250.5', '1 1 1.2 1.25 1250 1250 1250.5'],
  ['24.510', '2 24 24 24.5 24.51 24510'],
  ['10,000', '1 10 10 10.0 10.00 10000'],
  ['12,5', '1 12 12 12.5'],
  ['12.5', '1 12 12 12.5'],
  [',5', '0 0.5'],
])('reads %j key by key', (typed, readings) => {
  // Each reading starts from the raw text: "24.51" is still a fraction, and one more 0 makes it
  // 24510.
  const afterEachKey = Array.from(typed, (_, key) => cleanAmount(typed.slice(0, key + 1)))
  expect(afterEachKey.join(' ')).toBe(readings)
})

// Surplus decimals are cut, not rounded. In "0,005" the leading 0 can't begin a thousands group,
// so the comma marks decimals.
test.each([
  ['1.250.000', 2, '1250000'],
  ['1.250.50', 2, '1250.50'],
  ['0,005', 2, '0.00'],
  ['1234,567', 2, '1234.56'],
  ['Bs. 40', 2, '40'],
  ['-3', 2, '3'],
  ['', 2, ''],
  ['1.250', 0, '1250'],
  ['150,5', 0, '150'],
  ['36,125', 4, '36.125'],
])('reads %j with %i decimals as %j', (typed, decimals, amount) => {
  expect(cleanAmount(typed, decimals)).toBe(amount)
})

test.each([
  ['2941.2', '2.941,20'],
  ['1250000', '1.250.000'],
  ['007', '7'],
  ['', ''],
])('writes %j as %j', (amount, text) => {
  expect(groupAmount(amount)).toBe(text)
})
