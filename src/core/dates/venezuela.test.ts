/*
 * Checks how moments and typed hours move between this device's clock and Venezuela's, which stays
 * four hours behind Greenwich. Each case stubs `TZ` first, because the code learns its own offset
 * from `Date`. The tests cover the note beside a chosen hour, appointments, store times and the
 * times inside letters.
 */
import { expect, test, vi } from 'vitest'
import { hasPassed } from './typedYear'
import { hourInVenezuela, lettersClock, storeClock } from './venezuela'

// Santo Domingo shares Caracas's offset, so its text is empty too. Berlin's 08:00 is 07:00 UTC in
// January and 06:00 in July, hence 03:00 and 02:00. The date is added only where the two clocks
// stand on different days.
test.each([
  ['America/Caracas', '2027-01-04T08:00', ''],
  ['America/Santo_Domingo', '2027-01-04T08:00', ''],
  ['Europe/Berlin', '2027-01-04T08:00', 'Serán las 03:00 en Venezuela'],
  ['Europe/Berlin', '2027-07-04T08:00', 'Serán las 02:00 en Venezuela'],
  ['Europe/Berlin', '2027-01-04T02:30', 'Serán las 21:30 del 03/01/2027 en Venezuela'],
  ['America/Bogota', '2027-01-04T23:30', 'Serán las 00:30 del 05/01/2027 en Venezuela'],
  ['Europe/Berlin', '', ''],
])('a clock in %s that shows %s says "%s"', (zone, moment, text) => {
  vi.stubEnv('TZ', zone)
  expect(hourInVenezuela(moment)).toBe(text)
})

test('an appointment that is read abroad keeps its hour in Venezuela', async () => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  // The formatters keep the time zone of their first use.
  vi.resetModules()
  const { momentInVenezuela } = await import('./venezuela')
  expect(momentInVenezuela('2026-12-29T15:00:00Z')).toBe('29/12/2026, 11:00 (hora de Venezuela)')
  expect(momentInVenezuela(null)).toBe('-')
})

test('after midnight in Madrid, tonight in Venezuela has not passed', () => {
  vi.stubEnv('TZ', 'Europe/Madrid')
  // This is 00:30 on 2 January in Madrid but 19:30 on 1 January in Venezuela, so 22:00 that
  // evening is still ahead.
  vi.useFakeTimers({ now: new Date('2027-01-01T23:30:00Z') })
  expect(['2026-12-31T22:00', '2027-01-01T22:00'].map(hasPassed)).toEqual([true, false])
  vi.useRealTimers()
})

// Only a time that ends in a zone is converted: 03:14 UTC becomes 23:14 of the day before. A bare
// date ends in digits after a hyphen too, but must not be taken for one with an offset.
test.each([
  ['2027-01-28T03:14:00.000Z', '2027-01-27T23:14'],
  ['2027-01-28T08:00:00-04:00', '2027-01-28T08:00'],
  ['2027-01-28T08:00', '2027-01-28T08:00'],
  ['2027-01-28', '2027-01-28'],
  [null, null],
])('a trip that leaves at %s shows %s wherever its ticket is bought', (time, clock) => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  expect(storeClock(time)).toBe(clock)
})

test.each([
  ['America/Santiago', 'Programado: 29/12/2026, 14:00 (hora de Venezuela)'],
  ['America/Caracas', 'Programado: 29/12/2026, 14:00'],
])('a letter that is read in %s says whose clock it names', (zone, text) => {
  vi.stubEnv('TZ', zone)
  expect(lettersClock('Programado: 29/12/2026, 14:00')).toBe(text)
})
