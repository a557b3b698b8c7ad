/*
 * Plays tic-tac-toe duels against a fresh backend and checks the board rules, the money and the
 * messages to absent players. Each room test opens its own house, seats the players, and then
 * moves time by hand, so timeouts and delayed messages happen at exact moments. Wallets, the pot
 * and the inbox are read afterwards to see what a duel did. The random generator is the one thing
 * the tests share.
 */
import { expect, test } from 'vitest'
import type { Board, Difficulty } from '@/games/tables/tictactoe/records'
import { families } from '../../families.ts'
import { Backend } from '../../server/backend.ts'
import { pick, seededChance } from '../../server/chance.ts'
import { PEOPLE } from '../../server/people.ts'
import { userIn } from '../../server/users.ts'
import { moneyIn } from '../moneyIn.ts'
import { Tables } from '../tables.ts'
import * as duels from './duel.ts'
import { QuickMatch } from './quickMatch.ts'
import { emptyBoard, freeCells, moveOfBexo, outcomeOf, played, toMove } from './rules.ts'
import { ticTacToe } from './ticTacToe.ts'

const [ANA, BETO] = [PEOPLE.maria.id, PEOPLE.luis.id]
/**
 * Its draws continue from test to test, so adding a draw or running one test alone changes the
 * random games that follow.
 */
const chance = seededChance(7)
const boardOf = (rows: string) =>
  rows.split(' ').map((row) => row.split('').map((mark) => (mark === '.' ? null : mark))) as Board

function openHouse() {
  const backend = new Backend(families)
  const { world } = backend
  world.clock.hold()
  world.chance = chance
  const tables = new Tables(backend, ticTacToe)
  const userOf = (userId: string) => userIn(world, userId)!
  const seatBoth = (bet: number, bexo?: Difficulty) => {
    const duel = tables.create({ ...duels.duelFor(bet, bexo), host_id: ANA, mode: 'coins' }, bet)
    // A duel against Bexo gets no guest: the host's stake, paid on creation, is enough to go on.
    if (!bexo) {
      duels.join(duel, BETO)
      duels.markReady(duel, BETO)
    }
    // The user's id also serves as the connection's id, which is why tests can later pass a
    // player's id to `disconnect`. Connecting comes after joining, so the host is still absent
    // when the guest joins.
    for (const id of duel.room.player_ids) duel.presence.connect(id, id)
    return duel
  }
  return { world, userOf, seatBoth, quickMatch: new QuickMatch(backend, tables) }
}

// An empty outcome is a full board without a winner; undefined means that the game goes on.
// Diagonal 1 runs from the top right to the bottom left.
test.each([
  ['OOX .X. X..', { winner: 'X', line: { type: 'diag', index: 1 } }],
  ['XO. XO. .OX', { winner: 'O', line: { type: 'col', index: 1 } }],
  ['XOO OOX XXX', { winner: 'X', line: { type: 'row', index: 2 } }],
  ['XOX XOO OXX', {}],
  ['XOX ... ...', undefined],
])('the outcome of %s', (rows, outcome) => {
  expect(outcomeOf(boardOf(rows))).toEqual(outcome)
})

test('Bexo at medium level wins before it blocks, and at the hard level never loses', () => {
  // Bexo plays O here. Both sides have two in a row, and completing its own at row 1 must come
  // before blocking X at row 0.
  expect(moveOfBexo(boardOf('XX. OO. X..'), 'medium', chance)).toEqual({ row: 1, col: 2 })
  expect(moveOfBexo(boardOf('XX. .O. ...'), 'medium', chance)).toEqual({ row: 0, col: 2 })
  // Tries every move of X, but only the one reply that Bexo picks, and is true if some path ends
  // with X winning. A draw is also an outcome, so it ends the path with false.
  const canBeBeaten = (board: Board): boolean => {
    const outcome = outcomeOf(board)
    if (outcome) return outcome.winner === 'X'
    const moves = toMove(board) === 'X' ? freeCells(board) : [moveOfBexo(board, 'hard', chance)]
    return moves.some((cell) => canBeBeaten(played(board, cell)))
  }
  expect(canBeBeaten(emptyBoard())).toBe(false)
})

