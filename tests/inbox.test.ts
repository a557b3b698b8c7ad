import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { move } from '../backend/server/money.ts'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import { deliver } from '../backend/shell/inbox.ts'
import { announce } from '../backend/store/announce.ts'
import { remindDesk } from '../backend/store/remindDesk.ts'
import { another, comeBackTo, expect, putAway, signInAs, test } from './app.ts'
import { orderBread } from './orders.ts'
import { changeTo, isSignedIn, shareDevice } from './signInSteps.ts'

const userIn = (backend: Backend, name: PersonName) =>
  backend.world.users.find(({ username }) => username === name)!

const message = (page: Page, title: string) => page.getByRole('listitem').filter({ hasText: title })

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

  await page.getByRole('button', { name: 'Aceptar Regalo' }).dblclick()
  await expect(page.getByText('🎉 ¡Regalo reclamado! +50🪙 +20🔥')).toBeVisible()
  await expect(message(page, 'Luis te envió un regalo')).toBeHidden()

  await page.getByRole('button', { name: '💰 Aceptar' }).dblclick()
  await expect(page.getByText('✅ Reclamado 🔥12,50 exitosamente')).toBeVisible()
  await expect(page.getByRole('button', { name: '💰 Aceptar' })).toBeHidden()

  expect(userIn(backend, 'maria')).toMatchObject({ coins_balance: 2550, fires_balance: 532.5 })
  await page.getByRole('button', { name: 'Cerrar' }).click()
  await page.getByTitle('Tasa BCV / Reproductor').click()
  await expect(page.getByText('🔥 532,50')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Mensajes (5)' })).toBeVisible()
})

test('a gift whose answer got lost is told once, also after a reload', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  backend.failNext({ call: 'POST /api/gifts/claim/', losesAnswer: true, thenAwayFor: Infinity })
  await page.getByRole('button', { name: 'Aceptar Regalo' }).click()
  await expect(page.getByText('No llegó respuesta')).toBeVisible()
  // A page without the application, so that the old one can't look once the network is back.
  await page.route('**/away', (route) => route.fulfill({ body: '', contentType: 'text/html' }))
  await page.goto('/away')
  backend.restoreNetwork()
  await page.goto('/games')
  await expect(page.getByText('🎉 ¡Regalo reclamado! +50🪙 +20🔥')).toBeVisible()
  expect(userIn(backend, 'maria').fires_balance).toBe(520)
  expect(await page.evaluate(() => Object.keys(localStorage).join())).not.toContain('gift:')
  // Its message has left the list: nobody could read it.
  await expect(page.getByRole('button', { name: 'Mensajes (5)' })).toBeVisible()
})

test('a gift that expired before its claim arrived is not told as received', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  backend.failNext({ call: 'POST /api/gifts/claim/', neverArrives: true, thenAwayFor: Infinity })
  await page.getByRole('button', { name: 'Aceptar Regalo' }).click()
  await expect(page.getByText('No llegó respuesta')).toBeVisible()
  backend.world.inboxMessages.find(
    ({ metadata }) => metadata?.type === 'gift_pending',
  )!.expires_at = 0
  backend.restoreNetwork()
  await expect(page.getByText('Tu regalo no se acreditó.')).toBeVisible()
  await expect(page.getByText('¡Regalo reclamado!')).toBeHidden()
})

test('a gift that is gone, and still listed, no longer counts as unread once that was said', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  const gift = page.getByRole('listitem').filter({ hasText: 'Aceptar Regalo' })
  await expect(gift.getByLabel('Sin leer')).toBeVisible()
  backend.failNext({ call: 'POST /api/gifts/claim/', status: 404, body: { error: 'Ya no está' } })
  await gift.getByRole('button', { name: 'Aceptar Regalo' }).click()
  await expect(page.getByText('Ya no está')).toBeVisible()
  await expect(gift.getByLabel('Sin leer')).toBeHidden()
})

