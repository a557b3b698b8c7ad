import { expect, test, vi } from 'vitest'
import { scheduleText } from './schedule'

test('late in the evening, an order for tomorrow is not for today where the clock is ahead', () => {
  vi.stubEnv('TZ', 'Europe/Madrid')
  const lateInCaracas = new Date('2026-12-29T02:50:00Z')
  const due = (scheduled_for: string) =>
    scheduleText({ scheduled_order: { enabled: true, scheduled_for } }, lateInCaracas)
  expect(due('2026-12-29T10:00')).toBe('Para el 29/12, 10:00')
  expect(due('2026-12-28T23:55')).toBe('Para hoy, 23:55')
})
