/*
 * Checks caída at two levels. The first tests build a bare Match by hand and drive playCard on it,
 * so the rules are tested without rooms, money or time. The later ones open a real table on a
 * Backend whose clock is held, then use the functions of play.ts and let time run with clock.pass,
 * which sets off turn limits, messages and refunds. The last test plays many random games on one
 * backend and checks that cards and coins add up.
 */
import { expect, test } from 'vitest'
import type { CaidaCard } from '@/games/tables/caidaRecords'
import { families } from '../../families.ts'
import { Backend } from '../../server/backend.ts'
import { pick, seededChance } from '../../server/chance.ts'
import { PEOPLE } from '../../server/people.ts'
import { moneyIn } from '../moneyIn.ts'
import { Tables } from '../tables.ts'
import { caida } from './caida.ts'
import { join, leave, noteLook, play, start, stateFor } from './play.ts'
import { lowestCard, type Match, type Player, playCard } from './rules.ts'

/**
 * The order matters: matchOf gives seats in it, and the first two ids become ANA and BETO, who
 * open and join most rooms below.
 */
const IDS = [PEOPLE.maria.id, PEOPLE.luis.id, PEOPLE.sofia.id, PEOPLE.rosa.id]
const [ANA, BETO] = IDS as [string, string]
/**
 * Every card has the same suit, so a match built from these may hold identical cards. The tests
 * that use them compare ranks only.
 */
const cards = (...ranks: number[]) => ranks.map((rank): CaidaCard => ({ suit: 'oros', rank }))
const ranksOf = (some: CaidaCard[]) => some.map(({ rank }) => rank)

/**
 * Builds a match in the middle of play, with the first player to move. The deck is empty by
 * default, so a test that uses up the hands without giving one reaches the final count and a new
 * deal.
 */
function matchOf(table: number[], hands: number[][], deck: number[] = []): Match {
  const players = hands.map((hand, place) => ({
    id: IDS[place]!,
    name: `J${place}`,
    hand: cards(...hand),
    score: 0,
    taken: 0,
  }))
  return { players, turn: 0, table: cards(...table), deck: cards(...deck) }
}

/**
 * Plays the first card of whoever has the turn, which playCard itself moves on, so `count` covers
 * all players together and not each one. The fixed seed keeps any new deal the same on every run.
 */
function playFirstCards(match: Match, count: number) {
  for (let played = 0; played < count; played++) {
    playCard(match, match.players[match.turn]!.hand[0]!, seededChance(1))
  }
  return match.players.map(({ score }) => score)
}

// The columns are the table, the card of each player, the ranks left and the scores. In the second
// case, 6 takes 6, 7 and 10 but not 12, since 11 is missing; then 1 stays, which leaves 5, 12, 1.
// The spare 2 in each hand keeps the deal from ending after two cards, which would change the
// table and the scores.
test.each([
  ['cards without a match stay', [1], 3, 5, [1, 3, 5], [0, 0]],
  ['a run goes from 7 to 10, and ends at a gap', [5, 6, 7, 10, 12], 6, 1, [5, 12, 1], [0, 0]],
  ['a card that lay there is no caída', [1, 4], 2, 4, [1, 2], [0, 0]],
  ['a caída', [1], 7, 7, [1], [0, 1]],
  ['a caída with a 10', [1], 10, 10, [1], [0, 2]],
  ['a caída with a 12 that empties the table', [], 12, 12, [], [0, 8]],
  ['a card that took cannot be fallen on', [1, 3], 3, 3, [1, 3], [0, 0]],
])('%s', (_case, table, first, second, left, scores) => {
  const match = matchOf(table, [
    [first, 2],
    [second, 2],
  ])
  expect(playFirstCards(match, 2)).toEqual(scores)
  expect(ranksOf(match.table)).toEqual(left)
})

// After the 3 and the 5, the deck gives 7, 7, 3 to the first player and 11, 11, 5 to the second.
// Both have a pair, but only the 11s score. Their 3 points are still missing after the seventh
// card and appear with the eighth, the last of these hands.
test('only the highest pair is a ronda, and its points count at the end of the hand', () => {
  const match = matchOf([1], [[3], [5]], [7, 7, 3, 11, 11, 5, ...ranksOf(cards(1, 2, 3, 4, 5, 6))])
  expect(playFirstCards(match, 7)).toEqual([0, 0])
  expect(playFirstCards(match, 1)).toEqual([0, 3])
})

