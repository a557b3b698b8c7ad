/*
 * Tests the inbox from the simulated backend to the screen: unread counts, gifts and commissions
 * that are credited, live arrival, pushes, urgent messages above the page and the welcome gift. A
 * test signs somebody in, adds messages with deliver, and compares the page with backend.world, so
 * that the money shown and the money booked have to agree. failNext must be set before the click
 * whose call it spoils, and an outage without end lasts until restoreNetwork. The expected counts
 * build on the seeded messages: maria starts with six unread, luis with none.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { move } from '../backend/server/money.ts'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import { AN_HOUR, deliver, markRead, type NewMessage } from '../backend/shell/inbox.ts'
import { another, comeBackTo, expect, newsLine, putAway, signInAs, test } from './app.ts'

/**
 * Gives the live record, not a copy, so a balance read after a click is the one the backend has by
 * then.
 */
const userIn = (backend: Backend, name: PersonName) =>
  backend.world.users.find(({ username }) => username === name)!

/**
 * The title matches as a part of the row's text: "Aviso 1" would also find "Aviso 10". The full
 * stop in the titles of the long inbox prevents that.
 */
const message = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title })

/**
 * Returns only when the dialog is visible, so that callers can look for messages at once.
 */
async function openInbox(page: Page): Promise<void> {
  await page.getByTitle('Mensajes').click()
  await expect(page.getByRole('dialog', { name: '📬 Buzón' })).toBeVisible()
}

test('a gift and a commission are credited once, and the balance follows', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await expect(page.getByRole('button', { name: 'Mensajes (6)' })).toBeVisible()
  await openInbox(page)

  // The second click may come before the first claim is answered. It must not credit the gift
  // again.
  await page.getByRole('button', { name: 'Aceptar Regalo' }).dblclick()
  await expect(page.getByText('🎉 ¡Regalo reclamado! +50🪙 +20🔥')).toBeVisible()
  await expect(message(page, 'Luis te envió un regalo')).toBeHidden()

  await page.getByRole('button', { name: '💰 Aceptar' }).dblclick()
  await expect(page.getByText('✅ Reclamado 🔥12,50 exitosamente')).toBeVisible()
  await expect(page.getByRole('button', { name: '💰 Aceptar' })).toBeHidden()

  // Each reward counts once: 500 + 20 + 12.5 = 532.5 Fires, and 50 coins lead to 2550. A claim
  // paid twice would show here even if the page looked right.
  expect(userIn(backend, 'maria')).toMatchObject({ coins_balance: 2550, fires_balance: 532.5 })
  await page.getByRole('button', { name: 'Cerrar' }).click()
  await page.getByTitle('Tasa BCV / Reproductor').click()
  await expect(page.getByText('🔥 532,50')).toBeVisible()
  // Six messages less the two that were claimed.
  await expect(page.getByRole('button', { name: 'Mensajes (4)' })).toBeVisible()
})

test('a gift whose answer got lost is reported once, even after a reload', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  // The claim reaches the backend and is booked, but the page doesn't learn of it. The outage has
  // no end of its own, so the page can't ask again before restoreNetwork.
  backend.failNext({ call: 'POST /api/gifts/claim/', losesAnswer: true, thenAwayFor: Infinity })
  await page.getByRole('button', { name: 'Aceptar Regalo' }).click()
  await expect(page.getByText('No llegó respuesta')).toBeVisible()
  // This page has no application, so only the next one can ask about the gift.
  await page.route('**/away', (route) => route.fulfill({ body: '', contentType: 'text/html' }))
  await page.goto('/away')
  backend.restoreNetwork()
  await page.goto('/games')
  await expect(page.getByText('🎉 ¡Regalo reclamado! +50🪙 +20🔥')).toBeVisible()
  // 500 + 20, credited by the one claim whose answer got lost. Asking about it after the reload
  // must not pay a second time.
  expect(userIn(backend, 'maria').fires_balance).toBe(520)
  // The page notes an open claim in localStorage, under a key with "gift:". If the note outlived
  // the report, the next load would report the same gift again.
  expect(await page.evaluate(() => Object.keys(localStorage).join())).not.toContain('gift:')
  // A claimed gift leaves the list, and is not counted as unread.
  await expect(page.getByRole('button', { name: 'Mensajes (5)' })).toBeVisible()
})

