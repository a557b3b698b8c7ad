/*
 * Tests what lost and silent connections do to a room of two players: when a seat is given up, how
 * a turn's time stops and resumes, and when stakes go back. Each test builds its own table with a
 * stub game that notes who was given up on. Time moves in steps through the held clock, so limits
 * are checked to the millisecond.
 */
import { expect, test, vi } from 'vitest'
import { families } from '../families.ts'
import { Backend } from '../server/backend.ts'
import { PEOPLE } from '../server/people.ts'
import { bingo } from './bingo/bingo.ts'
import type { Game } from './game.ts'
import type { Presence } from './presence.ts'
import type { StoredRoom } from './room.ts'
import { Tables } from './tables.ts'

const [ANA, BETO] = [PEOPLE.maria.id, PEOPLE.luis.id]

function seatTwo() {
  const backend = new Backend(families)
  const { clock } = backend.world
  clock.hold()
  const [gone, onOver] = [[] as string[], vi.fn()]
  const game: Game = {
    type: 'caida',
    title: 'Prueba',
    movements: bingo.movements,
    seed: () => [],
    path: () => '',
    // Only notes the id and leaves the player seated, so the tests see exactly whom Presence gave
    // up on.
    onGone: (_table, userId) => void gone.push(userId),
    onDeserted: (table) => table.close(),
  }
  const draft = { name: '', host_id: ANA, max_players: 2, mode: 'coins' } as const
  const table = new Tables(backend, game).create(draft, 100)
  table.seat(BETO, 100)
  // Each connection id equals the user id, so that the tests can disconnect or silence a player by
  // their constant.
  for (const id of [ANA, BETO]) table.presence.connect(id, id)
  return { table, presence: table.presence, clock, gone, onOver }
}

function dropAndReturn(presence: Presence<StoredRoom>) {
  presence.disconnect(ANA, 8000)
  presence.connect(ANA, ANA)
}

test('before the start, a seat is paid once and kept for ten minutes', () => {
  const { table, presence, clock, gone } = seatTwo()
  table.seat(BETO, 100)
  expect(table.room.pot).toBe(200)
  presence.disconnect(BETO)
  // Stops one second short of the ten minutes of WAIT_MS, which apply because the room is still
  // waiting.
  clock.pass(599_000)
  expect(gone).toEqual([])
  clock.pass(1000)
  expect(gone).toEqual([BETO])
})

test('a turn waits for an absent player, for one minute in all', () => {
  const { table, presence, clock, gone, onOver } = seatTwo()
  table.setStatus('playing')
  presence.startTurn(ANA, 15_000, onOver)
  clock.pass(10_000)
  presence.disconnect(ANA, 8000)
  clock.pass(50_000)
  presence.connect(ANA, ANA)
  // 5 s were left at the disconnect, and the 8 s that the connection had already been dead are
  // given back: 13 s. The 50 s of absence cost the turn nothing.
  expect(presence.turnLeft()).toBe(13_000)

  // The first absence used 50 s of the minute, so this one may last only 10 s.
  presence.disconnect(ANA)
  clock.pass(9999)
  expect(onOver).not.toHaveBeenCalled()
  clock.pass(1)
  expect(gone).toEqual([ANA])
  expect(onOver).toHaveBeenCalledOnce()
})

test.each([
  ['answers late', (presence: Presence<StoredRoom>) => presence.setSilent(ANA, false), 2000],
  ['is lost', (presence: Presence<StoredRoom>) => dropAndReturn(presence), 10_000],
])('a turn that ends while a connection is silent waits until that %s', (_case, happen, left) => {
  const { table, presence, clock, onOver } = seatTwo()
  table.setStatus('playing')
  presence.startTurn(ANA, 15_000, onOver)
  presence.setSilent(ANA, true)
  clock.pass(18_000)
  happen(presence)
  clock.pass(left - 1)
  expect(onOver).not.toHaveBeenCalled()
  // Silence just before the end doesn't help a second time, as the turn was already held once.
  presence.setSilent(ANA, true)
  clock.pass(1)
  expect(onOver).toHaveBeenCalledOnce()
})

test("a player who ignores pings and reconnects at once can't delay a game for long", () => {
  const { table, presence, clock, onOver } = seatTwo()
  table.setStatus('playing')
  presence.startTurn(ANA, 15_000, onOver)
  // The 15 s that can be given back run out: the first return restores 8 s, the second 7 s and the
  // third none. The turn ends after 30 s, within the fourth round.
  for (let round = 0; round < 4; round++) {
    clock.pass(8000)
    dropAndReturn(presence)
  }
  expect(onOver).toHaveBeenCalledOnce()
})

test.each([
  ['nobody returns: the stakes go back', false, [], 2500],
  ['one returns in time: only the other is gone', true, [ANA], 2400],
])('both lose their connection and %s', (_case, returns, expected, balance) => {
  const { table, presence, clock, gone } = seatTwo()
  table.setStatus('playing')
  presence.disconnect(ANA)
  clock.pass(5000)
  presence.disconnect(BETO)
  clock.pass(58_000)
  // Beto has been away for 58 s and is still in time. Ana's minute ended while nobody was
  // connected, so she is given up only at this return. If nobody returns, the table closes without
  // onGone, and her 100 come back.
  if (returns) presence.connect(BETO, BETO)
  clock.pass(5000)
  expect(gone).toEqual(expected)
  expect(table.user(ANA).coins_balance).toBe(balance)
})
