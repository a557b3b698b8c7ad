/*
 * Plays bingo through the lobby, the waiting room, the game and the payout, with a browser page
 * for each person who has to see something. Where the way into a room is not the point, `openRoom`
 * sets it up directly with the back end's own functions, `start` begins the round, and `favour` or
 * `win` then decides which numbers fall and who calls. These helpers change the same room that the
 * pages are shown, so a test can act for a person without a page. Two kinds of time are in play:
 * `backend.world.clock` moves the back end, while a clock installed in a page moves that page's
 * timers, and neither moves the other.
 */
import type { Page } from '@playwright/test'
import { bingo } from '../backend/games/bingo/bingo.ts'
import { createRoom } from '../backend/games/bingo/calls.ts'
import { callBingo } from '../backend/games/bingo/play.ts'
import { type BingoTable, closeRoom, tellState, viewOf } from '../backend/games/bingo/room.ts'
import { buyCards, start } from '../backend/games/bingo/waiting.ts'
import { Tables } from '../backend/games/tables.ts'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import type { BingoRoomSettings } from '../src/games/tables/bingoRecords.ts'
import { button, comeBackTo, passTimeUntil, putAway } from './app.ts'
import { expect, test } from './players.ts'

/**
 * The text may stand in several places at once, and a locator with more than one match would fail,
 * hence `first()`. It returns a promise that retries, so callers must await it.
 */
const said = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).first()).toBeVisible()
/**
 * Without `exact`, a search for 5 would also find 15 or 50. Just the first card is searched, which
 * is the one that `favour` and `win` work on.
 */
const cell = (page: Page, number: number) =>
  page
    .getByRole('region', { name: 'Cartón #1' })
    .getByRole('button', { name: `${number}`, exact: true })

/** Opens a waiting room. The first person is its host, and each holds one card for 10 Coins. */
function openRoom(backend: Backend, people: PersonName[], wish: Partial<BingoRoomSettings> = {}) {
  // The first name must be one of the seeded users, as the `!` skips the check for a missing one.
  const host = backend.world.users.find(({ id }) => id === PEOPLE[people[0]!].id)!
  // A new `Tables` over the same back end is enough: the first test finds a room made on the page
  // through another new one.
  const table = createRoom(new Tables(backend, bingo), host, {
    mode: '75',
    pattern_type: 'line',
    card_cost: 10,
    currency_type: 'coins',
    max_players: 4,
    max_cards_per_player: 3,
    is_public: true,
    ...wish,
  })
  // The purchases go straight to the back end, so a test can call `start` right away, without
  // anybody marking themselves as ready on a page.
  for (const name of people) buyCards(table, PEOPLE[name].id, 1, true)
  return table
}

/** Makes the next drawn numbers the middle row of a player's first card. */
function favour({ room, world }: BingoTable, userId: string): number[] {
  // `drawn` is the array of the round at this moment, and the function below goes on reading it.
  // Call this once the round has begun; if a later round had another array, the rigged draw would
  // not see its numbers.
  const { cards, drawn } = room.bingo.round
  // The free centre has no usable number and is filtered out, so a card of mode 75 gives four
  // numbers here, not five.
  const row = cards[userId]![0]!.grid[2]!.map((one) => Number(one?.value)).filter(Boolean)
  // The result is a place among the undrawn numbers in rising order, counted from 0. To get 20
  // when 5, 12 and 30 are drawn, it gives 20 - 1 - 2 = 17, as seventeen undrawn numbers are lower.
  // Once the row is used up, `next` is 1 and the result 0, the lowest number left.
  world.chance = () => {
    const next = row.find((number) => !drawn.includes(number)) ?? 1
    return next - 1 - drawn.filter((number) => number < next).length
  }
  return row
}

/**
 * Ends the round at once in favour of one player, without their page. It needs a running game
 * where a full row wins, such as the default room of `openRoom`.
 */
function win(table: BingoTable, userId: string): void {
  const { round } = table.room.bingo
  const card = round.cards[userId]![0]!
  // The drawn numbers are replaced by the row alone, so the marks below are covered by drawn
  // numbers, except for the free centre.
  round.drawn = favour(table, userId)
  // All five columns are marked, the free centre at column 2 included.
  card.marked_positions = [0, 1, 2, 3, 4].map((col) => ({ row: 2, col }))
  callBingo(table, userId, card.id)
}