test('a gift that expired before its claim arrived is not reported as received', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  // Unlike a lost answer, this claim never gets to the backend. To the user both look the same at
  // first, with the same message, and only the later question tells them apart.
  backend.failNext({ call: 'POST /api/gifts/claim/', neverArrives: true, thenAwayFor: Infinity })
  await page.getByRole('button', { name: 'Aceptar Regalo' }).click()
  await expect(page.getByText('No llegó respuesta')).toBeVisible()
  // Time 0 is long past, so the gift has expired by the time the network returns and the claim can
  // be settled.
  backend.world.inboxMessages.find(
    ({ metadata }) => metadata?.type === 'gift_pending',
  )!.expires_at = 0
  backend.restoreNetwork()
  await expect(page.getByText('Tu regalo no se acreditó.')).toBeVisible()
  await expect(page.getByText('¡Regalo reclamado!')).toBeHidden()
})

test('a refused gift can be claimed again, and counts as read only if it is gone', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  const gift = page.getByRole('listitem').filter({ hasText: 'Aceptar Regalo' })
  await expect(gift.getByLabel('Sin leer')).toBeVisible()
  // The order matters: 403 leaves the gift in place with its button, so the loop can press it
  // again, while after 404 it no longer counts as unread.
  for (const [status, error, isGone] of [
    [403, 'Verifica primero tu identidad', false],
    [404, 'Ya no está', true],
  ] as const) {
    backend.failNext({ call: 'POST /api/gifts/claim/', status, body: { error } })
    await gift.getByRole('button', { name: 'Aceptar Regalo' }).click()
    await expect(page.getByText(error)).toBeVisible()
    // With visible set to false this expects the mark to be gone. It passes whether the whole row
    // left the list or only its mark.
    await expect(gift.getByLabel('Sin leer')).toBeVisible({ visible: !isGone })
  }
})

test('a claim made on another device is recognised, and a failed one can be repeated', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  const accept = page.getByRole('button', { name: '💰 Aceptar' })
  // The failed claim has to leave the button usable, because the same button is pressed again
  // below.
  backend.failNext({ call: 'POST /api/messages', status: 500, body: { error: 'Caja ocupada' } })
  await accept.click()
  await expect(page.getByText('Caja ocupada')).toBeVisible()

  const commission = backend.world.inboxMessages.find(
    ({ message_type }) => message_type === 'comisión',
  )!
  // Marks the commission as claimed in the backend alone. The open page isn't told, still offers
  // the button, and finds out only from the answer to its claim.
  commission.metadata = { ...commission.metadata, claimed: true }
  await accept.click()
  await expect(page.getByText('Ya habías reclamado esta comisión anteriormente')).toBeVisible()
  await expect(accept).toBeHidden()
  // Still the balance from the start: the first attempt failed, and the second found a commission
  // already marked as claimed, so 12.5 was never added here.
  expect(userIn(backend, 'maria').fires_balance).toBe(500)
})

