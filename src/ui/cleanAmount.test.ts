/*
 * Checks how typed amounts become plain decimal strings, with two decimals by default or none.
 */
import { expect, test } from 'vitest'
import { cleanAmount } from './cleanAmount'

// In "1.250.000" the last separator occurs twice, so it groups digits.
test.each([
  ['9,99', '9.99'],
  ['9.99', '9.99'],
  ['1.250,50', '1250.50'],
  ['1,250.50', '1250.50'],
  ['1.250.000', '1250000'],
  ['10,005', '10.00'],
  [',5', '0.5'],
  ['12,', '12.'],
  ['Bs 40', '40'],
  ['-3', '3'],
  ['', ''],
])('reads %j as %j', (typed, amount) => {
  expect(cleanAmount(typed)).toBe(amount)
})

test('whole numbers take no decimals', () => {
  expect(cleanAmount('1.250', 0)).toBe('1250')
})
