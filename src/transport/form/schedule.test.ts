/*
 * Checks which dates and times departureOf accepts, against a fixed noon.
 */
import { expect, test } from 'vitest'
import { departureOf } from './schedule'

const NOON = new Date(2026, 11, 26, 12).getTime()

// Four minutes before noon is within the five of grace, six is not. The year 0026 is read as 2026.
test.each([
  ['2026-12-26', '11:56', { at: new Date(NOON - 240_000).toISOString() }],
  ['0026-12-26', '11:56', { at: new Date(NOON - 240_000).toISOString() }],
  ['2026-12-26', '11:54', { error: expect.stringContaining('en el pasado') }],
  ['2026-12-26', '', { error: expect.stringContaining('Selecciona fecha y hora') }],
  ['', '', { error: expect.stringContaining('Selecciona fecha y hora') }],
])('a ride for "%s" at "%s"', (date, time, departure) => {
  expect(departureOf({ when: 'later', date, time }, NOON)).toMatchObject(departure)
})
