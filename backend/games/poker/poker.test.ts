/*
 * Tests poker from the ranking of cards up to whole tables. The first tests work on bare hands:
 * dealt builds one from chosen stacks and a prepared deck, play feeds it moves written as text,
 * and the outcome is read from the stacks. The later ones use openTable or openDemo, which build a
 * backend and hold its clock, so timeouts, new streets and messages come when a test calls
 * clock.pass. Both return the live poker state next to the Dealer, so a test can read or change it
 * between calls. The last test plays random moves and checks that no money appears or vanishes.
 */
import { expect, test } from 'vitest'
import { turnOf } from '@/games/tables/poker/betting'
import type { PokerActionType, PokerBettingStructure } from '@/games/tables/poker/records'
import { families } from '../../families.ts'
import { Backend } from '../../server/backend.ts'
import { pick, seededChance } from '../../server/chance.ts'
import { PEOPLE } from '../../server/people.ts'
import { Refusal } from '../../server/refusal.ts'
import { moneyIn } from '../moneyIn.ts'
import { Tables } from '../tables.ts'
import { DECK, nameOfHand, strengthOf } from './cards.ts'
import { Dealer } from './Dealer.ts'
import { poker } from './poker.ts'
import { newPoker, stackOf, toChips } from './pokerRoom.ts'
import { act, deal, dealStreet, type Hand, isOver, potOf, settle } from './rules.ts'
import { viewOf } from './views.ts'

/** Cards from a text, as "As 10h". */
const cards = (text: string) =>
  text.split(' ').map((name) => DECK.find(({ rank, suit }) => rank + suit[0] === name)!)

test('the best five of seven cards, from the lowest hand to the highest', () => {
  // Neighbours often differ in one rule alone. In the fourth and fifth hands the third pair is
  // only a kicker, so 9-9-5-5 with a 4 beats the same with a 3. The seventh is a straight up to 5
  // with the ace low, and the added 6h of the eighth lifts it to 6.
  const strengths = [
    'Qs Kh Ad 2c 3s 7h 8d',
    '2s 2h Ad Kc 9s 7h 4d',
    '2s 2h Ad Kc 10s 7h 4d',
    '9s 9h 5d 5c 3s 3h 2d',
    '9s 9h 5d 5c 4s 4h 2d',
    '2s 2h 2d 9c 7s 5h 4d',
    'As 2h 3d 4c 5s Kh Kd',
    'As 2h 3d 4c 5s 6h Kd',
    '10s Jh Qd Kc As Ah Ad',
    '2s 3s 4s 5s 7s 6h 8d',
    '3s 3h 3d 2c 2s 2h Ad',
    '3s 3h 3d 2c 2s 4h 4d',
    '2s 2h 2d 2c Ks Kh Kd',
    '2s 2h 2d 2c Ks Kh Ad',
    'As 2s 3s 4s 5s 6h Ks',
    '10s Js Qs Ks As 2h 2d',
  ].map((hand) => strengthOf(cards(hand)))
  // Dropping duplicates and sorting by number changes nothing only if the list already rises
  // strictly, so a tie between two neighbours fails here as well as a wrong order.
  expect([...new Set(strengths)].toSorted((a, b) => a - b)).toEqual(strengths)
  // Both hands come down to A-A-K-Q-9. The sixth and seventh cards, 3 and 2 against 8 and 7, must
  // not break the tie.
  expect(strengthOf(cards('As Ah Kd Qc 9s 3h 2d'))).toBe(strengthOf(cards('Ad Ac Kh Qs 9d 8h 7d')))
})

// The fourth hand holds the ace of its suit, but its straight flush tops out at 5, so it isn't
// called royal. The fifth reaches the ace and is.
test.each([
  ['Qs Kh Ad 2c 3s 7h 8d', 'Carta Alta'],
  ['9s 9h 5d 5c 3s 3h 2d', 'Doble Par'],
  ['3s 3h 3d 2c 2s 2h Ad', 'Full House'],
  ['As 2s 3s 4s 5s 6h Ks', 'Escalera de Color'],
  ['9s 10s Js Qs Ks As 2d', 'Escalera Real'],
])('%s is called %s', (hand, name) => expect(nameOfHand(cards(hand))).toBe(name))

