/*
 * These tests drive arena rooms through the functions of `room.ts`, the queue and `takeInput`,
 * without routes or sockets. Each test calls `openHouse` for a backend of its own and holds its
 * clock, so waits, the countdown and the match itself go on when the test calls `clock.pass`. The
 * results are then read from shared state: balances, ratings, the room's status and the inbox. The
 * inbox has its newest message first, which several expectations rely on.
 */
import { expect, test } from 'vitest'
import { families } from '../../../families.ts'
import { Backend } from '../../../server/backend.ts'
import { PEOPLE, type PersonName } from '../../../server/people.ts'
import { userIn } from '../../../server/users.ts'
import { moneyIn } from '../../moneyIn.ts'
import { Tables } from '../../tables.ts'
import { arena } from './arena.ts'
import { Matchmaking } from './queue.ts'
import { ratingOf } from './ratings.ts'
import {
  type ArenaTable,
  battleFor,
  enter,
  leave,
  look,
  prepare,
  start,
  startRematch,
} from './room.ts'
import { snapshotIn, takeInput } from './runMatch.ts'

const [MARIA, LUIS, ROSA] = [PEOPLE.maria.id, PEOPLE.luis.id, PEOPLE.rosa.id]

function openHouse() {
  const backend = new Backend(families)
  const { world } = backend
  world.clock.hold()
  const tables = new Tables(backend, arena)
  /** A room for a stake, with these people in it and ready. */
  const roomFor = (bet_amount: number, ...people: PersonName[]): ArenaTable => {
    // The room is made directly, past the route with its least stake of 10, so the tests can play
    // for 5. The first name becomes the host, and just the host may start.
    const table = tables.create({
      ...battleFor({ is_free: false, bet_amount }, 'fires'),
      host_id: PEOPLE[people[0]!].id,
    })
    // `start` refuses a player who isn't ready or isn't there, so each one enters, connects and
    // gets ready in turn. The user's id also serves as the name of the device.
    for (const { id } of people.map((name) => PEOPLE[name])) {
      enter(table, id)
      table.presence.connect(id, id)
      prepare(table, id, { is_ready: true })
    }
    return table
  }
  const firesOf = (userId: string) => userIn(world, userId)!.fires_balance
  return { backend, world, tables, roomFor, firesOf, matchmaking: new Matchmaking(backend, tables) }
}

const winFor = (table: ArenaTable, userId: string) => {
  // 30 kills are beyond any goal here, as a team needs 3 for each member. The kills alone end
  // nothing: the clock has to move, and 4100 ms get past the countdown of four seconds even if the
  // match was started just before.
  table.room.arena.match!.battle.fighters.find(({ id }) => id === userId)!.kills = 30
  table.world.clock.pass(4100)
}

test('stakes are paid at the start, the winning team shares the pot equally, and a draw refunds all', () => {
  const { world, roomFor, firesOf } = openHouse()
  const money = moneyIn(world, 'fires')
  const people: PersonName[] = ['maria', 'luis', 'rosa']
  const table = roomFor(5, ...people)
  // Balances are compared with those before the start, so the test doesn't depend on what the
  // people own at first.
  const before = people.map((name) => firesOf(PEOPLE[name].id))
  const changes = () => people.map((name, place) => firesOf(PEOPLE[name].id) - before[place]!)

  const rating = ratingOf(world, MARIA).rating!
  start(table, MARIA)
  expect(changes()).toEqual([-5, -5, -5])
  // The pot is 15. Maria and Rosa get 7.5 each, which is 2.5 more than they staked, and Luis is 5
  // down.
  winFor(table, MARIA)
  // Luis was alone in the other team.
  expect(changes()).toEqual([2.5, -5, 2.5])
  expect(ratingOf(world, MARIA).rating).toBe(rating + 25)

  startRematch(table)
  // Readiness has to be given again before the second start, as `start` refuses anyone who isn't
  // ready.
  for (const { id } of people.map((name) => PEOPLE[name])) prepare(table, id, { is_ready: true })
  start(table, MARIA)
  // Four seconds of countdown and 180 of play end within 185. Nobody sends controls, so nobody
  // scores and the match is a draw.
  world.clock.pass(185_000)
  expect(table.room.status).toBe('finished')
  // The same differences as after the first match: the second stake has come back, and the first
  // result stands.
  expect(changes()).toEqual([2.5, -5, 2.5])
  // The sum of all fires is as before, so paying, sharing and refunding neither made nor lost any.
  expect(moneyIn(world, 'fires')).toBe(money)
})

