/*
 * Drives the chat dialog in real browser pages and checks what each participant reads against the
 * lines, rides and push messages in the test back end's world. The tests prepare that world
 * directly, sign in one or more accounts, write with the shared helpers and compare the paragraphs
 * of the log. Signal loss is played by going offline and dropping the sockets; a dying connection
 * is played by a WebSocket route that swallows messages. The order of setup matters: clocks and
 * routes have to be in place before the page loads, and world changes before the page reads them.
 */
import type { Page } from '@playwright/test'
import { PEOPLE } from '../backend/server/people.ts'
import { rideIn } from '../backend/transport/state.ts'
import { storedSession } from '../scripts/storedSession.ts'
import { another, expect, newsLine, putAway, signInAs, test } from './app.ts'
import { signOut } from './signInSteps.ts'

/** Opens the chat from a page. Without a nearer chat it begins with the global one. */
async function openChat(page: Page, path = '/lobby') {
  // This is a full page load, so calling the helper on a page that is already open also works as a
  // reload. What the chat shows afterwards can't come from the old page's memory.
  await page.goto(path)
  // Titles match by substring unless exact is set, so other titles that contain the word would be
  // found too.
  await page.getByTitle('Chat', { exact: true }).click()
  return page.getByRole('dialog', { name: 'Chat' })
}

/**
 * Filling the field also focuses it, so the Enter key lands there. The placeholder doubles as a
 * check of the open chat: the global, room, anonymous, transport and assistant chats have
 * different ones, and a wrong chat makes the call time out.
 */
async function say(page: Page, placeholder: string, text: string) {
  await page.getByPlaceholder(placeholder).fill(text)
  await page.keyboard.press('Enter')
}

/**
 * This is a locator, not a snapshot: it is looked up again at each assertion. Comparing it with an
 * array checks number and order as well as text, so a lost, doubled or swapped line fails the
 * test.
 */
const textsOf = (page: Page) => page.getByRole('log').locator('p')

test('two people chat live, and nothing is lost or doubled if one was offline', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  // The exact lists below need an empty start, because any line already in the world would be part
  // of them.
  backend.world.chatLines.clear()
  // The clock of Maria's phone is four hours ahead.
  backend.tellsTime = true
  // The shifted clock has to be installed before the page loads. If lines were sorted by the
  // sender's clock, "dos", written on this page, would be stamped four hours late and land behind
  // "tres"; the expected order rules that out.
  await page.clock.install({ time: Date.now() + 4 * 3_600_000 })
  await signInAs(page, 'maria')
  const luis = await another(browser, baseURL, 'luis')
  await openChat(page)
  await expect(page.getByText('¡Sé el primero en escribir!')).toBeVisible()
  await openChat(luis)
  await luis.getByRole('button', { name: 'Chat Global' }).click()

  await say(luis, 'Mensaje global...', 'uno')
  await expect(textsOf(page)).toHaveText(['uno'])
  await say(page, 'Mensaje global...', 'dos')
  await expect(textsOf(luis)).toHaveText(['uno', 'dos'])

  // The page goes offline before the back end drops its socket. In the other order the client
  // could reconnect at once and would miss nothing.
  await page.context().setOffline(true)
  backend.dropConnections(PEOPLE.maria.id)
  await say(luis, 'Mensaje global...', 'tres')
  await expect(textsOf(luis)).toHaveText(['uno', 'dos', 'tres'])
  // Both sides now have something the other lacks: "tres" has to be fetched after the reconnect,
  // and "cuatro" waits on this page to be sent.
  await say(page, 'Mensaje global...', 'cuatro')
  // Going to another chat and back shows that the waiting line belongs to the global chat: it is
  // hidden in the anonymous one and still waiting on return.
  await page.getByRole('button', { name: 'Chat Anónimo' }).click()
  await expect(page.getByText('cuatro')).toBeHidden()
  await page.getByRole('button', { name: 'Chat Global' }).click()
  // The pattern is tied to the end of the log's whole text, so the waiting line has to be the last
  // one, with its note directly behind it.
  await expect(page.getByRole('log')).toHaveText(/cuatroEsperando conexión…$/)
  await page.context().setOffline(false)

  for (const reader of [page, luis]) {
    // "cuatro" was written before this page had seen "tres", yet both readers must get the same
    // order. The longer timeout leaves room for the socket to reconnect.
    await expect(textsOf(reader)).toHaveText(['uno', 'dos', 'tres', 'cuatro'], { timeout: 15_000 })
  }
  await expect(page.getByText('Esperando conexión…')).toBeHidden()
})