/** A hand with blinds of 5 and 10. The last stack is the dealer's. */
const dealt = (stacks: number[], structure: PokerBettingStructure = 'no_limit', deck = DECK) =>
  deal(
    { structure, smallBlind: 500, bigBlind: 1000 },
    stacks.map((stack, seat) => ({ seat, stack: toChips(stack) })),
    deck,
  )

/** Plays moves such as "raise:30 call", and deals the next cards after each round. */
function play(hand: Hand, moves: string) {
  // A move without a colon leaves amount undefined. That does no harm, because act reads chips for
  // a bet or a raise alone.
  for (const [action, amount] of moves.split(' ').map((move) => move.split(':'))) {
    act(hand, action as PokerActionType, toChips(amount))
    // Once everybody is all in, no street gives anyone a turn, so this deals on until the board
    // has five cards. Otherwise it stops at the first street where somebody must act.
    while (!hand.toAct && !isOver(hand)) dealStreet(hand)
  }
  return hand
}
const stacksOf = ({ players }: Hand) => players.map(({ stack }) => stack / 100)

// Each row gives stacks, moves, the stacks left and the seat to act. In the last row 80 goes in
// against a big blind of 10, so 70 comes back: 20 + 70 = 90. The pot itself isn't paid out,
// because play never calls settle. In the fourth row the big blind has only 4, yet the others
// still owe 10.
test.each([
  ['of two, the dealer posts the small blind', [100, 100], 'call', [90, 90], 0],
  ['of two, the other begins after the flop', [100, 100], 'call check check', [90, 90], 1],
  ['the big blind may still raise', [100, 100, 100], 'call call', [90, 90, 90], 1],
  ['a short big blind is called in full', [100, 4, 100], 'call call', [90, 0, 90], 0],
  ['what nobody called goes back', [100, 100, 100], 'raise:80 fold fold', [95, 90, 90], undefined],
])('%s', (_case, stacks, moves, left, next) => {
  const hand = play(dealt(stacks), moves)
  expect([stacksOf(hand), hand.toAct?.seat]).toEqual([left, next])
})

// Seat 2 deals and acts first, then seat 0 (small blind), then seat 1 (big blind, 50 chips). A
// raise to 40 raises by 30, so seat 0, with 5 in, needs 35 + 30 = 65. In the sixth row the all-in
// lifts the bet from 40 to 50, less than a full raise of 30, so seat 2 may not raise again. The
// pot limit is 10 to call plus a raise of 15 + 10, which makes 35. With fixed limits the big blind
// counts as the first of four bets, and the bet doubles from the turn on.
test.each([
  ['no_limit', 'check', 'Debes igualar'],
  ['no_limit', 'raise:19', 'mínima es 20'],
  ['no_limit', 'raise:x', 'mínima es 20'],
  ['no_limit', 'raise:501', 'tantas fichas'],
  ['no_limit', 'raise:40 raise:60', 'mínima es 65'],
  ['no_limit', 'raise:40 call all_in raise:100', 'Ya no se puede subir'],
  ['pot_limit', 'all_in', 'máxima es 35'],
  ['fixed_limit', 'raise:21', 'máxima es 20'],
  ['fixed_limit', 'raise:20 raise:25 raise:30 raise:30', 'Ya no se puede subir'],
  ['fixed_limit', 'call call check bet:10 call call bet:10', 'mínima es 20'],
] as const)('%s refuses the last of "%s"', (structure, moves, why) => {
  expect(() => play(dealt([500, 50, 500], structure), moves)).toThrow(why)
})

