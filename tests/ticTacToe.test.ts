/*
 * Plays tic-tac-toe with up to three people, each on a page of their own, against one test backend
 * that holds rooms, money and messages. Backend time moves when a test calls `world.clock.pass`,
 * so a test first waits until the backend knows of a change, often with `isIn`, and then lets the
 * time pass. Network faults are set up just before the action whose call they hit. Balances and
 * histories at the end show whether a repeated or lost call moved money twice.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { button, newsLine, passTimeUntil, putAway } from './app.ts'
import { expect, type Player, test } from './players.ts'

const LOBBY = '/tictactoe/lobby'
// Not found by its role, as the result's dialog hides the board from that.
const cell = (page: Page, place: number) => page.getByLabel('Tablero').locator('button').nth(place)

/**
 * Waits for the room's address before it reads the code. Read too early, the lobby's address would
 * give "/lobby".
 */
async function codeOf({ page }: Player) {
  await expect(page).toHaveURL(/\/tictactoe\/room\/\d{6}$/)
  return page.url().slice(-6)
}

/** Opens a room with the usual stake, and gives its code. */
async function openRoom(host: Player) {
  await button(host.page, 'Crear Sala').click()
  // The button that opens the dialog and the one that confirms it have the same name, so this one
  // is looked for inside the dialog.
  await host.page.getByRole('dialog').getByRole('button', { name: 'Crear Sala' }).click()
  return codeOf(host)
}

/**
 * Returns once the backend has received exactly one more join. Without this wait the calls of two
 * players could arrive in either order, and a second join from the same press would go unnoticed.
 */
async function search({ page }: Player, backend: Backend) {
  const joins = () => backend.calls('POST /api/tictactoe/matchmaking/join').length
  const before = joins()
  await button(page, 'Buscar Partida Rápida').click()
  await expect.poll(joins).toBe(before + 1)
}

async function matchQuickly(first: Player, second: Player, backend: Backend) {
  for (const one of [first, second]) await search(one, backend)
  // One code is enough: both players must then be in this same room, which proves that they were
  // matched with each other.
  const code = await codeOf(first)
  for (const one of [first, second]) await one.isIn(code)
  return code
}

