/*
 * Tests the chat between a store's customers and its staff, mostly at the bakery called espiga. A
 * test usually opens the chat in a browser with openStoreChat or openInbox, and plays the other
 * side with direct requests under another person's token. The backend fixture holds the stored
 * world: tests read it to see what really arrived, change it to prepare a case, and use it to make
 * calls fail or to drop live connections. Many cases turn on order, such as a message that comes
 * while the page is offline, closed, reloading or still connecting.
 */
import type { Browser, Page } from '@playwright/test'
import { io } from 'socket.io-client'
import { PASSWORD, PEOPLE, type PersonName, STORES } from '../backend/server/people.ts'
import { comeBackTo, expect, putAway, signInAs, test } from './app.ts'

const { espiga } = STORES
/**
 * The staff's side of the API. Customers write through `/customer/messages` instead, where no
 * conversation id is needed.
 */
const CONVERSATIONS = `/api/store/messaging/${espiga.id}/conversations`

/**
 * Found by its title, because the accessible name changes between `Chat` and the marked form, and
 * the tests check that name.
 */
const chatButton = (page: Page) => page.getByTitle('Chat', { exact: true })
const MARKED = 'Chat (mensajes nuevos)'

/**
 * Signs in, opens the page and returns the chat's dialog once it shows the bakery. Sofía can start
 * from the lobby, as the chat finds her store without a store page.
 */
async function openStoreChat(page: Page, name: PersonName, path = '/store/la-espiga') {
  await signInAs(page, name)
  await page.goto(path)
  // The chat's button is marked for the staff, as Valeria waits for an answer.
  if (name === 'sofia') await expect(chatButton(page)).toHaveAccessibleName(MARKED)
  await chatButton(page).click()
  const chat = page.getByRole('dialog', { name: 'Chat' })
  await expect(chat.getByText('Chat: "Panadería La Espiga"')).toBeVisible()
  return chat
}

const showCustomers = (page: Page) =>
  page.getByRole('group', { name: 'Conversaciones' }).getByText('Clientes').click()

/** Opens the staff's list of customers in a browser of its own. */
async function openInbox(browser: Browser, baseURL: string | undefined) {
  // A context of its own has separate cookies and storage, so staff and customer can be signed in
  // at the same time.
  const page = await (await browser.newContext({ baseURL })).newPage()
  const chat = await openStoreChat(page, 'sofia', '/lobby')
  await showCustomers(page)
  return { page, chat }
}

/**
 * Filling focuses the field, so the Enter key reaches it. The function does not wait for the
 * message to be sent; callers check the outcome themselves.
 */
async function say(page: Page, placeholder: string, text: string) {
  await page.getByPlaceholder(placeholder).fill(text)
  await page.keyboard.press('Enter')
}
/**
 * The placeholder names the receiver, so finding the field by it also proves whom the text is for.
 */
const toStore = 'Mensaje para Panadería La Espiga...'
const reply = 'Escribe /SKU término para buscar productos…'