test('a line lost with a dying connection can be sent again, even after a reload', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  backend.world.chatLines.clear()
  let isDying = false
  // The route is set before signing in, because it applies to sockets opened afterwards. Handling
  // the page's messages here stops their automatic forwarding, so each one is passed on by hand,
  // or swallowed while the flag is true. Messages from the server still reach the page by
  // themselves.
  await page.routeWebSocket(/socket\.io/, (socket) => {
    const server = socket.connectToServer()
    socket.onMessage((message) => isDying || server.send(message))
  })
  await signInAs(page, 'maria')
  const luis = await another(browser, baseURL, 'luis')
  await openChat(luis)
  await luis.getByRole('button', { name: 'Chat Global' }).click()
  await openChat(page)
  await say(page, 'Mensaje global...', 'uno')
  await expect(textsOf(luis)).toHaveText(['uno'])

  isDying = true
  await say(page, 'Mensaje global...', 'dos')
  // Seeing the sending mark proves that the line has left the field while the connection swallows
  // it. Clearing the flag earlier could let it through.
  await expect(page.getByLabel('Enviando…')).toBeVisible()
  // Later sockets share this flag. If it were still set when the connection drops, the messages of
  // the new socket would be swallowed as well.
  isDying = false
  backend.dropConnections(PEOPLE.maria.id)
  const again = page.getByRole('button', { name: 'Reintentar' })
  await expect(again).toBeVisible({ timeout: 15_000 })
  // Loads the page anew. The locator for the retry button is looked up again afterwards, so the
  // click below works on a button that was restored after the reload.
  await openChat(page)
  await say(luis, 'Mensaje global...', 'tres')
  await again.click()
  for (const reader of [page, luis]) {
    // The resent line takes its place by when it arrived, not by when it was written: "tres" was
    // sent before the retry, so "dos" comes last. One "dos" also shows that the retry didn't
    // double it.
    await expect(textsOf(reader)).toHaveText(['uno', 'tres', 'dos'])
  }
  await expect(again).toBeHidden()
  await expect(page.getByLabel('Enviando…')).toBeHidden()
})

test('a new line leaves a reader of older ones where they are', async ({ page, backend }) => {
  const line = (id: number) => ({ id, username: 'luis', message: `Línea ${id}` })
  // Fills the history with ids 0 to 49, so "Línea 49" is the newest and the next two lines can go
  // on with 50 and 51.
  backend.world.chatLines.set(
    'global',
    Array.from({ length: 50 }, (_, id) => line(id)),
  )
  await signInAs(page, 'maria')
  await openChat(page)
  const shown = (id: number) => page.getByText(`Línea ${id}`, { exact: true })
  await expect(shown(49)).toBeInViewport()
  await shown(20).scrollIntoViewIfNeeded()
  await expect(shown(49)).not.toBeInViewport()
  // Measures the line's distance from the top of the log rather than from the window, so that a
  // shift of the dialog itself doesn't count as scrolling.
  const placeInList = () =>
    shown(20).evaluate(
      (one) => one.getBoundingClientRect().y - one.closest('[role=log]')!.getBoundingClientRect().y,
    )
  const before = await placeInList()

  backend.emitToAll('global:chat_message', line(50))
  // Waits for the line to be in the document, though out of view. The measurement that follows
  // isn't repeated, so it must not run before the insertion.
  await expect(shown(50)).toBeAttached()
  // A precision of -1 allows a difference of less than 5 pixels, which forgives rounding but not
  // the height of a new line.
  expect(await placeInList()).toBeCloseTo(before, -1)
  await page.getByRole('button', { name: 'Mensajes nuevos', exact: true }).click()
  await expect(shown(50)).toBeInViewport()
  // The reader is at the end again after the button, and from there a new line has to be followed
  // without another click.
  backend.emitToAll('global:chat_message', line(51))
  await expect(shown(51)).toBeInViewport()
})

test('players of a room find its chat with all earlier lines, and leave it with the room', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  // Carlos drives for somebody, and that ride's chat comes before the room's.
  backend.world.rides = []
  // The window is wide because a link of the page is clicked further down while the chat stays
  // open.
  await page.setViewportSize({ width: 1280, height: 800 })
  await signInAs(page, 'maria')
  const carlos = await another(browser, baseURL, 'carlos')
  // The two players come by different addresses, play and room, with the same number 482913, and
  // have to meet in one chat. This line is written before the other player's page opens, so that
  // page must get it from the history.
  await openChat(carlos, '/bingo/v2/play/482913')
  await say(carlos, 'Mensaje en sala...', '¡Me falta uno!')
  await expect(textsOf(carlos)).toHaveText(['¡Me falta uno!'])

  const chat = await openChat(page, '/bingo/v2/room/482913')
  await expect(chat.getByText('Bingo #482913')).toBeVisible()
  // The second line arrives while this page shows another chat. Coming back must show both,
  // neither skipped nor doubled.
  await chat.getByRole('button', { name: 'Chat Anónimo' }).click()
  await say(carlos, 'Mensaje en sala...', '¡Bingo!')
  await expect(textsOf(carlos)).toHaveCount(2)
  await chat.getByRole('button', { name: 'Chat de Sala' }).click()
  await expect(textsOf(page)).toHaveText(['¡Me falta uno!', '¡Bingo!'])

  // Following the link leaves the room without a new page load, so the dialog stays open and has
  // to change to the global chat by itself.
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await expect(chat.getByRole('heading', { name: 'Chat Global' })).toBeVisible()
  await expect(chat.getByRole('button', { name: 'Chat de Sala' })).toBeHidden()
  await expect(chat.getByText('¡Me falta uno!')).toBeHidden()
})