// Seat 2 puts in 100, but nobody covers more than 50, so 50 returns before the pots are paid. That
// leaves a main pot of 3 × 20 = 60 and a side pot of 2 × 30 = 60. With aces, kings and queens in
// seat order, the stacks end at 60, 60 and 50.
test.each([
  ['each wins only what they covered', 'As Ah Ks Kh Qs Qh', [60, 60, 50]],
  ['equal hands share the side pot', 'As Ah Ks Qh Kh Qs', [60, 30, 80]],
  ['the deepest stack takes all', 'Qs Qh Ks Kh As Ah', [0, 0, 170]],
])('side pots: %s', (_case, holeCards, stacks) => {
  // deal takes two cards at a time from the front of the deck in seat order, so the hole cards
  // come first and the five board cards after them.
  const hand = dealt([20, 50, 100], 'no_limit', cards(`${holeCards} 2c 3d 7c 8d Jc`))
  settle(play(hand, 'all_in all_in all_in'))
  expect(stacksOf(hand)).toEqual(stacks)
})

// The pot is 3 × 2001 = 6003 cents. Half is 3001 with one left over, and seat 0, the first after
// the dealer, gets 3002.
test('an odd cent of a shared pot goes to the first winner left of the dealer', () => {
  const hand = dealt([20.01, 20.01, 20.01], 'no_limit', cards('As Kh Ah Ks 4s 5h 2c 9d 7c 8d Jc'))
  settle(play(hand, 'all_in call call'))
  expect(stacksOf(hand)).toEqual([30.02, 30.01, 0])
})

/**
 * Seats nobody, but connects nine users with 100,000 coins each; the first is the host. Blinds of
 * 1 and 2 allow buy-ins from 40 to 200, which the amounts in the tests have to respect.
 */
function openTable(structure: PokerBettingStructure = 'no_limit') {
  const backend = new Backend(families)
  const { world } = backend
  world.clock.hold()
  const ids = world.users.slice(0, 9).map(({ id }) => id)
  const table = new Tables(backend, poker).create({
    name: '',
    host_id: ids[0]!,
    max_players: 9,
    mode: 'coins',
    poker: newPoker(structure, 1, 2),
  })
  for (const id of ids) {
    table.user(id).coins_balance = 100_000
    table.presence.connect(id, id)
  }
  return { world, table, ids, dealer: new Dealer(table), state: table.room.poker }
}

function openDemo() {
  const backend = new Backend(families)
  const { clock } = backend.world
  clock.hold()
  const table = new Tables(backend, poker).get('759346')
  return { clock, table, dealer: new Dealer(table), state: table.room.poker }
}

test('a turn takes 30 s and waits for a lost connection; an absent player stands up after the hand', () => {
  const { world, table, ids, dealer, state } = openTable()
  const [ana, beto] = ids as [string, string]
  dealer.sit(ana, 0, 100)
  dealer.sit(beto, 1, 100)
  dealer.startHand(ana)
  expect(() => dealer.act(beto, { action_type: 'fold' })).toThrow('No es tu turno')
  // A turn computed from a view without a hand stands for an outdated page. It must be refused
  // even though the player is the one to act.
  const earlier = turnOf({ ...viewOf(table, ana), currentHand: null })
  expect(() => dealer.act(ana, { action_type: 'call', turn: earlier })).toThrow('No es tu turno')
  expect(() => dealer.leave(beto)).toThrow('durante una mano')
  dealer.act(ana, { action_type: 'call' })
  // The second player has already matched the bet, so running out of time checks for them, and the
  // flop comes.
  world.clock.pass(30_000)
  expect(state.hand?.board).toHaveLength(3)

  table.presence.disconnect(beto)
  // For a lost connection the wait is 60 s instead of 30, so after 59 s the turn still stands.
  world.clock.pass(59_000)
  expect(state.hand?.toAct?.seat).toBe(1)
  world.clock.pass(1000)
  dealer.act(ana, { action_type: 'bet', amount: 10 })
  world.clock.pass(0)
  // The uncalled bet of 10 returns, and the pot of 4 goes to the host: 98 + 4 = 102. The other
  // player leaves with the remaining 98 of 100.
  expect(state.seats.map(stackOf)).toEqual([102])
  expect(table.user(beto).coins_balance).toBe(99_998)
})

