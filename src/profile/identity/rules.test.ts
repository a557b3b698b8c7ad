/*
 * Checks the two rules at their edges: which stage a level and a status give, and where the
 * likeness bands begin.
 */
import { expect, test } from 'vitest'
import { likenessOf, stageOf } from './rules'

// The second row shows that 'verified' needs a level of at least 1.
test.each([
  [1, 'verified', 'verified'],
  [0, 'verified', 'start'],
  [1, 'rejected', 'rejected'],
  [0, 'pending', 'inProcess'],
  [1, 'in_review', 'inProcess'],
] as const)('level %i with a submission that is %s shows "%s"', (kyc_level, status, stage) => {
  expect(stageOf({ kyc_level, verification: { status } })).toBe(stage)
})

test('the likeness is high from 70 and low below 40', () => {
  expect([70, 69, 40, 39].map(likenessOf)).toEqual(['high', 'middle', 'middle', 'low'])
})