test('two people play from the lobby to the payout and a rematch, and lost answers cost nothing', async ({
  player,
  backend,
}) => {
  const [maria, luis] = [await player('maria', LOBBY), await player('luis', LOBBY)]
  await button(maria.page, 'Crear Sala').click()
  const stake = maria.page.getByLabel('Apuesta')
  // One above the upper limit. The dialog has to stay open, as the same field takes the valid
  // stake next.
  await stake.fill('1001')
  await stake.press('Enter')
  await expect(maria.page.getByText('La apuesta debe ser entre 1 y 1000 coins')).toBeVisible()
  await stake.fill('50')
  // The room is made although its answer is lost. The page must still find its way into it, and
  // the history at the end must show one bet for this game.
  backend.failNext({ call: 'POST /api/tictactoe/create', losesAnswer: true })
  await stake.press('Enter')
  const code = await codeOf(maria)

  const join = async () => {
    await luis.page.getByPlaceholder('Código de sala').fill(code)
    await button(luis.page, 'Unirse').click()
  }
  const call = 'POST /api/tictactoe/join'
  // This time the call itself is lost, and the network stays away until `restoreNetwork`. The page
  // can't tell the two cases apart, so it has to say that the outcome is unknown and find out
  // later that luis is not in the room.
  backend.failNext({ call, neverArrives: true, thenAwayFor: Infinity })
  await join()
  await expect(luis.page.getByText('Aún no sabemos si se realizó')).toBeVisible()
  backend.restoreNetwork()
  const isNotIn = luis.page.getByText(`No estás en la sala ${code}.`)
  await expect(isNotIn).toBeVisible()
  backend.failNext({ call, losesAnswer: true })
  await join()
  await luis.isIn(code)
  // `count` doesn't wait, unlike the other checks: the old message has to be gone by the time luis
  // is in the room.
  expect(await isNotIn.count(), 'what no longer holds is gone').toBe(0)
  // This call gets stuck in a dead connection, and can be repeated once that is back.
  await luis.page.route('**/ready', () => {}, { times: 1 })
  await button(luis.page, '¡Estoy Listo!').click()
  await expect(luis.page.getByText('Marcando...')).toBeVisible()
  backend.dropConnections(luis.id)
  await button(luis.page, '¡Estoy Listo!').click()
  await button(maria.page, '🎮 Iniciar Partida').click()
  await expect(luis.page.getByText('Turno del oponente (X)')).toBeVisible()
  await expect(cell(luis.page, 0)).toBeDisabled()

  backend.failNext({ call: `POST /api/tictactoe/room/${code}/move`, losesAnswer: true })
  // Places count from 0, row by row. On even turns maria takes 2, 4 and 6, a diagonal, while luis
  // takes 0 and 1, so she wins with the fifth move. Place 2 is the "fila 1, columna 3" announced
  // below.
  for (const [turn, place] of [2, 0, 4, 1, 6].entries()) {
    const { page } = turn % 2 === 0 ? maria : luis
    // The rival's move has to reach this page before its cells open.
    await expect(cell(page, place)).toBeEnabled()
    await cell(page, place).press('Enter')
    await expect(cell(page, place)).toBeDisabled()
    if (turn > 0) continue
    const status = luis.page.getByRole('status').getByText('¡Es tu turno!')
    await expect(status).toHaveText('X en fila 1, columna 3. ¡Es tu turno! (O)')
  }
  // The winner gets both stakes, 2 × 50.
  await expect(maria.page.getByText('Has ganado 100 💰')).toBeVisible()
  await expect(luis.page.getByRole('dialog', { name: 'Derrota' })).toBeVisible()
  const { page: watcher } = await player('rosa', `/tictactoe/room/${code}`)
  await expect(watcher.getByRole('dialog', { name: 'Ganó maria' })).toContainText('100 💰')

  await button(luis.page, 'Revancha').click()
  await expect(button(luis.page, 'Esperando rival...')).toBeDisabled()
  await expect(maria.page.getByText('¡El oponente quiere la revancha!')).toBeVisible()
  backend.failNext({ call: `POST /api/tictactoe/room/${code}/rematch`, losesAnswer: true })
  await button(maria.page, 'Revancha').click()
  // maria begins the rematch too. Her move shows that the new game started although the answer to
  // her consent was lost.
  await cell(maria.page, 4).click()
  await expect(cell(luis.page, 0)).toBeEnabled()

  const questions: string[] = []
  maria.page.on('dialog', (question) => questions.push(question.message()))
  await maria.page.getByRole('link', { name: 'Volver al Lobby' }).click()
  await maria.page.getByRole('link', { name: 'Volver a la sala' }).click()
  await button(maria.page, 'Abandonar sala').click()
  await expect(maria.page).toHaveURL(LOBBY)
  // Going to the lobby asks first and giving up the room asks again, with the exact stake. The way
  // back into the room between them asks nothing.
  expect(questions, 'each way out asks once').toEqual([
    expect.stringContaining('puedes perder tu apuesta'),
    expect.stringContaining('pierdes tu apuesta de 50 💰'),
  ])
  await expect(luis.page.getByRole('dialog', { name: '¡Victoria!' })).toContainText('Revancha #2')
  const [bet, win] = [
    ['tictactoe_bet', -50],
    ['tictactoe_win', 100],
  ]
  // Oldest entry first: maria wins the first game and loses the second by leaving it, and luis the
  // reverse. Each ends at -50 + 100 - 50 = 0, and a call that was carried out twice would add an
  // entry.
  expect(maria.history()).toEqual([bet, win, bet])
  expect(luis.history()).toEqual([bet, bet, win])
  await expect(luis.page.getByText('Tu rival ya salió de la sala')).toBeVisible()
  await expect(button(luis.page, 'Revancha')).toHaveCount(0)
})