test('two people play from the games to the payout, and on to another round', async ({
  player,
  backend,
}) => {
  // Triples the time limit, as two browsers go through a whole game here.
  test.slow()
  const luis = await player('luis', '/games')
  await luis.page.getByRole('button', { name: /^Bingo.*2-30.*2 activas/ }).click()
  await button(luis.page, 'Crear Sala').click()
  const form = luis.page.getByRole('dialog')
  await form.getByLabel('Modo').selectOption('90')
  // Mode 90 leaves no choice of pattern. Going back to 75 makes the field usable again, but with
  // the full card chosen, so the line has to be picked anew.
  await expect(form.getByLabel('Patrón de Victoria')).toBeDisabled()
  await form.getByLabel('Modo').selectOption('75')
  await expect(form.getByLabel('Patrón de Victoria')).toHaveValue('fullcard')
  await form.getByLabel('Patrón de Victoria').selectOption('line')
  await form.getByLabel('Moneda').selectOption('coins')
  await form.getByLabel('Costo por Cartón').fill('5')
  await form.getByRole('button', { name: 'Crear Sala' }).click()
  await button(luis.page, 'Comprar Cartones').click()
  await said(luis.page, '✅ 1 cartones comprados')
  await expect(button(luis.page, 'Iniciar Partida')).toBeDisabled()
  // The room made on the page is the newest one, hence the last in the list.
  const table = new Tables(backend, bingo).all().at(-1)!
  const { code } = table.room

  const carlos = await player('carlos', '/bingo')
  await carlos.page.getByRole('button', { name: `Sala #${code}` }).click()
  const purchase = carlos.page.getByRole('dialog')
  await button(purchase, 'Más: ¿Cuántos cartones quieres comprar?').press('Enter')
  await expect(purchase.getByRole('status'), 'the button keeps the focus').toHaveText('2')
  await expect(purchase).toHaveAccessibleDescription('Total a pagar: 10 coins')
  await button(carlos.page, 'Unirse').click()
  await carlos.isIn(code)
  // The first try to start is refused because carlos is not ready, and both sides are told. The
  // same button works once he is.
  await button(luis.page, 'Iniciar Partida').click()
  await said(carlos.page, 'Tus compañeros esperan por ti')
  await said(luis.page, 'Aún no están listos: carlos')
  await button(carlos.page, 'Marcar como Listo').click()
  await expect(luis.page.getByRole('listitem').filter({ hasText: '2 cartones' })).toContainText(
    'Listo',
  )
  await button(luis.page, 'Iniciar Partida').click()

  // Must come after the start and before the first draw, so that `row[0]` is the first number to
  // fall.
  const row = favour(table, carlos.id)
  await expect(cell(carlos.page, row[0]!)).toBeDisabled()
  // The way back leads through the waiting room, which must not show this game after its end.
  await carlos.page.getByRole('link', { name: 'Lobby' }).click()
  await carlos.page.getByRole('button', { name: `Bingo #${code}` }).click()
  await expect(cell(carlos.page, row[0]!)).toBeDisabled()
  await button(luis.page, 'Cantar Número').click()
  await said(carlos.page, `Último número: ${row[0]}`)
  // The second tap of a double tap does not stop it again.
  await button(luis.page, '▶ Auto-Canto').dblclick({ delay: 150 })
  await expect(button(luis.page, '⏸ Detener Auto')).toBeVisible()
  // One number was drawn by hand, so these twelve seconds of automatic calling have to bring the
  // other three of the row.
  backend.world.clock.pass(12_000)
  await said(carlos.page, `Último número: ${row[3]}`)
  // Marks with the keyboard, while other tests click. The centre needs no mark from the player.
  for (const number of row) await cell(carlos.page, number).press('Enter')
  const call = carlos.page.getByRole('status').filter({ hasText: 'Cartón #1' })
  await expect(call, 'who marks by ear hears that they can call').toHaveText('Cartón #1¡BINGO!')
  await button(call, '¡BINGO!').click()

  // One card of luis and two of carlos at 5 Coins make a pot of 15. The winner gets 70 percent,
  // 10,50, and the host 20 percent, 3,00.
  await expect(carlos.page.getByRole('dialog')).toHaveAccessibleDescription(
    /Ganador: carlos .* Has recibido 10,50 🪙 coins como ganador/,
  )
  await said(luis.page, 'Has recibido 3,00 🪙 coins como host.')
  expect(carlos.history()).toEqual([
    ['bingo_card_purchase', -10],
    ['game_win', 10.5],
  ])
  expect(luis.history()).toEqual([
    ['bingo_card_purchase', -5],
    ['game_reward', 3],
  ])

  await button(carlos.page, 'Otra Ronda').click()
  await said(carlos.page, 'Nueva ronda iniciada. Host: luis')
  await expect(carlos.page).toHaveURL(new RegExp(`/room/${code}$`))
  await button(carlos.page, 'Cancelar').click()
  // A host who leaves does not end the room: the role passes to carlos, who can then close it.
  await button(luis.page, 'Volver al Lobby').click()
  await said(carlos.page, '👑 Ahora eres el host de la sala')
  await expect(button(carlos.page, 'Cerrar Sala y Reembolsar')).toBeVisible()
})