test('a customer asks; the staff accept, answer with a product and close', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  // The inbox is opened before Rosa has written anything, so her row has to appear in it without a
  // reload.
  const staff = await openInbox(browser, baseURL)
  const customer = await openStoreChat(page, 'rosa')
  await expect(customer.getByText('Escribe tu primera pregunta para la tienda')).toBeVisible()
  await say(page, toStore, '¿Tienen cachitos?')
  await expect(customer.getByRole('article')).toHaveText(/^Rosa Mata.*¿Tienen cachitos\?$/)

  const row = staff.chat.getByRole('listitem').filter({ hasText: 'Rosa Mata' })
  await expect(row).toContainText('¿Tienen cachitos?')
  await row.getByRole('button', { name: 'Aceptar' }).click()
  await expect(staff.chat.getByRole('log')).toContainText('¿Tienen cachitos?')

  // A line that starts with /SKU searches the products and is not sent as a message.
  await say(staff.page, reply, '/SKU cachito')
  await staff.chat.getByRole('button', { name: /Cachito de jamón/ }).click()
  await expect(customer.getByRole('log')).toContainText('Cachito de jamón$1,50')
  await say(staff.page, reply, 'Recién horneados')
  // The three are the question, the product card and the text. A fourth would mean that the search
  // line was sent or that something is shown twice.
  await expect(customer.getByRole('article')).toHaveCount(3)
  await expect(staff.chat.getByRole('article')).toHaveCount(3)

  const archive = staff.chat.getByRole('button', { name: 'Archivar' })
  const confirm = staff.page.getByRole('button', { name: 'Sí, cerrar' })
  await archive.click()
  await expect(confirm).toBeVisible()
  // A message that comes in during the confirmation withdraws it, so the staff do not close the
  // conversation over a question they have not read. Archiving then has to be started again.
  await say(page, toStore, '¿Y hasta qué hora?')
  await expect(confirm).toBeHidden()
  await expect(staff.chat.getByRole('log')).toContainText('¿Y hasta qué hora?')
  await archive.click()
  await confirm.click()
  await expect(staff.chat.getByText('Selecciona una conversación de la lista')).toBeVisible()
  // Looks into the stored data, as the staff's view would look the same if the closing had not
  // been saved.
  expect(
    backend.world.conversations.find(({ customer_username: c }) => c === 'rosa'),
  ).toMatchObject({ status: 'closed', metadata: { assigned_staff_name: PEOPLE.sofia.name } })

  await customer.getByRole('link', { name: /Cachito de jamón/ }).click()
  // The link in the card leads to the product on the store's page and closes the chat, which would
  // otherwise cover it.
  await expect(page).toHaveURL(/\/store\/la-espiga\?product=espiga-cachito$/)
  await expect(customer).toBeHidden()
  await expect(page.getByTitle('Chat', { exact: true })).toHaveAttribute('aria-label', 'Chat')
})