test("players on other pages aren't dealt in, and the host reads who has come", () => {
  const { world, table, ids, dealer, state } = openTable()
  const [ana, beto, caro] = ids as [string, string, string]
  dealer.sit(ana, 0, 100)
  // Everyone is still connected here, but after 20 s without a look at the table the host no
  // longer counts as present.
  world.clock.pass(20_000)
  table.presence.noteLook(beto)
  dealer.sit(beto, 1, 100)
  const title = `${table.nameOf(beto)} entró a tu sala ${table.room.code} de Poker`
  expect(world.inboxMessages[0]).toMatchObject({ user_id: ana, title })
  world.inboxMessages[0]!.is_read = true
  expect(() => dealer.startHand(beto)).toThrow(`no han vuelto a la mesa: ${table.nameOf(ana)}`)
  const call = `Te esperan en la sala ${table.room.code} de Poker`
  expect(world.inboxMessages[0]).toMatchObject({ user_id: ana, title: call })

  table.presence.noteLook(caro)
  dealer.sit(caro, 2, 100)
  dealer.startHand(beto)
  expect(state.dealtIds).toEqual([beto, caro])
  // The absent player keeps the seat through these ten minutes. The next start gives it up and
  // returns the 100 chips.
  world.clock.pass(600_000)
  expect(state.seats).toHaveLength(3)
  for (const id of [beto, caro]) table.presence.noteLook(id)
  dealer.startHand(beto)
  expect(table.user(ana).coins_balance).toBe(100_000)
  expect(world.inboxMessages[0]?.title).toContain('recuperaste 100 🪙')
})

test('an empty table stays open while its host looks at it from time to time', () => {
  const { world, table, ids, dealer } = openTable()
  dealer.closeIfLeftEmpty()
  // The look comes after 570 s, so at 630 s the table is still open. Ten more minutes without a
  // look close it.
  world.clock.pass(570_000)
  table.presence.noteLook(ids[0]!)
  world.clock.pass(60_000)
  expect(table.room.status).toBe('waiting')
  world.clock.pass(10 * 60_000)
  expect(table.room.status).toBe('cancelled')
})

test('a host who sends out the code before sitting down gets a message when the first friend comes', () => {
  const { world, table, ids, dealer } = openTable()
  dealer.sit(ids[1]!, 1, 100)
  const metadata = { url: `/poker/table/${table.room.code}` }
  expect(world.inboxMessages[0]).toMatchObject({ user_id: table.room.host_id, metadata })
})

test("one person alone can play a hand at the demo's table, also after another has left", () => {
  const { clock, table, dealer, state } = openDemo()
  const { maria, luis, miguel } = PEOPLE
  for (const { id } of [maria, luis]) {
    clock.pass(20 * 60_000)
    table.presence.connect(id, id)
    dealer.sit(id, 0, 200)
    dealer.startHand(id)
    while (state.hand) {
      if (state.hand.toAct?.seat === 0) dealer.act(id, { action_type: 'call' })
      clock.pass(2000)
    }
    expect(state.lastHand?.board).toHaveLength(5)
    // Leaving in the middle of this second hand must not block the table for the next visitor.
    dealer.startHand(id)
    table.presence.disconnect(id)
  }
  clock.pass(20 * 60_000)
  expect(state.seats.map(({ userId }) => userId)).toEqual([miguel.id])

  // When Miguel connects himself, he plays his own hand, and can take his chips with him.
  for (const { id } of [miguel, maria]) table.presence.connect(id, id)
  dealer.sit(maria.id, 0, 200)
  dealer.startHand(maria.id)
  // Who begins depends on where the dealer button has moved, so the visitor may have to call
  // before seat 3 is asked.
  if (state.hand!.toAct!.seat === 0) dealer.act(maria.id, { action_type: 'call' })
  // After 29 s the turn is still open: with the real user connected, nobody acts in their place.
  clock.pass(29_000)
  expect(state.hand!.toAct!.seat).toBe(3)
  dealer.act(miguel.id, { action_type: 'fold' })
  dealer.leave(miguel.id)
  expect(table.presence.isHere(miguel.id)).toBe(true)
  table.presence.disconnect(miguel.id)
  expect(table.presence.isHere(miguel.id)).toBe(false)
})