test('a player in the chat or away from the page is called to their turn', async ({
  player,
  backend,
}) => {
  const [host, guest] = [await player('carlos', LOBBY), await player('maria', LOBBY)]
  await button(host.page, 'Crear Sala').click()
  await host.page.getByLabel('Apuesta').press('Enter')
  const code = await codeOf(host)
  // At this width the chat is a dialog that the player has to leave to get back to the board.
  await guest.page.setViewportSize({ width: 390, height: 844 })
  await guest.page.getByPlaceholder('Código de sala').fill(code)
  await button(guest.page, 'Unirse').click()
  await button(guest.page, '¡Estoy Listo!').click()
  await guest.isIn(code)
  await button(guest.page, 'Chat').click()
  const chat = guest.page.getByRole('dialog', { name: 'Chat' })
  await expect(chat).toBeVisible()
  await button(host.page, '🎮 Iniciar Partida').click()
  await cell(host.page, 0).click()
  await button(guest.page, 'Jugar').click()
  await expect(chat).toBeHidden()
  await cell(guest.page, 1).click()
  // The guest leaves after their own move, so the host's next one makes it their turn while they
  // are away.
  await putAway(guest.page)
  await cell(host.page, 2).click()
  const call = { user_id: guest.id, url: `/tictactoe/room/${code}` }
  // The list must hold exactly this one push, so the earlier turn, which came while the guest was
  // in the chat on the open page, must not have sent any.
  await expect(() => expect(backend.world.pushes).toMatchObject([call])).toPass()
})

test('a lost signal keeps the turn and its clock, and a player who stays away loses', async ({
  player,
  backend,
}) => {
  const { clock } = backend.world
  const [maria, luis] = [await player('maria', LOBBY), await player('luis', LOBBY)]
  const code = await matchQuickly(maria, luis, backend)
  clock.pass(6000)
  // Measured before the signal is lost, to show that the notice about the rival doesn't push the
  // board out of place.
  const board = await cell(luis.page, 8).boundingBox()
  await maria.loseSignal()
  await expect(luis.page.getByText(/Tiempo restante: 5\ds/)).toBeVisible()
  expect(await cell(luis.page, 8).boundingBox()).toEqual(board)
  await expect(maria.page.getByText('Reconectando...')).toBeVisible()
  // Far longer than the 20 seconds that end an untouched game in the next test. maria keeps her
  // turn because its clock stands still while she has no signal.
  clock.pass(50_000)
  await maria.comeBack()
  await maria.isIn(code)
  await expect(luis.page.getByText('Tiempo restante')).toHaveCount(0)
  // After a reload the page has no memory of the turn, so the remaining seconds have to come from
  // the backend.
  await maria.page.reload()
  await expect(maria.page.getByRole('timer')).toHaveText(/^\ds$/)

  // This move gets stuck in a dead connection: there is neither an answer nor a failure.
  await maria.isIn(code)
  const stuck: unknown[] = []
  // `push` returns the new length. The first call gives 1 and is left without an answer; the
  // second gives 2 and goes through, so the move arrives only if the page sends it again.
  await maria.page.route('**/move', (call) => (stuck.push(call) > 1 ? call.continue() : undefined))
  await cell(maria.page, 4).click()
  // The connections may be cut only after the first call is caught, or the move could be sent over
  // the new connection and never get stuck.
  await expect.poll(() => stuck.length).toBe(1)
  backend.dropConnections(maria.id)
  await expect(cell(luis.page, 4)).toHaveAccessibleName('Fila 2, columna 2: X', { timeout: 20_000 })
  await maria.isIn(code)

  await maria.page.close()
  // The backend has to notice that she is gone before the time passes, or these seconds would not
  // count as absence. It is luis's turn by now, so she loses by staying away and not by her own
  // clock.
  await maria.isIn(code, false)
  clock.pass(10_000)
  await expect(luis.page.getByText('Has ganado 2 🔥')).toBeVisible()
  // Each paid 1 Fire and the winner received 2, so the balances end one below and one above 500.
  expect([maria.balance('fires'), luis.balance('fires')]).toEqual([499, 501])
})

