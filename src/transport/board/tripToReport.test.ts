/*
 * Checks the choice of the trip that gets the device's position, with a fixed clock and carlos as
 * the user. Each row gives a title, the requests, the chosen id and the expected id.
 */
import { expect, test } from 'vitest'
import type { TransportRequest } from '../records'
import { tripToReport } from './tripToReport'

const now = Date.parse('2026-05-01T12:00:00Z')
/**
 * By default a ride that carlos is driving now; a row states only what differs.
 */
const trip = (id: string, change: Partial<TransportRequest> = {}) =>
  ({
    id,
    kind: 'ride',
    status: 'accepted',
    driver_user_id: 'carlos',
    ...change,
  }) as TransportRequest
/**
 * Exactly 24 hours after `now`. Such a trip is skipped unless it was chosen.
 */
const tomorrow = { scheduled_at: '2026-05-02T12:00:00Z' }

test.each([
  ['the first that is driven', [trip('a'), trip('b')], undefined, 'a'],
  ['the chosen one of several', [trip('a'), trip('b')], 'b', 'b'],
  [
    'the next, once that has arrived',
    [trip('a'), trip('b', { status: 'delivered_pending' })],
    'b',
    'a',
  ],
  ["none that is tomorrow's", [trip('a', tomorrow)], undefined, null],
  ["tomorrow's, if it was chosen", [trip('a'), trip('b', tomorrow)], 'b', 'b'],
  ['a passenger who chose so', [trip('a', { driver_user_id: 'luis' })], 'a', 'a'],
  ['nobody while another drives', [trip('a', { driver_user_id: 'luis' })], undefined, null],
  ['nobody once all is over', [trip('a', { status: 'completed' })], 'a', null],
])('the position is told to %s', (_, requests, chosenId, told) => {
  expect(tripToReport(requests, { userId: 'carlos', chosenId, now })).toBe(told)
})