test('the anonymous chat names nobody, not even to the author', async ({ page, backend }) => {
  backend.world.chatLines.clear()
  await signInAs(page, 'maria')
  const chat = await openChat(page)
  await chat.getByRole('button', { name: 'Chat Anónimo' }).click()
  await say(page, 'Mensaje anónimo...', 'psst')
  // The pattern covers the whole article: the word "Anónimo", a time and the text. Any name or
  // mark for the author's own line would break it.
  await expect(chat.getByRole('article')).toHaveText(/^Anónimo\d\d:\d\dpsst$/)
  // The stored lines are checked as well as the shown ones, since a name kept there could still
  // reach other readers.
  expect(JSON.stringify(backend.world.chatLines.get('anonymous'))).not.toMatch(/maria|userId/)
  // A dropped page opens the anonymous chat again, even hours later. Any other chat shows the
  // author's name.
  await page.getByPlaceholder('Mensaje anónimo...').fill('¿Soy la única que')
  await page.clock.setSystemTime(Date.now() + 2 * 3_600_000)
  await page.reload()
  await page.getByTitle('Chat', { exact: true }).click()
  await expect(page.getByPlaceholder('Mensaje anónimo...')).toHaveValue('¿Soy la única que')
})

test('the assistant answers one question at a time and forgets when asked to', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  const chat = await openChat(page)
  // The field's placeholder changes while an answer is awaited, so this locator finds the field
  // just when a question may be asked.
  const ask = page.getByPlaceholder('Pregúntale a Bexo...')
  await chat.getByRole('button', { name: 'Chat con Bexo (IA)' }).click()
  await expect(chat.getByText('¡Hola! Soy Bexo, tu asistente virtual 🤖')).toBeVisible()
  await say(page, 'Pregúntale a Bexo...', '¿Cuántos fuegos tengo?')
  await expect(chat.getByText(/^Tienes 500,00/)).toBeVisible()
  await expect(ask).toBeFocused()

  // Sends events to the account's own channel as the back end would, so that the waiting and
  // failing states can be held without a real answer.
  const tell = (event: string, payload: object) =>
    backend.emit(`user:${PEOPLE.maria.id}`, event, payload)
  tell('jov:typing', { isTyping: true })
  await expect(chat.getByText('Bexo está pensando...')).toBeVisible()
  await expect(page.getByPlaceholder('Espera la respuesta de Bexo...')).toBeDisabled()
  // The error has to end the waiting too: no event with isTyping false follows, and the field must
  // still become enabled.
  tell('jov:error', { message: 'Estoy descansando un momento' })
  await expect(chat.getByRole('article').last()).toHaveText(/^Sistema.*Estoy descansando/)
  await expect(ask).toBeEnabled()

  await chat.getByRole('button', { name: 'Limpiar conversación' }).click()
  // The first button asks for a confirmation. Its name also contains "Limpiar", so the second
  // lookup needs the exact name.
  await page.getByRole('button', { name: 'Limpiar', exact: true }).click()
  await expect(chat.getByText('Pregúntame sobre:')).toBeVisible()
})

test('a passenger and the driver write to each other once there is one', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  // Object.assign changes the ride inside the world and returns that same object. The change of
  // requester near the end of the test is therefore seen by the back end at once.
  const ride = Object.assign(rideIn(backend.world, 'ride-patricia'), {
    id: 'viaje-77',
    requester_user_id: PEOPLE.maria.id,
    from_location: { label: 'Casa' },
    to_location: { address: 'Av. Bolívar' },
  })
  await signInAs(page, 'maria')
  // During a ride the chat opens with the driver on any page, also in a store.
  const chat = await openChat(page, '/store/la-espiga')
  await expect(chat.getByText('#viaje- · Casa → Av. Bolívar')).toBeVisible()
  // It opens there again after it was closed, not with the store.
  await chat.getByRole('button', { name: 'Cerrar' }).click()
  await page.getByRole('button', { name: 'Chat', exact: true }).click()
  await say(page, 'Mensaje de transporte...', 'Estoy en la puerta')
  await expect(textsOf(page)).toHaveText(['Estoy en la puerta'])
  const carlos = await another(browser, baseURL, 'carlos')
  await carlos.goto('/lobby')
  // The button's name carries the news mark, so finding it by this name also checks that the
  // driver was told of the line before opening the chat.
  await carlos.getByRole('button', { name: 'Chat (mensajes nuevos)' }).click()
  await expect(textsOf(carlos)).toHaveText(['Estoy en la puerta'])
  await openChat(carlos)
  await carlos.getByRole('button', { name: 'Chat de Transporte' }).click()
  // The driver's line arrives while the phone is away, and is still new after a reload.
  await putAway(page)
  await say(carlos, 'Mensaje de transporte...', 'Llego en dos minutos')
  // The line is in the log while the page is put away. Being displayed there must not count as
  // being read, which the mark after the reload proves.
  await expect(textsOf(page)).toHaveText(['Estoy en la puerta', 'Llego en dos minutos'])
  await page.reload()
  await page.getByRole('button', { name: 'Chat (mensajes nuevos)' }).click()
  await expect(textsOf(page)).toHaveCount(2)

  // The ride now belongs to somebody else, so the back end refuses the next line. The page shows
  // the reason and keeps the line for a retry until it is discarded, and the stored history stays
  // at two lines.
  ride.requester_user_id = PEOPLE.patricia.id
  await say(page, 'Mensaje de transporte...', '¿Dónde vives?')
  await expect(page.getByText('No participas en este viaje')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Reintentar' })).toBeVisible()
  await page.getByRole('button', { name: 'Descartar' }).click()
  await expect(textsOf(page)).toHaveCount(2)
  expect(backend.world.chatLines.get('transport:viaje-77')).toHaveLength(2)
})