test('a result still open on another device gives back no cards of the next round', async ({
  player,
  backend,
}) => {
  const table = openRoom(backend, ['luis', 'carlos'])
  const { code } = table.room
  start(table, PEOPLE.luis.id)
  const computer = await player('carlos')
  // The player is opened without a path so that the clock is in place before the bingo page loads
  // and sets its timers.
  await computer.page.clock.install()
  await computer.page.goto(`/bingo/v2/play/${code}`)
  await computer.isIn(code)
  win(table, computer.id)
  await said(computer.page, /^Redirigiendo al lobby/)

  const host = await player('luis')
  await host.page.clock.install()
  await host.page.goto(`/bingo/v2/play/${code}`)
  await said(host.page, /^Redirigiendo al lobby/)

  // This is the same carlos on a second device, while his computer still counts down on the result
  // of the first round.
  const phone = await player('carlos', `/bingo/v2/play/${code}`)
  await button(phone.page, 'Otra Ronda').click()
  await phone.page.waitForURL(`/bingo/v2/room/${code}`)
  buyCards(table, phone.id, 2, true)
  // When the countdown ends, the computer goes to the lobby by itself. That must not count as
  // carlos leaving the room in which his phone has just bought cards.
  await passTimeUntil(computer.page, () => computer.page.url().endsWith('/bingo'))
  await said(phone.page, '2 cartones')
  // The history starts with this `player` call, so the first card and the win are not in it. Two
  // cards at 10 cost 20, and a refund would add a second entry.
  expect(phone.history()).toEqual([['bingo_card_purchase', -20]])

  // Luis has no cards in the new round, so for him the same countdown does end his stay, and the
  // role of host moves on.
  await passTimeUntil(host.page, () => host.page.url().endsWith('/bingo'))
  await said(phone.page, '👑 Ahora eres el host de la sala')
})

test('a host may close a room once the back end allows it, and a refused room says why', async ({
  player,
  backend,
}) => {
  const table = openRoom(backend, ['luis'])
  const { page } = await player('luis')
  // The route reads this variable at each request, so changing it later changes the answer.
  let allowed = false
  await page.route('**/can-close', (call) => call.fulfill({ json: { allowed } }))
  await page.goto(`/bingo/v2/room/${table.room.code}`)
  // Waits for the room to be drawn first; on a page still empty, the next check would pass without
  // proving anything.
  await expect(button(page, 'Iniciar Partida')).toBeVisible()
  await expect(button(page, 'Cerrar Sala y Reembolsar')).toBeHidden()
  allowed = true
  // The changed answer is of no use until the page asks again, and a new room state makes it do
  // so.
  tellState(table)
  await expect(button(page, 'Cerrar Sala y Reembolsar')).toBeVisible()

  // The refusal comes with status 200 and `success: false`, so the page has to look into the body
  // to notice it.
  const refusal = { success: false, error: 'Esta sala es solo para invitados' }
  await page.route('**/bingo/v2/rooms/777777', (call) => call.fulfill({ json: refusal }))
  await page.goto('/bingo/v2/room/777777')
  await said(page, refusal.error)
  await page.goto('/bingo/v2/play/777777')
  await said(page, 'Sala no encontrada')
})