test.describe('the mark of the chat button', () => {
  // This fetch runs in the test and not in the browser, so it needs a full address and takes the
  // origin from the page, which must have been opened before. A refused request does not throw; it
  // shows in the expectations that follow.
  const post = (page: Page, name: PersonName, path: string, message: string) =>
    fetch(`${new URL(page.url()).origin}${path}`, {
      method: 'POST',
      headers: { authorization: `Bearer token-${name}`, 'content-type': 'application/json' },
      body: JSON.stringify({ message }),
    })
  const ask = (page: Page, name: PersonName, message: string) =>
    post(page, name, `/api/store/messaging/${espiga.id}/customer/messages`, message)
  // Luis answers for the staff. To a customer this is the store's reply, and to Sofía it is a
  // colleague's. Conversation ids join the store and the person, as in `espiga-maria`.
  const answer = (page: Page, customer: PersonName, message: string) =>
    post(page, 'luis', `${CONVERSATIONS}/espiga-${customer}/messages`, message)
  /** Waits for the live connection, which brings the number of people online. */
  const untilLive = (page: Page) => expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)

  test('leads a customer to the store that answered, from any page', async ({ page, backend }) => {
    await signInAs(page, 'maria')
    // María stands on the page of another store, while the answer comes from the bakery. The
    // button has to open the bakery's chat all the same.
    await page.goto(`/store/${STORES.brisa.slug}`)
    // Waits until she is connected, so that the first answer reaches a page that is already
    // listening.
    await expect.poll(() => backend.onlineNow()).toBe(1)
    await answer(page, 'maria', 'Ya salió tu pan')
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)
    await chatButton(page).click()
    await expect(page.getByRole('log')).toContainText('Ya salió tu pan')
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await expect(chatButton(page)).toHaveAccessibleName('Chat')
    await expect(page.getByRole('log')).toBeHidden()

    await answer(page, 'maria', 'Se acabó')
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)
    // Without a signal the chat shows only the old lines, so the answer stays new.
    await page.context().setOffline(true)
    await chatButton(page).click()
    await expect(page.getByRole('log')).toContainText('Ya salió tu pan')
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await page.context().setOffline(false)
    backend.dropConnections(PEOPLE.maria.id)
    // The second answer was never on screen while offline, so opening the chat then must not have
    // used up its mark.
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)
    await chatButton(page).click()
    await expect(page.getByRole('log')).toContainText('Se acabó')
    await page.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await expect(chatButton(page)).toHaveAccessibleName('Chat')

    backend.dropConnections(PEOPLE.maria.id)
    // The answer follows the drop at once and may come before the page is connected again. The
    // mark must appear either way.
    await answer(page, 'maria', '¿Vienes?')
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)
    await chatButton(page).click()
    await expect(page.getByRole('log')).toContainText('¿Vienes?')

    await putAway(page)
    await answer(page, 'maria', 'Cerramos a las ocho')
    const call = { body: 'Panadería La Espiga te respondió en el chat' }
    // Matching an array also compares its length, so this means exactly one push so far, and the
    // later check exactly two. toPass repeats the check, because the list is plain data that does
    // not wait by itself.
    await expect(() => expect(backend.world.pushes).toMatchObject([call])).toPass()
    // A push message also tells of an answer that came during a lost connection.
    await comeBackTo(page)
    backend.dropConnections(PEOPLE.maria.id)
    await answer(page, 'maria', '¿Te guardo uno?')
    await expect(() => expect(backend.world.pushes).toMatchObject([call, call])).toPass()
    // The phone drops the page with its open chat, and the answer stays new.
    await page.reload()
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)

    // After a reload the half-written text is still for the bakery, not for the store whose page is
    // open.
    await chatButton(page).click()
    await page.getByPlaceholder(toStore).fill('Voy en')
    await page.reload()
    await chatButton(page).click()
    await expect(page.getByPlaceholder(toStore)).toHaveValue('Voy en')
  })

  test('appears for customers’ messages until one of the staff has seen or answered them', async ({
    page,
    backend,
  }) => {
    const chat = await openStoreChat(page, 'sofia', '/lobby')
    // With the staff's own tab in front, the chat is open but no customer's message is visible, so
    // new ones must still be marked.
    await chat.getByRole('group', { name: 'Conversaciones' }).getByText('Staff').click()
    await untilLive(page)
    // This goes to a customer and is no question to the staff. Valeria's message after it is the
    // one that has to set the mark.
    await answer(page, 'maria', 'Esto no es para Sofía')
    await ask(page, 'valeria', '¿Hola?')
    await expect(chat.getByRole('group', { name: 'Conversaciones' })).toHaveText(
      /Clientes\(mensajes nuevos\)Staff$/,
    )
    await expect(chat.getByRole('article')).toHaveCount(0)
    await showCustomers(page)
    await chat.getByRole('button', { name: /Valeria Soto.*mensajes nuevos/ }).click()
    // A message that arrives in the conversation on screen counts as seen, so the button is plain
    // after closing.
    await ask(page, 'valeria', 'A la vista')
    await expect(chat.getByRole('log')).toContainText('A la vista')
    await chat.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await expect(chat).toBeHidden()
    await expect(chatButton(page)).toHaveAccessibleName('Chat')

    await ask(page, 'maria', 'Con el chat cerrado')
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)
    // An answer from any colleague settles the question for Sofía too, although she never opened
    // it.
    await answer(page, 'maria', 'Un colega responde')
    await expect(chatButton(page)).toHaveAccessibleName('Chat')

    backend.dropConnections(PEOPLE.sofia.id)
    await ask(page, 'rosa', 'Sin conexión')
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)
    // The chat opens with the list of customers, not with the user's own chat with the store.
    await chatButton(page).click()
    // The pattern asks for the name and the mark together. The row must match again after closing
    // and reopening, since seeing it in the list does not count as reading the conversation.
    const row = chat.getByRole('button', { name: /Rosa Mata.*mensajes nuevos/ })
    await expect(row).toBeVisible()
    await chat.getByRole('button', { name: 'Cerrar', exact: true }).click()
    await expect(chat).toBeHidden()
    await chatButton(page).click()
    await expect(row).toBeVisible()
  })

  test('appears once for an answer that came while the customer was away', async ({
    page,
    context,
    backend,
  }) => {
    await openStoreChat(page, 'maria')
    await expect(page.getByRole('log')).toContainText('apártenme uno')
    await page.close()
    // The page is closed, but its last address is still known, and that is all the request takes
    // from it.
    await answer(page, 'maria', 'Ya está listo')
    const back = await context.newPage()
    await back.goto('/lobby')
    await expect(chatButton(back)).toHaveAccessibleName(MARKED)
    // Both pages belong to one context and share its session and storage. Reading the answer in
    // one of them has to clear the mark in the other.
    const other = await context.newPage()
    await other.goto('/games')
    await expect(chatButton(other)).toHaveAccessibleName(MARKED)
    await chatButton(back).click()
    await expect(back.getByRole('log')).toContainText('Ya está listo')
    await expect(chatButton(other)).toHaveAccessibleName('Chat')
    await other.close()

    // Counts the customer's reads of the chat. After the reload the test waits for a further one,
    // because a plain button proves little before the page has asked. The other page is closed by
    // then and adds no reads.
    const reads = () => backend.calls(`GET /api/store/messaging/${espiga.id}/customer`).length
    const before = reads()
    await back.reload()
    await expect.poll(reads).toBeGreaterThan(before)
    await expect(chatButton(back)).toHaveAccessibleName('Chat')
    await chatButton(back).click()
    await back.getByRole('button', { name: 'Chat con la tienda' }).click()
    await expect(back.getByRole('log')).toContainText('Ya está listo')
  })

  test('appears for an answer that came while the page was still connecting', async ({ page }) => {
    await openStoreChat(page, 'maria')
    const lines: (() => unknown)[] = []
    // A routed socket does not reach the server until connectToServer is called. Keeping those
    // calls in a list holds the page in its connecting state. The route must exist before goto, as
    // it applies to sockets opened later.
    await page.routeWebSocket(/socket\.io/, (line) => {
      lines.push(() => line.connectToServer())
    })
    await page.goto('/lobby')
    await expect(page.getByRole('heading', { name: 'Lobby' })).toBeVisible()
    // Gives the page time for its first reads, so that the answer comes after them and before the
    // live connection. Neither of the two alone would then bring it.
    await page.waitForTimeout(3000)
    await answer(page, 'maria', 'Ya está listo')
    for (const connect of lines) connect()
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)
  })

  test('appears for staff who come back while a customer waits for an answer', async ({
    page,
    context,
    backend,
  }) => {
    await signInAs(page, 'sofia')
    await page.goto('/lobby')
    await expect(chatButton(page)).toHaveAccessibleName(MARKED)
    await page.close()
    // Valeria now has her answer while Rosa waits for one, so after the absence just Rosa may be
    // marked.
    await answer(page, 'valeria', 'Sí, las hacemos')
    await ask(page, 'rosa', '¿Abren mañana?')
    const back = await context.newPage()
    // Three days later: the list hides conversations older than two days, unless a customer waits.
    await back.clock.setSystemTime(Date.now() + 3 * 86_400_000)
    await back.goto('/lobby')
    await expect(chatButton(back)).toHaveAccessibleName(MARKED)
    await chatButton(back).click()
    await expect(back.getByRole('button', { name: /Rosa Mata.*mensajes nuevos/ })).toBeVisible()
    await expect(back.getByRole('button', { name: /Valeria Soto/ })).not.toContainText('nuevos')
    // A customer who was only seen in the list still counts as new at the next visit.
    await back.reload()
    await expect(chatButton(back)).toHaveAccessibleName(MARKED)
    await chatButton(back).click()
    await expect(chatButton(back)).toHaveAttribute('aria-label', 'Chat')
    // The list opens together with the latest conversation, which counts as seen.
    await expect(back.getByRole('button', { name: /Rosa Mata/ })).toBeVisible()

    await ask(page, 'maria', '¿Y el domingo?')
    await expect(chatButton(back)).toHaveAttribute('aria-label', MARKED)
    await back.close()
    // Closed directly in the stored data. María's last question has no answer, but a closed
    // conversation no longer marks the button.
    for (const one of backend.world.conversations) one.status = 'closed'
    const later = await context.newPage()
    await later.goto('/lobby')
    await expect(chatButton(later)).toHaveAccessibleName('Chat')
  })
})