test('a thousand games with lost connections and rematches lose no money', () => {
  const { world, userOf, seatBoth } = openHouse()
  // Stakes go up to about 1000 in each of 1000 games, so a small wallet could run dry and make a
  // stake be refused.
  for (const id of [ANA, BETO]) userOf(id).coins_balance = 1_000_000
  const before = moneyIn(world, 'coins')
  const endings = new Set<unknown>()
  for (let game = 0; game < 1000; game++) {
    const duel = seatBoth(1 + chance(1000), pick([undefined, undefined, 'easy', 'hard'], chance))
    const { room } = duel
    // About one duel in twenty is left before it starts, which leads to the refunds expected at
    // the end. Unseating replaces `player_ids` with a new array, so this loop still reaches both
    // players.
    if (chance(20) === 0) for (const id of room.player_ids) duels.leave(duel, id)
    else duels.start(duel, ANA)
    while (room.status === 'playing') {
      // Out of 40 draws, 0 gives up, 1 to 3 disconnect, 4 and 5 reconnect, and 6 to 8 let up to 70
      // seconds pass, far more than a turn lasts. The others make a move or, if it is nobody's
      // turn, let up to a second pass.
      const [fate, anybody] = [chance(40), pick(room.player_ids, chance)]
      if (fate === 0) duels.leave(duel, anybody)
      else if (fate < 4) duel.presence.disconnect(anybody)
      else if (fate < 6) duel.presence.connect(anybody, anybody)
      else if (fate < 9 || !room.turn) world.clock.pass(chance(fate < 9 ? 70_000 : 1000))
      else duels.makeMove(duel, room.turn.user_id, pick(freeCells(room.tictactoe.board), chance))
      // The cast is needed because TypeScript still takes the status for 'playing' from the loop's
      // condition, although the calls above may have changed it.
      const mayGoOn = (room.status as string) === 'finished' && !room.tictactoe.left_ids[0]
      // If the rematch begins, the status is 'playing' again and the same loop plays it in the
      // same room.
      if (mayGoOn && chance(4) === 0)
        for (const id of room.player_ids) duels.askForRematch(duel, id)
    }
    endings.add(room.status === 'cancelled' ? 'refund' : room.tictactoe.winner_id)
    expect(room.pot).toBe(0)
    // Ten minutes let the timers left over from this duel run before the next one opens.
    world.clock.pass(600_000)
  }
  expect(moneyIn(world, 'coins')).toBe(before)
  // Equal sets also prove that the random games reached each ending: a win for either player or
  // for Bexo, a draw (null) and a refund.
  expect(endings).toEqual(new Set([ANA, BETO, duels.BEXO_ID, null, 'refund']))
})

test("players can't move or give up for each other, and a turn ends without their help", () => {
  const { world, userOf, seatBoth } = openHouse()
  const duel = seatBoth(100)
  duels.start(duel, ANA)
  expect(() => duels.makeMove(duel, BETO, { row: 0, col: 0 })).toThrow('No es tu turno')
  expect(() => duels.makeMove(duel, ANA, { row: 3, col: 0 })).toThrow('Casilla no válida')
  expect(() => duels.reportTimeout(duel, ANA)).toThrow('Aún te queda tiempo')
  world.clock.pass(17_999)
  expect(() => duels.reportTimeout(duel, BETO)).toThrow('No es tu turno')
  // With this millisecond the turn has lasted 18,000 ms. It ends by the clock alone, as both
  // reports above were refused, and the stake of 100 moves from one wallet of 2500 to the other.
  world.clock.pass(1)
  expect([ANA, BETO].map((id) => userOf(id).coins_balance)).toEqual([2400, 2600])

  // A player who asked for a rematch and then left doesn't pay for it.
  duels.askForRematch(duel, ANA)
  duel.presence.disconnect(ANA)
  expect(duels.askForRematch(duel, BETO)).toBe(false)
})

test("a game can't begin without its guest, and an absent host reads that the guest is there", () => {
  const { world, seatBoth } = openHouse()
  const duel = seatBoth(100)
  const news = () => world.inboxMessages.filter(({ title }) => title.includes(duel.room.code))
  // This message dates from the guest's joining, when the host had no connection yet.
  expect(news()).toMatchObject([{ user_id: ANA, title: expect.stringMatching(/^luis entró/) }])
  duel.presence.disconnect(BETO)
  expect(() => duels.start(duel, ANA)).toThrow('luis no está en la sala')
  duel.presence.connect(BETO, BETO)
  // Luis's phone keeps the connection while he uses another application.
  world.clock.pass(15_000)
  expect(() => duels.start(duel, ANA)).toThrow('luis no está en la sala')
  // An open connection wasn't enough after 15 seconds without a look; one new look makes the guest
  // count as present again.
  duel.presence.noteLook(BETO)
  duels.start(duel, ANA)
  expect(duel.room.status).toBe('playing')
})

test('a player whose press is missing before a game gets one message if they are elsewhere', () => {
  const { world, seatBoth } = openHouse()
  const duel = seatBoth(100)
  const calls = () => world.inboxMessages.filter(({ waiting }) => waiting === duel.room.id)
  // Takes back the press that `seatBoth` made for the guest.
  duel.room.tictactoe.is_guest_ready = false
  duels.look(duel, ANA)
  // The one message is the host's, from the guest's joining. The guest has only just connected, so
  // he isn't called yet.
  expect(calls()).toHaveLength(1)
  world.clock.pass(20_000)
  duels.look(duel, ANA)
  duels.look(duel, ANA)
  expect(calls()).toMatchObject([
    { user_id: BETO, title: expect.stringMatching(/^Te esperan/) },
    {},
  ])

  // With all messages read, an unread one at the top of the list must have come from the steps
  // that follow.
  for (const call of calls()) call.is_read = true
  duel.presence.disconnect(ANA)
  duels.markReady(duel, BETO)
  expect(calls()[0]).toMatchObject({ user_id: ANA, is_read: false })

  // She was there and called him, but he had left by then.
  for (const call of calls()) call.is_read = true
  world.clock.pass(20_000)
  duels.look(duel, BETO)
  expect(calls()[0]).toMatchObject({ user_id: ANA, is_read: false })

  // Both are there, and she puts her phone away without starting.
  duel.presence.connect(ANA, ANA)
  duels.look(duel, ANA)
  for (const call of calls()) call.is_read = true
  // Her last look is 10 seconds old when he looks, and 15 seconds old at the check.
  world.clock.pass(10_000)
  duels.look(duel, BETO)
  world.clock.pass(5_000)
  expect(calls()[0]).toMatchObject({ user_id: ANA, is_read: false })
})