test('marks made on the phone show on the computer once its player is back there', async ({
  player,
  backend,
}) => {
  const table = openRoom(backend, ['luis', 'carlos'])
  const { code, bingo: game } = table.room
  start(table, PEOPLE.luis.id)
  const { page, id, isIn } = await player('carlos', `/bingo/v2/play/${code}`)
  await isIn(code)
  game.round.drawn = favour(table, id)
  // The numbers were set behind the page's back, and this event tells it of them, so that the
  // cells can be tapped.
  table.emit('bingo:number_called', { drawnNumbers: game.round.drawn })
  await expect(cell(page, game.round.drawn[0]!)).toBeEnabled()
  // The marks are put into the room with no event, as if made on another device. The page learns
  // of them when it reads the room again on coming back.
  game.round.cards[id]![0]!.marked_positions = [0, 1, 2, 3, 4].map((col) => ({ row: 2, col }))
  await comeBackTo(page)
  await expect(button(page, '¡BINGO!')).toBeVisible()
})

test('a weak signal costs neither the start, nor a mark, nor the call, nor the result', async ({
  player,
  backend,
}) => {
  test.slow()
  const table = openRoom(backend, ['luis', 'carlos'])
  const { code } = table.room
  const luis = await player('luis', `/bingo/v2/room/${code}`)
  const carlos = await player('carlos')
  let lostIntent = 'mark_number'
  const lost: string[] = []
  // Has to be set before the page loads, as sockets opened earlier are not routed. Messages from
  // the page pass through the handler, which drops those that contain `lostIntent`; messages from
  // the server still arrive.
  await carlos.page.routeWebSocket(/socket\.io/, (line) => {
    const server = line.connectToServer()
    line.onMessage((message) => {
      if (String(message).includes(lostIntent)) lost.push(lostIntent)
      else server.send(message)
    })
  })
  await carlos.page.goto(`/bingo/v2/room/${code}`)
  await carlos.isIn(code)
  await luis.isIn(code)
  // Carlos is offline when the bingo starts, so he misses the event and has to find the running
  // game on his return.
  await carlos.loseSignal()
  await carlos.isIn(code, false)
  start(table, luis.id)
  const row = favour(table, carlos.id)
  // Nobody calls numbers by hand here. The back end draws by itself during these 32 seconds, and
  // the row of carlos comes first.
  backend.world.clock.pass(32_000)
  await carlos.comeBack()
  await carlos.isIn(code)

  for (const number of row) await cell(carlos.page, number).click()
  await expect(button(carlos.page, '¡BINGO!')).toBeVisible()
  // This is the array inside the room, not a snapshot, so the poll below sees marks as they are
  // added.
  const { marked_positions } = table.room.bingo.round.cards[carlos.id]![0]!
  expect(marked_positions).toEqual([])
  // From here on marks get through and the call is lost. The dropped connection makes the page
  // connect again and send its four marks once more; the wait is long because reconnecting takes a
  // while.
  lostIntent = 'call_bingo'
  backend.dropConnections(carlos.id)
  await expect.poll(() => marked_positions, { timeout: 20_000 }).toHaveLength(4)

  await luis.loseSignal()
  await expect(button(luis.page, '⏸ Detener Auto')).toBeDisabled()
  // The button can be pressed, but the message is swallowed. The test waits until that has
  // happened before it lets messages through again, or the call could arrive at the first try.
  await button(carlos.page, '¡BINGO!').click()
  await expect.poll(() => lost).toContain('call_bingo')
  lostIntent = 'nothing'
  // With the new connection, the page has to repeat the call by itself for the room to reach its
  // end.
  backend.dropConnections(carlos.id)
  await expect.poll(() => table.room.status, { timeout: 20_000 }).toBe('finished')
  // Two cards at 10 make a pot of 20: 14 for the winner and 4 for the host, who was offline when
  // it was paid.
  await said(carlos.page, 'Has recibido 14,00')
  await luis.comeBack()
  await luis.isIn(code)
  await said(luis.page, 'Has recibido 4,00')
})