test('a claim made on another device is told, and a failed one can be tried again', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  const accept = page.getByRole('button', { name: '💰 Aceptar' })
  backend.failNext({ call: 'POST /api/messages', status: 500, body: { error: 'Caja ocupada' } })
  await accept.click()
  await expect(page.getByText('Caja ocupada')).toBeVisible()

  const commission = backend.world.inboxMessages.find(
    ({ message_type }) => message_type === 'comisión',
  )!
  commission.metadata = { ...commission.metadata, claimed: true }
  await accept.click()
  await expect(page.getByText('Ya habías reclamado esta comisión anteriormente')).toBeVisible()
  await expect(accept).toBeHidden()
  expect(userIn(backend, 'maria').fires_balance).toBe(500)
})

test('messages are read one by one, taken away, and read all at once', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await openInbox(page)
  const badge = (count: number) =>
    page.getByTitle('Mensajes').and(page.locator(`[aria-label="Mensajes (${count})"]`))

  await message(page, 'Tu pedido va en camino').getByRole('button').first().dblclick()
  await expect(badge(5)).toBeAttached()
  expect(backend.calls('PUT /api/messages')).toHaveLength(1)

  backend.failNext({ call: 'PUT /api/messages', status: 503 })
  await message(page, 'Constancia').getByRole('button').first().click()
  await expect(badge(4)).toBeAttached()
  // Only the next look shows it unread again: a notice on screen would mark it without end.
  await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()
  await openInbox(page)
  await expect(message(page, 'Constancia').getByLabel('Sin leer')).toBeVisible()
  await expect(badge(5)).toBeAttached()
  expect(backend.calls('PUT /api/messages')).toHaveLength(2)

  await message(page, 'Constancia').getByRole('button', { name: 'Quitar del buzón' }).click()
  await expect(message(page, 'Constancia')).toBeHidden()
  await expect(page.getByRole('tab', { name: /Tiendas/ })).toBeHidden()

  await page.getByRole('button', { name: '✔️ Marcar todos como leídos' }).click()
  await expect(page.getByText(/^\d mensajes marcados como leídos/)).toBeVisible()
  // Nothing else tells of what waits to be accepted: it keeps its mark, and only its button is one.
  await expect(badge(2)).toBeAttached()
  const commission = message(page, 'Tu comisión de la semana')
  await expect(page.getByLabel('Sin leer')).toHaveCount(2)
  await expect(commission.getByLabel('Sin leer')).toBeVisible()
  await expect(commission.getByRole('button').first()).toBeDisabled()
})

test('each message leads to what it is about', async ({ page, backend }) => {
  const unsafe = deliver(backend, PEOPLE.maria.id, {
    title: 'Documento raro',
    content: 'No debe abrirse',
    metadata: { type: 'document_ready', pdf_url: 'javascript:alert(1)' },
  })
  await signInAs(page, 'maria')
  // As a notification leads there.
  await page.goto('/messages')

  await expect(message(page, unsafe.title).getByRole('link')).toHaveCount(0)
  const link = page.getByRole('link', { name: '📄 Ver Documento' })
  await expect(link).toHaveAttribute('rel', /noopener/)
  expect((await page.request.get((await link.getAttribute('href'))!)).ok()).toBe(true)

  await page.getByRole('button', { name: '🚗 Ver Actividad' }).click()
  await expect(page).toHaveURL('/transport?requestId=ride-maria')
  await expect(page.getByRole('dialog').getByRole('region', { name: 'Mapa' })).toBeVisible()
  await page.keyboard.press('Escape')
  await openInbox(page)
  await message(page, 'Ya hay ganador').getByText('Ya hay ganador').click()
  await expect(page).toHaveURL('/raffles/318640')
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.getByRole('button', { name: 'Mensajes (5)' })).toBeVisible()
})