test("a rival who closes the result can't be asked for a rematch until they come back", async ({
  player,
  backend,
}) => {
  const [maria, luis] = [await player('maria', LOBBY), await player('luis', LOBBY)]
  await matchQuickly(maria, luis, backend)
  // Nobody moves, so the time of the first turn runs out and the game ends with a result for both.
  backend.world.clock.pass(20_000)
  await button(luis.page, 'Revancha').click()
  await expect(button(luis.page, 'Esperando rival...')).toBeDisabled()
  await maria.page.getByRole('dialog').getByRole('link', { name: 'Volver al Lobby' }).click()
  await expect(luis.page.getByText('Tu rival ya salió de la sala')).toBeVisible()
  // The search is limited to the result's dialog, since the text about the rival stays on the
  // page.
  await expect(luis.page.getByRole('dialog').getByRole('button', { name: /rival/ })).toHaveCount(0)
  await maria.page.goBack()
  // His request outlives her absence: luis doesn't press again, and it stands once more when she
  // returns.
  await expect(button(luis.page, 'Esperando rival...')).toBeVisible()
})

test('a host on another page is told of a guest, who sees that the host is away', async ({
  player,
  backend,
}) => {
  const [maria, luis] = [await player('maria', LOBBY), await player('luis', LOBBY)]
  const code = await openRoom(maria)
  await maria.page.getByRole('link', { name: 'Volver al Lobby' }).click()
  // The seat in the room stays hers, but the backend has to see her page leave before the 2
  // seconds can make her count as away.
  await maria.isIn(code, false)
  backend.world.clock.pass(2000)
  // A locator searches anew at each use, so this one serves for every arrival of luis below.
  const called = newsLine(maria.page).getByRole('button', {
    name: `luis entró a tu sala ${code}`,
  })
  const joinIt = async () => {
    await luis.page.getByPlaceholder('Código de sala').fill(code)
    await button(luis.page, 'Unirse').click()
    await expect(called).toBeVisible()
  }
  await luis.page.goto(`/tictactoe/room/${code}`)
  await button(luis.page, 'Unirse por 10 💰').click()
  await expect(called).toBeVisible()
  // Each attempt moves the backend's clock on by 2 seconds and looks for half a second. Without
  // the short timeout one attempt could use up the time meant for several.
  await expect(() => {
    backend.world.clock.pass(2000)
    return expect(luis.page.getByText('Esperando reconexión...')).toBeVisible({ timeout: 500 })
  }).toPass()
  await button(luis.page, 'Abandonar sala').click()
  // The news is withdrawn when the guest leaves, as it would lead the host to an empty room.
  await expect(called).toHaveCount(0)
  await joinIt()
  await called.click()
  await maria.isIn(code)
  await expect(called).toHaveCount(0)
  await button(luis.page, '¡Estoy Listo!').click()
  await maria.page.getByRole('link', { name: 'Volver al Lobby' }).click()
  await maria.isIn(code, false)
  backend.world.clock.pass(2000)
  await expect(luis.page.getByText('Esperando reconexión...')).toBeVisible()
  await maria.page.getByRole('link', { name: 'Volver a la sala' }).click()
  await expect(luis.page.getByText('Esperando reconexión...')).toBeHidden()
  await maria.page.getByRole('link', { name: 'Volver al Lobby' }).click()
  await maria.isIn(code, false)
  backend.world.clock.pass(2000)
  await expect(luis.page.getByText('Esperando reconexión...')).toBeVisible()
  // Leaving from the lobby gives up the seat itself, unlike just being on another page. The room
  // passes to luis, who then has nobody to wait for.
  await button(maria.page, 'Salir').click()
  await expect(luis.page.getByText('¡Ahora eres el host de la sala!')).toBeVisible()
  await expect(luis.page.getByText('Esperando reconexión...')).toBeHidden()
})