test('a driver with two passengers reads both, and answers the one who wrote', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const { rides, chatLines } = backend.world
  // Two copies of one ride differ in id and requester, so the same driver has two passengers at
  // once.
  for (const name of ['maria', 'valeria'] as const) {
    rides.push({
      ...rideIn(backend.world, 'ride-patricia'),
      id: `viaje-${name}`,
      requester_user_id: PEOPLE[name].id,
      requester_display_name: PEOPLE[name].name,
    })
  }
  // The source ride is taken out last, since the copies above are made from it. The filter builds
  // a new array, so the local name rides still refers to the old one from here on.
  backend.world.rides = rides.filter(({ id }) => id !== 'ride-patricia')
  await signInAs(page, 'carlos')
  await page.goto('/lobby')
  const chat = page.getByRole('dialog', { name: 'Chat' })
  const choice = chat.getByLabel('Viaje')
  const passengers: Page[] = []
  // Each passenger's line is marked as new, also while the driver writes to the other one.
  for (const name of ['valeria', 'maria'] as const) {
    const passenger = await another(browser, baseURL, name)
    passengers.push(passenger)
    await (await openChat(passenger)).getByRole('button', { name: 'Chat de Transporte' }).click()
    await say(passenger, 'Mensaje de transporte...', `Soy ${name}`)
    // The first line finds the driver's chat closed and is announced on the button. The second
    // finds it open on the other ride, so the mark appears in the list of rides, and pressing the
    // transport button leads to the ride with the new line.
    if (name === 'valeria') {
      await page.getByRole('button', { name: 'Chat (mensajes nuevos)' }).click()
    } else {
      await expect(choice).toContainText(/María Pérez → [^(]+\(mensajes nuevos\)/)
      await chat.getByRole('button', { name: 'Chat de Transporte' }).click()
    }
    await expect(choice).toHaveValue(`viaje-${name}`)
    await expect(textsOf(page)).toHaveText([`Soy ${name}`])
    await say(page, 'Mensaje de transporte...', `Ya voy, ${name}`)
    await expect(textsOf(passenger)).toHaveText([`Soy ${name}`, `Ya voy, ${name}`])
    await expect(textsOf(page)).toHaveText([`Soy ${name}`, `Ya voy, ${name}`])
  }

  // A line sent during a lost connection arrives afterwards, and only in its own ride's chat.
  await page.context().setOffline(true)
  backend.dropConnections(PEOPLE.carlos.id)
  await say(passengers[0]!, 'Mensaje de transporte...', 'Otra puerta')
  // The phone is put away before the signal returns, so that the line arrives at a page nobody is
  // looking at.
  await putAway(page)
  await page.context().setOffline(false)
  // The driver's phone is away, so a push message calls him.
  const call = { body: 'Valeria Soto te escribió sobre el viaje' }
  // The array pattern also fixes the number of pushes at one: the lines that came while the driver
  // was looking must not have caused any. The inner function reads the list anew at each try.
  await expect(() => expect(backend.world.pushes).toMatchObject([call])).toPass()
  await putAway(page, false)
  await expect(choice).toContainText(/Valeria Soto → [^(]+\(mensajes nuevos\)/)
  // News from the other ride must not switch the open chat, or an answer could go to the wrong
  // passenger.
  await expect(textsOf(page)).toHaveText(['Soy maria', 'Ya voy, maria'])
  await choice.selectOption('viaje-valeria')
  await expect(textsOf(page)).toHaveText(['Soy valeria', 'Ya voy, valeria', 'Otra puerta'])
  expect(chatLines.get('transport:viaje-maria')).toHaveLength(2)

  // The last chat opens at once, although the list of rides is slow to load: an answer must not go
  // to the global chat.
  backend.failNext({ call: 'GET /api/transport/requests', delay: 4000, times: 9 })
  await page.reload()
  await page.getByRole('button', { name: 'Chat', exact: true }).click()
  await expect(choice).toHaveValue('viaje-valeria')
  // If that ride has ended, the next ride's chat opens, and lines read there are not marked as new.
  rideIn(backend.world, 'viaje-valeria').status = 'cancelled'
  // The slow list is arranged again for this reload. Nine times covers repeated reads, so a second
  // request can't bring the list early.
  backend.failNext({ call: 'GET /api/transport/requests', delay: 4000, times: 9 })
  await page.reload()
  await page.getByRole('button', { name: 'Chat', exact: true }).click()
  await expect(textsOf(page)).toHaveText(['Soy maria', 'Ya voy, maria'])
  await say(passengers[1]!, 'Mensaje de transporte...', 'Ya bajo')
  await expect(textsOf(page)).toHaveText(['Soy maria', 'Ya voy, maria', 'Ya bajo'])
  // The text is compared in full, so a news mark beside the car would fail here.
  await expect(chat.getByRole('button', { name: 'Chat de Transporte' })).toHaveText('🚗')
  // Signed out, the chat opens with the global one.
  await chat.getByRole('button', { name: 'Cerrar' }).click()
  await signOut(page)
  await expect(page).toHaveURL(/login/)
  await openChat(page, '/market')
  await expect(chat.getByRole('button', { name: 'Chat Global' })).toHaveAttribute(
    'aria-pressed',
    'true',
  )
})

test("a driver's line about tomorrow's ride stays out of today's chat", async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const ride = rideIn(backend.world, 'ride-patricia')
  // The copy keeps both people and differs in id and date. The year 2099 keeps it in the future
  // whenever the tests run.
  backend.world.rides.push({ ...ride, id: 'mañana', scheduled_at: '2099-01-02T12:30:00.000Z' })
  await signInAs(page, 'patricia')
  await page.goto('/lobby')
  // The passenger's page has to know its current ride before the driver writes about the other
  // one.
  await page.getByRole('button', { name: 'Solicitud de transporte activa' }).waitFor()
  const carlos = await another(browser, baseURL, 'carlos')
  const chats = [await openChat(carlos), page.getByRole('dialog', { name: 'Chat' })] as const
  await chats[0].getByLabel('Viaje').selectOption('mañana')
  await say(carlos, 'Mensaje de transporte...', 'Llego a las ocho')
  await newsLine(page).getByRole('button', { name: 'Llego a las ocho' }).click()
  // Checks both sides in the same way: the line is in the chat of the later ride, and the chat of
  // the current ride is still empty.
  for (const chat of chats) {
    await expect(chat.getByLabel('Viaje')).toHaveValue('mañana')
    await expect(chat.getByRole('log')).toContainText('Llego a las ocho')
    await chat.getByLabel('Viaje').selectOption('ride-patricia')
    await expect(chat.getByText('No hay mensajes aún')).toBeVisible()
  }
})