test('a start that is refused names the reason, and takes no money', () => {
  const { roomFor, firesOf } = openHouse()
  const table = roomFor(5, 'maria', 'luis')
  const before = firesOf(LUIS)
  prepare(table, LUIS, { is_ready: false })
  expect(() => start(table, MARIA)).toThrow(/luis\w* no está listo/)
  // Luis is ready again before he disconnects, so that the next refusal can come from his absence
  // alone.
  prepare(table, LUIS, { is_ready: true })
  table.presence.disconnect(LUIS)
  expect(() => start(table, MARIA)).toThrow(/no está en la sala/)
  table.presence.connect(LUIS, LUIS)
  // One more than Luis owns, so now the stake is what stops the start, with everybody ready and
  // present.
  table.room.arena.bet_amount = before + 1
  expect(() => start(table, MARIA)).toThrow(/No tienes saldo/)
  // Otherwise the others would wait for Rosa, who can't pay.
  expect(() => enter(table, ROSA)).toThrow(/No tienes saldo/)
  expect(() => start(table, LUIS)).toThrow(/Solo el host/)
  expect(firesOf(LUIS)).toBe(before)
})

test('a player who leaves, or is away for a minute, loses; one who is back in time plays on', () => {
  const { world, roomFor, firesOf } = openHouse()
  const before = firesOf(LUIS)
  const left = roomFor(5, 'maria', 'luis')
  start(left, MARIA)
  // Past the countdown, leaving counts as a defeat. Before its end, it would call the match off
  // and refund the stakes, as a later test shows.
  world.clock.pass(4100)
  leave(left, MARIA)
  // Luis staked 5 and receives the pot of 10.
  expect(firesOf(LUIS)).toBe(before + 5)
  expect(() => startRematch(left)).toThrow('Tu rival ya salió de la sala')
  leave(left, LUIS)
  // The room goes from the world once the last player has left it.
  expect(world.rooms).not.toContain(left.room)

  const deserted = roomFor(5, 'maria', 'luis')
  start(deserted, MARIA)
  deserted.presence.disconnect(MARIA)
  // Ten seconds away are forgiven for now, and the match goes on.
  world.clock.pass(10_000)
  deserted.presence.connect(MARIA, MARIA)
  expect(deserted.room.status).toBe('playing')
  deserted.presence.disconnect(MARIA)
  // The second absence lasts 51 s, less than a minute, and Maria still loses: together with the
  // first 10 s it makes 61.
  world.clock.pass(51_000)
  // 5 from the first room and 5 from this one.
  expect(firesOf(LUIS)).toBe(before + 10)
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: MARIA,
    content: expect.stringMatching(/Perdiste 5 Fuegos y 20 puntos de rating/),
  })
})

test('a player who leaves just as the host starts gets the stake back, and the others return to the room', () => {
  const { world, roomFor, firesOf } = openHouse()
  const people = [MARIA, LUIS, ROSA]
  const before = people.map(firesOf)
  const table = roomFor(5, 'maria', 'luis', 'rosa')
  start(table, MARIA)
  // No time has passed since the start, so the countdown is still running and nobody has lost yet.
  leave(table, LUIS)
  expect(people.map(firesOf)).toEqual(before)
  // The players who stayed have to say again that they are ready.
  expect(() => start(table, MARIA)).toThrow(/no está listo/)
  // Even after the moment at which the match would have begun, the room is still waiting, with an
  // empty pot and without Luis.
  world.clock.pass(5000)
  expect(table.room).toMatchObject({ status: 'waiting', player_ids: [MARIA, ROSA], pot: 0 })
})

test('a host on another page reads who has come', () => {
  const { world, roomFor } = openHouse()
  const table = roomFor(5, 'maria')
  // Maria is still connected, but has given no sign for 15 s. That is enough for the news to go to
  // her inbox.
  world.clock.pass(15_000)
  enter(table, LUIS)
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: MARIA,
    title: expect.stringContaining('luis entró a tu sala'),
  })
})

