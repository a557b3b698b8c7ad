/*
 * Checks the periods, their texts and their limits in time at a moment when the local day and the
 * UTC day differ, so that any slip into UTC shows up as a wrong date.
 */
import { expect, test, vi } from 'vitest'
import { formatRange, instantsOf, isInRange, rangeOf } from './dayRange'

// Local midnight is 04:00 UTC in this zone, which is where the expected instants below come from.
vi.stubEnv('TZ', 'America/Caracas')
/** A Sunday evening, when it is Monday in Greenwich. */
const NOW = new Date('2027-01-03T22:30:00-04:00')

test.each([
  ['today', '2027-01-03', '2027-01-03', '3 ene'],
  ['yesterday', '2027-01-02', '2027-01-02', '2 ene'],
  ['this_week', '2026-12-28', '2027-01-03', '28 dic 2026 – 3 ene'],
  ['this_month', '2027-01-01', '2027-01-03', '1 ene – 3 ene'],
  ['last_30_days', '2026-12-04', '2027-01-03', '4 dic 2026 – 3 ene'],
  ['last_month', '2026-12-01', '2026-12-31', '1 dic 2026 – 31 dic 2026'],
  ['this_year', '2027-01-01', '2027-01-03', '1 ene – 3 ene'],
] as const)('%s is counted in local days', (period, from, to, text) => {
  expect(rangeOf(period, NOW)).toEqual({ from, to })
  expect(formatRange({ from, to }, NOW)).toBe(text)
})

test('a day reaches from its local midnight to its last moment', () => {
  const day = { from: '2027-01-03', to: '2027-01-03' }
  expect(instantsOf(day)).toEqual({
    from: '2027-01-03T04:00:00.000Z',
    to: '2027-01-04T03:59:59.999Z',
  })
  // "ayer" is no date, so both ends come out undefined, which `toEqual` treats as absent.
  expect(instantsOf({ from: '', to: 'ayer' })).toEqual({})
  // The first moment is still 23:59:59 on the 2nd in local time, and the fourth is exactly
  // midnight on the 4th. The bare day counts as a local one.
  const moments = ['2027-01-03T03:59:59Z', '2027-01-03', NOW, '2027-01-04T04:00:00Z', undefined]
  expect(moments.map((moment) => isInRange(moment, day))).toEqual([false, true, true, false, false])
})