// The first player takes a 3 with a 3 and has 20 cards. The 5 takes nothing, so the 1 and the 5
// left on the table also go to the first player: 22, or 2 above the share of 20. A new deal
// follows: 40 cards less 4 on the table and 6 in hands leave 30.
test('the last player to take cards gets the rest, and cards above the share are points', () => {
  const match = matchOf([1, 3], [[3], [5]])
  match.players[0]!.taken = match.players[1]!.taken = 18
  expect(playFirstCards(match, 2)).toEqual([2, 0])
  expect([match.deck.length, new Set(ranksOf(match.table)).size, match.turn]).toEqual([30, 4, 1])
})

/**
 * Creating the room already seats the host and takes their stake, so tests can start from here
 * without a join for them.
 */
function openRoom(backend: Backend, host_id: string, bet_amount = 100) {
  backend.world.clock.hold()
  const draft = { name: '', host_id, max_players: 4, mode: 'coins' } as const
  return new Tables(backend, caida).create({ ...draft, caida: { bet_amount } }, bet_amount)
}

/**
 * The user's id also serves as the id of the connection, so a test can later disconnect a player
 * by that id alone. The match exists only after start, hence the assertion.
 */
function startGame(backend: Backend, ids: string[], bet_amount = 100) {
  const table = openRoom(backend, ids[0]!, bet_amount)
  for (const id of ids) {
    join(table, id)
    table.presence.connect(id, id)
  }
  start(table, ids[0]!)
  return { table, match: table.room.caida.match! }
}

// Of 40 cards, Ana may see her own 3 and the 4 on the table. Beto's 3 and the 30 in the deck make
// the 33 nulls.
test('players see and play only their own cards, and after a turn without a move the lowest card is played', () => {
  const backend = new Backend(families)
  const { table, match } = startGame(backend, [ANA, BETO])
  const [ana, beto] = match.players as [Player, Player]
  const { hands, deck } = stateFor(match, ANA)
  expect([...hands[BETO]!, ...deck]).toEqual(Array(33).fill(null))
  expect(() => play(table, BETO, beto.hand[0])).toThrow('No es tu turno')
  expect(() => play(table, ANA, beto.hand[0])).toThrow('No tienes esa carta')
  const lowest = lowestCard(ana)
  backend.world.clock.pass(60_000)
  expect([ana.hand.length, ana.hand.includes(lowest)]).toEqual([2, false])
})

// Ana loses the first turn after a full minute, but the next one within 1.5 seconds, so her hand
// goes from 3 cards to 1 while Beto has played once.
test('the game waits only once for a player who leaves during their turn', () => {
  const backend = new Backend(families)
  const { table, match } = startGame(backend, [ANA, BETO])
  const { clock } = backend.world
  noteLook(table, ANA)
  clock.pass(60_000)
  play(table, BETO, match.players[1]!.hand[0])
  clock.pass(1500)
  expect(match.players.map(({ hand }) => hand.length)).toEqual([1, 2])
})

// Ana's look comes halfway through Beto's minute. It takes her off the absent list without giving
// him more time.
test('the game waits again for a player who has come back, whoever else leaves', () => {
  const backend = new Backend(families)
  const { table } = startGame(backend, [ANA, BETO, PEOPLE.sofia.id])
  const { clock } = backend.world
  clock.pass(60_000)
  expect(table.room.caida.absent_ids).toEqual([ANA])
  clock.pass(30_000)
  noteLook(table, ANA)
  clock.pass(30_000)
  expect(table.room.caida.absent_ids).toEqual([BETO])
})