test('a player who is away or in the chat is called when the bingo begins, and reads who won', async ({
  player,
  backend,
}) => {
  const table = openRoom(backend, ['luis', 'carlos'])
  const { code } = table.room
  const carlos = await player('carlos')
  await carlos.page.clock.install()
  await carlos.page.goto(`/bingo/v2/room/${code}`)
  await carlos.isIn(code)
  // At this width the chat opens as a dialog over the page, which is what the start of the bingo
  // must close.
  await carlos.page.setViewportSize({ width: 390, height: 844 })
  await button(carlos.page, 'Chat').click()
  await expect(carlos.page.getByRole('dialog', { name: 'Chat' })).toBeVisible()
  await putAway(carlos.page)
  start(table, PEOPLE.luis.id)
  const call = { user_id: carlos.id, url: `/bingo/v2/play/${code}` }
  // The list is compared as a whole, so exactly one push is expected. The outer function lets
  // `toPass` try again until it has been sent.
  await expect(() => expect(backend.world.pushes).toMatchObject([call])).toPass()
  await expect(carlos.page.getByRole('dialog', { name: 'Chat' })).toBeHidden()
  await expect(carlos.page.getByRole('region', { name: 'Cartón #1' })).toBeVisible()
  // The result closes by itself after half a minute, so a notice also says who won.
  await carlos.page.clock.runFor(10_000)
  win(table, PEOPLE.luis.id)
  await said(carlos.page, `Ganó luis el bingo de la sala ${code}`)
  // The hidden page's heartbeat does not count as having read the notice, so the inbox has the
  // result, too.
  await carlos.page.clock.runFor(22_000)
  // This is real time, which the page's installed clock does not give: requests caused by the jump
  // need it to reach the back end.
  await carlos.page.waitForTimeout(300)
  const { clock, inboxMessages } = backend.world
  // The inbox depends on the back end's clock, which the page's 32 seconds have not moved.
  clock.pass(10_000)
  const title = `Ya hay bingo en la sala ${code}`
  expect(inboxMessages[0]).toMatchObject({ user_id: carlos.id, title })
})

test('a waiting player is led into the bingo, even if the event of its start got lost', async ({
  player,
  backend,
}) => {
  const table = openRoom(backend, ['luis', 'carlos'])
  const { code } = table.room
  const carlos = await player('carlos', `/bingo/v2/room/${code}`)
  await carlos.isIn(code)
  // The page must have read the waiting room before the start; otherwise its first read could
  // already lead it to the game, and the lost event would prove nothing.
  await said(carlos.page, 'Jugadores (2/4)')
  // Silences the events of this room, so the page has to find out about the start in another way.
  table.emit = () => undefined
  start(table, PEOPLE.luis.id)
  await expect(carlos.page).toHaveURL(`/bingo/v2/play/${code}`)
})

test('only a player who has left the page of the bingo gets its result in the inbox', async ({
  player,
  backend,
}) => {
  const { world } = backend
  const table = openRoom(backend, ['luis', 'carlos', 'maria', 'sofia'])
  const { code } = table.room
  start(table, PEOPLE.luis.id)
  const carlos = await player('carlos', `/bingo/v2/play/${code}`)
  const maria = await player('maria', `/bingo/v2/play/${code}`)
  const sofia = await player('sofia', `/bingo/v2/play/${code}`)
  const firstCard = maria.page.getByRole('region', { name: 'Cartón #1' })
  await expect(firstCard).toBeVisible()
  await maria.page.getByRole('link', { name: 'Mercado' }).click()
  // The address changes before the page does, and the old page would still confirm the result.
  await expect(firstCard).toBeHidden()
  await carlos.isIn(code)
  // Maria has left the game's page, yet her connection still belongs to the room. Being connected
  // is therefore not what counts as having seen the result.
  await maria.isIn(code)
  await sofia.isIn(code)
  await putAway(sofia.page)
  win(table, PEOPLE.luis.id)
  await expect.poll(() => PEOPLE.carlos.id in table.room.looked_at).toBe(true)
  // The result is drawn on the hidden page too, but sofia counts as having looked when she is
  // back, which the second poll waits for.
  await said(sofia.page, 'Ganador: luis')
  await putAway(sofia.page, false)
  await comeBackTo(sofia.page)
  await expect.poll(() => PEOPLE.sofia.id in table.room.looked_at).toBe(true)
  // Both `looked_at` entries must exist before this time passes, or carlos and sofia could get the
  // message as well.
  world.clock.pass(10_000)
  const results = world.inboxMessages.filter(({ title }) => title.startsWith('Ya hay bingo'))
  expect(results.map(({ user_id }) => user_id)).toEqual([PEOPLE.maria.id])
})

