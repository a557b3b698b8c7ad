/*
 * Checks roulette first as bare rules, for payouts and refused chips, and then as a whole table
 * with wallets, messages and the bank. The table tests share a setup with a held clock and two
 * connected people, of whom Ana is the host. A spin therefore stops only when the test passes
 * SPIN_MS, and a test can fix the winning number by replacing the world's chance before that.
 */
import { expect, test } from 'vitest'
import { CHIPS, FIELDS, type RouletteBet } from '@/games/tables/rouletteRecords'
import { families } from '../../families.ts'
import { Backend } from '../../server/backend.ts'
import { pick, seededChance } from '../../server/chance.ts'
import { PEOPLE } from '../../server/people.ts'
import { moneyIn } from '../moneyIn.ts'
import { Tables } from '../tables.ts'
import { clearBets, leave, newWheel, placeBet, spin, SPIN_MS } from './play.ts'
import { roulette } from './roulette.ts'
import { checkedBet, settle, turnWheel } from './rules.ts'

const [ANA, BETO] = [PEOPLE.maria.id, PEOPLE.luis.id]
const on17 = (bet_amount: number): RouletteBet => ({
  bet_type: 'straight',
  bet_numbers: [17],
  bet_amount,
})
const ignore = () => undefined

function openTable(mode: 'fires' | 'coins' = 'coins') {
  const backend = new Backend(families)
  backend.world.clock.hold()
  const wheel = newWheel('host', { min_bet: 1, max_bet_straight: 500, max_bet_outside: 1000 })
  const draft = { name: '', host_id: ANA, max_players: 8, mode } as const
  const table = new Tables(backend, roulette).create({ ...draft, roulette: wheel }, 0)
  for (const id of [ANA, BETO]) table.presence.connect(id, id)
  return { table, world: backend.world }
}

test('over all 37 numbers, a chip on any field pays back 36', () => {
  // The stand-alone chance function returns the wanted number itself, so each of 0 to 36 comes up
  // exactly once.
  const outcomes = Array.from({ length: 37 }, (_, number) => turnWheel(() => number))
  const returns = FIELDS.map((field) =>
    outcomes.reduce((sum, one) => sum + settle([{ ...field, bet_amount: 1 }], one).totalPayout!, 0),
  )
  // The 46 fields are 37 numbers, 3 dozens and 6 even-money bets. A number pays 36 once, a dozen 3
  // for 12 numbers and red 2 for 18 numbers, so each returns 36 of the 37 chips staked.
  expect(returns).toEqual(Array(46).fill(36))
})

test.each([
  [0, 'straight0'],
  [12, 'straight12 dozen1 low even red'],
  [19, 'straight19 dozen2 red odd high'],
  [26, 'straight26 dozen3 even black high'],
])('%i wins %s', (number, names) => {
  // With a chip on every field, the winners show both what must win and what must not. Zero wins
  // on its own number alone.
  const bets = FIELDS.map((field) => ({ ...field, bet_amount: 1 }))
  const won = settle(
    bets,
    turnWheel(() => number),
  ).bets.filter((bet) => bet.won)
  expect(won.map((bet) => bet.bet_type + bet.bet_numbers.join()).join(' ')).toBe(names)
})

test.each([
  [on17(1), [], 'mínima es 5'],
  [on17(10), [on17(25), on17(10)], 'máxima en esta casilla es 40'],
  [on17(-5), [on17(25)], 'no válida'],
  [{ ...on17(5), bet_numbers: [17, 18] }, [], 'no válida'],
])('the chip %o beside %o is refused', (bet, placed, reason) => {
  // The maximum holds for all chips on a field together: 25 + 10 + 10 is 45, over 40. A chip of -5
  // would keep the sum within the limits, so it has to be refused for itself.
  const limits = { min_bet: 5, max_bet_straight: 40, max_bet_outside: 1000 }
  expect(() => checkedBet(bet, placed, limits)).toThrow(reason)
})