test('whoever waits for an order reads on any page that it is ready, or never comes', async ({
  page,
  backend,
}) => {
  const { world } = backend
  const order = world.orders.find(
    ({ customer_id, type }) => customer_id === PEOPLE.maria.id && type === 'pickup',
  )!
  const tell = (status: typeof order.status, type?: string) => {
    order.status = status
    const metadata = { type, store_slug: 'la-espiga', invoice_number: order.invoice_number }
    deliver(backend, PEOPLE.maria.id, { title: 'Noticias', content: 'De tu pedido', metadata })
  }
  await signInAs(page, 'maria')
  await page.goto('/games')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  const notices = page.getByRole('region', { name: 'Avisos' })

  tell('ready')
  await expect(notices).toContainText('Pedido listo: Panadería La Espiga, #')
  tell('cancelled')
  await expect(notices).toContainText('Pedido cancelado')
  await expect(notices).not.toContainText('listo')

  // Whoever is asked, and stays to end a match, still has it before them.
  const [look, asked] = [notices.getByRole('button', { name: 'Ver' }), [] as string[]]
  page.once('dialog', (question) => {
    asked.push(question.message())
    void question.dismiss()
  })
  const play = (isOn: boolean) =>
    page.evaluate((is) => document.body.toggleAttribute('data-unsaved', is), isOn)
  await play(true)
  await look.click()
  await expect.poll(() => asked).toHaveLength(1)
  await play(false)

  // What fills a phone's screen keeps its way out, and makes room for what its reader wants to see.
  await page.setViewportSize({ width: 390, height: 844 })
  // The notice lies over the button.
  await page.getByTitle('Mensajes').press('Enter')
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: 'Cerrar' }).click({ trial: true })
  await look.click()
  await expect(dialog).toBeHidden()
  await expect(page.getByText('Pedido cancelado', { exact: true })).toBeVisible()
  await expect(notices).not.toContainText('cancelado')
  await page.getByTitle('Chat', { exact: true }).click()
  tell('ready')
  await expect(notices).toContainText('Pedido listo')
  await look.click()
  await expect(dialog).toBeHidden()
  await expect(notices).not.toContainText('listo')

  // It was another one's card. Their order's page can't read that before they leave it.
  let tries = 0
  let isDead = false
  await page.route(/\/api\/store\/.*invoice/, (route) => {
    if (page.url().endsWith('/games') && !isDead) return route.continue()
    tries++
    return route.abort()
  })
  tell('preparing', 'order_not_ready')
  await expect.poll(() => tries).toBe(3)
  await page.goto('/games')
  await expect(notices).toContainText('El pedido aún no está listo: Panadería La Espiga')
  tell('ready')
  await expect(notices).toContainText('Pedido listo')

  // Put back again, which can't be read before it is ready.
  await notices.getByRole('button', { name: 'Quitar aviso' }).click()
  await expect(notices).not.toContainText('listo')
  isDead = true
  tries = 0
  tell('preparing', 'order_not_ready')
  await expect.poll(() => tries).toBeGreaterThan(2)
  await expect(notices).not.toContainText('listo')
  isDead = false
  tell('ready')
  await expect(notices).toContainText('Pedido listo')
})

test('a computer that shows an order to an empty room takes no news of it from the phone', async ({
  page,
  browser,
  baseURL,
  backend,
}) => {
  const order = backend.world.orders.find(
    ({ customer_id, type }) => customer_id === PEOPLE.maria.id && type === 'pickup',
  )!
  const metadata = { store_slug: 'la-espiga', invoice_number: order.invoice_number }
  await page.clock.install()
  await signInAs(page, 'maria')
  await page.goto(`/store/la-espiga/invoice/${order.invoice_number}`)
  await expect(page.getByTitle('Mensajes')).toBeVisible()
  await page.clock.runFor('05:00')
  order.status = 'ready'
  deliver(backend, PEOPLE.maria.id, { title: 'Noticias', content: 'De tu pedido', metadata })
  await expect(page.getByTitle('Mensajes')).toHaveText('7')
  const news = backend.world.inboxMessages.find(({ title }) => title === 'Noticias')
  await page.clock.runFor(5000)

  const phone = await another(browser, baseURL, 'maria')
  await phone.goto('/games')
  await expect(phone.getByRole('region', { name: 'Avisos' })).toContainText('Pedido listo')
  await page.mouse.move(50, 50)
  await expect.poll(() => news?.is_read).toBe(true)
})

test('a buyer hears that their order never comes, though its seller has closed that on the same phone', async ({
  page,
  backend,
}) => {
  const order = orderBread(backend)
  order.status = 'cancelled'
  for (const name of ['luis', 'maria'] as const) {
    const metadata = { store_slug: 'la-espiga', invoice_number: order.invoice_number }
    deliver(backend, PEOPLE[name].id, { title: 'Noticias', content: 'De su pedido', metadata })
  }
  await shareDevice(page, 'luis', 'maria')
  await page.goto('/games')
  const notices = page.getByRole('region', { name: 'Avisos' })
  await expect(notices).toContainText('Pedido cancelado')
  await notices.getByRole('button', { name: 'Quitar aviso' }).click()
  await expect(notices).not.toContainText('cancelado')
  await changeTo(page, 'maria')
  await isSignedIn(page, 'maria')
  await expect(notices).toContainText('Pedido cancelado')
})