test("only a store's staff can read its conversations", async ({ backend, baseURL, request }) => {
  // The two calls are the list of conversations and the messages of one of them.
  const calls = ['', '/espiga-maria/messages'].map((path) => CONVERSATIONS + path)
  for (const [name, status] of [
    ['sofia', 200],
    ['maria', 403],
    ['carlos', 403],
  ] as const) {
    const headers = { authorization: `Bearer token-${name}` }
    for (const call of calls) expect((await request.get(call, { headers })).status()).toBe(status)
  }

  const heard: string[] = []
  const listen = async (name: PersonName) => {
    // forceNew gives each listener a connection of its own; otherwise several sockets to one
    // address could share one.
    const socket = io(baseURL, { auth: { token: `token-${name}` }, forceNew: true })
    // Notes the listener's name for each store event, so `heard` tells who received something, and
    // how often.
    socket.onAny((event: string) => event.startsWith('store:') && heard.push(name))
    socket.emit('store:join_staff_room', { storeId: espiga.id })
    socket.emit('store:join_conversation', { storeId: espiga.id, conversationId: 'espiga-valeria' })
    // The answer to this call shows that the joins before it were handled.
    socket.emit('global:load_history')
    await new Promise((resolve) => socket.once('global:history', resolve))
    return socket
  }
  // Each one has asked for both rooms before the message is sent. Valeria writes in the very
  // conversation that all three tried to join.
  const sockets = [await listen('maria'), await listen('carlos'), await listen('sofia')]
  await request.post(`/api/store/messaging/${espiga.id}/customer/messages`, {
    headers: { authorization: 'Bearer token-valeria' },
    data: { message: 'Es una sorpresa, no le digan a nadie' },
  })
  await expect.poll(() => heard).toEqual(['sofia'])
  for (const socket of sockets) socket.disconnect()
  // The message was really stored, so the others were not silent for lack of one.
  expect(backend.world.conversationMessages.at(-1)?.message).toContain('sorpresa')
})