test('a host in another application is called when the first player joins, and when the room is closed', async ({
  player,
  backend,
}) => {
  const table = openRoom(backend, ['luis'])
  const { code } = table.room
  const luis = await player('luis', `/bingo/v2/room/${code}`)
  await luis.isIn(code)
  await putAway(luis.page)
  // Two people join, but the list below has one call, so the second one must not disturb the host
  // again.
  for (const name of ['carlos', 'sofia'] as const) buyCards(table, PEOPLE[name].id, 1, true)
  const calls = [{ user_id: luis.id, url: `/bingo/v2/room/${code}` }]
  await expect(() => expect(backend.world.pushes).toMatchObject(calls)).toPass()
  closeRoom(table)
  // The list is compared in full once more: closing adds one push to the first, now leading to the
  // lobby instead of the room.
  calls.push({ user_id: luis.id, url: '/bingo' })
  await expect(() => expect(backend.world.pushes).toMatchObject(calls)).toPass()
  // The phone may drop the page with its notice, so the inbox says it, too.
  const { clock, inboxMessages } = backend.world
  clock.pass(10_000)
  const title = `Se cerró la sala de bingo ${code} y recuperaste 10 🪙`
  expect(inboxMessages[0]).toMatchObject({ user_id: luis.id, title })
})

test('cards are paid once despite a lost answer, and come back with a removal or a closing', async ({
  player,
  backend,
}) => {
  const { code } = openRoom(backend, ['luis']).room
  const carlos = await player('carlos', `/bingo/v2/room/${code}`)
  // The back end carries out the purchase, but its answer does not arrive. The page still has to
  // end up joined, with one payment of 10.
  backend.failNext({ call: `POST /api/bingo/v2/rooms/${code}/join`, losesAnswer: true })
  await button(carlos.page, 'Unirse').click()
  await said(carlos.page, '¡Te has unido a la sala!')
  await expect(carlos.page.getByRole('dialog')).toBeHidden()
  // The room allows three cards per player, so 25 comes down to 3. Having one already, carlos pays
  // 20 for two more.
  await carlos.page.getByRole('textbox', { name: 'Cartones', exact: true }).fill('25')

  const luis = await player('luis', `/bingo/v2/room/${code}`)
  await button(carlos.page, 'Actualizar Cartones').click()
  await said(carlos.page, '¡Estás listo!')
  // One card of luis and three of carlos, at 10 each.
  await said(luis.page, '40 coins')
  await putAway(carlos.page)
  await button(luis.page, 'Expulsar').click()
  const call = { user_id: carlos.id, url: '/bingo' }
  await expect(() => expect(backend.world.pushes).toMatchObject([call])).toPass()
  await said(carlos.page, 'Te devolvimos tus cartones: 30 coins.')
  await button(carlos.page, 'Aceptar').click()
  await expect(carlos.page).toHaveURL('/bingo')
  expect(carlos.history().map(([, amount]) => amount)).toEqual([-10, -20, 30])

  await button(luis.page, 'Cerrar Sala y Reembolsar').click()
  await expect(luis.page).toHaveURL('/bingo')
  // The card was bought in `openRoom`, before this person's history began, so the refund stands
  // alone.
  expect(luis.history()).toEqual([['bingo_card_refund', 10]])
})