test('of two cancelled orders, the one that a form kept out of sight is still told', async ({
  page,
  backend,
}) => {
  const numbers = [orderBread(backend), orderBread(backend)].map((order) => {
    order.status = 'cancelled'
    const metadata = { store_slug: 'la-espiga', invoice_number: order.invoice_number }
    deliver(backend, PEOPLE.maria.id, { title: 'Noticias', content: 'De tu pedido', metadata })
    return `#0000${order.invoice_number}`
  })
  const [first, second] = numbers as [string, string]
  await signInAs(page, 'maria')
  await page.goto('/profile?open=buy')
  await page.getByLabel('Referencia Bancaria').fill('00981234')
  const notice = (number: string) =>
    page.getByRole('region', { name: 'Avisos' }).getByRole('listitem').filter({ hasText: number })
  for (const number of numbers) {
    await notice(number).getByRole('button', { name: 'Ver' }).click()
    await expect(page).toHaveURL(new RegExp(`/${Number(number.slice(1))}\\?`))
  }
  await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()
  await expect(page.getByRole('heading', { name: second })).toBeVisible()
  await expect(notice(second)).toBeHidden()
  await notice(first).getByRole('button', { name: 'Ver' }).click()
  await expect(page.getByRole('heading', { name: first })).toBeVisible()
  await expect(notice(first)).toBeHidden()
})

test('a draw calls its host until it is over, also where nobody marks its message as read', async ({
  page,
  backend,
}) => {
  const luis = PEOPLE.luis.id
  const raffle = backend.world.raffles.find(({ code }) => code === '841275')!
  const call = {
    title: 'El sorteo de la cesta te espera',
    content: 'Decide las solicitudes pendientes.',
    message_type: 'sorteo_en_espera',
    metadata: { raffleCode: raffle.code },
  }
  deliver(backend, luis, call)
  await signInAs(page, 'luis')
  // A store's pages keep nothing of raffles, and their owner stands there all day.
  await page.goto('/store/la-espiga')
  const notices = page.getByRole('region', { name: 'Avisos' })
  await expect(notices).toContainText(call.title)

  raffle.status = 'finished'
  deliver(backend, luis, { title: 'Ya hay ganador', content: 'El 27' })
  await expect(notices).not.toContainText(call.title)
  await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
})

test('of four notices the newest are in sight, and none lies over what is rung up or bought', async ({
  page,
  backend,
}) => {
  const titles = [1, 2, 3, 4].map((day) => `Salen ${day}00,00 🔥 de Panadería La Espiga`)
  for (const title of titles)
    deliver(backend, PEOPLE.luis.id, { title, content: '', message_type: 'aviso a dueños' })
  await signInAs(page, 'luis')
  const notices = page.getByRole('region', { name: 'Avisos' }).getByRole('listitem')
  for (const path of ['/store/la-espiga/pos', '/store/la-espiga']) {
    await page.goto(path)
    await expect(notices).toContainText(titles.slice(1))
    await page.getByRole('button', { name: /^Cachito/ }).click()
    await expect(notices).toHaveCount(0)
    await page.keyboard.press('Escape')
    await expect(notices).toContainText(titles.slice(1))
  }
})

test('whoever has closed that a request was rejected hears of the next one in the same minute', async ({
  page,
  backend,
}) => {
  const reject = (content: string) => {
    const title = 'Tu solicitud en "Rifa de la cesta" fue rechazada'
    deliver(backend, PEOPLE.luis.id, { title, content, message_type: 'solicitud_rechazada' })
  }
  reject('Números: 7')
  await signInAs(page, 'luis')
  await page.goto('/games')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  const notice = page.getByRole('region', { name: 'Avisos' }).getByText('fue rechazada')
  await page.getByRole('button', { name: 'Quitar aviso' }).click()
  await expect(notice).toHaveCount(0)
  reject('Números: 12')
  await expect(notice).toHaveCount(1)
})

