/*
 * Checks the limits on what a new sky holds and how the warp rises and dies away.
 */
import { expect, test } from 'vitest'
import { advance, makeSky, wheelImpulse } from './motion'

// The first and last sizes fall back on the least number of stars, 160. The second has 3,000,000 /
// 8500, rounded down to 352, but meets the limit of 72 nodes.
test.each([
  [1000, 600, 160, 37],
  [2000, 1500, 352, 72],
  [1, 1, 160, 22],
])('a sky of %i × %i has %i stars and %i nodes', (w, h, stars, nodes) => {
  const sky = makeSky(w, h)
  expect([sky.stars.length, sky.nodes.length]).toEqual([stars, nodes])
})

test('a turn of the wheel speeds up the stars, which slow down within two seconds', () => {
  expect(wheelImpulse(5000)).toBe(1.2)
  const sky = makeSky(1000, 600)
  const input = { impulse: wheelImpulse(900) }
  const warps = Array.from({ length: 120 }, () => {
    advance(sky, input, 1 / 60)
    return sky.warp
  })
  expect(Math.max(...warps)).toBeCloseTo(0.51, 2)
  expect(warps.at(-1)).toBeLessThan(0.1)
})
