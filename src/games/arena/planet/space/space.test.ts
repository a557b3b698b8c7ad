/*
 * Uses the id "12" to pin the hashed place, then drives one camera through jump, pinch, pan and
 * wheel. Each step starts from where the last one left the camera.
 */
import { expect, test } from 'vitest'
import { Camera } from './Camera'
import { placed } from './placement'

test("a planet's place follows from its id, and a jump ends right in front of it", () => {
  const planet = placed({ id: '12' } as never)
  // The character codes 49 and 50 hash to 1569, 6273 and 393, so `wx` is (0.7845 - 0.5) * 4000 =
  // 1138 and `wz` is 400 + 393.
  expect(planet).toMatchObject({ wx: 1138, wy: -1454, wz: 793, rot: 33, vr: 0.018 })
  const [camera, window] = [new Camera(), { width: 400, height: 800 }]
  camera.jumpTo(planet)
  expect(camera.project(planet, window)).toMatchObject({ x: 200, y: 400, depth: 600 })
  camera.pinch(200, 17)
  expect(camera.project(planet, window)?.depth).toBe(51)
  camera.pan(-4, 0)
  expect(camera.x).toBe(1148)
  camera.turnWheel(0)
  expect(camera.project(planet, window)?.depth).toBe(171)
  camera.turnWheel(1)
  camera.turnWheel(1)
  expect(camera.project(planet, window)).toBeUndefined()
})
