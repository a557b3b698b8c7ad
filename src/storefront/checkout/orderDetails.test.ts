/*
 * Checks the reasons for which detailsRefusal turns an order down, in the order it looks at them:
 * a visitor's name and phone, then the address, then the hour. The clock is passed in as a fixed
 * instant, so the hour's limit is the same on each run.
 */
import { expect, test, vi } from 'vitest'
import { EMPTY_DETAILS } from './emptyPayment'
import { detailsRefusal, earliestSchedule } from './orderDetails'
import { PICKUP, placeAt } from './places'

// The hour is the store's, wherever the buyer is.
vi.stubEnv('TZ', 'Europe/Berlin')
const guest = { ...EMPTY_DETAILS, name: 'Ana', phone: '0414' }
/**
 * An hour after this is 11:00:30, which earliestSchedule rounds up to 11:01. Rounded down, it
 * would offer 11:00, which is less than an hour ahead.
 */
const now = new Date('2026-12-26T10:00:30-04:00').getTime()
const visitor = { isVisitor: true, place: PICKUP }
const lost = { isVisitor: true, place: placeAt(' ') }

test.each([
  [{ ...guest, name: '  ' }, lost, 'tu nombre y teléfono'],
  [guest, lost, 'Ingresa una dirección'],
  [guest, visitor, null],
  [EMPTY_DETAILS, { ...lost, isVisitor: false }, 'Ingresa una dirección'],
  [EMPTY_DETAILS, { ...visitor, isVisitor: false }, null],
  [{ ...guest, scheduledFor: '' }, visitor, 'Selecciona una fecha'],
  [{ ...guest, scheduledFor: '2026-12-26T10:30' }, visitor, 'al menos 1 hora'],
  [{ ...guest, scheduledFor: '2026-12-26T11:01' }, visitor, null],
  [
    { ...EMPTY_DETAILS, scheduledFor: '2026-12-26T10:30' },
    { ...visitor, isVisitor: false },
    '1 hora',
  ],
])('%j of %j is refused with %j', (details, buyer, text) => {
  const refusal = detailsRefusal(details, buyer, now)
  if (text === null) expect(refusal).toBe(null)
  else expect(refusal).toContain(text)
})

test('the earliest time offered is one that is accepted', () => {
  const scheduledFor = earliestSchedule(now)
  expect(scheduledFor).toBe('2026-12-26T11:01')
  expect(detailsRefusal({ ...guest, scheduledFor }, visitor, now)).toBe(null)
})
