/*
 * Checks how the end of a match is told to one player: who has won, what the stakes bring, and why
 * it may have ended early. The fighters stay the same throughout, while the seats vary with who is
 * still in the room.
 */
import { expect, test } from 'vitest'
import type { ArenaFighter, ArenaSeat } from '../matchRecords'
import { departureOf, gainOf, outcomeOf } from './outcome'
import type { ArenaRoomState } from './queries'

const FIGHTERS = [
  { id: 'ana', team: 1, kills: 0, username: 'ana' },
  { id: 'beto', team: 1, kills: 4, username: 'beto' },
  { id: 'carla', team: 2, kills: 1, username: 'carla' },
] as ArenaFighter[]

test('the whole team of the winner has won, and a draw is a defeat without a winner', () => {
  expect(outcomeOf({ winner: 'beto' }, FIGHTERS, 'ana')).toMatchObject({
    hasWon: true,
    winnerName: 'beto',
    score: [4, 1],
  })
  expect(outcomeOf({ winner: 'beto' }, FIGHTERS, 'carla').hasWon).toBe(false)
  expect(outcomeOf({ winner: 'beto' }, undefined, 'beto').hasWon).toBe(true)
  // The index becomes the id, so ana is 0 and beto is 1, while the winner and the user are still
  // given as text.
  const numbered = FIGHTERS.map((one, index) => ({ ...one, id: index as never }))
  expect(outcomeOf({ winner: '1' }, numbered, '0').hasWon, 'ids may come as numbers').toBe(true)
  expect(outcomeOf({}, FIGHTERS, 'ana')).toMatchObject({ hasWon: false, winnerName: null })
})

// Three fighters at 10 make 30. Two winners with seats get 15 each, a gain of 5 after their own
// stake; a player without a share loses 10.
test.each([
  ['all are there', ['ana', 'beto', 'carla'], 'ana', 5, null],
  ['the only rival has gone', ['ana', 'beto'], 'ana', 5, 'Tu rival salió de la sala'],
  ['the winners have gone since', ['carla'], 'carla', -10, 'Tus rivales salieron de la sala'],
  [
    'a player who was away for too long',
    ['beto', 'carla'],
    'ana',
    -10,
    'Ya no estabas en la partida',
  ],
])('the end of a match for a stake: %s', (_what, present, userId, gain, departure) => {
  // Only players who are present get a seat. The stakes are counted from the fighters, so they
  // stay at 30 when somebody has gone.
  const state = {
    room: { mode: 'fires', bet_amount: 10 },
    players: FIGHTERS.filter(({ id }) => present.includes(id)).map(
      ({ id, team }) => ({ user_id: id, team, is_bot: false }) as ArenaSeat,
    ),
  } as ArenaRoomState
  const outcome = outcomeOf({ winner: 'beto' }, FIGHTERS, userId)
  expect(gainOf(outcome, state, userId)).toBe(gain)
  expect(departureOf(outcome, state, userId)).toBe(departure)
})
