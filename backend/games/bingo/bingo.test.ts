/*
 * Plays bingo rooms from the purchase of cards to the payout, calling the room's functions
 * directly instead of sending requests. Each test gets a new backend from `setUp`, with a clock
 * that it moves itself and a seeded chance, so waits of minutes take no time and games can be
 * repeated. `open` seats players with paid cards, and `follow` plays for them after a number. Many
 * tests concern presence: who is disconnected, whose page merely counts as open, and who has just
 * looked decides who becomes host and who gets a message.
 */
import { expect, test } from 'vitest'
import type { BingoRoomSettings } from '@/games/tables/bingoRecords'
import { families } from '../../families.ts'
import { Backend } from '../../server/backend.ts'
import { pick, seededChance, shuffled } from '../../server/chance.ts'
import { moneyIn } from '../moneyIn.ts'
import { Tables } from '../tables.ts'
import { bingo } from './bingo.ts'
import { createRoom } from './calls.ts'
import { makeGrid } from './cards.ts'
import { callBingo, drawByHand, markNumber, setAutoCall } from './play.ts'
import { type BingoTable, closeRoom, viewOf } from './room.ts'
import { hasBingo, splitPot } from './rules.ts'
import { countWin, weekOf } from './tournament.ts'
import { admit, buyCards, kick, leave, requestNewRound, setReady, start } from './waiting.ts'

function setUp() {
  const backend = new Backend(families)
  const { world } = backend
  world.clock.hold()
  world.chance = seededChance(7)
  // Everybody can afford any purchase here. The tournament test also counts prizes from this
  // amount.
  for (const user of world.users) Object.assign(user, { coins_balance: 1e6, fires_balance: 1e6 })
  // The first player becomes the host. All of them are connected, have one card and are ready, so
  // the room can start at once unless a test changes something.
  const open = (players: string[], wish: Partial<BingoRoomSettings> = {}) => {
    const host = world.users.find(({ id }) => id === players[0])!
    const table = createRoom(new Tables(backend, bingo), host, {
      mode: '75',
      pattern_type: 'line',
      card_cost: 7,
      currency_type: 'coins',
      max_players: 30,
      max_cards_per_player: 3,
      is_public: true,
      ...wish,
    })
    for (const id of players) {
      table.presence.connect(id, id)
      // The last argument declares the player ready. Without it, a purchase leaves them not ready,
      // which the tests use to hold up a start.
      buyCards(table, id, 1, true)
    }
    return table
  }
  const [ana, beto, cleo] = world.users.map(({ id }) => id) as [string, string, string]
  return { world, clock: world.clock, open, ana, beto, cleo }
}

/** All players mark the last number, and the first with a complete card calls bingo. */
function follow(table: BingoTable, sleeperId?: string): void {
  const { round } = table.room.bingo
  for (const [userId, cards] of Object.entries(round.cards)) {
    if (userId === sleeperId) continue
    for (const { id, grid } of cards) {
      // A flat position is turned back into row and column: in a grid five wide, place 13 is row
      // 2, column 3.
      const place = grid.flat().findIndex((cell) => cell?.value === round.drawn.at(-1))
      if (place < 0) continue
      const width = grid[0]!.length
      markNumber(table, userId, id, { row: Math.floor(place / width), col: place % width })
      // Returns from the whole function, so at most one player calls bingo per number. Those later
      // in the order don't even mark it.
      if (hasBingo(round, userId, id)) return callBingo(table, userId, id)
    }
  }
}

test('only the first to call bingo wins, and the second reads who that was', () => {
  const { world, clock, open, ana, beto } = setUp()
  // A copy, so that the counts from before stay as they were when the game adds to them.
  const before = structuredClone(world.bingoStats)
  const table = open([ana, beto])
  start(table, ana)
  while (table.room.status === 'playing') {
    clock.pass(4000)
    // With nothing drawn yet, there is no last number to look for.
    if (table.room.bingo.round.drawn.length > 0) follow(table)
  }
  const winnerId = table.room.bingo.results[ana]!.winner!.userId
  const { played, won } = before[winnerId]!
  expect(world.bingoStats[winnerId]).toEqual({ played: played + 1, won: won + 1 })
  // The card's id doesn't exist, yet the error names the winner: that a game has been won must be
  // checked before the card.
  expect(() => callBingo(table, winnerId === ana ? beto : ana, 'any')).toThrow(
    `${table.nameOf(winnerId)} cantó bingo primero`,
  )
})