test('messages are read one by one, removed, and marked as read all at once', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  // Compares the whole label, so 5 can't match 15. An attribute is also found where a search by
  // role would skip a button that an open dialog hides from assistive technology.
  const badge = (count: number) =>
    page.getByTitle('Mensajes').and(page.locator(`[aria-label="Mensajes (${count})"]`))

  // Two quick clicks on an unread message may send only one call. The count goes from 6 to 5.
  await message(page, 'Tu pedido va en camino').getByRole('button').first().dblclick()
  await expect(badge(5)).toBeAttached()
  expect(backend.calls('PUT /api/messages')).toHaveLength(1)

  backend.failNext({ call: 'PUT /api/messages', status: 503 })
  await message(page, 'Constancia').getByRole('button').first().click()
  await expect(badge(4)).toBeAttached()
  // After the failure it counts as read until the inbox opens again: shown as unread at once, it
  // repeats the call without end.
  await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()
  await openInbox(page)
  await expect(message(page, 'Constancia').getByLabel('Sin leer')).toBeVisible()
  await expect(badge(5)).toBeAttached()
  // One call for the first message and one that failed for the second. Opening the inbox again
  // showed the message as unread without sending a third.
  expect(backend.calls('PUT /api/messages')).toHaveLength(2)

  await message(page, 'Constancia').getByRole('button', { name: 'Quitar del buzón' }).click()
  await expect(message(page, 'Constancia')).toBeHidden()
  await expect(page.getByRole('tab', { name: /Tiendas/ })).toBeHidden()

  await page.getByRole('button', { name: '✔️ Marcar todos como leídos' }).click()
  await expect(page.getByText(/^\d mensajes marcados como leídos/)).toBeVisible()
  // A message that waits to be accepted stays unread, and only its own button reacts.
  await expect(badge(2)).toBeAttached()
  const commission = message(page, 'Tu comisión de la semana')
  // The gift and the commission are left: reading them is not the same as accepting them, so
  // marking everything as read passes them over.
  await expect(page.getByLabel('Sin leer')).toHaveCount(2)
  await expect(commission.getByLabel('Sin leer')).toBeVisible()
  await expect(commission.getByRole('button').first()).toBeDisabled()
})

test('each message leads to what it is about', async ({ page, backend }) => {
  // A javascript: address would run as code in the page when pressed. The message itself is shown,
  // but has to come without any link.
  const unsafe = deliver(backend, PEOPLE.maria.id, {
    title: 'Documento raro',
    content: 'No debe abrirse',
    metadata: { type: 'document_ready', pdf_url: 'javascript:alert(1)' },
  })
  await signInAs(page, 'maria')
  // A notification opens this address.
  await page.goto('/messages')

  await expect(message(page, unsafe.title).getByRole('link')).toHaveCount(0)
  const link = page.getByRole('link', { name: '📄 Ver Documento' })
  // With noopener the opened document gets no reference to the page it came from.
  await expect(link).toHaveAttribute('rel', /noopener/)
  // Requests the address with the cookies of the page, to prove that the link leads to an existing
  // document. The link isn't pressed, so its message stays unread.
  expect((await page.request.get((await link.getAttribute('href'))!)).ok()).toBe(true)

  await page.getByRole('button', { name: '🚗 Ver Actividad' }).click()
  await expect(page).toHaveURL('/transport?requestId=ride-maria')
  await expect(page.getByRole('dialog').getByRole('region', { name: 'Mapa' })).toBeVisible()
  await page.keyboard.press('Escape')
  await openInbox(page)
  await message(page, 'Ya hay ganador').getByText('Ya hay ganador').click()
  await expect(page).toHaveURL('/raffles/318640')
  await expect(page.getByRole('dialog')).toBeHidden()
  // Six seeded messages and the delivered one make seven. The ride and the raffle were opened,
  // which leaves five.
  await expect(page.getByRole('button', { name: 'Mensajes (5)' })).toBeVisible()
})

