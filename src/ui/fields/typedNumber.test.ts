/*
 * Checks that both functions read separators alike: "1.250" is whole, "1.250,5" loses a fraction,
 * "3,00" loses nothing.
 */
import { expect, test } from 'vitest'
import { hasFraction, wholeNumber } from './typedNumber'

test.each([
  ['2,5', 2, true],
  ['12.75', 12, true],
  ['1.250', 1250, false],
  ['1.250,5', 1250, true],
  ['2,', 2, false],
  ['3,00', 3, false],
])('"%s" counts as %i, leaving something out: %s', (typed, whole, isCut) => {
  expect([wholeNumber(typed), hasFraction(typed)]).toEqual([whole, isCut])
})