test('a driver who plays meanwhile is called to whom nobody else takes, until somebody does', async ({
  page,
  backend,
}) => {
  const { rides, inboxMessages } = backend.world
  await signInAs(page, 'carlos')
  await page.goto('/games')
  const notices = page.getByRole('region', { name: 'Avisos' })
  await expect(notices).toContainText('Nuevo viaje cerca de ti')
  rides.find(({ id }) => id === 'ride-valeria')!.status = 'accepted'
  await page.reload()
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  await expect(notices).not.toContainText('Nuevo viaje')
  const offer = inboxMessages.find(({ title }) => title === 'Nuevo viaje cerca de ti')
  expect(offer).toMatchObject({ is_read: false })
  // Whoever leaves it to others at the board isn't called back there.
  await page.goto('/transport')
  await expect.poll(() => offer?.is_read).toBe(true)
})

test('whoever runs a store reads on any page that nobody has accepted an order, until somebody does', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  // Where it is listed as well, and can't be accepted.
  await page.goto('/store/la-espiga/pos')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  const notices = page.getByRole('region', { name: 'Avisos' })
  // Also of the next one, while the message of the first still lies there unread.
  for (let count = 0; count < 2; count += 1) {
    const order = orderBread(backend)
    const cameBefore = (minutes: number) => {
      const created_at = new Date(Date.now() - minutes * 60_000).toISOString()
      for (const one of backend.world.inboxMessages) {
        if (one.waiting === order.id) one.created_at = created_at
      }
    }
    cameBefore(6)
    const text = `Nuevo pedido en Panadería La Espiga: #${order.invoice_number}`
    await expect(notices).toContainText(text)
    // It would lie on the sum of each sale until somebody accepts the order.
    await page.getByRole('button', { name: /^Cachito/ }).click()
    await expect(notices).not.toContainText(text)
    await page.keyboard.press('Escape')
    await expect(notices).toContainText(text)
    if (count === 1) {
      // Who has looked, and was called away, has accepted nothing.
      await notices.getByRole('button', { name: 'Ver' }).click()
      await expect(page).toHaveURL(/dashboard/)
      await openInbox(page)
      await message(page, 'Nuevo pedido').getByRole('button').first().click()
      await expect(page).toHaveURL(new RegExp(`order=${order.invoice_number}`))
      cameBefore(20)
      await page.setViewportSize({ width: 390, height: 844 })
      await page.goto('/store/la-espiga/dashboard')
      await expect(page.getByRole('button', { name: 'Pedidos 1 nuevo' })).toBeInViewport()
      await page.goto('/games')
      await expect(notices).toContainText(text)
    }
    order.status = 'confirmed'
    announce(backend, 'store:order-updated', order)
    await expect(notices).not.toContainText(text)
    await expect(page.getByRole('button', { name: 'Mensajes', exact: true })).toBeVisible()
  }
})

test('of two orders for one hour, the second is still said once somebody has begun the first', async ({
  page,
  backend,
}) => {
  const [first, second] = [orderBread(backend), orderBread(backend)]
  const scheduled_for = new Date(Date.now() + 30 * 60_000).toISOString()
  for (const order of [first, second]) {
    const scheduled_order = { enabled: true, scheduled_for }
    Object.assign(order, { status: 'confirmed', created_at: '2026-01-01', scheduled_order })
  }
  const lastWeek = new Date(Date.now() - 7 * 86_400_000).toISOString()
  Object.assign(orderBread(backend), {
    status: 'confirmed',
    scheduled_order: { enabled: true, scheduled_for: lastWeek },
    is_desk_reminded: true,
  })
  remindDesk(backend)
  await signInAs(page, 'luis')
  await page.goto('/games')
  const notices = page.getByRole('region', { name: 'Avisos' })
  await expect(notices).toContainText(`2 pedidos programados de Panadería La Espiga: #`)
  for (const order of [first, second]) {
    await expect(notices).toContainText(`#${order.invoice_number}, María Pérez`)
    order.status = 'preparing'
    announce(backend, 'store:order-updated', order)
  }
  await expect(notices).not.toContainText('programados')
})

