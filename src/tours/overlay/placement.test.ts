/*
 * Checks `placeTooltip` by its exact numbers, with a tooltip 200 px high on a phone and on a
 * desktop screen. The table goes through the sides, their fallbacks and the clamping to the
 * screen; the tests after it cover the practice layout and the narrow width.
 */
import { expect, test } from 'vitest'
import type { TooltipPosition } from '../records'
import { placeTooltip } from './placement'
import type { TargetRect } from './target'

const PHONE = { width: 375, height: 667 }
const DESKTOP = { width: 1280, height: 800 }

/**
 * Takes left before top, in the same order as the expected pairs in the table, and derives the
 * other edges and the centre from its four numbers.
 */
const box = (left: number, top: number, width: number, height: number): TargetRect => ({
  top,
  left,
  width,
  height,
  bottom: top + height,
  right: left + width,
  centerX: left + width / 2,
  centerY: top + height / 2,
})

// For the target at 150, 600 on the phone, below would be 660 + 12 = 672, past the lowest top of
// 667 - 200 - 8 = 459. The tooltip goes above instead, at 600 - 200 - 12 = 388, and its left is
// 180 - 160 = 20.
test.each<[string, typeof PHONE, TargetRect | null, TooltipPosition, [left: number, top: number]]>([
  ['under its target', PHONE, box(100, 100, 60, 60), 'bottom', [8, 172]],
  ['above a target at the end of the screen', PHONE, box(150, 600, 60, 60), 'bottom', [20, 388]],
  [
    'in the middle when neither side has room',
    PHONE,
    box(0, 150, 375, 400),
    'bottom',
    [27.5, 233.5],
  ],
  ['above when asked to', DESKTOP, box(600, 400, 100, 50), 'top', [490, 188]],
  [
    'under after all where there is no room above',
    DESKTOP,
    box(600, 90, 100, 50),
    'top',
    [490, 152],
  ],
  ['on the left', DESKTOP, box(600, 300, 100, 50), 'left', [268, 362]],
  ['on the right of a target at the left edge', DESKTOP, box(0, 300, 100, 50), 'left', [112, 362]],
  ['in the middle when asked to', DESKTOP, box(0, 300, 100, 50), 'center', [480, 300]],
  ['in the middle without a target', PHONE, null, 'bottom', [27.5, 233.5]],
  [
    'on the screen while its target is scrolled away',
    PHONE,
    box(0, 2000, 375, 60),
    'top',
    [27.5, 459],
  ],
])('the tooltip stands %s', (_, screen, target, position, [left, top]) => {
  expect(placeTooltip({ screen, height: 200, target, position })).toEqual({
    left,
    top,
    width: 320,
    height: 200,
  })
})

// The phone is narrower than 1024, so the tooltip goes to the top gap of 12. On the desktop its
// centred left of 480 moves by 232 to 248.
test("the tooltip doesn't cover a practice", () => {
  const place = (screen: typeof PHONE) =>
    placeTooltip({ screen, height: 200, target: null, isWithPractice: true })
  expect(place(PHONE).top).toBe(12)
  expect(place(DESKTOP)).toMatchObject({ left: 248, top: 300 })
})

// These are the two sides of the limit: 360 still gives 360 - 32 = 328, and 361 already gets the
// fixed 320.
test.each([
  [360, 328],
  [361, 320],
])('on a screen of %i px the tooltip is %i px wide', (width, expected) => {
  const screen = { width, height: 640 }
  expect(placeTooltip({ screen, height: 200, target: null }).width).toBe(expected)
})