test('a line of the ride that did not arrive is reported even if the chat is closed', async ({
  page,
  backend,
}) => {
  rideIn(backend.world, 'ride-patricia').requester_user_id = PEOPLE.maria.id
  let isDying = false
  await page.routeWebSocket(/socket\.io/, (socket) => {
    const server = socket.connectToServer()
    socket.onMessage((message) => isDying || server.send(message))
  })
  await signInAs(page, 'maria')
  const chat = await openChat(page)
  await chat.getByRole('button', { name: 'Chat de Transporte' }).click()
  await expect(chat.getByText('No hay mensajes aún')).toBeVisible()
  // From here the page's messages are lost without an error. Closing the chat then leaves the news
  // line as the place where the failure can show.
  isDying = true
  await say(page, 'Mensaje de transporte...', 'Estoy en la puerta')
  await chat.getByRole('button', { name: 'Cerrar' }).click()
  isDying = false
  backend.dropConnections(PEOPLE.maria.id)
  const isLost = newsLine(page).getByRole('button', { name: 'Tu mensaje del viaje no llegó.' })
  await isLost.click({ timeout: 15_000 })
  await chat.getByRole('button', { name: 'Reintentar' }).click()
  await expect(textsOf(page)).toHaveText(['Estoy en la puerta'])
  await expect(page.getByLabel('Enviando…')).toBeHidden()
})