for (const [clock, minutes] of [
  ['an hour behind', -60],
  ['a day ahead', 24 * 60],
] as const) {
  test(`what can't wait is said in time on a phone whose clock is ${clock}`, async ({
    page,
    backend,
  }) => {
    backend.tellsTime = true
    const order = orderBread(backend)
    const call = backend.world.inboxMessages.find(({ waiting }) => waiting === order.id)!
    call.created_at = new Date(Date.now() - 180_000).toISOString()
    await page.clock.install({ time: Date.now() + minutes * 60_000 })
    await signInAs(page, 'luis')
    await page.goto('/games')
    const notices = page.getByRole('region', { name: 'Avisos' })
    await page.clock.runFor(31_000)
    await expect(notices).toContainText(
      `Nuevo pedido en Panadería La Espiga: #${order.invoice_number}`,
    )
    const title = 'Te esperan en la sala 307518 de Caída'
    const metadata = { type: 'te_esperan', url: '/caida/room/307518' }
    deliver(backend, PEOPLE.luis.id, { title, content: 'La partida no empieza sin ti.', metadata })
    await expect(notices).toContainText(title)
  })
}

test('whoever gets another role in the store is called to its orders no more', async ({
  page,
  backend,
}) => {
  const { id } = orderBread(backend)
  const call = backend.world.inboxMessages.find(({ waiting }) => waiting === id)!
  call.created_at = new Date(Date.now() - 180_000).toISOString()
  await signInAs(page, 'luis')
  await page.goto('/games')
  const notices = page.getByRole('region', { name: 'Avisos' })
  await expect(notices).toContainText('Nuevo pedido')
  const job = backend.world.staff.find(({ user_id }) => user_id === PEOPLE.luis.id)!
  Object.assign(job, { role: 'seller', permissions: ['store.pos.access'] })
  deliver(backend, PEOPLE.luis.id, { title: 'Tu rol es ahora: Vendedor', content: '' })
  await expect(notices).not.toContainText('Nuevo pedido')
  await expect.poll(() => call.is_read).toBe(true)
})

test('news arrive live: a burst loads once, and a hidden page asks for a push', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  await page.goto('/games')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  const news = { title: 'Nuevo aviso', content: 'Mira esto' }
  const counts = () => backend.calls('GET /api/messages/unread-count').length
  const countsBefore = counts()

  await putAway(page)
  // A driver's board hears of a ride first, and its message calls all the same.
  backend.emit(`user:${PEOPLE.luis.id}`, 'transport:new_request', {})
  await expect.poll(counts).toBe(countsBefore + 1)
  for (let count = 0; count < 4; count += 1) deliver(backend, PEOPLE.luis.id, news)
  await expect(page.getByRole('button', { name: 'Mensajes (4)' })).toBeVisible()
  await expect(() => expect(backend.world.pushes).toHaveLength(1)).toPass()
  expect(backend.world.pushes[0]).toEqual({
    user_id: PEOPLE.luis.id,
    title: 'TARVOQOR',
    body: 'Tienes un nuevo mensaje en tu buzón',
    url: '/messages',
  })
  expect(counts()).toBe(countsBefore + 2)

  // They have looked, and put it away again.
  await comeBackTo(page)
  const read = page.waitForResponse('**/api/messages')
  deliver(backend, PEOPLE.luis.id, { ...news, is_read: true })
  await read
  expect(backend.world.pushes, 'none for what they have just done').toHaveLength(1)

  // A phone in a pocket has no line for a moment.
  backend.dropConnections(PEOPLE.luis.id)
  deliver(backend, PEOPLE.luis.id, news)
  await expect(() => expect(backend.world.pushes).toHaveLength(2)).toPass()
})

test('what comes while the inbox is first read is told, too', async ({ page, backend }) => {
  await signInAs(page, 'luis')
  let isFirst = true
  await page.route('**/api/messages', async (route) => {
    const answer = await route.fetch()
    if (isFirst) {
      isFirst = false
      await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
      deliver(backend, PEOPLE.luis.id, { title: 'Nuevo aviso', content: 'Mira esto' })
      await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
    }
    await route.fulfill({ response: answer })
  })
  await page.goto('/games')
  const said = page.getByRole('status').getByText('Nuevo aviso')
  const first = await said.elementHandle()
  // A screen reader says what is new in the page, and not the same words left as they are.
  deliver(backend, PEOPLE.luis.id, { title: 'Nuevo aviso', content: 'Y esto' })
  await expect.poll(() => first?.evaluate(({ isConnected }) => isConnected)).toBe(false)
  await expect(said).toBeAttached()
})