test('a player who is away at the end of a match reads what it cost or brought', () => {
  const { world, roomFor } = openHouse()
  // Counted before the match, so that older messages can be cut off the end of the list below.
  // There must be at least one, as `slice(0, -0)` would give an empty list.
  const earlier = world.inboxMessages.length
  const table = roomFor(5, 'maria', 'luis', 'rosa')
  start(table, MARIA)
  table.presence.disconnect(LUIS)
  // Rosa's phone is in a pocket, and may drop the page with the result.
  world.clock.pass(15_000)
  // Even empty controls are a sign of presence. They keep Maria from getting a message, while
  // Rosa, connected but silent for 15 s, gets one.
  takeInput(table, MARIA, {}, MARIA)
  winFor(table, MARIA)
  const told = world.inboxMessages.slice(0, -earlier)
  // With a pot of 15 and two winners, Rosa gets 7.5 for her 5, hence the 2,5 in her message.
  expect(Object.fromEntries(told.map(({ user_id, content }) => [user_id, content]))).toEqual({
    [LUIS]: expect.stringMatching(/terminó sin ti\. Perdiste 5 Fuegos y 20 puntos/),
    [ROSA]: expect.stringMatching(/terminó sin ti\. Ganaste 2,5 Fuegos y 25 puntos/),
  })
})

test('a match to which nobody returns refunds all stakes, with a message', () => {
  const { world, roomFor, firesOf } = openHouse()
  const before = [firesOf(MARIA), firesOf(LUIS)]
  const table = roomFor(5, 'maria', 'luis')
  start(table, MARIA)
  for (const id of [MARIA, LUIS]) table.presence.disconnect(id)
  // Both have been away for over a minute, so there is nobody left to win, and the match is called
  // off.
  world.clock.pass(61_000)
  expect([firesOf(MARIA), firesOf(LUIS)]).toEqual(before)
  // Luis was told last, so his message comes first.
  expect(world.inboxMessages.slice(0, 2).map(({ user_id, title }) => [user_id, title])).toEqual(
    [MARIA, LUIS].toReversed().map((id) => [id, expect.stringContaining('recuperaste 5 🔥')]),
  )
})

test('nothing moves in the first four seconds, and a win over bots alone brings no points', () => {
  const { world, roomFor } = openHouse()
  const table = roomFor(5, 'maria')
  table.room.arena.fill_with_bots = true
  const { rating, matches_won } = ratingOf(world, MARIA)
  start(table, MARIA)
  const { battle } = table.room.arena.match!
  world.clock.pass(3900)
  // After 3.9 s the battle exists, but its time hasn't moved and the snapshot gives no start.
  expect([snapshotIn(table)!.startedAt, battle.time]).toEqual([undefined, 0])
  winFor(table, MARIA)
  expect(snapshotIn(table)!.startedAt).toBeDefined()
  // The win is counted, but the rating stays, as there was no human rival.
  expect(ratingOf(world, MARIA)).toMatchObject({ rating, matches_won: matches_won + 1 })
})

test("a second device that only shows the match doesn't disturb the player", () => {
  const { world, roomFor } = openHouse()
  const table = roomFor(5, 'maria', 'luis')
  for (const device of ['phone', 'computer']) table.presence.connect(MARIA, device)
  start(table, MARIA)
  world.clock.pass(4100)
  const { fighters } = table.room.arena.match!.battle
  const from = fighters[0]!.x
  const hands = { dy: 0, aiming: { x: 1, y: 0 }, shooting: false, dash: false }
  takeInput(table, MARIA, { ...hands, dx: 1 }, 'phone')
  // The computer's idle controls come after the phone's, and would stop Maria if the latest input
  // simply won.
  takeInput(table, MARIA, { ...hands, dx: 0 }, 'computer')
  world.clock.pass(200)
  const there = fighters[0]!.x
  expect(there).toBeGreaterThan(from + 0.5)
  takeInput(table, MARIA, { ...hands, dx: 0 }, 'phone')
  world.clock.pass(200)
  // The phone's own stop does count, so the place is exactly the same 200 ms later.
  expect(fighters[0]!.x).toBe(there)

  // The phone loses its connection, and the computer takes over.
  takeInput(table, MARIA, { ...hands, dx: 1 }, 'phone')
  // After 1.1 s without input from the phone, the computer's controls are accepted.
  world.clock.pass(1100)
  takeInput(table, MARIA, { ...hands, dx: 0 }, 'computer')
  const stopped = fighters[0]!.x
  world.clock.pass(200)
  expect(fighters[0]!.x).toBe(stopped)
})