test('a host who falls asleep reads who calls the numbers now, and who has won', () => {
  const { world, clock, open, ana, beto, cleo } = setUp()
  const table = open([ana, beto, cleo])
  start(table, ana)
  table.presence.disconnect(ana)
  while (table.room.status === 'playing') {
    clock.pass(4000)
    // Cleo is away at the moment when bingo may be called, and back right after it. So short an
    // absence must not bring her a message.
    table.presence.disconnect(cleo)
    if (table.room.bingo.round.drawn.length > 0) follow(table, ana)
    for (const id of [beto, cleo]) table.presence.connect(id, id)
  }
  // They have already seen the result.
  for (const id of [beto, cleo]) table.presence.disconnect(id)
  clock.pass(10_000)
  const news = world.inboxMessages.filter(({ title }) => title.includes(table.room.code))
  // Both messages belong to Ana: one about the result, one about the lost role of host.
  expect(news).toHaveLength(2)
  for (const title of [/^Ya hay bingo/, /^Ya no eres el host/]) {
    expect(news).toContainEqual(
      expect.objectContaining({ user_id: ana, title: expect.stringMatching(title) }),
    )
  }
})

test("a new round doesn't wait for a host who closed the page at the last result", () => {
  const { clock, open, ana, beto, cleo } = setUp()
  const table = open([ana, beto, cleo])
  start(table, ana)
  setAutoCall(table, ana, true)
  while (table.room.status === 'playing') {
    clock.pass(4000)
    follow(table)
  }
  requestNewRound(table, cleo)
  // Asking for a new round doesn't make Cleo host by itself. Ana loses the role only after she has
  // been gone for a while.
  expect(table.room.host_id).toBe(ana)
  table.presence.disconnect(ana)
  clock.pass(10_000)
  expect(table.room.host_id).toBe(cleo)
  // Beto hasn't left the result yet.
  requestNewRound(table, cleo)
  // The role goes to Beto, though he hasn't entered the new round.
  leave(table, cleo)
  expect(table.room.host_id).toBe(beto)
  // He enters from the lobby, and sends friends the code.
  buyCards(table, beto, 1)
  table.presence.connect(ana, ana)
  table.presence.disconnect(beto)
  clock.pass(10_000)
  // Ten seconds of absence cost Ana the role, but not Beto, who has paid for the new round. Ana is
  // connected again, but has no card in it.
  expect(table.room.host_id).toBe(beto)
})

test('the next host is somebody who has paid and looks at the room; without one, the new host gets a message', () => {
  const { world, clock, open, ana, beto, cleo } = setUp()
  const visitor = world.users[3]!.id
  // Lets the host leave a room with one visitor and two paying guests, and returns the new host,
  // followed by the receivers of messages about this room.
  const leaveTo = (watcher?: string) => {
    const table = open([ana])
    // The visitor hasn't paid, and would keep the others waiting.
    table.presence.connect(visitor, visitor)
    admit(table, visitor)
    for (const id of [beto, cleo]) {
      table.presence.connect(id, id)
      buyCards(table, id, 1, true)
    }
    // Their pages still count as open.
    clock.pass(15_000)
    // After fifteen seconds without a sign, only those noted here count as looking at the room.
    for (const id of [visitor, watcher]) if (id) table.presence.noteLook(id)
    leave(table, ana)
    const calls = world.inboxMessages.filter(({ waiting }) => waiting === table.room.id)
    return [table.room.host_id, ...calls.map(({ user_id }) => user_id)]
  }
  // Cleo is chosen over Beto, who paid earlier but isn't looking, and needs no message. If neither
  // looks, Beto becomes host and is told; the visitor is passed over both times, although they are
  // looking.
  expect(leaveTo(cleo)).toEqual([cleo])
  expect(leaveTo()).toEqual([beto, beto])
})