test('a host who sends the code from another application is told of the first guest', async ({
  player,
  backend,
}) => {
  const [maria, luis] = [await player('maria', LOBBY), await player('luis', LOBBY)]
  const code = await openRoom(maria)
  // The lobby is in the room already, but only the room's own page hears who comes.
  await expect(maria.page.getByRole('heading', { name: `Sala ${code}` })).toBeVisible()
  // The values change without a `visibilitychange` event, so the page learns that it is hidden
  // only when it reads them.
  await maria.page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden' })
    Object.defineProperty(document, 'hidden', { value: true })
  })
  await luis.page.getByPlaceholder('Código de sala').fill(code)
  await button(luis.page, 'Unirse').click()
  await luis.isIn(code)
  await expect(maria.page.getByText('Un jugador se ha unido')).toBeVisible()
  // Lets the calls that the arrival set off finish before the clock jumps, so that they are not
  // overtaken by it.
  await maria.page.waitForLoadState('networkidle')
  backend.world.clock.pass(15_000)
  const titles = backend.world.inboxMessages.map(({ title }) => title)
  expect(titles).toContain(`luis entró a tu sala ${code} de La Vieja`)
})

test('a double tap on the quick match starts one search, and the chat closes for its match', async ({
  player,
  backend,
}) => {
  const { page } = await player('maria', LOBBY)
  const queue = 'POST /api/tictactoe/matchmaking/'
  // Keeps the last part of each path, "join" or "leave", in the order of arrival at the backend.
  const sent = () => backend.calls(queue).map(({ path }) => path.split('/').at(-1))
  // The first join takes 3 seconds, which leaves room for the second tap and for Cancelar while it
  // is still on its way.
  backend.failNext({ call: `${queue}join`, delay: 3000 })
  await button(page, 'Buscar Partida Rápida').dblclick()
  await expect(page.getByText('Buscando partida...')).toBeVisible()
  expect(sent()).toEqual(['join'])
  // On a slow connection the calls have to arrive in the order of the presses.
  await button(page, 'Cancelar').click()
  await button(page, 'Buscar Partida Rápida').click()
  // If the leave overtook the slow join, the cancelled search would go on at the backend; if it
  // came last, it would end the new one.
  await expect.poll(sent).toEqual(['join', 'leave', 'join'])
  await page.setViewportSize({ width: 390, height: 844 })
  await button(page, 'Chat').click()
  await expect(page.getByRole('dialog', { name: 'Chat' })).toBeVisible()
  await putAway(page)
  // No rival comes within these 10 seconds, so the match starts while the page is put away. It has
  // to close the chat and send a single push.
  backend.world.clock.pass(10_000)
  await expect(cell(page, 0)).toBeVisible()
  await expect(page.getByRole('dialog', { name: 'Chat' })).toBeHidden()
  await expect(() => expect(backend.world.pushes).toHaveLength(1)).toPass()
})

test('a player who finds no rival meets Bexo, and loses when the time runs out', async ({
  player,
  backend,
}) => {
  const { clock } = backend.world
  // Opened without an address, so that the page's clock is replaced before the lobby loads. From
  // here on there are two clocks: `clock` for the backend and `page.clock` for the browser.
  const maria = await player('maria')
  const { page } = maria
  await page.clock.install()
  await page.goto(LOBBY)
  const leaves = () => backend.calls('POST /api/tictactoe/matchmaking/leave').length
  const join = 'POST /api/tictactoe/matchmaking/join'
  // The join was received, so the backend may still be searching while the page shows an error.
  // Leaving the page therefore has to send a leave, which can arrive once the network is back.
  backend.failNext({ call: join, losesAnswer: true, thenAwayFor: Infinity })
  await search(maria, backend)
  await expect(page.getByText(/^Error buscando partida/)).toBeVisible()
  backend.restoreNetwork()
  await button(page, 'Volver').click()
  await expect.poll(leaves).toBe(1)
  await page.goBack()
  await search(maria, backend)
  await page.reload()
  await expect.poll(leaves).toBe(2)
  await page.reload()

  // On a slow connection the search goes on until its call has arrived.
  backend.failNext({ call: join, delay: 2000 })
  // The wait has to begin before the search, or a quick answer could be missed.
  const joined = page.waitForResponse('**/matchmaking/join')
  await search(maria, backend)
  // The page lives through 8 seconds while its call is still under way, and must neither give up
  // nor report an error.
  await page.clock.runFor(8000)
  await joined
  await expect(page.getByText('Buscando partida...')).toBeVisible()
  clock.pass(10_000)
  await maria.isIn(await codeOf(maria))
  await cell(page, 0).click()
  await expect(page.getByText('Turno del oponente (O)')).toBeVisible()
  // Bexo answers after a short delay in backend time, here with the centre: place 4 is row 2,
  // column 2.
  clock.pass(600)
  await expect(cell(page, 4)).toHaveAccessibleName('Fila 2, columna 2: O')
  // Uses up maria's turn at the backend. The page has a clock of its own, which has to move on as
  // well before the result can show.
  clock.pass(15_000)
  await passTimeUntil(page, page.getByRole('dialog', { name: 'Derrota' }))
  // One bet of 1 and no more: none of the failed, cancelled or reloaded searches before it took
  // money.
  expect(maria.history()).toEqual([['tictactoe_bet', -1]])
  await page.getByRole('dialog').getByRole('link', { name: 'Volver al Lobby' }).click()
  await expect(button(page, 'Buscar Partida Rápida')).toBeVisible()
})