test('in the queue, two players meet at once, a single one meets bots, and one who accepted stays in it', () => {
  const { world, matchmaking } = openHouse()
  const offerOf = (userId: string) => matchmaking.statusOf(userId).matchGroupId
  matchmaking.wait(MARIA, '1v1')
  // Rosa waits for another team size, so she mustn't be matched with either of the others.
  matchmaking.wait(ROSA, '3v3')
  matchmaking.wait(LUIS, '1v1')
  expect(offerOf(MARIA)).toBe(offerOf(LUIS))
  expect(offerOf(ROSA)).toBeUndefined()

  expect(matchmaking.accept(MARIA, offerOf(MARIA))).toBe(true)
  // A second answer to the same offer is refused.
  expect(matchmaking.accept(MARIA, offerOf(MARIA))).toBe(false)
  // Luis never answers, so the offer lapses. He is out of the queue, while Maria waits again with
  // her time counted from zero.
  world.clock.pass(30_000)
  expect(matchmaking.statusOf(LUIS)).toEqual({ inQueue: false })
  expect(matchmaking.statusOf(MARIA)).toMatchObject({ status: 'waiting', elapsedSeconds: 0 })
  // Nobody else waits for a 1v1, so the new offer is for Maria alone, and the room is filled with
  // bots.
  world.clock.pass(8000)
  const offer = offerOf(MARIA)
  matchmaking.accept(MARIA, offer)
  matchmaking.openIfReady(offer)
  const { room } = matchmaking.roomOf(MARIA)!
  expect(room.arena).toMatchObject({ team_size: 1, fill_with_bots: true })
})

test('a player who accepts a match and never comes gets a message when somebody waits in the room', () => {
  const { world, matchmaking } = openHouse()
  const people = [MARIA, LUIS]
  for (const id of people) matchmaking.wait(id, '1v1')
  const offer = matchmaking.offerTo(MARIA)!.id
  for (const id of people) matchmaking.accept(id, offer)
  // The room is opened by a call of its own, once everybody has accepted.
  matchmaking.openIfReady(offer)
  const { room, presence } = matchmaking.roomOf(MARIA)!
  presence.connect(MARIA, MARIA)
  world.clock.pass(10_000)
  // `waiting` holds the id of the room the message is about, which sorts out other messages.
  const calls = world.inboxMessages.filter(({ waiting }) => waiting === room.id)
  expect(calls.map(({ user_id }) => user_id)).toEqual([LUIS])
})

test('a host whose start was refused gets a message when the absent player is back', () => {
  const { world, roomFor } = openHouse()
  const table = roomFor(5, 'maria', 'luis')
  world.clock.pass(10_000)
  // This look keeps Maria present. At the start, 5 s later, Luis has been silent for 15 s and is
  // the one who is missing.
  look(table, MARIA)
  world.clock.pass(5000)
  expect(() => start(table, MARIA)).toThrow('luis no está en la sala')
  world.clock.pass(15_000)
  look(table, LUIS)
  const calls = () => world.inboxMessages.filter(({ waiting }) => waiting === table.room.id)
  // Newest first: Luis was called when the start failed, and Maria when he came back and she was
  // away.
  expect(calls().map(({ user_id }) => user_id)).toEqual([MARIA, LUIS])

  // Maria has been there, and puts her phone away just as Luis comes back again.
  world.clock.pass(15_000)
  for (const call of calls()) call.is_read = true
  for (const id of [MARIA, LUIS]) look(table, id)
  world.clock.pass(15_000)
  // The message to Maria is on top and unread again, although she had read the one before.
  expect(calls()[0]).toMatchObject({ user_id: MARIA, is_read: false })
})