test.each(['before', 'just after'])(
  'a host who is away %s the first guest pays gets one message',
  (when) => {
    const { world, clock, open, ana, beto, cleo } = setUp()
    const table = open([ana])
    if (when === 'before') table.presence.disconnect(ana)
    // Three purchases by two guests, to show that the message isn't repeated for each.
    for (const id of [beto, cleo, beto]) buyCards(table, id, 2, true)
    table.presence.disconnect(ana)
    clock.pass(15_000)
    const news = () => world.inboxMessages.filter(({ waiting }) => waiting === table.room.id)
    const title = expect.stringContaining('entró a tu sala')
    expect(news()).toMatchObject([{ user_id: ana, title }])
    // The host has been back, and knows of the guests.
    news()[0]!.is_read = true
    table.presence.connect(ana, ana)
    table.presence.disconnect(ana)
    clock.pass(15_000)
    expect(news()).toHaveLength(1)
  },
)

test('players who hold up the start from elsewhere get one message, and are removed only for that round', () => {
  const { world, clock, open, ana, beto, cleo } = setUp()
  const table = open([ana, beto, cleo])
  // Buying again without declaring herself ready makes Cleo one of those who hold up the start.
  buyCards(table, cleo, 2)
  table.presence.disconnect(cleo)
  // Beto's page still counts as open.
  buyCards(table, beto, 2)
  // Two attempts ten seconds apart, with Ana seen at each. The second must not produce a second
  // message, while Beto's silent page has time to be recognised as such.
  for (const seconds of [10, 10]) {
    table.presence.noteLook(ana)
    expect(() => start(table, ana)).toThrow('Aún no están listos')
    clock.pass(seconds * 1000)
  }
  const calls = world.inboxMessages.filter(({ message_type }) => message_type === 'te_esperan')
  expect(calls.map(({ user_id }) => user_id)).toEqual([beto, cleo])
  setReady(table, beto)
  kick(table, ana, cleo)
  // The request to come back has no purpose once Cleo is removed, so it no longer shows as unread.
  expect(calls[1]!.is_read).toBe(true)
  expect(() => buyCards(table, cleo, 1)).toThrow('te expulsó')

  start(table, ana)
  setAutoCall(table, ana, true)
  while (table.room.status === 'playing') {
    clock.pass(4000)
    follow(table)
  }
  requestNewRound(table, beto)
  // The removal ended with the round: the same purchase that was refused above now gives her a
  // seat.
  buyCards(table, cleo, 1)
  expect(table.isSeated(cleo)).toBe(true)
})

test('a host who couldn’t begin gets one message when nobody is missing any more', () => {
  const { world, clock, open, ana, beto, cleo } = setUp()
  // Returns how many messages about the room Ana gets after a refused start, once `act` has
  // removed the obstacle. With `watches`, she is seen just before it and again five seconds later.
  const callsAfter = (act: (table: BingoTable) => void, watches = false) => {
    const table = open([ana, beto, cleo])
    buyCards(table, cleo, 2)
    expect(() => start(table, ana)).toThrow('Aún no están listos')
    clock.pass(60_000)
    if (watches) table.presence.noteLook(ana)
    act(table)
    clock.pass(5000)
    if (watches) table.presence.noteLook(ana)
    clock.pass(10_000)
    const calls = world.inboxMessages.filter(({ waiting }) => waiting === table.room.id)
    return calls.filter(({ user_id }) => user_id === ana).length
  }
  // It makes no difference whether the missing player gets ready or leaves. If Ana is watching,
  // she sees the change herself and gets nothing.
  expect(callsAfter((table) => setReady(table, cleo))).toBe(1)
  expect(callsAfter((table) => leave(table, cleo))).toBe(1)
  expect(callsAfter((table) => setReady(table, cleo), true)).toBe(0)
})

test('a full room keeps the seats of people who have paid, and frees those of visitors', () => {
  const { clock, open, ana, beto, cleo } = setUp()
  const table = open([ana, beto], { max_players: 3 })
  table.presence.connect(cleo, cleo)
  admit(table, cleo)
  const late = table.world.users[3]!.id
  table.presence.disconnect(beto)
  table.presence.disconnect(cleo)
  // Right after the disconnection, both seats are still taken. Ten seconds later the visitor's is
  // free, while Beto keeps his because he has paid.
  expect(() => buyCards(table, late, 1)).toThrow('La sala está llena')
  clock.pass(10_000)
  buyCards(table, late, 1)
  expect(table.room.player_ids).toEqual([ana, beto, late])
})

