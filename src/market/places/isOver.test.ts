/*
 * Checks isOver with end dates one hour either side of now, written as Venezuelan clock time and
 * as UTC.
 */
import { expect, test } from 'vitest'
import { clockInVenezuela } from '@/core/dates/venezuela'
import { isOver } from './isOver'

test('a fair is over once it has closed, by the clock in Venezuela', () => {
  const inHours = (hours: number) => Date.now() + hours * 3_600_000
  const isOverAt = (event_end_date: string | null) => isOver({ event_end_date })
  expect([-1, 1].map((hours) => isOverAt(clockInVenezuela(inHours(hours))))).toEqual([true, false])
  expect([-1, 1].map((hours) => isOverAt(new Date(inHours(hours)).toISOString()))).toEqual([
    true,
    false,
  ])
  // A place without an end date doesn't count as closed.
  expect(isOverAt(null)).toBe(false)
})