test('messages arrive live: a burst loads once, and a hidden page asks for one push', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  await page.goto('/games')
  // Waits for this number before sending anything, since an event for a page that isn't connected
  // yet would be lost.
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  const news = { title: 'Nuevo aviso', content: 'Mira esto' }
  const counts = () => backend.calls('GET /api/messages/unread-count').length
  // Loading the page has already asked for the count, so later calls are measured from here.
  const countsBefore = counts()

  await putAway(page)
  // An event for the driver's board comes first, and must not keep the messages from asking for a
  // push.
  backend.emit(`user:${PEOPLE.luis.id}`, 'transport:new_request', {})
  // Waits until this one call has been made. Otherwise it could fall together with the burst
  // below, and the total at the end would mean nothing.
  await expect.poll(counts).toBe(countsBefore + 1)
  for (let count = 0; count < 4; count += 1) deliver(backend, PEOPLE.luis.id, news)
  await expect(page.getByRole('button', { name: 'Mensajes (4)' })).toBeVisible()
  // The push is asked for by the page, and arrives some time after the count is shown, so the
  // check is repeated until it holds.
  await expect(() => expect(backend.world.pushes).toHaveLength(1)).toPass()
  expect(backend.world.pushes[0]).toEqual({
    user_id: PEOPLE.luis.id,
    title: 'TARVOQOR',
    body: 'Tienes un nuevo mensaje en tu buzón',
    url: '/messages',
  })
  // One call from before the burst and one for all four messages. A call for each message would
  // give five.
  expect(counts()).toBe(countsBefore + 2)

  // The user has looked at the page and put the phone away again.
  await comeBackTo(page)
  // Listens before the message is sent, because the page may load the list before the next line
  // runs.
  const read = page.waitForResponse('**/api/messages')
  // A message that is already read, as after something the user did themselves. The list is loaded
  // again, but no push may follow; waiting for the answer gives a wrong push the chance to show.
  deliver(backend, PEOPLE.luis.id, { ...news, is_read: true })
  await read
  expect(backend.world.pushes, 'none for what they have just done').toHaveLength(1)

  // The phone is away, and its connection breaks for a moment.
  backend.dropConnections(PEOPLE.luis.id)
  // Sent while the connection is down, so the page can't count on the event. It has to find the
  // message after it has connected again, and then ask for the second push.
  deliver(backend, PEOPLE.luis.id, news)
  await expect(() => expect(backend.world.pushes).toHaveLength(2)).toPass()
})

test('a message that arrives while the inbox is first read is announced, too', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  let isFirst = true
  await page.route('**/api/messages', async (route) => {
    // Takes the real answer before the new message exists, and hands it over only afterwards. The
    // page thus gets a list that is already out of date.
    const answer = await route.fetch()
    if (isFirst) {
      isFirst = false
      await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
      deliver(backend, PEOPLE.luis.id, { title: 'Nuevo aviso', content: 'Mira esto' })
      // The count is already 1 while the first list is still held back. Only then may the old
      // answer go on, or the two wouldn't overlap.
      await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
    }
    await route.fulfill({ response: answer })
  })
  await page.goto('/games')
  const said = page.getByRole('status').getByText('Nuevo aviso')
  // A handle stays with this one element, while a locator would find its successor. That is how
  // the test can tell a redrawn text from one left in place.
  const first = await said.elementHandle()
  // The same title is drawn anew: a screen reader announces only new elements.
  deliver(backend, PEOPLE.luis.id, { title: 'Nuevo aviso', content: 'Y esto' })
  await expect.poll(() => first?.evaluate(({ isConnected }) => isConnected)).toBe(false)
  await expect(said).toBeAttached()
})

test('a message whose event got lost is counted when the user comes back', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  await page.goto('/games')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  // Shares the world but emits nothing: the message is stored and the page isn't told. Only the
  // return of the user can make the page ask.
  const unheard = { world: backend.world, emit: () => undefined }
  deliver(unheard, PEOPLE.luis.id, { title: 'Rechazaron tu pedido', content: 'Te lo devolvimos.' })
  await comeBackTo(page)
  await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
})

test('the balance follows as soon as a message about money arrives', async ({ page, backend }) => {
  await signInAs(page, 'maria')
  await page.goto('/profile')
  const fires = page.getByRole('link', { name: 'Fuegos' })
  await expect(fires).toContainText('500,00')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  // Changes the balance without a word to the page. The message that follows is what makes it load
  // the new amount, 500 + 45 = 545.
  move(backend.world, userIn(backend, 'maria'), 'fires', 45, 'raffle_refund', 'Rifa')
  deliver(backend, PEOPLE.maria.id, { title: 'Rifa cancelada', content: 'Te devolvimos 45 🔥.' })
  await expect(fires).toContainText('545,00')
  await expect(page.getByRole('status').getByText('Rifa cancelada')).toBeAttached()
})

