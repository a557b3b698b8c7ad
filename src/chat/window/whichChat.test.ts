/*
 * Pins down which game room a path belongs to and which ride's chat opens when one user has
 * several. The ride cases run `ridesWithChat` for the user "ana" and pass its result to
 * `rideToTalkIn`, so they check the sorting and the choice together.
 */
import { expect, test } from 'vitest'
import type { TransportRequest } from '@/transport/records'
import { ridesWithChat, rideToTalkIn, roomOf } from './whichChat'

// The pattern has no end anchor: the seven digits 4829137 still give room 482913, while five
// digits give none.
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

test('a ride under way keeps the chat, whatever others have arrived or are for later', () => {
  const ride = (id: string, more: Partial<TransportRequest>): TransportRequest => ({
    id,
    kind: 'ride',
    status: 'accepted',
    requester_user_id: 'ana',
    ...more,
  })
  // Counted from the present, so that the ride is still ahead whenever the test runs.
  const scheduled_at = new Date(Date.now() + 7 * 86_400_000).toISOString()
  const later = ride('later', { scheduled_at })
  const driven = ride('driven', { requester_user_id: 'eva', driver_user_id: 'ana' })
  const talkOf = (rides: TransportRequest[], leftId?: string) =>
    rideToTalkIn(ridesWithChat(rides, 'ana'), leftId)?.id
  // Ana's own order precedes the ride she drives until the sort by urgency, where 0 for `driven`
  // beats 2 for `later`.
  expect(talkOf([later, driven])).toBe('driven')
  expect(talkOf([later])).toBe('later')

  const arrived = ride('arrived', { driver_user_id: 'ana', status: 'delivered_pending' })
  // The chat she left loses its place here: `arrived` ranks 1, behind `driven` with 0.
  expect(talkOf([arrived, driven, later], 'arrived')).toBe('driven')
  expect(talkOf([later, arrived])).toBe('arrived')
  // A driver with two passengers comes back to the chat that they left to look at the map.
  expect(talkOf([ride('other', { driver_user_id: 'ana' }), driven], 'driven')).toBe('driven')
})
