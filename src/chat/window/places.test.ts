/*
 * Pins down which game room a path belongs to, and which of a user's rides the chat opens on when
 * there are several.
 */
import { expect, test } from 'vitest'
import type { TransportRequest } from '@/transport/records'
import { rideWithChat, roomOf } from './places'

// A code is six digits. Of 4829137 the first six count, while five digits or a letter among them
// give no room, and neither does a game without a chat.
test.each([
  ['/tictactoe/room/115204', { roomType: 'tictactoe', roomCode: '115204' }],
  ['/bingo/v2/room/482913', { roomType: 'bingo', roomCode: '482913' }],
  ['/bingo/v2/play/4829137', { roomType: 'bingo', roomCode: '482913' }],
  ['/bingo/v2/room/48291', null],
  ['/bingo/v2/room/48X913', null],
  ['/roulette/room/482913', null],
])('%s belongs to the chat of %j', (path, room) => {
  expect(roomOf(path)).toEqual(room)
})

test('neither a ride for next week nor one that has arrived takes the chat from the one under way', () => {
  // By default Ana is the passenger of an accepted ride, and `more` overrides that.
  const ride = (id: string, more: Partial<TransportRequest>): TransportRequest => ({
    id,
    kind: 'ride',
    status: 'accepted',
    requester_user_id: 'ana',
    ...more,
  })
  // Counted from now, seven days of 86,400,000 ms each, so the ride lies ahead whenever the test
  // runs.
  const scheduled_at = new Date(Date.now() + 7 * 86_400_000).toISOString()
  const later = ride('later', { scheduled_at })
  const driven = ride('driven', { requester_user_id: 'eva', driver_user_id: 'ana' })
  expect(rideWithChat([later, driven], 'ana')?.id).toBe('driven')
  expect(rideWithChat([later], 'ana')?.id).toBe('later')

  // The expected winner never stands first in the lists of two or more, so taking the first entry
  // would fail.
  const arrived = ride('arrived', { driver_user_id: 'ana', status: 'delivered_pending' })
  expect(rideWithChat([arrived, driven, later], 'ana')?.id).toBe('driven')
  expect(rideWithChat([later, arrived], 'ana')?.id).toBe('arrived')
})
