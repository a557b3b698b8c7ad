/*
 * Checks the calendar's date arithmetic at its awkward points: weeks around a Sunday, steps into
 * shorter months, and raffles whose dates coincide or can't be read. Dates are built from local
 * parts, so the expected days don't depend on the time zone of the machine.
 */
import { expect, test } from 'vitest'
import { dayOf } from '@/core/dates/dayRange'
import { daysShown, eventsOf, eventsOn, moved, periodTitle } from './calendarDays'

test('weeks begin on Monday, also around a Sunday', () => {
  // Months count from 0, so this is 1 November 2026: the last day of its week, not the first of
  // the next.
  const sunday = new Date(2026, 10, 1)
  expect(daysShown('week', sunday)).toMatchObject({ 0: '2026-10-26', 6: '2026-11-01', length: 7 })
  expect(daysShown('month', new Date(2026, 10, 20))).toMatchObject({
    0: '2026-10-26',
    41: '2026-12-06',
  })
  expect(periodTitle('month', sunday)).toBe('Noviembre de 2026')
})

test.each([
  ['month', 1, '2027-02-28'],
  ['month', -1, '2026-12-31'],
  ['week', 1, '2027-02-07'],
] as const)('from 31 January, a %s by %i', (view, steps, day) => {
  expect(dayOf(moved(view, new Date(2027, 0, 31), steps))).toBe(day)
})

test('a start comes before its draw, each on its local day, and invalid dates are left out', () => {
  // As an ISO instant this may fall on 25 December in UTC, yet it must still be listed on the
  // local 24th.
  const lateAtNight = new Date(2026, 11, 24, 23, 30).toISOString()
  const events = eventsOf([
    { id: 1, code: '1', name: 'Una', startsAt: lateAtNight, scheduledDrawAt: lateAtNight },
    { id: 2, code: '2', name: 'Otra', startsAt: 'pronto' },
  ])
  expect(events).toHaveLength(2)
  expect(eventsOn('2026-12-24', events).map(({ id }) => id)).toEqual(['start-1', 'draw-1'])
})