test('a player without Fires is offered some, and can play against Bexo for free', async ({
  player,
  backend,
}) => {
  // Set before maria opens her page, so that the lobby already loads with these balances.
  Object.assign(backend.world.users[0]!, { coins_balance: 0, fires_balance: 0.4 })
  const maria = await player('maria', LOBBY)
  const { page } = maria
  await button(page, 'Crear Sala').click()
  const dialog = page.getByRole('dialog')
  const create = dialog.getByRole('button', { name: 'Crear Sala' })
  await dialog.getByText('Fires', { exact: true }).click()
  await expect(dialog).toContainText('Balance: 0,40 🔥')
  await create.click()
  // The offer names what is missing for a stake of 1: 1 - 0,40 = 0,60.
  await expect(page.getByText('0,60 🔥')).toBeVisible()
  await button(page, 'Ahora no').click()
  await dialog.getByText('Vs Bexo IA').click()
  await create.click()
  await button(page, '🎮 Iniciar Partida').click()
  await expect(page.getByText('¡Es tu turno! (X)')).toBeVisible()
  // No bet was booked, so the game started in spite of the empty balance.
  expect(maria.history()).toEqual([])
})

test('a code leads to a free seat or back out, and a closed room pays back', async ({
  player,
  backend: { world },
}) => {
  const maria = await player('maria', '/tictactoe/room/000000')
  const { page } = maria
  await expect(page.getByText('Sala no encontrada')).toBeVisible()
  await page.getByRole('link', { name: 'Volver al Lobby' }).click()
  await expect(page.getByText('Sala 115204')).toBeVisible()
  // A count of 0 passes at once on an empty page. The room found on the line above ensures that
  // the list has loaded.
  await expect(page.getByTitle('Cerrar sala (Admin)')).toHaveCount(0)
  await page.goto('/tictactoe/room/115204')
  await button(page, 'Unirse por 50 💰').click()
  await expect(button(page, '¡Estoy Listo!')).toBeVisible()

  const miguel = await player('miguel', LOBBY)
  await button(miguel.page, '🎁 Aceptar Regalo').click()
  // miguel gives up his seat before the game has begun, which makes maria the host and brings back
  // his stake, as his history shows below.
  await button(miguel.page, 'Salir').click()
  await expect(button(page, 'Cerrar sala')).toBeVisible()
  const admin = await player('admin', LOBBY)
  // Her page is in the background when the room closes, so she has to be told by a message as well
  // as sent to the lobby.
  await putAway(page)
  await admin.page.getByTitle('Cerrar sala (Admin)').first().click()
  await expect(page).toHaveURL(LOBBY)
  world.clock.pass(10_000)
  expect(world.inboxMessages[0]).toMatchObject({
    user_id: maria.id,
    title: expect.stringContaining('recuperaste 50'),
  })
  await expect(page.getByText('No hay salas disponibles')).toBeVisible()
  // The 50 coins that she paid on joining are back.
  expect(maria.balance('coins')).toBe(2500)
  // The accepted gift may be in his history too, so only the entries of this game are compared.
  expect(miguel.history().filter(([type]) => type?.startsWith('tictactoe'))).toEqual([
    ['tictactoe_refund', 50],
  ])
})
