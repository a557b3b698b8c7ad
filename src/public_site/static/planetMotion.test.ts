/*
 * Checks the sideways speed that one call of `drift` leaves a planet with, and that the planet
 * stays inside the room.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type Body, boostOf, drift } from './planetMotion'

const ROOM = { w: 1000, h: 600 }
const FAR = { x: -500, y: -500 }
const AT_REST: Body = { isMain: false, x: 400, y: 200, w: 100, h: 100, vx: 0, vy: 0, rot: 0, vr: 0 }

// At 0.5 `spread` gives 0, so chance drops out and the speeds can be worked out by hand.
beforeEach(() => void vi.spyOn(Math, 'random').mockReturnValue(0.5))

// The pointer at 365 is 85 px from the centre at 450, half the reach of 170: 120 × 0.5 × 0.02 =
// 1.2.
test.each([
  ['bounces off the left edge', { x: 1, vx: -100 }, FAR, 0, 86],
  ['bounces off the right edge', { x: 899, vx: 100 }, FAR, 0, -86],
  ['feels no pointer on its centre', {}, { x: 450, y: 250 }, 0, 0],
  ['flees a pointer nearby', {}, { x: 365, y: 250 }, 0, 1.2],
  ['flees harder while the wheel turns back', {}, { x: 365, y: 250 }, -6, 3.8],
  ['keeps to its speed limit', { vx: 900, isMain: true }, FAR, 6, 420],
])('a planet %s', (_, start, pointer, impulse, speed) => {
  const body = { ...AT_REST, ...start }
  drift(body, ROOM, pointer, boostOf(impulse), 0.02)
  expect(body.vx).toBeCloseTo(speed * 0.996)
  expect(body.x).toBeGreaterThanOrEqual(0)
  expect(body.x).toBeLessThanOrEqual(900)
})