test('an answer given while the customer was offline shows afterwards, once', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const staff = await openInbox(browser, baseURL)
  const customer = await openStoreChat(page, 'maria')
  await expect(customer.getByRole('article')).toHaveCount(4)
  await staff.chat.getByRole('button', { name: /María Pérez/ }).click()

  // The network goes first, so that the page cannot connect again as soon as its connection is
  // dropped.
  await page.context().setOffline(true)
  backend.dropConnections(PEOPLE.maria.id)
  await say(staff.page, reply, 'Apartado 👍')
  await expect(staff.chat.getByRole('article')).toHaveCount(5)
  await page.context().setOffline(false)
  // The longer limit leaves time for the page to notice the network and connect again.
  await expect(customer.getByRole('article').last()).toHaveText(/Apartado 👍$/, { timeout: 15_000 })
  // Four messages from before and one answer. Six would mean that the answer was added twice, for
  // instance once by a reload of the history and once live.
  await expect(customer.getByRole('article')).toHaveCount(5)
})

test("a conversation that is closed during a reply is not replaced by another customer's", async ({
  page,
  backend,
}) => {
  const chat = await openStoreChat(page, 'sofia', '/lobby')
  await showCustomers(page)
  await chat.getByRole('button', { name: /Valeria Soto/ }).click()
  await expect(chat.getByRole('log')).toContainText('¿hacen tortas por encargo')
  await page.context().setOffline(true)
  backend.dropConnections(PEOPLE.sofia.id)
  // Meanwhile a colleague closes the conversation.
  backend.world.conversations.find(({ id }) => id === 'espiga-valeria')!.status = 'closed'
  // The status was changed in the data alone, so the page has to find out when it is back. It must
  // then show no conversation; if it moved on to another customer, a reply being typed could go to
  // the wrong person.
  await page.context().setOffline(false)
  await expect(chat).toContainText('Selecciona una conversación de la lista', { timeout: 15_000 })
})

test('a product card can come as text, and damaged extra data leave a plain message', async ({
  page,
  backend,
}) => {
  // Of María's messages the first is a plain question and the third carries the product card. Both
  // are changed before the chat opens, so its first read already gets the odd data.
  const [first, , card] = backend.world.conversationMessages.filter(
    ({ conversation_id }) => conversation_id === 'espiga-maria',
  )
  first!.metadata = '{ roto'
  card!.metadata = JSON.stringify(card!.metadata)
  // The card stays although its product was deleted.
  const store = backend.storeOf(espiga.id)
  store.products = store.products.filter(({ id }) => id !== 'espiga-panjamon')
  const chat = await openStoreChat(page, 'maria')
  // The end of the pattern makes sure that nothing from the damaged data is shown after the text.
  await expect(chat.getByRole('article').first()).toHaveText(/¿Les queda pan de jamón\?$/)
  // Name and price come from the message itself, since the product is no longer in the store.
  await expect(chat.getByRole('link', { name: 'Pan de jamón $12,00 Ver Detalle' })).toHaveAttribute(
    'href',
    /\/store\/la-espiga\?product=espiga-panjamon$/,
  )
  await chat.getByRole('link', { name: 'Pan de jamón $12,00 Ver Detalle' }).click()
  await expect(page.getByText('Ese producto ya no se ofrece aquí.')).toBeVisible()
})

