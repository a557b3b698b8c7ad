/*
 * Plays hands through a player's browser page while the test also holds the back end's own
 * objects. The first test creates its table in the lobby; the others get one from `dealHand` and
 * then send the page to it. From there a test moves both sides: clicks and keys for whoever has a
 * browser, `dealer.act` for opponents without one. Results are read from the page and from `hand`,
 * which changes as the play goes on. The `player` fixture holds the games' clock, so a turn runs
 * out only when a test passes time.
 */
import type { Page } from '@playwright/test'
import { Dealer } from '../backend/games/poker/Dealer.ts'
import { poker } from '../backend/games/poker/poker.ts'
import { newPoker } from '../backend/games/poker/pokerRoom.ts'
import { Tables } from '../backend/games/tables.ts'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import type { PokerActionType } from '../src/games/tables/poker/records.ts'
import { putAway } from './app.ts'
import { expect, type Player, test } from './players.ts'

/**
 * `exact` matters for plain strings: 'Sentarse' must not match 'Sentarse en el asiento 1'.
 * Playwright ignores it for a regular expression, which may match anywhere in the label.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).click()
const cardsIn = (page: Page, name: string) => page.getByRole('group', { name }).getByRole('img')

/** Deals a hand with blinds of 5 and 10, and 500 for each player. The first one is the dealer. */
function dealHand(backend: Backend, ids: string[]) {
  const table = new Tables(backend, poker).create({
    name: 'Mesa de prueba',
    host_id: ids[0]!,
    max_players: 9,
    mode: 'coins',
    poker: newPoker('no_limit', 5, 10),
  })
  const dealer = new Dealer(table)
  // A seat is an index into `ids`, so tests turn `hand.toAct.seat` back into a person with
  // `ids[seat]`.
  for (const [seat, id] of ids.entries()) {
    table.user(id).coins_balance = 2500
    dealer.sit(id, seat, 500)
  }
  dealer.deal()
  return { table, dealer, code: table.room.code, hand: table.room.poker.hand! }
}

async function buyIn({ page }: Player, seat: number, amount: string) {
  await press(page, `Sentarse en el asiento ${seat}`)
  await page.getByRole('slider', { name: 'Cantidad' }).fill(amount)
  await press(page, 'Sentarse')
  await expect(page.getByRole('button', { name: 'Levantarse de la mesa' })).toBeVisible()
}

/** Collects every card that reaches a page, by call or by event. */
function overhear(page: Page) {
  // Call this before the page opens its socket, because Playwright reports a socket once, on
  // opening. Cards are kept as JSON text with the rank first, the form that `JSON.stringify` gives
  // for the hand's own cards, so both can be compared as strings.
  const heard = new Set<string>()
  const note = (text: unknown) => {
    for (const [card] of String(text).matchAll(/{"rank":"\w+","suit":"\w+"}/g)) heard.add(card)
  }
  page.on('websocket', (line) => line.on('framereceived', ({ payload }) => note(payload)))
  // Some bodies can't be read, for instance after a navigation. The empty handler keeps such a
  // rejection from failing the test.
  page.on('response', (answer) => void answer.text().then(note, () => {}))
  return heard
}