test("a player who loses all chips while on another page gets a message; one who has seen it doesn't", () => {
  const { world, table, ids, dealer, state } = openTable()
  const players = ids.slice(0, 3)
  for (const [seat, id] of players.entries()) dealer.sit(id, seat, seat === 0 ? 200 : 40)
  dealer.startHand(players[0]!)
  const hand = state.hand!
  // Gives the host aces and the board a third one, so that both short stacks lose everything in
  // this single hand.
  for (const player of hand.players) player.cards = cards(['As Ah', '2c 7d', '2d 7c'][player.seat]!)
  hand.deck = cards('Ac Kd 9h 8s 4c')
  while (hand.toAct) dealer.act(players[hand.toAct.seat]!, { action_type: 'all_in' })
  while (state.hand) world.clock.pass(2000)
  world.clock.pass(5000)
  // This player looks once the result is out and only then disconnects, so no message is due.
  table.presence.noteLook(players[1]!)
  table.presence.disconnect(players[1]!)
  // The others go on at once. Hidden pages read the new hand, which must not count as having seen the last.
  dealer.sit(ids[3]!, 3, 40)
  dealer.startHand(players[0]!)
  table.presence.noteLook(players[2]!)
  world.clock.pass(10_000)
  const told = world.inboxMessages.filter(({ title }) => title.startsWith('Perdiste tus fichas'))
  expect(told.map(({ user_id }) => user_id)).toEqual([players[2]])
})

test('two players who start at the same moment get the same hand', () => {
  const { ids, dealer, state } = openTable()
  const [ana, beto] = ids as [string, string]
  dealer.sit(ana, 0, 100)
  dealer.sit(beto, 1, 100)
  // The second start must neither be refused nor deal again.
  for (const id of [ana, beto]) dealer.startHand(id)
  dealer.act(ana, { action_type: 'fold' })
  expect(state.handsPlayed).toBe(1)
})

test("the result shows each winner's hand, but no cards without a showdown", () => {
  const { world, table, ids, dealer, state } = openTable()
  const [ana, beto, caro] = ids as [string, string, string]
  const bingos = structuredClone(world.bingoStats)
  for (const [seat, buyIn] of [40, 100, 150].entries()) dealer.sit(ids[seat]!, seat, buyIn)
  dealer.startHand(ana)
  for (const [seat, held] of ['7s 7h', 'Js 8h', 'As Ah'].entries()) {
    // A seat's player is the same object as in the hand, so changing its cards here changes what
    // is settled.
    state.seats[seat]!.player!.cards = cards(held)
  }
  state.hand!.deck = cards('2c 3d 7c 8d Jc')
  for (const id of [ana, beto, caro]) dealer.act(id, { action_type: 'all_in' })
  world.clock.pass(6000)
  // The main pot is 3 × 40 = 120 and the side pot 2 × 60 = 120. The loser's aces appear under own,
  // for that viewer alone.
  expect(viewOf(table, caro).lastHand).toEqual({
    winners: [
      { username: table.nameOf(ana), amount: 120, hand_name: 'Trío', cards: cards('7s 7h') },
      { username: table.nameOf(beto), amount: 120, hand_name: 'Doble Par', cards: cards('Js 8h') },
    ],
    board: cards('2c 3d 7c 8d Jc'),
    own: { cards: cards('As Ah'), hand_name: 'Par' },
  })
  expect(viewOf(table, ids[3]!).lastHand?.own).toBeUndefined()

  expect(world.bingoStats).toEqual(bingos)

  dealer.startHand(ana)
  for (const id of [beto, caro]) dealer.act(id, { action_type: 'fold' })
  // The big blind's second coin was never called and went back, so the pot is 1 + 1 = 2. There is
  // no hand_name, board or own hand to show.
  expect(viewOf(table, caro).lastHand).toEqual({
    winners: [{ username: table.nameOf(ana), amount: 2 }],
    board: [],
  })
})

