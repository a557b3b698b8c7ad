/*
 * Checks that the sentence names a canceller only when the id matches one of the two people, and
 * that a scheduled hour is added.
 */
import { expect, test } from 'vitest'
import type { TransportRequest } from '../records'
import { howItEnded } from './howItEnded'

const ride: TransportRequest = {
  id: 'viaje',
  kind: 'ride',
  status: 'cancelled',
  requester_user_id: 'ana',
  driver_user_id: 'pedro',
  to_location: { label: 'Sambil' },
}

test.each([
  ['ana', 'Cancelaste tu viaje a Sambil.'],
  ['pedro', 'El transportista canceló tu viaje a Sambil.'],
  [undefined, 'Se canceló tu viaje a Sambil.'],
])('a ride that %s called off', (cancelled_by_user_id, text) => {
  expect(howItEnded({ ...ride, cancelled_by_user_id })).toBe(text)
})

// No canceller is set here, so the neutral wording is expected along with the hour.
test('of several rides to one place, the hour tells which one ended', () => {
  const scheduled_at = '2099-01-02T08:30:00'
  expect(howItEnded({ ...ride, scheduled_at })).toBe(
    'Se canceló tu viaje a Sambil (02/01/2099, 08:30).',
  )
})