test('two people play from the lobby to the cash-out, and neither gets a hidden card', async ({
  player,
  backend,
}) => {
  test.slow()
  // An unshuffled deck: the board is 6 to 10 of spades.
  backend.world.chance = () => 0
  const [maria, luis] = [await player('maria', '/poker/lobby'), await player('luis')]
  const heard = overhear(luis.page)
  await press(maria.page, 'Crear Mesa')
  const dialog = maria.page.getByRole('dialog')
  await dialog.getByRole('textbox', { name: 'Ciega Pequeña' }).fill('2,5')
  await expect(dialog.getByText('Sin decimales: cuenta como 2')).toBeVisible()
  await dialog.getByRole('textbox', { name: 'Ciega Pequeña' }).fill('5')
  await expect(dialog.getByRole('textbox', { name: 'Ciega Grande' })).toHaveValue('10')
  // The table is created, but the page doesn't hear of it. A repeated creation would show at the
  // end, where the lobby has to list exactly two tables.
  backend.failNext({ call: 'POST /api/poker/tables', losesAnswer: true })
  await dialog.getByRole('button', { name: 'Crear Mesa' }).click()
  await maria.page.waitForURL(/table\/\d{6}/)
  const code = maria.page.url().slice(-6)
  // The same for the buy-in: 2,500 - 300 leaves 2,200, while a second charge would leave 1,900.
  backend.failNext({ call: `POST /api/poker/tables/${code}/sit`, losesAnswer: true })
  await buyIn(maria, 1, '300')
  await expect(maria.page.getByTitle('Tus Monedas')).toHaveText('2.200 💰')

  backend.world.users.find(({ id }) => id === luis.id)!.coins_balance = 1000
  await luis.page.goto('/poker/lobby')
  await press(luis.page, new RegExp(`Mesa de maria.*${code}`))
  await buyIn(luis, 5, '200')
  await Promise.all([maria.isIn(code), luis.isIn(code)])
  await press(maria.page, 'Iniciar Mano')
  await expect(cardsIn(luis.page, 'Tus cartas')).toHaveCount(2)
  const { hand } = new Tables(backend, poker).get(code).room.poker
  // The dealer gets the jack and the queen of spades.
  hand!.players[1]!.cards = hand!.deck.splice(5, 2)
  // The deck begins with the five cards of the board, so the two at index 5 and 6 can be taken
  // without changing it. With them the dealer has a straight flush from 8 to queen.
  const hidden = hand!.players[1]!.cards.map((card) => JSON.stringify(card))

  await press(maria.page, 'Raise')
  await expect(maria.page.getByRole('textbox', { name: 'Cantidad' })).toHaveValue('15')
  await maria.page.getByRole('textbox', { name: 'Cantidad' }).focus()
  // The decimals are dropped. With the small blind of 5 already paid, 45 more makes 50, so the big
  // blind of 10 has 40 to call and the pot becomes 100.
  await maria.page.keyboard.type('45,5')
  await maria.page.keyboard.press('Enter')
  await press(luis.page, 'Call 40')
  await expect(maria.page.getByText('Flop: 6♠ 7♠ 8♠')).toBeVisible()
  for (const turnedUp of [3, 4, 5]) {
    // After the flop the dealer acts last, so the order of these two matters. The hidden cards are
    // looked for before each check, as the last check leads to the showdown, which reveals them.
    for (const { page } of [luis, maria]) {
      await expect(cardsIn(page, 'Cartas comunitarias')).toHaveCount(turnedUp)
      await expect(page.getByRole('button', { name: 'Check' })).toBeEnabled()
      expect(hidden.filter((card) => heard.has(card))).toEqual([])
      for (const key of ['Tab', 'Tab', 'Enter']) await page.keyboard.press(key)
    }
  }
  await expect(luis.page.getByText('¡maria gana 100!')).toBeVisible()
  const result = luis.page.getByRole('region', { name: 'Última mano' })
  await expect(result).toContainText('maria ganó 100 con Escalera de Color')
  // The winner's two cards, the five of the board, and Luis's two.
  await expect(result.getByRole('img')).toHaveCount(9)
  await press(maria.page, 'Levantarse de la mesa')
  await expect(maria.page.getByText('Te has levantado. Cash-out: 350')).toBeVisible()
  await press(luis.page, 'Levantarse de la mesa')
  await expect(luis.page.getByTitle('Tus Monedas')).toHaveText('950 💰')

  // The winner ends with 300 - 50 + 100 = 350, the other player with 800 + 150 = 950. The single
  // bet shows that the buy-in with the lost answer was charged once.
  expect(maria.history()).toEqual([
    ['game_bet', -300],
    ['poker_cashout', 350],
  ])
  const own = [...hand!.players[0]!.cards, ...hand!.board].map((card) => JSON.stringify(card))
  // Equality is stricter than looking for the hidden cards: it would also fail if the two cards
  // that the dealer held before the exchange had reached this page.
  expect(heard).toEqual(new Set([...own, ...hidden]))
  await press(maria.page, 'Volver')
  await expect(maria.page.getByText('+100')).toBeVisible()
  // The last player to stand up keeps the table.
  await press(luis.page, 'Volver')
  const tables = luis.page.getByRole('list', { name: 'Mesas' }).getByRole('listitem')
  await expect(tables).toHaveText([/Tu mesa/, /Mesa El Ávila/])
})