test('players with cards who are elsewhere get a message when the numbers begin, which ends with the game', () => {
  const { world, open, ana, beto, cleo } = setUp()
  const table = open([ana, beto, cleo])
  table.presence.disconnect(beto)
  start(table, ana)
  const news = world.inboxMessages.filter(({ title }) => title.includes(table.room.code))
  const metadata = { url: `/bingo/v2/play/${table.room.code}` }
  // No time has passed since the start: a player known to be disconnected is told at once.
  expect(news).toMatchObject([
    { user_id: beto, message_type: 'te_esperan', is_read: false, metadata },
  ])
  closeRoom(table, ana)
  expect(news[0]!.is_read).toBe(true)
})

test("a player who leaves the page just before the numbers begin gets a message, and the others don't", () => {
  const { world, clock, open, ana, beto, cleo } = setUp()
  const table = open([ana, beto, cleo])
  clock.pass(1000)
  start(table, ana)
  // With a good connection, their new page is there at once.
  for (const id of [ana, cleo]) table.presence.connect(id, id)
  // Nobody was disconnected, so at the start all three seemed present. Only the wait shows that
  // Beto's new page never came, and the message must be decided after it.
  clock.pass(15_000)
  const calls = world.inboxMessages.filter(({ message_type }) => message_type === 'te_esperan')
  expect(calls.map(({ user_id }) => user_id)).toEqual([beto])
})

test('a player who is removed while elsewhere reads that their cards were refunded', () => {
  const { world, clock, open, ana, beto, cleo } = setUp()
  const table = open([ana, beto, cleo])
  for (const id of [beto, cleo]) kick(table, ana, id)
  // Beto's page still counts as open, but doesn't answer.
  table.presence.noteLook(cleo)
  clock.pass(10_000)
  const news = world.inboxMessages.filter(({ title }) => title.includes(table.room.code))
  // The refund is the price of his single card, 7. Cleo was removed too, but was seen afterwards,
  // so she gets no message.
  expect(news).toMatchObject([
    { user_id: beto, title: expect.stringMatching(/^El host te sacó .* recuperaste 7 🪙$/) },
  ])
})

test('a player who lost their cards with their connection reads it when they are back, until they buy new ones', () => {
  const { world, clock, open, ana, beto } = setUp()
  const table = open([ana, beto])
  table.presence.disconnect(beto)
  clock.pass(600_000)
  // Holds the message itself and not a copy, so the later change of `is_read` can be seen here.
  const news = world.inboxMessages.find(({ user_id }) => user_id === beto)
  // The page enters the room again automatically.
  admit(table, beto)
  expect(news).toMatchObject({ title: expect.stringMatching(/ recuperaste 7 🪙$/), is_read: false })
  buyCards(table, beto, 1)
  expect(news?.is_read).toBe(true)
})

test('players who are elsewhere when a room closes read that their cards were refunded', () => {
  const { world, clock, open, ana, beto, cleo } = setUp()
  const table = open([ana, beto, cleo])
  start(table, ana)
  table.presence.disconnect(beto)
  closeRoom(table, ana)
  const newsOf = ({ room }: BingoTable) =>
    world.inboxMessages.filter(({ title }) => title.includes(room.code))
  const isPaidBack = expect.stringMatching(/^Se cerró .* recuperaste 7 🪙$/)
  // Closing a game that has begun refunds the cards too, and Beto, who is disconnected, is told
  // without delay.
  expect(newsOf(table)).toMatchObject([{ user_id: beto, title: isPaidBack }])

  // Here nobody is disconnected when the room closes. Cleo is seen afterwards and Beto isn't,
  // which takes ten seconds to find out.
  const left = open([ana, beto, cleo])
  closeRoom(left, ana)
  left.presence.noteLook(cleo)
  clock.pass(10_000)
  expect(newsOf(left)).toMatchObject([{ user_id: beto, title: isPaidBack }])

  // Nobody closes this room by hand: its only player stays away for ten minutes.
  const empty = open([cleo])
  empty.presence.disconnect(cleo)
  clock.pass(600_000)
  expect(newsOf(empty)).toMatchObject([{ user_id: cleo, title: isPaidBack }])
})