test('the lobby filters, leads back, and lets an administrator close a game', async ({
  player,
  backend,
}) => {
  const { code } = openRoom(backend, ['luis', 'carlos'], { mode: '90-in-5x5', max_players: 2 }).room
  const { page } = await player('maria', '/bingo')
  const rooms = page.getByRole('button', { name: /^Sala #/ })
  await said(page, '🎰 Tienes una sala activa: #482913')
  // The order counts as well: the new room is full with two of two players, and the two seeded
  // ones follow.
  await expect(rooms).toHaveText([/Llena/, /Esperando/, /En juego.*TU SALA/])
  await expect(rooms.first()).toBeDisabled()
  await expect(button(page, 'Cerrar sala (Admin)')).toHaveCount(0)
  await page.getByRole('button', { name: /^Torneo Semanal/ }).click()
  await expect(page.getByRole('row', { name: /maria \(tú\)/ })).toContainText('2/10')

  await page.getByRole('combobox', { name: 'Modo' }).selectOption('90')
  // The filter for 90 also finds the new room, whose mode is its variant on a 5x5 card.
  await expect(rooms).toHaveText([new RegExp(code), /926054/])
  // Search and mode apply together. The one room that matches this text is not of mode 90, so it
  // appears when the mode is cleared.
  await page.getByRole('searchbox').fill('VALE')
  await said(page, 'No hay salas que coincidan')
  await page.getByRole('combobox', { name: 'Modo' }).selectOption('')
  await expect(rooms).toHaveText([/482913/])

  const friends = openRoom(backend, ['sofia'], { is_public: false }).room
  // The room is not public, but typing its whole code brings it up.
  await page.getByRole('searchbox').fill(friends.code)
  await expect(rooms).toHaveText([new RegExp(`${friends.code}.*1/4`)])
  await page.getByRole('searchbox').fill('VALE')
  await expect(rooms).toHaveText([/482913/])
  await rooms.click()
  await expect(page.getByRole('region', { name: /^Cartón/ })).toHaveCount(2)
  await expect(page.getByText('Último número')).toHaveCount(0)

  const admin = await player('admin', '/bingo')
  // The running game stands last in the list, so the last button closes the one that maria is
  // playing.
  await button(admin.page, 'Cerrar sala (Admin)').last().click()
  await said(page, 'Todos los cartones fueron reembolsados.')
  await page.goto('/bingo/v2/play/000000')
  await said(page, 'Sala no encontrada')
})

test('on a narrow phone a tap just beside a drawn number marks it', async ({ player, backend }) => {
  const table = openRoom(backend, ['luis', 'carlos'], { mode: '90' })
  const { page, id } = await player('carlos')
  start(table, PEOPLE.luis.id)
  const { round } = table.room.bingo
  // A row of mode 90 has blanks between its numbers, which are filtered out.
  const row = round.cards[id]![0]!.grid[1]!.map((one) => Number(one?.value)).filter(Boolean)
  const number = row[2]!
  // Drawn before the page loads, so the page reads the number with the room and needs no event.
  round.drawn.push(number)
  await page.setViewportSize({ width: 360, height: 680 })
  await page.goto(`/bingo/v2/play/${table.room.code}`)
  const { x, y, width, height } = (await cell(page, number).boundingBox())!
  // Nine columns in 360 pixels leave a cell at most 40 wide, so 26 to the right of its middle lies
  // at least 6 beyond its edge.
  await page.mouse.click(x + width / 2 + 26, y + height / 2)
  await expect(cell(page, number)).toHaveAttribute('aria-pressed', 'true')
})

test('a room that was left by another way shows nothing of itself in the next one', async ({
  player,
  backend,
}) => {
  const [own, other] = [
    ['luis', 'carlos'],
    ['sofia', 'carlos'],
  ].map((people) => openRoom(backend, people as PersonName[]))
  const { code } = own!.room
  const { page, id, isIn } = await player('carlos', `/bingo/v2/room/${code}`)
  // Sends an event straight to this player, whichever room it speaks of, as a late message from
  // the other room would come.
  const hear = (event: string, payload: object) => backend.emit(`user:${id}`, event, payload)
  const left = viewOf(other!, id)

  await isIn(code)
  hear('bingo:room_state', left)
  // Events arrive in the order sent. Once this message shows, the foreign room state before it has
  // arrived too, so the check does not run too early.
  hear('bingo:need_ready', { message: 'Faltas tú' })
  await said(page, 'Faltas tú')
  // By then the page has read its room again.
  expect(await page.getByText(`Código: ${code}`).count()).toBe(1)

  start(own!, PEOPLE.luis.id)
  await expect(page.getByRole('region', { name: 'Cartón #1' })).toBeVisible()
  hear('bingo:game_over', {
    winner: { userId: '?', username: 'sofia', pattern: 'line' },
    room: left,
  })
  // Serves as the same kind of marker: when it is visible, the foreign result has been received,
  // and no dialog may have opened for it.
  hear('bingo:auto_call_forced', { message: 'Sigue el canto' })
  await said(page, 'Sigue el canto')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('a long lobby shows more rooms as one scrolls', async ({ player, backend }) => {
  // One Coin per card keeps the fifty purchases of the same host small.
  for (let count = 0; count < 50; count++) openRoom(backend, ['luis'], { card_cost: 1 })
  const { page } = await player('carlos', '/bingo')
  const rooms = page.getByRole('list', { name: 'Salas de Bingo' }).getByRole('listitem')
  await expect(rooms.first()).toBeVisible()
  // Each try scrolls further and counts again, until the 50 new rooms and the 2 seeded ones are
  // all listed.
  await expect(async () => {
    await page.mouse.wheel(0, 3000)
    expect(await rooms.count()).toBe(52)
  }).toPass({ intervals: [100], timeout: 20_000 })
})