test('a message that could not be sent stays in the field, and is sent once', async ({
  page,
  backend,
}) => {
  const chat = await openStoreChat(page, 'rosa')
  backend.failNext({
    call: `POST /api/store/messaging/${espiga.id}/customer/messages`,
    status: 500,
    body: { error: 'La tienda no recibe mensajes ahora' },
  })
  await say(page, toStore, 'Hola')
  await expect(chat.getByRole('alert')).toHaveText('La tienda no recibe mensajes ahora')
  await expect(page.getByPlaceholder(toStore)).toHaveValue('Hola')
  // The prepared failure applied to one call, so this second try goes through. One article
  // afterwards shows that the failed try left no copy.
  await chat.getByRole('button', { name: 'Enviar' }).click()
  await expect(page.getByPlaceholder(toStore)).toHaveValue('')
  await expect(chat.getByRole('article')).toHaveCount(1)
  await expect(chat.getByRole('alert')).toBeHidden()

  // A customer who has closed the chat is told that the message failed.
  backend.failNext({ call: 'POST /api/store/messaging', neverArrives: true, delay: 2000 })
  await say(page, toStore, '¿Abren mañana?')
  await chat.getByRole('button', { name: 'Cerrar', exact: true }).click()
  const lost = page.getByText('No llegó tu mensaje a Panadería La Espiga')
  await expect(lost).toBeVisible()
  // The notice leads back to the chat, with the text still in the field and ready to be sent
  // again.
  await page.getByRole('button', { name: 'Ver', exact: true }).click()
  await expect(page.getByPlaceholder(toStore)).toHaveValue('¿Abren mañana?')
  await chat.getByRole('button', { name: 'Enviar' }).click()
  await expect(chat.getByRole('article')).toHaveCount(2)

  // The notice also comes if the chat was opened again before, and the next try ends it.
  backend.failNext({ call: 'POST /api/store/messaging', neverArrives: true, delay: 2000 })
  await say(page, toStore, '¿Y el domingo?')
  await chat.getByRole('button', { name: 'Cerrar', exact: true }).click()
  // Opened again before the failure is known. The notice must come even so, and go once the next
  // try succeeds.
  await chatButton(page).click()
  await expect(lost).toBeVisible()
  await chat.getByRole('button', { name: 'Enviar' }).click()
  await expect(chat.getByRole('article')).toHaveCount(3)
  await expect(lost).toBeHidden()
})

test('a message whose answer got lost is stored once, however often it is sent', async ({
  page,
  backend,
}) => {
  const chat = await openStoreChat(page, 'rosa')
  await expect(chat.getByText('Escribe tu primera pregunta')).toBeVisible()
  const call = `POST /api/store/messaging/${espiga.id}/customer/messages`
  // Counts what the backend has stored, which can differ from what the chat shows.
  const said = () => backend.world.conversationMessages.filter(({ message }) => message === 'Hola')

  // The message arrives, but its answer does not, and the network stays away until restoreNetwork.
  // The page can neither confirm nor rule out the message, and has to say so.
  backend.failNext({ call, losesAnswer: true, thenAwayFor: Infinity })
  await say(page, toStore, 'Hola')
  await expect(chat.getByText('Aún no sabemos si tu mensaje llegó')).toBeVisible()
  backend.restoreNetwork()
  // Each press starts another check, while the one before is still running.
  const history = `GET /api/store/messaging/${espiga.id}/customer/conversation`
  // Both checks are slowed down so that they overlap. Each will find the stored message, and
  // neither may send it again or show it twice.
  backend.failNext({ call: history, delay: 500, times: 2 })
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await expect(page.getByPlaceholder(toStore)).toHaveValue('')
  await expect(chat.getByRole('article')).toHaveCount(1)
  expect(said()).toHaveLength(1)

  // The same words again are a new message, and the earlier one does not count as it.
  backend.failNext({ call, neverArrives: true })
  await say(page, toStore, 'Hola')
  await expect(chat.getByRole('alert')).toContainText('Ocurrió un error al enviar el mensaje')
  await page.keyboard.press('Enter')
  await expect(chat.getByRole('article')).toHaveCount(2)
  expect(said()).toHaveLength(2)

  // The same holds if a slow connection has not loaded the earlier one yet.
  await page.reload()
  // The history takes three seconds, so the send fails before the page knows the two earlier
  // messages. When they turn up late, they must not pass for this one, and the text stays in the
  // field.
  backend.failNext({ call: history, delay: 3000 })
  backend.failNext({ call, neverArrives: true })
  await chatButton(page).click()
  await say(page, toStore, 'Hola')
  await expect(chat.getByRole('alert')).toContainText('Ocurrió un error al enviar el mensaje')
  await expect(page.getByPlaceholder(toStore)).toHaveValue('Hola')
})