test('a store’s dashboard counts messages, too', async ({ page, backend }) => {
  await signInAs(page, 'luis')
  // Delivered before the page is opened, so it tests the count on loading. The second message
  // below tests the count while the page is open.
  deliver(backend, PEOPLE.luis.id, { title: 'Rechazamos tu retiro', content: '' })
  await page.goto('/store/la-espiga/dashboard')
  await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
  deliver(backend, PEOPLE.luis.id, { title: 'Otro aviso', content: '' })
  await expect(page.getByRole('button', { name: 'Mensajes (2)' })).toBeVisible()
})

test.describe('an urgent message', () => {
  /** Sends a message to Luis, who has no others. */
  const tell = (backend: Backend, title: string, about: Partial<NewMessage> = {}) =>
    deliver(backend, PEOPLE.luis.id, {
      title,
      content: '',
      sayFor: AN_HOUR,
      metadata: { url: '/raffles' },
      ...about,
    })

  test('stands above any page until it is read on any device, or removed', async ({
    page,
    browser,
    baseURL,
    backend,
  }) => {
    await signInAs(page, 'luis')
    await page.goto('/games')
    const line = newsLine(page)
    const order = tell(backend, 'Un pedido espera')
    await expect(line).toContainText('Un pedido espera')
    // The fields in about are spread last, so an undefined sayFor replaces the hour. The message
    // is an ordinary one and must not enter the line.
    tell(backend, 'Nada urgente', { sayFor: undefined })
    const later = tell(backend, 'Tu transportista va en camino')
    // The newest urgent message stands in front, and "1 más" is the order. The ordinary message in
    // between isn't counted. The words run together because the text of neighbouring elements is
    // joined without a space.
    await expect(line).toContainText('Tu transportista va en caminoy 1 más')

    // A user who declines to leave a running match still has the message.
    const look = line.getByRole('button', { name: 'Tu transportista va en camino' })
    // Sets or removes the mark on the body that makes the page ask before it is left, without
    // playing a real match.
    const play = (isOn: boolean) =>
      page.evaluate((is) => document.body.toggleAttribute('data-unsaved', is), isOn)
    await play(true)
    // Has to be in place before the click that brings up the question, and holds for that one
    // question only.
    page.once('dialog', (question) => void question.dismiss())
    await look.click()
    await play(false)
    // The click alone doesn't count as reading: the user stayed where they were, and the message
    // has to remain for the next attempt.
    expect(later.is_read).toBe(false)
    await look.click()
    await expect(page).toHaveURL('/raffles')
    await expect.poll(() => later.is_read).toBe(true)
    // Compares the whole text, so the "1 más" has to be gone as well.
    await expect(line).toHaveText('Un pedido espera')

    const phone = await another(browser, baseURL, 'luis')
    await phone.goto('/games')
    await line.getByRole('button', { name: 'Quitar aviso' }).click()
    await expect(line).toBeHidden()
    await page.reload()
    // Three messages were delivered and one was read. Removing the line hid the order on this
    // page, but didn't mark it as read, so two still count.
    await expect(page.getByRole('button', { name: 'Mensajes (2)' })).toBeVisible()
    // The removal holds for one device. On the other the same order still stands, and it goes only
    // when it is read, as below.
    await expect(newsLine(phone)).toHaveText('Un pedido espera')
    await expect(line).toBeHidden()

    // A colleague has accepted the order.
    markRead(backend, [order])
    await expect(newsLine(phone)).toBeHidden()
  })

  test('opens the inbox at its place if it has no page of its own', async ({ page, backend }) => {
    tell(backend, 'No pagues el retiro de Rosa', { metadata: {} })
    // Thirty newer messages of two lines push the urgent one far down the list, so opening the
    // inbox alone wouldn't bring it into view.
    for (let n = 1; n <= 30; n++) {
      deliver(backend, PEOPLE.luis.id, { title: `Aviso ${n}`, content: 'Una línea\nOtra línea' })
    }
    await signInAs(page, 'luis')
    await page.goto('/games')
    await newsLine(page).getByRole('button', { name: 'No pagues' }).click()
    await expect(message(page, 'No pagues el retiro')).toBeInViewport({ ratio: 1 })
    await expect(page).toHaveURL('/games')
    await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()
    await expect(newsLine(page)).toBeHidden()
  })

  test('does not cover a dialog, unless somebody is waiting at the door', async ({
    page,
    backend,
  }) => {
    await signInAs(page, 'luis')
    await page.goto('/games')
    await openInbox(page)
    tell(backend, 'Tu pedido está listo')
    await expect(message(page, 'Tu pedido está listo')).toBeVisible()
    const toasts = page.getByRole('region', { name: 'Avisos' })
    // Checked only once the message is in the list, when the page surely knows of it. Earlier, an
    // empty region would prove nothing.
    await expect(toasts).toHaveText('')
    // The message type makes the difference: this one is shown over the dialog, but as plain text.
    // A button there would lead away from what the user is doing.
    tell(backend, 'Tu pedido llegó', { message_type: 'te_esperan' })
    await expect(toasts).toHaveText('Tu pedido llegó')
    await expect(toasts.getByRole('button')).toHaveCount(0)
    await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()
    // With the dialog closed both urgent messages are in the line, the newer in front, including
    // the one that was held back.
    await expect(newsLine(page)).toContainText('Tu pedido llegóy 1 más')
  })

  for (const [clock, minutes] of [
    ['an hour behind', -60],
    ['a day ahead', 24 * 60],
  ] as const) {
    test(`ends in time on a phone whose clock is ${clock}`, async ({ page, backend }) => {
      backend.tellsTime = true
      // Shifts the clock of the page only; the test and the backend keep the true time. The page
      // can't rely on its own clock for when a message ends.
      await page.clock.install({ time: Date.now() + minutes * 60_000 })
      await signInAs(page, 'luis')
      // Two minutes are left. By a clock that is a day ahead this message would seem long over.
      tell(backend, 'Un pedido espera', { sayFor: 120_000 })
      // Ended two minutes ago. By a clock that is an hour behind it would seem to have 58 minutes
      // left, and the line would then add "1 más".
      tell(backend, 'Un pedido esperaba', { sayFor: -120_000 })
      await page.goto('/games')
      await expect(newsLine(page)).toHaveText('Un pedido espera')
    })
  }
})