test('news that got lost on their way are counted all the same', async ({ page, backend }) => {
  await signInAs(page, 'luis')
  await page.goto('/games')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  const unheard = { world: backend.world, emit: () => undefined }
  deliver(unheard, PEOPLE.luis.id, { title: 'Rechazaron tu pedido', content: 'Te lo devolvimos.' })
  await comeBackTo(page)
  await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
})

test('the balance follows as soon as a message tells of money', async ({ page, backend }) => {
  await signInAs(page, 'maria')
  await page.goto('/profile')
  const fires = page.getByRole('link', { name: 'Fuegos' })
  await expect(fires).toContainText('500,00')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  move(backend.world, userIn(backend, 'maria'), 'fires', 45, 'raffle_refund', 'Rifa')
  deliver(backend, PEOPLE.maria.id, { title: 'Rifa cancelada', content: 'Te devolvimos 45 🔥.' })
  await expect(fires).toContainText('545,00')
  await expect(page.getByRole('status').getByText('Rifa cancelada')).toBeAttached()
})

test('who begins at a store’s dashboard reads what can’t wait, and loads the inbox by opening it', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  // As for everybody but who is new: nothing else reads their messages there.
  await page.addInitScript(
    (key) => localStorage.setItem(key, 'true'),
    `welcome_shown_${PEOPLE.luis.id}`,
  )
  const urgent = { title: 'Rechazamos tu retiro', content: '', message_type: 'retiro_rechazado' }
  deliver(backend, PEOPLE.luis.id, urgent)
  await page.goto('/store/la-espiga/dashboard')
  const notices = page.getByRole('region', { name: 'Avisos' })
  await expect(notices).toContainText(urgent.title)
  await notices.getByRole('button', { name: 'Quitar aviso' }).click()
  deliver(backend, PEOPLE.luis.id, { title: 'Nuevo aviso', content: 'Mira esto' })
  await page.getByRole('link', { name: 'Juegos' }).click()
  await expect(page).toHaveURL('/games')
  await openInbox(page)
  await expect(message(page, 'Nuevo aviso')).toBeVisible()
  expect(backend.calls('GET /api/messages/unread-count')).toHaveLength(1)
})

test('what comes to a dashboard calls while it is hidden, and is counted once its owner leaves', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  await page.goto('/games')
  await expect(page.getByTitle('Botón principal QOR')).toHaveText(/1$/)
  await page.evaluate(() => {
    window.history.pushState(null, '', '/store/la-espiga/dashboard')
    window.dispatchEvent(new PopStateEvent('popstate'))
  })
  await expect(page.getByRole('heading', { name: 'Resumen' })).toBeVisible()
  await putAway(page)
  deliver(backend, PEOPLE.luis.id, { title: 'Nuevo aviso', content: 'Mira esto' })
  await expect.poll(() => backend.world.pushes.length).toBe(1)
  await page.getByRole('link', { name: 'Juegos' }).click()
  await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
})