test("a driver's line is shown even if the passenger wrote an answer without signal", async ({
  page,
  backend,
}) => {
  rideIn(backend.world, 'ride-patricia').requester_user_id = PEOPLE.maria.id
  await signInAs(page, 'maria')
  const chat = await openChat(page)
  await chat.getByRole('button', { name: 'Chat de Transporte' }).click()
  await expect(chat.getByText('No hay mensajes aún')).toBeVisible()
  await page.context().setOffline(true)
  backend.dropConnections(PEOPLE.maria.id)
  await say(page, 'Mensaje de transporte...', 'Ya bajo')
  await expect(chat.getByText('Esperando conexión…')).toBeVisible()
  await chat.getByRole('button', { name: 'Cerrar' }).click()
  const line = { message: 'Toca el timbre', userId: PEOPLE.carlos.id, timestamp: 'before' }
  // The entry exists because the chat was opened above. This is the back end's own array, so the
  // poll below also sees what the page sends later.
  const lines = backend.world.chatLines.get('transport:ride-patricia')!
  // The line is added without an event, so the page can learn of it just by reading the history
  // again after reconnecting.
  lines.push(line)
  await page.context().setOffline(false)
  // Two lines mean that the waiting answer has arrived behind the driver's. Having written in this
  // chat must not mark the driver's line as read.
  await expect.poll(() => lines.length, { timeout: 15_000 }).toBe(2)
  await expect(newsLine(page)).toContainText(line.message)
})

test("driver and passenger read each other's lines over an open dialog, and answer there", async ({
  page,
  browser,
  baseURL,
}) => {
  const carlos = await another(browser, baseURL, 'carlos')
  await carlos.setViewportSize({ width: 1280, height: 800 })
  await carlos.goto('/transport?requestId=ride-patricia')
  const followUp = carlos.getByRole('dialog', { name: 'Seguimiento del viaje' })
  await followUp.waitFor()
  await signInAs(page, 'patricia')
  await page.goto('/games')
  await page.getByRole('button', { name: 'Solicitud de transporte activa' }).click()
  const tracker = page.getByRole('dialog', { name: /^Transporte/ })
  // Looks inside the region for notices, since the same words may also be in a chat log on the
  // page.
  const said = (one: Page, words: string) =>
    one.getByRole('region', { name: 'Avisos' }).getByText(words)

  await tracker.getByRole('button', { name: 'Escribir a carlos' }).click()
  await say(page, 'Mensaje de transporte...', 'Estoy en la puerta de atrás')
  await say(page, 'Mensaje de transporte...', 'La calle está cerrada')
  // Two unread lines from one person are joined into one notice with the name given once.
  const both = 'Patricia León: Estoy en la puerta de atrás · La calle está cerrada'
  await expect(said(carlos, both)).toBeVisible()
  await followUp.getByRole('button', { name: 'Escribir a Patricia León' }).click()
  await expect(textsOf(carlos)).toHaveCount(2)
  // The field has the focus, not the first button, which leads to the global chat.
  await expect(carlos.getByLabel('Mensaje de transporte...')).toBeFocused()
  // The first Escape closes the chat and leaves the ride's dialog open; the second one further
  // down closes that dialog.
  await page.keyboard.press('Escape')
  await expect(tracker).toBeVisible()
  await say(carlos, 'Mensaje de transporte...', 'Doy la vuelta')
  await expect(said(page, 'carlos: Doy la vuelta')).toBeVisible()

  await page.keyboard.press('Escape')
  await newsLine(page).getByRole('button', { name: 'Quitar aviso' }).click()
  await page.reload()
  // Dismissing the notice isn't reading the line: after the reload the button still marks it as
  // new, but the notice doesn't come back.
  await page.getByRole('button', { name: 'Chat (mensajes nuevos)' }).waitFor()
  await expect(newsLine(page)).toBeHidden()
})

for (const place of ['pos', 'dashboard']) {
  test(`staff at a store's ${place} who wait for a ride read what its driver writes, and can answer`, async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    // Makes the staff member the passenger of the existing ride, so its driver's lines are
    // addressed to this account while it works in the store.
    rideIn(backend.world, 'ride-patricia').requester_user_id = PEOPLE.luis.id
    await signInAs(page, 'luis')
    await page.goto(`/store/la-espiga/${place}`)
    const carlos = await another(browser, baseURL, 'carlos')
    const chat = await openChat(carlos)
    await chat.getByRole('button', { name: 'Chat de Transporte' }).click()
    await putAway(page)
    await say(carlos, 'Mensaje de transporte...', '¿Cuál es tu puerta?')
    // The phone is away, so a push message calls its owner.
    const call = { body: 'carlos te escribió sobre el viaje' }
    await expect(() => expect(backend.world.pushes).toMatchObject([call])).toPass()
    await putAway(page, false)
    await newsLine(page).getByRole('button', { name: 'carlos: ¿Cuál es tu puerta?' }).click()
    await say(page, 'Mensaje de transporte...', 'La azul')
    await expect(textsOf(carlos)).toHaveText(['¿Cuál es tu puerta?', 'La azul'])
  })
}