test('a long inbox shows more messages as one scrolls, down to the last', async ({
  page,
  backend,
}) => {
  for (let number = 1; number <= 100; number++) {
    deliver(backend, PEOPLE.luis.id, { title: `Aviso ${number}.`, content: 'Mira esto' })
  }
  await signInAs(page, 'luis')
  await page.goto('/games')
  await openInbox(page)
  const rows = page.getByRole('list', { name: 'Mensajes' }).getByRole('listitem')
  // The newest message comes first, so "Aviso 1." is at the very end and shows that the whole list
  // can be reached.
  await expect(rows.first()).toContainText('Aviso 100.')
  expect(await rows.count()).toBeLessThan(50)
  // Each scroll to the last row drawn so far brings more rows, so the step is repeated until the
  // oldest one appears. It has to appear exactly once.
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    expect(await message(page, 'Aviso 1.').count()).toBe(1)
  }).toPass({ intervals: [100] })
})

test.describe('the welcome gift', () => {
  const card = (page: Page) => page.getByRole('dialog', { name: '¡Bienvenido a TarvoQOR!' })
  const accept = (page: Page) => page.getByRole('button', { name: '🎁 Aceptar Regalo' })

  test('covers the page until it is accepted, and never comes back', async ({ page, backend }) => {
    await signInAs(page, 'miguel')
    await page.goto('/games')
    await expect(card(page)).toBeVisible()
    // Escape must not close this card: the button on it is pressed right afterwards.
    await page.keyboard.press('Escape')
    await accept(page).dblclick()
    await expect(page.getByText('🎉 ¡Felicidades! Has recibido 500🪙 y 25🔥')).toBeVisible()
    await expect(card(page)).toBeHidden()
    await expect(page.getByRole('button', { name: 'Mensajes', exact: true })).toBeVisible()
    // The double click credits 500 coins and 25 Fires once. A second credit would give 550 Fires
    // instead of 525.
    expect(userIn(backend, 'miguel')).toMatchObject({ coins_balance: 3000, fires_balance: 525 })

    // Another welcome gift, after one was accepted. It counts as a message, but the card stays
    // away even after a reload.
    deliver(backend, PEOPLE.miguel.id, {
      title: 'Otro regalo',
      content: '',
      metadata: { type: 'welcome_event', event_id: 'other' },
    })
    await page.reload()
    await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()
  })

  test('that was credited automatically is greeted without an error', async ({ page, backend }) => {
    // This gift has already been credited and names only Fires, so the greeting below gives 0
    // coins.
    deliver(backend, PEOPLE.maria.id, {
      title: '¡Bienvenido a TarvoQOR!',
      content: '',
      metadata: { type: 'welcome_event_notification', event_id: 'auto', fires_amount: 25 },
    })
    await signInAs(page, 'maria')
    await page.goto('/games')
    await accept(page).click()
    await expect(page.getByText('🎉 ¡Felicidades! Has recibido 0🪙 y 25🔥')).toBeVisible()
    await expect(card(page)).toBeHidden()
    await expect(page.getByText('ya reclamaste')).toBeHidden()
  })

  test('is reported as credited although its answer got lost', async ({ page, backend }) => {
    await signInAs(page, 'miguel')
    await page.goto('/games')
    backend.failNext({ call: 'POST /api/welcome/accept', losesAnswer: true, thenAwayFor: Infinity })
    await accept(page).click()
    await expect(page.getByText('No llegó respuesta')).toBeVisible()
    backend.restoreNetwork()
    // The first claim was booked, though its answer got lost. The second has to end in the same
    // greeting, not in an error, and must leave the balance at 525.
    await accept(page).click()
    await expect(page.getByText('🎉 ¡Felicidades! Has recibido 500🪙 y 25🔥')).toBeVisible()
    await expect(card(page)).toBeHidden()
    expect(userIn(backend, 'miguel').fires_balance).toBe(525)
  })

  test('can be closed after a refusal, and closes if it was claimed before', async ({
    page,
    backend,
  }) => {
    await signInAs(page, 'miguel')
    await page.goto('/games')
    // Both refusals share the status 409 and differ only in their text. The first keeps the card
    // open until the user closes it, the second closes it.
    const refusal = { call: 'POST /api/welcome/accept', status: 409 }
    backend.failNext({ ...refusal, body: { error: 'Regalo vencido' } })
    await accept(page).click()
    await expect(page.getByText('Regalo vencido')).toBeVisible()
    await page.getByRole('button', { name: 'Cerrar' }).click()
    await expect(card(page)).toBeHidden()
    await page.getByRole('link', { name: 'Perfil' }).click()
    await expect(page).toHaveURL('/profile')
    await page.reload()
    // The button shows that the page has loaded again, so the missing card below isn't just one
    // that is still to come.
    await expect(page.getByRole('button', { name: 'Mensajes', exact: true })).toBeVisible()
    await expect(card(page)).toBeHidden()

    // The first gift was closed, not accepted, so a gift with another event_id may bring the card
    // back.
    deliver(backend, PEOPLE.miguel.id, {
      title: 'Otro regalo',
      content: '',
      metadata: { type: 'welcome_event', event_id: 'other' },
    })
    await page.reload()
    backend.failNext({ ...refusal, body: { error: 'Tranquilo, ya reclamaste este regalo' } })
    await accept(page).click()
    await expect(accept(page)).toBeHidden()
  })
})
