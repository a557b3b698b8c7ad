/*
 * Pins the report periods and the pace figures to worked examples, with a fixed moment passed in
 * so that the results don't depend on today.
 */
import { expect, test } from 'vitest'
import { dayOf } from '@/core/dates/dayRange'
import { reportRangeOf } from '@/store/money/reportPeriod'
import { paceOf } from './pace'

test.each([
  ['day', '2025-03-31', '2025-03-31'],
  ['yesterday', '2025-03-30', '2025-03-30'],
  ['week', '2025-03-24', '2025-03-31'],
  ['quincena', '2025-03-16', '2025-03-31'],
  ['month', '2025-03-03', '2025-03-31'],
] as const)('late on 31 March, %s runs from %s to %s', (interval, first, last) => {
  const { from, to } = reportRangeOf(interval, new Date(2025, 2, 31, 23, 30))
  expect([dayOf(from), dayOf(to)]).toEqual([first, last])
})

// For 50 dollars at 11, 12 of 24 hours are over: 100 × 0.5 gives 50 expected, so the pace is 1.
test.each([
  [0, 9, { target: 100, achieved: 0, pace: 0, projected: 0 }],
  [50, 11, { target: 100, achieved: 0.5, expected: 50, pace: 1, projected: 100 }],
  [500, 23, { target: 600, expected: 600, pace: 500 / 600, projected: 500 }],
])('the pace of %d dollars at %d', (sales, hour, pace) => {
  expect(paceOf(sales, hour)).toMatchObject(pace)
})
