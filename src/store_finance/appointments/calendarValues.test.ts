/*
 * Checks how a stored calendar becomes form values, how those become the calendar that is sent,
 * and how edits are merged with a newer calendar. Most cases go through calendarOf, so they check
 * what would reach the back end.
 */
import { expect, test } from 'vitest'
import { calendarOf, calendarValuesOf, withChanges } from './calendarValues'

test("the first hours of a weekday count, and a blocked day is read in Greenwich's time", () => {
  const { weekdays, blockedDates } = calendarValuesOf({
    schedules: [
      { weekday: '1', start_time: '09:00:00', end_time: '12:00:00' },
      { weekday: 1, start_time: '14:00', end_time: '18:00' },
    ],
    blocked_dates: [{ date: '2027-01-06T00:00:00Z' }, { date: '2027-01-07', reason: 'Viaje' }],
  })
  // The weekday matches as text or number, the first entry wins over the 14:00 one, and seconds
  // are cut off.
  expect(weekdays[1]).toEqual({ weekday: 1, start: '09:00', end: '12:00', breakMinutes: '0' })
  expect(blockedDates).toEqual([
    { date: '2027-01-06', reason: '' },
    { date: '2027-01-07', reason: 'Viaje' },
  ])
})

test('a day that is blocked as "31/12/26" takes no appointments, and is listed once', () => {
  const newBlocked = { date: '0026-12-31', reason: '' }
  const stored = { date: '2026-12-31T00:00:00Z', reason: 'Viaje' }
  const before = calendarValuesOf({ blocked_dates: [stored, stored] })
  // Without a listed day the empty reason is sent as null; with one, the stored "Viaje" survives
  // the empty reason.
  for (const [calendar, reason] of [
    [calendarValuesOf(), null] as const,
    [before, 'Viaje'] as const,
  ]) {
    const { blocked_dates } = calendarOf('s', { ...calendar, newBlocked })
    expect(blocked_dates).toEqual([{ date: '2026-12-31', reason }])
  }
})

test('unreadable values become the usual ones, or are left out', () => {
  const values = { ...calendarValuesOf(), max_days_ahead: '', default_slot_minutes: '-5' }
  values.weekdays[2]!.start = '09:00'
  // The list splits into 24, 2, x and 0, of which the positive numbers remain. Tuesday has a start
  // but no end, so no schedule is sent.
  expect(calendarOf('s', { ...values, reminder_hours_before: '24; 2,x,0' })).toMatchObject({
    max_days_ahead: 90,
    default_slot_minutes: 30,
    reminder_hours_before: [24, 2],
    timezone: null,
    schedules: [],
  })
  // With no usable hour the property is absent, not an empty list.
  expect(calendarOf('s', { ...values, reminder_hours_before: 'nunca,-1' })).not.toHaveProperty(
    'reminder_hours_before',
  )
})

test('a day closed on another device stays closed, and an edited day stays as typed', () => {
  const hours = (weekday: number, start: string) => ({
    weekday,
    start_time: start,
    end_time: '17:00',
    break_minutes_between_appointments: 0,
  })
  const days = (...dates: string[]) => dates.map((date) => ({ date, reason: null }))
  const before = calendarValuesOf({
    schedules: [hours(1, '09:00'), hours(2, '09:00')],
    blocked_dates: days('2027-01-06', '2027-01-07'),
  })
  const today = calendarValuesOf({
    max_days_ahead: 30,
    schedules: [hours(1, '09:00')],
    blocked_dates: days('2027-01-06', '2027-01-07', '2027-01-20'),
  })
  // A deep copy, since changing a shared weekday would change before as well and hide the edit.
  const edited = structuredClone(before)
  edited.weekdays[1]!.start = '10:00'
  edited.blockedDates = [edited.blockedDates[0]!, { date: '2027-01-08', reason: '' }]
  // Tuesday wasn't edited, so today's closed one counts. The 7th was removed here, the 20th was
  // added elsewhere, and the 8th, newly typed, goes last.
  expect(calendarOf('s', withChanges(today, edited, before))).toMatchObject({
    max_days_ahead: 30,
    schedules: [hours(1, '10:00')],
    blocked_dates: days('2027-01-06', '2027-01-20', '2027-01-08'),
  })
})