test('a message that met an expired session can be sent after signing in there', async ({
  page,
  backend,
}) => {
  const chat = await openStoreChat(page, 'maria')
  await expect(chat.getByRole('article')).toHaveCount(4)
  // Sending meets a session that has ended. The page asks for the password on the spot, so the
  // chat and its text stay where they are.
  backend.failNext({ call: 'POST /api/store/messaging', endsSessions: true })
  await say(page, toStore, '¿Abren mañana?')
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Tu contraseña')).toBeHidden()
  await expect(chat.getByRole('alert')).toHaveCount(0)
  // Signing in does not send the message by itself. Pressing the button brings the four earlier
  // messages to five.
  await chat.getByRole('button', { name: 'Enviar' }).click()
  await expect(chat.getByRole('article')).toHaveCount(5)
})

test('a failed read does not look like an empty history', async ({ page, backend }) => {
  const call = `GET /api/store/messaging/${espiga.id}/customer/conversation`
  // This fails one read, so the retry below gets the real history of four messages.
  backend.failNext({ call, status: 401 })
  const chat = await openStoreChat(page, 'maria')
  await expect(chat.getByRole('alert')).toContainText('No se pudo cargar el historial del chat.')
  await chat.getByRole('button', { name: 'Reintentar' }).click()
  await expect(chat.getByRole('article')).toHaveCount(4)

  // It does not prevent writing either.
  await page.route('**/customer/conversation?*', (route) =>
    route.fulfill({ status: 403, json: {} }),
  )
  await page.reload()
  await chatButton(page).click()
  await expect(chat.getByRole('alert')).toBeVisible()
  await say(page, toStore, 'Hola')
  await expect(page.getByPlaceholder(toStore)).toHaveValue('')
  expect(backend.world.conversationMessages.at(-1)!.message).toBe('Hola')
})

test('an unsent reply is kept for its customer, even over a reload, until a colleague closes the conversation', async ({
  page,
  context,
  request,
  backend,
}) => {
  await signInAs(page, 'sofia')
  // Waits until the log names the customer, so that the next text goes into the right
  // conversation.
  const openCustomer = async (name: string) => {
    await page.getByRole('button', { name: new RegExp(name) }).click()
    await expect(page.getByRole('log')).toContainText(name)
  }
  await page.goto('/lobby')
  await chatButton(page).click()
  await showCustomers(page)
  await openCustomer('Valeria Soto')
  await page.getByPlaceholder(reply).fill('Claro que sí, para el sáb')
  await page.getByRole('button', { name: 'Abrir lateral' }).click()
  await openCustomer('María Pérez')
  // Each conversation has its own draft. Valeria's text must not turn up in María's field, where
  // it could be sent by mistake.
  await expect(page.getByPlaceholder(reply)).toHaveValue('')
  // After the reload the list of customers opens again. In the user's own chat, the reply goes to
  // the store.
  await page.reload()
  await chatButton(page).click()
  await openCustomer('Valeria Soto')
  await expect(page.getByPlaceholder(reply)).toHaveValue('Claro que sí, para el sáb')
  // Luis closes the conversation with a direct request, so Sofía's page has no part in it.
  const close = (id: string) =>
    request.post(`${CONVERSATIONS}/${id}/status`, {
      headers: { authorization: 'Bearer token-luis' },
      data: { status: 'closed' },
    })
  // Without a connection the page does not hear that the conversation was closed.
  await context.setOffline(true)
  backend.dropConnections(PEOPLE.sofia.id)
  await close('espiga-valeria')
  await context.setOffline(false)
  const unsent = (to: string) => page.getByText(`Se cerró la conversación con ${to}`)
  // The notice names the customer, because the conversation is gone from view and the unsent reply
  // would otherwise vanish without a word.
  await expect(unsent('Valeria Soto')).toBeVisible({ timeout: 15_000 })

  // A reply that is being sent still arrives.
  backend.failNext({ call: `POST ${CONVERSATIONS}/espiga-maria/messages`, delay: 2000 })
  await page.getByRole('button', { name: 'Abrir lateral' }).click()
  await openCustomer('María Pérez')
  await say(page, reply, 'Gracias a ti')
  // The wait starts before the conversation is closed and is awaited afterwards. With the two
  // seconds of delay, the closing falls between the sending and its response.
  const isSent = page.waitForResponse(/espiga-maria\/messages$/)
  await close('espiga-maria')
  await isSent
  // isVisible looks once and does not wait, so this checks the moment right after the response.
  expect(await unsent('María Pérez').isVisible()).toBe(false)
})