test('players on other pages get a message when a guest comes and when the game begins', () => {
  const backend = new Backend(families)
  const { world } = backend
  const table = openRoom(backend, ANA)
  const news = () =>
    world.inboxMessages
      .filter(({ title }) => title.includes(table.room.code))
      .map(({ user_id, title }) => [user_id, title.split(' ')[0]])
  noteLook(table, ANA)
  join(table, BETO)
  expect(news()).toEqual([])
  // She left the room just before he came. Another guest comes and leaves.
  join(table, PEOPLE.carlos.id)
  leave(table, PEOPLE.carlos.id)
  world.clock.pass(15_000)
  expect(news()).toEqual([[ANA, 'luis']])
  join(table, PEOPLE.sofia.id)
  start(table, ANA)
  expect(news()).toEqual([
    [BETO, 'La'],
    [ANA, 'sofia'],
    [ANA, 'luis'],
  ])
  // Sofía looked at the room just before the start; her phone is in a pocket, and still reads it.
  world.clock.pass(100)
  // With the 100 ms before it, the next pass completes 15 seconds since the start. A look this
  // soon after the start doesn't spare her the message.
  noteLook(table, PEOPLE.sofia.id)
  world.clock.pass(14_900)
  expect(news()[0]).toEqual([PEOPLE.sofia.id, 'La'])
})

test('when the host leaves, the next one gets a message if they are on another page', () => {
  const backend = new Backend(families)
  const { world } = backend
  const table = openRoom(backend, ANA)
  for (const id of [BETO, PEOPLE.sofia.id]) join(table, id)
  world.clock.pass(15_000)
  noteLook(table, PEOPLE.sofia.id)
  leave(table, ANA)
  expect(world.inboxMessages[0]).toMatchObject({ user_id: BETO, message_type: 'te_esperan' })
})

// `news` stays a reference to the stored message, so the last check sees it marked as read in
// place.
test('a player who stays away too long reads that their stake is refunded, until they have a seat again', () => {
  const backend = new Backend(families)
  const { world } = backend
  const table = openRoom(backend, ANA)
  noteLook(table, ANA)
  world.clock.pass(300_000)
  join(table, BETO)
  world.clock.pass(300_000)
  const news = world.inboxMessages[0]
  const title = `Perdiste tu lugar en la sala ${table.room.code} y recuperaste 100 🪙`
  expect(news).toMatchObject({ user_id: ANA, title, is_read: false })
  join(table, ANA)
  expect(news?.is_read).toBe(true)
})

// Both begin at 23, one point short of the 24 that wins, so the game ends soon. Only the player at
// the other place looks at the room afterwards, and the prize of 200 is two stakes of 100.
test.each([0, 1])(
  'a player who has left reads the result in the inbox (0 for the winner, 1 for the loser: %s)',
  (place) => {
    const backend = new Backend(families)
    const { world } = backend
    const { table, match } = startGame(backend, [ANA, BETO])
    for (const player of match.players) player.score = 23
    while (!match.winner)
      play(table, match.players[match.turn]!.id, match.players[match.turn]!.hand[0])
    const winnerId = match.winner.id
    const ids = [winnerId, winnerId === ANA ? BETO : ANA]
    noteLook(table, ids[1 - place]!)
    world.clock.pass(15_000)
    const told = world.inboxMessages.filter(({ content }) => content.includes('se lleva 200 💰'))
    expect(told.map(({ user_id, title }) => [user_id, title.split(' ')[0]])).toEqual([
      [ids[place], ['Ganaste', 'Perdiste'][place]],
    ])
  },
)

// Each game seats 2 to 4 different players, starting from another one each round. Before a move,
// there is a 1 in 100 chance that the player disconnects; once they count as gone, the clock plays
// for them. A room may also end without being finished, so the winner's score is checked only in
// finished ones.
test('a thousand games, some of them deserted, lose no cards and no money', () => {
  const backend = new Backend(families)
  const { world } = backend
  const chance = (world.chance = seededChance(7))
  const before = moneyIn(world, 'coins')
  for (let round = 0; round < 1000; round++) {
    const ids = [...IDS, ...IDS].slice(round % 4).slice(0, 2 + chance(3))
    const { table, match } = startGame(backend, ids, 1 + chance(5))
    while (table.room.status === 'playing') {
      const held = match.players.reduce((sum, { hand, taken }) => sum + hand.length + taken, 0)
      if (held + match.table.length + match.deck.length !== 40) throw new Error('A card is lost')
      const { id, hand } = match.players[match.turn]!
      if (chance(100) === 0) table.presence.disconnect(id)
      if (table.presence.isHere(id)) play(table, id, pick(hand, chance))
      else world.clock.pass(60_000)
    }
    expect(table.room.pot).toBe(0)
    if (table.room.status === 'finished') expect(match.winner!.score).toBeGreaterThanOrEqual(24)
  }
  expect([moneyIn(world, 'coins'), world.house.coins]).toEqual([before, 0])
})
