/*
 * Pushes a board far past both edges with `keepInSight` and measures how much of it still shows in
 * a 750 by 500 frame.
 */
import { expect, test } from 'vitest'
import { keepInSight } from './points'

test.each([0.4, 1, 4])(
  'at a zoom of %d no swipe takes half of a board, or of its frame, out of sight',
  (zoom) => {
    const [width, height] = [750, 500]
    const inSight = (start: number, length: number, frame: number) =>
      Math.min(frame, start + length) - Math.max(0, start)
    for (const way of [-9999, 9999]) {
      const area =
        inSight(keepInSight(way, width * zoom, width), width * zoom, width) *
        inSight(keepInSight(way, height * zoom, height), height * zoom, height)
      // At zoom 1 each side keeps 0.75, so 0.5625 of the area stays, just above half.
      expect(area).toBeGreaterThan((width * height * Math.min(1, zoom ** 2)) / 2)
    }
    expect(keepInSight(0, width, width)).toBe(0)
  },
)