test('a thousand random games neither create nor lose money', () => {
  const { world, clock, open } = setUp()
  const { chance } = world
  const money = () => [moneyIn(world, 'coins'), moneyIn(world, 'fires')]
  const before = money()
  const ends = new Set<string>()
  for (let game = 0; game < 1000; game++) {
    // At least three players, so that two remain when one leaves or is removed below.
    const players = shuffled(world.users, chance)
      .slice(0, pick([3, 3, 4, 11], chance))
      .map(({ id }) => id)
    const table = open(players, {
      mode: pick(['75', '90-in-5x5', '90'] as const, chance),
      pattern_type: pick(['line', 'corners', 'fullcard'] as const, chance),
      currency_type: pick(['coins', 'fires'] as const, chance),
      card_cost: 1 + chance(33),
    })
    const { room } = table
    // Each player buys twice more, and a purchase replaces the one before, so changes in both
    // directions are part of the count.
    for (const id of [...players, ...players]) buyCards(table, id, 1 + chance(3), true)
    const loss = chance(4)
    if (loss === 0) leave(table, pick(players, chance))
    if (loss === 1) kick(table, room.host_id, players[1]!)
    // The host is read from the room again, because the first player may just have left.
    start(table, room.host_id)
    const fate = chance(10)
    // At 0, everybody is gone; at 1, they stay but never mark a number. From 2 on, they play
    // normally.
    if (fate === 0) for (const id of players) table.presence.disconnect(id)
    while (room.status === 'playing') {
      clock.pass(4000)
      if (fate > 1) follow(table)
    }
    // Noted before a new round can set the status back to waiting.
    ends.add(room.status)
    if (chance(4) === 0) requestNewRound(table, room.host_id)
    // Leaves a paid card in a round that never starts. The ten minutes below must bring that money
    // back as well.
    if (room.status === 'waiting') buyCards(table, room.host_id, 2)
    for (const id of players) table.presence.disconnect(id)
    clock.pass(600_000)
    // Money still in a pot would mean that a round ended without paying or refunding it.
    expect(room.pot).toBe(0)
    expect(money()).toEqual(before)
    world.movements.length = 0
  }
  // Both ends must occur, or the thousand games would have tested only one way for money to leave
  // the pot.
  expect([...ends].toSorted()).toEqual(['cancelled', 'finished'])
})

test('bingo cards follow the rules of printed ones', () => {
  const chance = seededChance(1)
  for (let count = 0; count < 100; count++) {
    // Each entry has the mode, how many different numbers a card holds, and the column of a value.
    // In the first, 15 belongs to column 0 and 16 to column 1; in the second, columns are 18 wide.
    // In the last, 1 to 9 go to column 0 and 10 to 19 to column 1, while the cap puts 90 in column
    // 8 beside 80 to 89.
    for (const [mode, numbers, columnOf] of [
      ['75', 24, (value: number) => Math.floor((value - 1) / 15)],
      ['90-in-5x5', 24, (value: number) => Math.floor((value - 1) / 18)],
      ['90', 15, (value: number) => Math.min(8, Math.floor(value / 10))],
    ] as const) {
      const grid = makeGrid(mode, chance)
      const cells = grid.flatMap((row) =>
        row.flatMap((cell, col) =>
          typeof cell?.value === 'number' ? { value: cell.value, col } : [],
        ),
      )
      expect(new Set(cells.map(({ value }) => value)).size).toBe(numbers)
      expect(cells.filter(({ value, col }) => columnOf(value) !== col)).toEqual([])
      // No column may be without a number.
      expect(new Set(cells.map(({ col }) => col)).size).toBe(grid[0]!.length)
    }
  }
})

