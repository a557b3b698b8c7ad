import { expect, test } from 'vitest'
import { roomOf } from './places'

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