test('a ride that is cancelled during typing does not move the text to another chat', async ({
  page,
  request,
}) => {
  await signInAs(page, 'patricia')
  await page.goto('/games')
  await page.getByRole('button', { name: 'Solicitud de transporte activa' }).click()
  await page.getByRole('button', { name: 'Escribir a carlos' }).click()
  const chat = page.getByRole('dialog', { name: 'Chat' })
  const line = chat.getByRole('textbox')
  // Types key by key and sends nothing, so the text exists just in the field when the cancellation
  // arrives.
  await line.pressSequentially('Mi casa es la ')
  await request.post('/api/transport/ride-patricia/cancel', {
    headers: { authorization: `Bearer ${storedSession('carlos').token}` },
  })
  await expect(chat.getByText('Este viaje terminó.')).toBeVisible()
  await expect(line).toBeDisabled()
  // The text stays in the disabled field of the ended ride. If the dialog moved on to another
  // chat, a private address could be sent to strangers.
  await expect(line).toHaveValue('Mi casa es la ')
  await chat.getByRole('button', { name: 'Cerrar' }).click()
  await expect(page.getByText('El transportista canceló tu viaje')).toBeVisible()
})

test("the driver's last line can be read after the ride was cancelled", async ({
  page,
  request,
  backend,
}) => {
  const line = { id: 'why', message: 'Se me dañó el carro', userId: PEOPLE.carlos.id }
  backend.world.chatLines.set('transport:ride-patricia', [line])
  await signInAs(page, 'patricia')
  await page.goto('/games')
  await expect(newsLine(page)).toHaveText('carlos: Se me dañó el carro')
  await request.post('/api/transport/ride-patricia/cancel', {
    headers: { authorization: `Bearer ${storedSession('carlos').token}` },
  })
  // The cancellation takes the place of the driver's unread line. Dismissing it brings the line
  // back, and pressing that opens the chat of a ride that has ended.
  await expect(newsLine(page)).toHaveText(/^Viaje cancelado: ./)
  await expect(page.getByRole('button', { name: 'Solicitud de transporte activa' })).toBeHidden()
  await newsLine(page).getByRole('button', { name: 'Quitar aviso' }).click()
  await newsLine(page).getByRole('button', { name: 'Se me dañó el carro' }).click()
  const chat = page.getByRole('dialog', { name: 'Chat' })
  await expect(textsOf(page)).toHaveText(['Se me dañó el carro'])
  await expect(chat.getByText('Este viaje terminó.')).toBeVisible()
  await chat.getByRole('button', { name: 'Cerrar' }).click()
  await page.getByRole('button', { name: 'Chat', exact: true }).click()
  // Once closed, the ended ride's chat is no longer offered, so the transport button is gone.
  await expect(chat.getByRole('button', { name: 'Chat de Transporte' })).toHaveCount(0)
})

test("after the arrival, the driver's old lines are no longer news, but one about a forgotten bag is", async ({
  page,
  request,
  backend,
}) => {
  // Builds a line that was written some minutes ago: 20 gives a timestamp 1,200,000 ms before now.
  // The message serves as the id, so the messages have to differ.
  const line = (message: string, minutesAgo: number) => ({
    id: message,
    message,
    userId: PEOPLE.carlos.id,
    timestamp: new Date(Date.now() - minutesAgo * 60_000).toISOString(),
  })
  // The second line is recent: the driver finds the bag just before he marks the arrival.
  const lines = [line('Ya estoy abajo', 20), line('Se te quedó el bolso', 1)]
  backend.world.chatLines.set('transport:ride-patricia', lines)
  await signInAs(page, 'patricia')
  await page.goto('/games')
  const news = newsLine(page)
  await expect(news).toHaveText('carlos: Ya estoy abajo · Se te quedó el bolso')
  const headers = { authorization: `Bearer ${storedSession('carlos').token}` }
  const data = { lat: 10.48, lng: -66.86 }
  await request.post('/api/transport/ride-patricia/location', { headers, data })
  await request.post('/api/transport/ride-patricia/deliver', { headers })
  await expect(news).toHaveText('Tu transportista marcó la llegada')
  await news.getByRole('button', { name: 'Quitar aviso' }).click()
  // Of the two unread lines, the one from 20 minutes ago has been outdated by the arrival, and the
  // one from a minute ago is still news.
  await expect(news).toHaveText('carlos: Se te quedó el bolso')
})

test('a line that was sent before the ride ended is read by a driver who had no signal then', async ({
  page,
  request,
  backend,
}) => {
  const { world } = backend
  const ride = rideIn(world, 'ride-patricia')
  ride.status = 'delivered_pending'
  await page.clock.install()
  await signInAs(page, 'carlos')
  await page.goto('/games')
  await page.getByRole('button', { name: 'Chat', exact: true }).waitFor()
  // The entry appears once the page has asked for this chat. Without the wait, the lookup that
  // adds the line below could find no list.
  await expect.poll(() => world.chatLines.has('transport:ride-patricia')).toBe(true)
  await page.context().setOffline(true)
  backend.dropConnections(PEOPLE.carlos.id)
  const message = 'Dejé el bolso en el carro'
  const line = { message, userId: PEOPLE.patricia.id, timestamp: new Date().toISOString() }
  world.chatLines.get('transport:ride-patricia')!.push(line)
  // The request fixture has a network context of its own, so the passenger can confirm the arrival
  // while the driver's page is offline.
  await request.post('/api/transport/ride-patricia/confirm', {
    headers: { authorization: `Bearer ${storedSession('patricia').token}` },
  })
  // The page's list of rides is old by now, and is read again before the socket connects.
  await page.clock.fastForward(20_000)
  await page.context().setOffline(false)
  await page.getByRole('button', { name: 'Chat (mensajes nuevos)' }).click({ timeout: 30_000 })
  await expect(textsOf(page)).toHaveText([message])
})