test('a customer’s question is kept until it is sent, and a notice says if it was cut off', async ({
  page,
  context,
  backend,
}) => {
  // The long text is pasted from the clipboard further down, which the browser allows just with
  // these permissions.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  const chat = await openStoreChat(page, 'maria')
  const question = page.getByPlaceholder(toStore)
  await question.fill('¿Me guardan')
  await chat.getByRole('button', { name: 'Chat Global' }).click()
  await chat.getByRole('button', { name: 'Chat con la tienda' }).click()
  await expect(question).toHaveValue('¿Me guardan')
  // Following a card closes the chat and the visit after it loads a new page, so the draft has to
  // outlast both.
  await chat.getByRole('link', { name: /Pan de jamón/ }).click()
  await expect(chat).toBeHidden()
  await page.goto('/store/la-espiga')
  await page.getByRole('button', { name: 'Chat', exact: true }).click()
  await expect(question).toHaveValue('¿Me guardan')

  // The text has 5 characters and is repeated 300 times, which makes 1500. Pasted behind the 11
  // that are already there, it goes past the limit of 1000 and has to be cut.
  await page.evaluate((text) => navigator.clipboard.writeText(text), ' dos?'.repeat(300))
  await question.press('End')
  await question.press('ControlOrMeta+v')
  await expect(chat.getByText('el texto quedó cortado')).toBeVisible()
  await expect(chat.getByText('1000/1000')).toBeVisible()
  await question.fill('¿Me guardan dos?')
  // The counter is shown near the limit and not for a short question like this one.
  await expect(chat.getByText('/1000')).toBeHidden()
  await question.press('Enter')
  await expect(question).toHaveValue('')
  await page.reload()
  await page.getByRole('button', { name: 'Chat', exact: true }).click()
  await expect(chat.getByRole('log')).toContainText('¿Me guardan dos?')
  // The draft must be gone from storage as well; otherwise the sent question would return after a
  // reload and could be sent twice.
  await expect(question).toHaveValue('')
  expect(backend.world.conversationMessages.at(-1)!.message).toBe('¿Me guardan dos?')
})

test('an order of several lines is fully visible while it is written', async ({
  page,
  backend,
}) => {
  await openStoreChat(page, 'maria')
  const field = page.getByPlaceholder(toStore)
  // Measures the field as it is drawn, so each call gives the current height.
  const height = async () => (await field.boundingBox())!.height
  const oneLine = await height()
  await field.fill('Dos canillas')
  await field.press('Shift+Enter')
  // Typed key by key behind the first line, as fill would replace it.
  await field.pressSequentially('y un golfeado')
  // The 20 pixels make sure that a whole line was added and not just a border or some padding.
  expect(await height()).toBeGreaterThan(oneLine + 20)
  await field.press('Enter')
  await expect(field).toHaveValue('')
  expect(await height()).toBe(oneLine)
  // The line break has to be stored with the message, as it is part of the order.
  expect(backend.world.conversationMessages.at(-1)!.message).toBe('Dos canillas\ny un golfeado')
})

test("a member of two stores' staff chooses whose chat to open", async ({ page, backend }) => {
  const { brisa } = STORES
  // Added before signing in, so that Sofía belongs to both stores from the first load.
  backend.world.staff.push({
    id: 'staff-2',
    store_id: brisa.id,
    user_id: PEOPLE.sofia.id,
    role: 'seller',
    is_active: true,
  })
  const chat = await openStoreChat(page, 'sofia', '/lobby')
  // The chat starts with the bakery. Pressing the store button again offers the choice, which is
  // needed as soon as there is more than one store.
  await chat.getByRole('button', { name: 'Chat con la tienda' }).click()
  await expect(chat.getByRole('heading', { name: 'Selecciona una tienda' })).toBeVisible()
  await chat.getByRole('button', { name: brisa.name }).click()
  await expect(chat.getByText(`Chat: "${brisa.name}"`)).toBeVisible()
  await expect(chat.getByLabel('Tienda', { exact: true })).toHaveValue(brisa.slug)
})
