import { expect, test } from 'vitest'
import { angleAfterTurn } from './wheelAngle'

// With p for one pocket, 19 is three pockets along. From 1440 - p the remainder is 2p, hence 2880
// - 3p.
test('every turn starts where the last one ended, and stops on its own pocket', () => {
  const pocket = 360 / 37
  expect(angleAfterTurn(0, 0)).toBe(1440)
  expect(angleAfterTurn(0, 32)).toBeCloseTo(1440 - pocket)
  expect(angleAfterTurn(1440 - pocket, 19)).toBeCloseTo(2880 - 3 * pocket)
})