test("guests can spin unless the host is there and plays, and bets can't change while the wheel turns", () => {
  const { table, world } = openTable()
  placeBet(table, BETO, on17(10))
  placeBet(table, ANA, on17(10))
  const press = () => spin(table, BETO, ignore)
  expect(press).toThrow('Solo el anfitrión')
  // Reading the message must not lead to a second one: the room remembers that the host was
  // called, whatever the state of the inbox.
  world.inboxMessages[0]!.is_read = true
  expect(press).toThrow('Solo el anfitrión')
  const calls = world.inboxMessages.filter(({ waiting }) => waiting === table.room.id)
  expect(calls).toMatchObject([{ user_id: ANA }])
  table.presence.disconnect(ANA)
  spin(table, BETO, ignore)
  expect(() => placeBet(table, BETO, on17(10))).toThrow('girando')
  expect(() => clearBets(table, BETO)).toThrow('girando')
  leave(table, BETO)
  // Set after the spin has begun, because the number is drawn when the wheel stops.
  world.chance = () => 17
  world.clock.pass(SPIN_MS)
  // 2500 less the chip of 10, plus 36 times 10, although Beto left during the spin.
  expect(table.user(BETO).coins_balance).toBe(2850)
})

test('a player who is elsewhere while the wheel turns reads the result of their bets', () => {
  const { table, world } = openTable()
  placeBet(table, BETO, on17(10))
  placeBet(table, ANA, on17(10))
  table.presence.disconnect(BETO)
  spin(table, ANA, ignore)
  world.chance = () => 17
  world.clock.pass(SPIN_MS + 10_000)
  const [news, older] = world.inboxMessages
  expect(news).toMatchObject({ user_id: BETO, metadata: { url: roulette.path(table.room) } })
  expect(news!.content).toContain('salió el 17 y ganaste 360 🪙')
  // The next message has another title, so the spin wrote its result only once.
  expect(older?.title).not.toBe(news!.title)

  // The last player at the table closes it by leaving.
  leave(table, BETO)
  placeBet(table, ANA, on17(10))
  spin(table, ANA, ignore)
  table.presence.disconnect(ANA)
  // Leaving during the spin doesn't close the table yet. It closes when the wheel stops, after the
  // bet is settled.
  leave(table, ANA)
  world.clock.pass(SPIN_MS + 10_000)
  expect(table.room.status).toBe('cancelled')
  expect(world.inboxMessages[0]!.user_id).toBe(ANA)
  expect(world.inboxMessages[0]!.metadata?.url, 'the room is closed').toBeUndefined()
})

test("a loss counts for the player's promoter, even after the player has left", () => {
  const { table, world } = openTable('fires')
  world.treasury.commissions = []
  placeBet(table, BETO, on17(10))
  table.presence.disconnect(ANA)
  spin(table, BETO, ignore)
  leave(table, BETO)
  world.chance = () => 0
  // The bets, not the seats, decide who is settled, so Beto's loss is still booked under his id.
  world.clock.pass(SPIN_MS)
  expect(world.treasury.commissions).toMatchObject([{ fires: 10, payer_ids: [BETO] }])
})

test('when all players stay away, their bets are refunded and the table closes', () => {
  const { table, world } = openTable()
  placeBet(table, ANA, on17(100))
  table.presence.disconnect(ANA)
  // A waiting room keeps a seat for ten minutes. Then Ana leaves as if by her own choice, which
  // refunds the 100 and closes the empty table. Beto is connected but has no seat, so he doesn't
  // keep it open.
  world.clock.pass(10 * 60_000)
  expect([table.user(ANA).coins_balance, table.room.status]).toEqual([2500, 'cancelled'])
})

test('a thousand spins lose no money between wallets, table and bank', () => {
  const { table, world } = openTable()
  // Bets and wheel draw from one seeded sequence, so a failing run can be repeated exactly.
  const chance = (world.chance = seededChance(11))
  for (const id of [ANA, BETO]) table.user(id).coins_balance = 500_000
  // Has to come after the balances are set, as those add money from nowhere.
  const before = moneyIn(world, 'coins')
  const bet = (id: string) =>
    placeBet(table, id, { ...pick(FIELDS, chance), bet_amount: pick(CHIPS, chance) })
  for (let round = 0; round < 1000; round++) {
    for (let chips = chance(5); chips > 0; chips--) bet(pick([ANA, BETO], chance))
    if (chance(10) === 0) pick([clearBets, leave], chance)(table, BETO)
    // Ana bets in every round, so there is always a chip to spin for, even if Beto has just
    // cleared his or left.
    bet(ANA)
    spin(table, ANA, ignore)
    if (chance(20) === 0) leave(table, BETO)
    world.clock.pass(SPIN_MS)
    // Each stake has gone to a player or to the house by now, so nothing may remain on the table.
    expect(table.room.pot).toBe(0)
  }
  expect(moneyIn(world, 'coins')).toBe(before)
})
