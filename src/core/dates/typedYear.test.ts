/*
 * Checks which typed days raise a doubt about their year, with the clock held in early January.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { yearDoubt } from './typedYear'

afterEach(() => void vi.useRealTimers())

test.each([
  ['2026-01-05', '¿Del 2026? Revisa el año.'],
  ['0026-01-05', '¿Del 2026? Revisa el año.'],
  ['2027-12-28', '¿Del 2027? Revisa el año.'],
  ['2026-12-28', false],
  ['2027-01-05', false],
  ['0020-01-05', false],
  ['0202-01-05', false],
  ['', false],
])('in January 2027, the day "%s" is answered with %s', (typed, doubt) => {
  // From here 2026-01-05 is 364 days away, over the limit of 300, but 2026-12-28 only 7.
  vi.useFakeTimers({ now: new Date('2027-01-04T12:00') })
  expect(yearDoubt(typed)).toBe(doubt)
})