test('a long inbox grows as it is scrolled, down to its last message', async ({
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
  await expect(rows.first()).toContainText('Aviso 100.')
  expect(await rows.count()).toBeLessThan(50)
  await expect(async () => {
    await rows.last().scrollIntoViewIfNeeded()
    expect(await message(page, 'Aviso 1.').count()).toBe(1)
  }).toPass({ intervals: [100] })
})

test('who is called to a message has it in sight, below all that has come since', async ({
  page,
  backend,
}) => {
  const title = 'Vendiste en tu venta de garaje: Radio'
  const metadata = { type: 'venta a un vecino' }
  deliver(backend, PEOPLE.maria.id, { title, content: 'La compra Valeria.', metadata })
  for (let n = 1; n <= 30; n++) {
    const later = { title: `Aviso ${n}`, content: 'Una línea\nOtra línea', category: 'games' }
    deliver(backend, PEOPLE.maria.id, later)
  }
  await signInAs(page, 'maria')
  await page.goto('/games')
  const notices = page.getByRole('region', { name: 'Avisos' })
  await expect(notices).toContainText(title)
  // The notice lies over the button.
  await page.getByTitle('Mensajes').press('Enter')
  await page.getByRole('tab', { name: 'Juegos' }).press('Enter')
  await notices.getByRole('button', { name: 'Ver' }).click()
  await expect(message(page, title)).toBeInViewport({ ratio: 1 })

  await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()
  await openInbox(page)
  await expect(message(page, 'Aviso 30')).toBeInViewport({ ratio: 1 })
})

test('who is called away from buying Fires for a payment has no wallet over it', async ({
  page,
  backend,
}) => {
  const title = 'Vendiste en tu venta de garaje: Radio'
  const metadata = { type: 'venta a un vecino' }
  deliver(backend, PEOPLE.maria.id, { title, content: 'La compra Valeria.', metadata })
  await signInAs(page, 'maria')
  await page.goto('/profile?tab=fires&open=buy')
  await expect(page.getByRole('dialog', { name: 'Comprar Fuegos' })).toBeVisible()
  await page.getByRole('button', { name: 'Ver', exact: true }).click()
  await expect(message(page, title)).toBeInViewport({ ratio: 1 })
  await expect(page.getByRole('dialog', { name: 'Historial de Wallet' })).toBeHidden()
})

test.describe('the welcome gift', () => {
  const card = (page: Page) => page.getByRole('dialog', { name: '¡Bienvenido a TarvoQOR!' })
  const accept = (page: Page) => page.getByRole('button', { name: '🎁 Aceptar Regalo' })

  test('covers the page until it is accepted, and never comes back', async ({ page, backend }) => {
    await signInAs(page, 'miguel')
    await page.goto('/games')
    await expect(card(page)).toBeVisible()
    await page.keyboard.press('Escape')
    await accept(page).dblclick()
    await expect(page.getByText('🎉 ¡Felicidades! Has recibido 500🪙 y 25🔥')).toBeVisible()
    await expect(card(page)).toBeHidden()
    await expect(page.getByRole('button', { name: 'Mensajes', exact: true })).toBeVisible()
    expect(userIn(backend, 'miguel')).toMatchObject({ coins_balance: 3000, fires_balance: 525 })

    deliver(backend, PEOPLE.miguel.id, {
      title: 'Otro regalo',
      content: '',
      metadata: { type: 'welcome_event', event_id: 'other' },
    })
    await page.reload()
    await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
    await expect(page.getByRole('dialog')).toBeHidden()
  })

  test('which was credited by itself is greeted, and no error', async ({ page, backend }) => {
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

  test('says that it was credited although its answer got lost', async ({ page, backend }) => {
    await signInAs(page, 'miguel')
    await page.goto('/games')
    backend.failNext({ call: 'POST /api/welcome/accept', losesAnswer: true, thenAwayFor: Infinity })
    await accept(page).click()
    await expect(page.getByText('No llegó respuesta')).toBeVisible()
    backend.restoreNetwork()
    await accept(page).click()
    await expect(page.getByText('🎉 ¡Felicidades! Has recibido 500🪙 y 25🔥')).toBeVisible()
    await expect(card(page)).toBeHidden()
    expect(userIn(backend, 'miguel').fires_balance).toBe(525)
  })

  test('lets go of someone whose gift is refused, and of who had it before', async ({
    page,
    backend,
  }) => {
    await signInAs(page, 'miguel')
    await page.goto('/games')
    const refusal = { call: 'POST /api/welcome/accept', status: 409 }
    backend.failNext({ ...refusal, body: { error: 'Regalo vencido' } })
    await accept(page).click()
    await expect(page.getByText('Regalo vencido')).toBeVisible()
    await page.getByRole('button', { name: 'Cerrar' }).click()
    await expect(card(page)).toBeHidden()
    await page.getByRole('link', { name: 'Perfil' }).click()
    await expect(page).toHaveURL('/profile')
    await page.reload()
    await expect(page.getByRole('button', { name: 'Mensajes', exact: true })).toBeVisible()
    await expect(card(page)).toBeHidden()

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