test("a passenger who cancels the ride while its chat loads leaves no lines in the next ride's chat", async ({
  page,
  request,
  backend,
}) => {
  const { rides, chatLines } = backend.world
  const ride = rideIn(backend.world, 'ride-patricia')
  rides.push({ ...ride, id: 'viaje-maria', requester_user_id: PEOPLE.maria.id })
  for (const [name, requestId] of [
    ['maria', 'viaje-maria'],
    ['patricia', 'ride-patricia'],
  ] as const) {
    const timestamp = new Date().toISOString()
    const line = { message: `Soy ${name}`, userId: PEOPLE[name].id, timestamp, requestId }
    chatLines.set(`transport:${requestId}`, [line])
  }
  // Answers with a ride's history are held back here and released one by one, so the test decides
  // when each reaches the page.
  const histories: (() => void)[] = []
  await page.routeWebSocket(/socket\.io/, (socket) => {
    socket.connectToServer().onMessage((message) => {
      if (message.includes('transport:history')) histories.push(() => socket.send(message))
      else socket.send(message)
    })
  })
  await signInAs(page, 'carlos')
  await page.goto('/games')
  await expect.poll(() => histories.length).toBe(1)
  await request.post('/api/transport/ride-patricia/cancel', {
    headers: { authorization: `Bearer ${storedSession('patricia').token}` },
  })
  // The second request follows the cancellation. Now the answer asked for before it is let through
  // first, and the later one after the driver has chosen the remaining ride.
  await expect.poll(() => histories.length).toBe(2)
  histories[0]!()
  await page.getByRole('button', { name: 'Chat (mensajes nuevos)' }).click()
  const choice = page.getByRole('dialog', { name: 'Chat' }).getByLabel('Viaje')
  await choice.selectOption('viaje-maria')
  histories[1]!()
  // If late histories were put into whichever chat is open, the cancelled ride's line would appear
  // here too.
  await expect(textsOf(page)).toHaveText(['Soy maria'])
})

test('Back beside the open chat leads the page back, and a half-written line is kept', async ({
  page,
}) => {
  await page.setViewportSize({ width: 1280, height: 800 })
  // Holds back the chat's lazily loaded part for half a second, so the test also covers the focus
  // going to a field that appears after the dialog was opened.
  await page.route('**/assets/ChatContent-*', async (route) => {
    await page.waitForTimeout(500)
    await route.continue()
  })
  await signInAs(page, 'maria')
  await page.goto('/games')
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await page.getByRole('button', { name: 'Chat', exact: true }).press('Enter')
  const chat = page.getByRole('dialog', { name: 'Chat' })
  const line = page.getByPlaceholder('Mensaje global...')
  await expect(line).toBeFocused()
  await line.fill('¿Alguien va a')
  await page.goBack()
  await expect(page).toHaveURL('/games')
  await expect(line).toHaveValue('¿Alguien va a')

  await chat.getByRole('button', { name: 'Chat Anónimo' }).click()
  // Drafts are kept per chat: the half-written global line must not show up in the anonymous one.
  await expect(page.getByPlaceholder('Mensaje anónimo...')).toHaveValue('')
  await page.keyboard.press('Escape')
  await expect(chat).toBeHidden()
  await page.getByRole('button', { name: 'Chat', exact: true }).click()
  await chat.getByRole('button', { name: 'Chat Global' }).click()
  await expect(line).toHaveValue('¿Alguien va a')
  await line.press('Enter')
  await expect(line).toHaveValue('')
})

test('a visitor can look around but has to sign in before writing to a store', async ({ page }) => {
  const chat = await openChat(page, '/store/la-espiga')
  await expect(chat.getByText('Inicia sesión para chatear con esta tienda')).toBeVisible()
  const signIn = chat.getByRole('link', { name: 'Iniciar sesión' })
  await expect(signIn).toBeVisible()
  await chat.getByRole('button', { name: 'Chat Global' }).click()
  await expect(page.getByPlaceholder('Mensaje global...')).toBeDisabled()
  await signIn.click()
  // The address to return to is the store's, with its slashes encoded as %2F, although the global
  // chat was chosen before the link was pressed.
  await expect(page).toHaveURL('/login?next=%2Fstore%2Fla-espiga')
})