test('a lost connection costs no turn, and a bet whose answer got lost is paid once', async ({
  player,
  backend,
}) => {
  const [maria, luis] = [await player('maria'), await player('luis')]
  const { page } = maria
  const { dealer, code, hand } = dealHand(backend, [luis.id, maria.id])
  await page.clock.setFixedTime(Date.now())
  await page.goto(`/poker/table/${code}`)
  await maria.isIn(code)
  await expect(page.getByText('Esperando tu turno...')).toBeVisible()
  await maria.loseSignal()
  await maria.isIn(code, false)
  dealer.act(luis.id, { action_type: 'raise', amount: 25 })
  // The pause is longer than a turn's 30 seconds. The turn still has its full time when the player
  // is back.
  backend.world.clock.pass(50_000)
  await maria.comeBack()
  await maria.isIn(code)
  await expect(page.getByRole('button', { name: 'Call 20' })).toBeVisible()
  await expect(page.getByRole('timer')).toHaveText('30s')

  backend.world.clock.pass(8000)
  await page.reload()
  await expect(page.getByRole('timer')).toHaveText('22s')
  const action = `POST /api/poker/tables/${code}/action`
  backend.failNext({ call: action, losesAnswer: true, thenAwayFor: Infinity })
  await press(page, 'Call 20')
  await expect(page.getByText('Aún no sabemos si se realizó')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Fold' })).toBeDisabled()
  backend.restoreNetwork()
  // The browser itself was not offline in this step, so it fires no `online` event of its own.
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(page.getByRole('button', { name: 'Check' })).toBeEnabled()
  // One request was enough. Each player has paid 30, the dealer as 5 + 25 and the other as 10 +
  // 20, and `paid` counts hundredths.
  expect([backend.calls(action).length, hand.players[0]!.paid]).toEqual([1, 3000])
})

test('a move that got stuck can be played after a reconnection or a reload', async ({
  player,
  backend,
}) => {
  const { id, page, isIn } = await player('maria')
  const { dealer, code, hand } = dealHand(backend, [id, PEOPLE.luis.id])
  await page.goto(`/poker/table/${code}`)
  await isIn(code)
  // A handler that does nothing neither answers the request nor passes it on, so the back end
  // doesn't hear of the move. `times: 1` lets the next attempt through.
  const hangOnce = () => page.route('**/action', () => {}, { times: 1 })
  await hangOnce()
  await press(page, 'Call 5')
  await expect(page.getByRole('button', { name: 'Call 5' })).toBeDisabled()
  backend.dropConnections(id)
  // No button is pressed after the connection drops, so the page has to get the stuck call through
  // by itself before the turn can go to seat 1.
  await expect.poll(() => hand.toAct?.seat, { timeout: 20_000 }).toBe(1)
  dealer.act(PEOPLE.luis.id, { action_type: 'raise', amount: 20 })

  await hangOnce()
  await press(page, 'Call 20')
  await expect(page.getByRole('button', { name: 'Call 20' })).toBeDisabled()
  await page.reload()
  await press(page, 'Call 20')
  await expect.poll(() => hand.board.length).toBe(3)
})

test('a player whose turn passes while the phone is away is called, and pays no further blinds', async ({
  player,
  backend,
}) => {
  const { id, page, isIn } = await player('maria')
  const others = [PEOPLE.luis.id, PEOPLE.carlos.id] as const
  // The browser's player has seat 2 and the big blind of 10. The raise and the call put in 20
  // each, which makes the pot of 50.
  const { table, dealer, code, hand } = dealHand(backend, [...others, id])
  const act = (action_type: PokerActionType) =>
    dealer.act(others[hand.toAct!.seat]!, { action_type, amount: 20 })
  await page.goto(`/poker/table/${code}`)
  await isIn(code)
  await expect(page.getByText('Esperando tu turno...')).toBeVisible()
  await putAway(page)
  for (const action of ['raise', 'call'] as const) act(action)
  const calls = [{ user_id: id, url: `/poker/table/${code}` }]
  await expect(() => expect(backend.world.pushes).toMatchObject(calls)).toPass()

  // The absent player's 30 seconds run out, and the hand goes on to the flop without her.
  backend.world.clock.pass(30_000)
  await expect(page.getByText(/^Flop/)).toBeVisible()
  act('fold')
  await expect(page.getByText(/gana 50!$/)).toBeVisible()
  // The opponents have no browser, so their presence is entered by hand. The next hand must then
  // be dealt to these two alone.
  for (const one of others) table.presence.connect(one, one)
  dealer.startHand(others[0])
  expect(table.room.poker.dealtIds).toEqual(others)
})

test('a player who loses everything reads the winning hand, even if the next one is dealt at once', async ({
  player,
  backend,
}) => {
  const { id, page, isIn } = await player('maria')
  const ids = [PEOPLE.luis.id, PEOPLE.carlos.id, id]
  backend.world.chance = () => 0
  const { dealer, code, hand } = dealHand(backend, ids)
  await page.goto(`/poker/table/${code}`)
  await isIn(code)
  // One opponent gets the king and the ace of spades, with 8 to queen on the board.
  hand.players.find(({ seat }) => seat === 0)!.cards = hand.deck.splice(5, 2)
  // Seat 1 folds and the other two go all in, until nobody is left to act.
  while (hand.toAct) {
    const { seat } = hand.toAct
    dealer.act(ids[seat]!, { action_type: seat === 1 ? 'fold' : 'all_in' })
  }
  backend.world.clock.pass(6000)
  dealer.deal()
  await expect(page.getByText('Pre-Flop')).toBeVisible()
  await expect(page.getByRole('region', { name: 'Última mano' })).toContainText('con Escalera Real')
})

test('a double tap on "Raise" only opens the amount', async ({ player, backend }) => {
  const { id, page } = await player('maria')
  const { code } = dealHand(backend, [id, PEOPLE.luis.id])
  await page.goto(`/poker/table/${code}`)
  await page.getByRole('button', { name: 'Raise' }).dblclick()
  await expect(page.getByRole('textbox', { name: 'Cantidad' })).toBeVisible()
  expect(backend.calls(`POST /api/poker/tables/${code}/action`)).toEqual([])
})

test('a bet can be typed above a phone’s keyboard, which covers half of the page', async ({
  player,
  backend,
}) => {
  const { id, page } = await player('maria')
  const { code, hand } = dealHand(backend, [id, PEOPLE.luis.id])
  await page.goto(`/poker/table/${code}`)
  await press(page, 'Raise')
  await page.getByRole('textbox', { name: 'Cantidad' }).click()
  await page.setViewportSize({ width: 360, height: 300 })
  await page.keyboard.type('45')
  await expect(page.getByRole('textbox', { name: 'Cantidad' })).toBeInViewport({ ratio: 1 })
  await page.keyboard.press('Enter')
  // The small blind of 5 and the typed 45 make 50, or 5000 hundredths.
  await expect.poll(() => hand.players.map(({ paid }) => paid)).toContain(5000)
})

for (const [width, height] of [
  [360, 680],
  [1280, 800],
] as const) {
  test(`at ${width} px nine seats cover neither each other nor the cards`, async ({
    player,
    backend,
  }) => {
    const { id, page } = await player('maria')
    const others = backend.world.users.map((user) => user.id).filter((other) => other !== id)
    // The browser's player gets seat 4. Seats 1 and 2 pay the blinds, so seat 3 acts first, and
    // its raise passes the turn to her, which brings the timer into the picture.
    const { dealer, code } = dealHand(backend, others.slice(0, 8).toSpliced(4, 0, id))
    dealer.act(others[3]!, { action_type: 'raise', amount: 40 })
    await page.setViewportSize({ width, height })
    await page.goto(`/poker/table/${code}`)
    await expect(page.getByRole('timer')).toBeInViewport()

    const boxes = await page
      .getByRole('group')
      .evaluateAll((groups) => groups.map((group) => group.getBoundingClientRect().toJSON()))
    // The comparisons are strict, so boxes that merely touch don't overlap. `a !== b` keeps a box
    // from being compared with itself.
    const overlap = (a: DOMRect, b: DOMRect) =>
      a !== b && a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom
    expect(boxes).toHaveLength(12)
    expect(boxes.filter((a) => a.right > width || boxes.some((b) => overlap(a, b)))).toEqual([])
  })
}
