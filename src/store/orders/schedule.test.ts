import { expect, test, vi } from 'vitest'

test.each([
  ['Europe/Madrid', '2026-12-29T02:50:00Z', '2026-12-29T10:00', 'Para el 29/12/2026, 10:00'],
  ['Europe/Madrid', '2026-12-29T02:50:00Z', '2026-12-28T23:55', 'Para el 28/12/2026, 23:55'],
  // On New Year's Eve in Miami, for an order on the first of January.
  ['America/New_York', '2027-01-01T04:17:00Z', '2027-01-01T09:00', 'Para el 01/01/2027, 09:00'],
  ['America/New_York', '2027-01-01T14:00:00Z', '2027-01-01T11:00', 'Para hoy, 11:00'],
])('in %s at %s, an order for %s reads "%s"', async (zone, now, scheduled_for, text) => {
  vi.stubEnv('TZ', zone)
  // A date format keeps the time zone in which it was created, so the module is loaded anew.
  vi.resetModules()
  const { scheduleText } = await import('./schedule')
  const order = { scheduled_order: { enabled: true, scheduled_for } }
  expect(scheduleText(order, new Date(now))).toBe(`${text} (hora de Venezuela)`)
})

test('an order is late by the clock in the store, wherever its owner looks', async () => {
  vi.stubEnv('TZ', 'Europe/Madrid')
  const { scheduledTime } = await import('./schedule')
  const dueAt = (scheduled_for: string) =>
    scheduledTime({ scheduled_order: { enabled: true, scheduled_for } })
  expect(dueAt('2026-12-29T10:00')).toEqual(new Date('2026-12-29T14:00:00Z'))
  expect(dueAt('2026-12-29T14:00:00Z')).toEqual(new Date('2026-12-29T14:00:00Z'))
})