test('a hand that all players have left is refunded, also to one who folded and stood up', () => {
  const { world, table, ids, dealer } = openTable()
  const three = ids.slice(0, 3) as [string, string, string]
  for (const [seat, id] of three.entries()) dealer.sit(id, seat, 100)
  dealer.startHand(three[0])
  dealer.act(three[0], { action_type: 'raise', amount: 50 })
  dealer.act(three[1], { action_type: 'fold' })
  // The small blind of 1 is still in the pot at this point, and the refund below has to bring it
  // back too.
  expect(dealer.leave(three[1])).toBe(99)
  for (const id of three) table.presence.disconnect(id)
  world.clock.pass(60_000)
  expect(three.map((id) => table.user(id).coins_balance)).toEqual([100_000, 100_000, 100_000])
  const news = world.inboxMessages.filter(({ title }) =>
    title.startsWith(`Se cerró la sala ${table.room.code}`),
  )
  expect(news.map(({ user_id }) => user_id).toSorted()).toEqual(three.toSorted())
})

/**
 * Repeated entries are weights: a call is three times as likely as a fold, so more hands get past
 * the first round.
 */
const MOVES = ['fold', 'check', 'check', 'call', 'call', 'call', 'bet', 'raise', 'all_in'] as const

test.each(['no_limit', 'pot_limit', 'fixed_limit'] as const)(
  'a thousand random hands of %s lose no money, and show nobody else’s cards',
  (structure) => {
    const { world, table, ids, dealer, state } = openTable(structure)
    // One seeded source drives both the moves and the world, so a failure can be repeated.
    const chance = (world.chance = seededChance(7))
    const before = moneyIn(world, 'coins')
    const step = () => {
      const [id, roll] = [pick(ids, chance), chance(100)]
      // Buy-ins run from 40 up to just under 200 and include odd cents, to try the rounding.
      if (roll < 8) return dealer.sit(id, chance(9), 40 + chance(16_000) / 100)
      if (roll < 14) return dealer.leave(id)
      if (roll < 15) return table.presence.disconnect(id)
      if (roll < 22) return table.presence.connect(id, id)
      if (roll < 27) return world.clock.pass(chance(35_000))
      if (!state.hand) return dealer.startHand(id)
      const action = { action_type: pick(MOVES, chance), amount: 2 * chance(8) }
      dealer.act(table.room.turn?.user_id ?? id, action)
    }
    const check = (holds: boolean, what: string) => holds || expect.fail(what)

    while (state.handsPlayed < 1000 && table.room.status !== 'cancelled') {
      try {
        step()
      } catch (error) {
        // Many random moves break the rules, and a Refusal is the expected answer. The checks
        // below still run after it, so a refused move must not have shifted any chips.
        if (!(error instanceof Refusal)) throw error
      }
      // With nobody connected, the table would close.
      table.presence.connect(table.room.host_id, table.room.host_id)
      // During a hand a seat's own stack keeps the value from before it, so the player's stack has
      // to be read instead, with the pot added below.
      const stacks = state.seats.map(({ stack, player }) => player?.stack ?? stack)
      const chips = stacks.reduce((sum, stack) => sum + stack, state.hand ? potOf(state.hand) : 0)
      check(chips === Math.round(table.room.pot * 100), 'the chips differ from the money')
      check(Math.min(...stacks) >= 0, 'a stack is below zero')
      // Builds a view in about one step of twenty.
      if (chance(20) > 0) continue
      const { seats, mySeat } = viewOf(table, ids[0]!)
      const others = seats.filter(({ seat_number }) => seat_number !== mySeat)
      // Every card has a suit key, so finding that word among the other seats means that a card
      // has leaked.
      check(!JSON.stringify(others).includes('suit'), "somebody else's card shows")
    }
    expect(state.handsPlayed).toBeGreaterThanOrEqual(1000)

    for (const id of ids) table.presence.disconnect(id)
    world.clock.pass(30 * 60_000)
    // With everybody gone, the table pays out all it holds. The house keeps nothing, and the total
    // matches the one from before the first hand.
    expect([table.room.pot, world.house.coins, moneyIn(world, 'coins')]).toEqual([0, 0, before])
  },
)