test('nobody can start early, use or see other people’s cards, or win with numbers not drawn yet', () => {
  const { open, ana, beto } = setUp()
  const table = open([ana, beto])
  buyCards(table, beto, 2)
  expect(() => start(table, ana)).toThrow('Aún no están listos')
  buyCards(table, beto, 1, true)
  // Two cards at 7, one for each player: Beto's change from two cards to one has given him 7 back.
  expect(table.room.pot).toBe(14)
  expect(() => start(table, beto)).toThrow('Solo el host')
  start(table, ana)

  const { id } = table.room.bingo.round.cards[ana]![0]!
  // Neither another player's view nor that of somebody without a seat may contain the id of Ana's
  // card.
  expect(JSON.stringify([viewOf(table, beto), viewOf(table)])).not.toContain(id)
  expect(() => buyCards(table, beto, 3)).toThrow('ya comenzó')
  expect(() => drawByHand(table, beto)).toThrow('Solo el host')
  expect(() => markNumber(table, ana, id, { row: 0, col: 0 })).toThrow('no ha salido')
  expect(() => callBingo(table, beto, id)).toThrow('no es tuyo')
  expect(() => callBingo(table, ana, id)).toThrow('no está completo')
})

test('the numbers go on, whatever the host does', () => {
  const { open, clock, ana, beto, cleo } = setUp()
  const table = open([ana, beto, cleo])
  const { drawn } = table.room.bingo.round
  start(table, ana)
  drawByHand(table, ana)
  // One millisecond short of the two seconds that must lie between numbers drawn by hand.
  clock.pass(1999)
  expect(() => drawByHand(table, ana)).toThrow('espera un momento')
  // Together with the 1999 ms before, 20 seconds have passed since the first number, so the second
  // comes by itself. The next two follow at 4 seconds each, which makes four.
  clock.pass(18_001 + 8000)
  expect(drawn).toHaveLength(4)
  setAutoCall(table, ana, false)
  // With automatic calling off, the long wait of 20 seconds applies again, and it has one
  // millisecond left.
  clock.pass(19_999)
  expect(drawn).toHaveLength(4)

  // Beto is away too, so after a full minute the role passes over him to Cleo.
  for (const id of [ana, beto]) table.presence.disconnect(id)
  clock.pass(59_999)
  expect(table.room.host_id).toBe(ana)
  clock.pass(1)
  expect(table.room.host_id).toBe(cleo)
})

test("a host can't delay the numbers by switching automatic calling on and off", () => {
  const { open, clock, ana, beto } = setUp()
  const table = open([ana, beto])
  start(table, ana)
  // The 21 seconds contain one wait of 20. If switching restarted the wait, no number would come;
  // if it drew one each time, there would be many.
  for (let second = 0; second < 21; second++) {
    setAutoCall(table, ana, true)
    setAutoCall(table, ana, false)
    clock.pass(1000)
  }
  expect(table.room.bingo.round.drawn).toHaveLength(1)
})

test('leftover cents go to the winner', () => {
  // The three parts add up to the whole pot: 0.15 + 0.03 + 0.01 = 0.19.
  expect(splitPot(0.19)).toEqual({ winnerPrize: 0.15, hostPrize: 0.03, platform: 0.01 })
})

test('ten wins in games of ten players earn a prize once a week, counted from Monday', () => {
  const { world, clock } = setUp()
  const winner = world.users.at(-1)!
  // Returns all prizes so far, not only those of this call, so the order of the calls below
  // matters.
  const win = (times: number, players: number) => {
    for (let count = 0; count < times; count++) countWin(world, winner, players)
    return winner.fires_balance - 1e6
  }
  // Ten wins against too few players earn nothing, and neither do nine that count. The tenth
  // brings 3000, and ten more in the same week add nothing.
  expect([win(10, 9), win(9, 10), win(1, 10), win(10, 10)]).toEqual([0, 0, 3000, 3000])
  clock.pass(7 * 86_400_000)
  expect(win(10, 10)).toBe(6000)
  // Midnight in Caracas, which is four hours behind UTC. One millisecond earlier it is still
  // Sunday, in week 53 of the year before.
  const mondayInCaracas = Date.parse('2027-01-04T04:00Z')
  expect([weekOf(mondayInCaracas - 1), weekOf(mondayInCaracas)]).toEqual(['2026-W53', '2027-W01'])
})