test('a player who is elsewhere when a game ends reads the result, unless they gave it up', () => {
  const { world, seatBoth } = openHouse()
  const newsAfter = (end: (duel: duels.Duel) => void) => {
    const duel = seatBoth(100)
    duels.start(duel, ANA)
    duel.presence.disconnect(ANA)
    end(duel)
    // A result is sent only after a short wait, so time must pass before the inbox is read. The
    // filter's "en la sala" leaves out the message about the guest's joining, which says "a tu
    // sala".
    world.clock.pass(10_000)
    return world.inboxMessages
      .filter(({ title }) => title.includes(`en la sala ${duel.room.code}`))
      .map(({ user_id, content }) => [user_id, content])
  }
  expect(newsAfter((duel) => duels.leave(duel, BETO))).toEqual([
    [ANA, 'La partida terminó sin ti: te llevaste 200 🪙.'],
  ])
  expect(newsAfter(() => world.clock.pass(60_000))).toEqual([
    [ANA, 'La partida terminó sin ti: tu apuesta de 100 🪙 fue para luis.'],
  ])
  expect(newsAfter((duel) => duels.leave(duel, ANA))).toEqual([])
  // She returns before the wait is over and sees the result herself, so no message is due.
  const comeBack = (duel: duels.Duel) => {
    duels.leave(duel, BETO)
    duel.presence.connect(ANA, ANA)
  }
  expect(newsAfter(comeBack)).toEqual([])
})

// Both begin with 2500 and stake 100. Before the first move, leaving refunds both; after it, the
// one who stays takes the pot of 200 and ends with 2600.
test.each([
  ['just as the host starts', false, [2500, 2500]],
  ['after the first move', true, [2600, 2400]],
])('who leaves %s', (_when, hasBegun, coins) => {
  const { userOf, seatBoth } = openHouse()
  const duel = seatBoth(100)
  duels.start(duel, ANA)
  if (hasBegun) duels.makeMove(duel, ANA, { row: 0, col: 0 })
  duels.walkOut(duel, BETO)
  expect([ANA, BETO].map((id) => userOf(id).coins_balance)).toEqual(coins)
})

// The wallet is the second player's. Each stake is one unit, so the pot is 2, and half a Fire is
// too little: the match falls back to coins, or fails without any.
test.each([
  ['both have a Fire', { fires_balance: 1, coins_balance: 0 }, 'fires', 2],
  ['one has no Fire', { fires_balance: 0.5, coins_balance: 1 }, 'coins', 2],
  ['one has nothing', { fires_balance: 0.5, coins_balance: 0 }, undefined, undefined],
])('the quick match when %s', (_case, wallet, mode, pot) => {
  const { world, userOf, quickMatch } = openHouse()
  Object.assign(userOf(BETO), wallet)
  quickMatch.join(userOf(ANA))
  // Searching alone takes no money.
  expect(userOf(ANA).fires_balance).toBe(500)
  expect(quickMatch.join(userOf(BETO)).success).toBe(mode !== undefined)
  world.clock.pass(10_000)
  const room = quickMatch.roomOf(BETO)?.room
  expect([room?.mode, room?.pot]).toEqual([mode, pot])

  // Neither player comes to the room.
  world.clock.pass(60_000)
  // The stake is back in the wallet, in the currency it was paid in.
  expect(userOf(BETO)).toMatchObject(wallet)
})

test('leaving the search just as a rival is found costs nothing; a player who never comes to the room gets a message', () => {
  const { world, userOf, quickMatch } = openHouse()
  const leaveOnceFound = (hasArrived: boolean) => {
    for (const id of [ANA, BETO]) quickMatch.join(userOf(id))
    // Leaving her out of the summoned players stands for her having come to the room. Giving up
    // then no longer brings the stakes back: both wallets stay one Fire lower.
    if (hasArrived) quickMatch.roomOf(ANA)!.room.summoned_ids = [BETO]
    quickMatch.giveUp(ANA)
    return [ANA, BETO].map((id) => userOf(id).fires_balance)
  }
  const before = [ANA, BETO].map((id) => userOf(id).fires_balance)
  expect(leaveOnceFound(false)).toEqual(before)
  expect(leaveOnceFound(true)).toEqual(before.map((fires) => fires - 1))
  world.clock.pass(10_000)
  const { id } = quickMatch.roomOf(BETO)!.room
  const calls = world.inboxMessages.filter(({ waiting }) => waiting === id)
  expect(calls.map(({ user_id }) => user_id)).toEqual([BETO])
})
