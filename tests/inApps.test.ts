/*
 * Runs the web app as Telegram, an Android application and Instagram's browser show it, where
 * saving files, Back, outside links and restarts work differently from an ordinary browser. Each
 * test gets its page from visit, which takes the application, the user and mostly a first path.
 * The news list collects what the page asked of the application around it, so a test reads the
 * latest entry and polls, because the entry may come after the click. startAnew ends the
 * application and opens it again, openBy brings a link to a running one. Tests that need a rare
 * state write it straight into backend.world.
 */
import { cancel } from '../backend/raffles/ending.ts'
import { RAFFLE_CODES } from '../backend/raffles/seed.ts'
import { raffleIn } from '../backend/raffles/state.ts'
import { move } from '../backend/server/money.ts'
import { expect, openBy, pressBack, startAnew, test } from './apps.ts'

test("a file that an application can't save is shown or opened in a browser, and never called saved", async ({
  visit,
}) => {
  // The tab and the period belong to the expected address below: the browser has to open this same
  // report, not just the dashboard.
  const reports = '/store/la-espiga/dashboard?tab=reports&period=week'
  const luis = await visit('telegram', 'luis', reports)
  const button = (name: string | RegExp) => luis.page.getByRole('button', { name })
  await button('Exportar CSV').click()
  await expect(luis.page.getByText('Aquí no se puede guardar este archivo.')).toBeVisible()
  await button('Abrir').click()
  await expect
    .poll(() => luis.news.at(-1))
    .toBe(`outside: ${new URL(reports, luis.page.url()).href} {"try_browser":"chrome"}`)
  await expect(luis.page.locator('[data-notice]')).toHaveCount(0)

  // The file of a dialog is offered through a page of its own.
  await luis.page.goto('/store/la-espiga/pos')
  await button('Expandir').click()
  await button('Ver facturas recientes').click()
  await button('0000305').click()
  await button('Imprimir / PDF').click()
  await button('Abrir').click()
  // The space after 305 ends the address in the news line, so that neither 3051 nor an address
  // with a query could pass.
  await expect.poll(() => luis.news.at(-1)).toContain('/store/la-espiga/invoice/305 ')

  const maria = await visit('android', 'maria', '/store/la-espiga/invoice/1')
  await maria.page.getByRole('button', { name: 'Descargar / PDF' }).click()
  await maria.page.getByRole('button', { name: 'Copiar enlace' }).click()
  await expect(maria.page.getByText('Link copiado')).toBeVisible()

  await maria.page.goto('/profile')
  await maria.page.getByRole('button', { name: 'Carnet QR' }).click()
  await maria.page.getByRole('button', { name: 'Descargar Carnet' }).click()
  await expect(maria.page.getByText('Haz una captura de pantalla para guardarla.')).toBeVisible()
  await expect(maria.page.getByRole('img', { name: 'Tu imagen' })).toBeVisible()
  // A hidden check also passes for a text that is still to come. It means something here only
  // because the advice and the image, which take the place of a download, are already visible.
  await expect(maria.page.getByText('descargado exitosamente')).toBeHidden()
  // Searches the whole list, so an entry left by the invoice steps further up fails the test as
  // well.
  expect(maria.news.filter((line) => line.startsWith('nothing'))).toEqual([])
})

test('a user who has an account and presses "Telegram" gets it linked there, not a second account', async ({
  visit,
  backend,
}) => {
  const { page } = await visit('telegram', 'daniela', '/login?switch_account=1')
  // Names match by part unless exact is set, and "Telegram" would then find "Vincular Telegram",
  // too.
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  await press('Google')
  await expect(page.getByText('Google no deja entrar dentro de Telegram.')).toBeVisible()
  await press('Telegram')
  await expect(page.getByRole('heading', { name: '¿Ya tenías cuenta?' })).toBeVisible()
  // The question about an older account comes after the new one was made: it is already the last
  // user in the list, and holds the Telegram identity until the link succeeds.
  const made = backend.world.users.at(-1)!
  await press('Entrar en mi cuenta de siempre')
  await page.getByPlaceholder('Usuario, Email o Teléfono').fill('daniela')
  await press('Siguiente')
  await page.getByLabel('Tu contraseña').fill('tarvo123')
  await press('Acceder')
  // The second account has spent its Fires on a raffle, whose prize it may still win: it is not
  // empty.
  move(backend.world, made, 'fires', 50, 'welcome_bonus', 'Bienvenida')
  // The bonus and the stake cancel out, 50 - 50 = 0, so the balance alone doesn't show that the
  // account was used. The movement is kept to be taken out again by identity.
  const stake = move(backend.world, made, 'fires', -50, 'raffle_number_purchase', 'Número 5')
  await press('Vincular Telegram')
  await expect(page.getByText(`abre @${made.username}, que no está vacía`)).toBeVisible()
  // Without the stake the first reason to refuse is gone, and the next refusal has to come from
  // the ticket. The bonus stays in the list and doesn't count as use.
  backend.world.movements = backend.world.movements.filter((movement) => movement !== stake)
  // A number paid by bank transfer shows only in the raffle, and counts as well.
  const { tickets } = backend.world.raffles.find(({ status }) => status === 'active')!
  tickets.set(5, { idx: 5, userId: made.id, state: 'sold', paid: 0 })
  // The refusal from the first attempt may still stand on the page, so its text would prove
  // nothing about the second. The wait begins before the click, or a quick answer could be missed.
  const refusal = page.waitForResponse(/participated-raffles/)
  await press('Vincular Telegram')
  await refusal
  // An enabled button shows that the attempt is over. Read earlier, tg_id could be unchanged
  // merely because nothing had happened yet.
  await expect(page.getByRole('button', { name: 'Vincular Telegram', exact: true })).toBeEnabled()
  expect(made.tg_id).toBe(799_000)
  tickets.delete(5)
  await press('Vincular Telegram')
  await expect(page.getByText(`La otra, @${made.username}, está vacía`)).toBeVisible()
  // Both sides are checked, since the identity has to leave one account and arrive at the other:
  // it may neither get lost nor belong to two.
  expect(made.tg_id).toBeNull()
  expect(backend.world.users.find(({ username }) => username === 'daniela')?.tg_id).toBe(799_000)
})

test('an application that was ended opens at the same page, with the message that was being written', async ({
  visit,
}) => {
  const { page } = await visit('telegram', 'maria', '/store/la-espiga')
  const message = page.getByPlaceholder('Mensaje para Panadería La Espiga...')
  await page.getByTitle('Chat', { exact: true }).click()
  await message.fill('¿Tienen cachitos?')
  // The message was never sent, so after this the text can come only from what the page itself
  // kept. The chat is opened again by hand; just the address and the draft have to survive.
  await startAnew(page)
  await expect(page).toHaveURL('/store/la-espiga')
  await page.getByTitle('Chat', { exact: true }).click()
  await expect(message).toHaveValue('¿Tienen cachitos?')
})

test('an old Telegram with only the first five calls gets only those, and opens at the same page', async ({
  visit,
}) => {
  const { page } = await visit('telegram', 'luis', '/store/la-espiga/pos')
  await page.getByText(/^Caja (abierta|cerrada)/).waitFor()
  // An init script runs before the page's own scripts, and only from the next load on. The page
  // that is open now doesn't notice it; startAnew below does.
  await page.addInitScript(() => {
    const calls: unknown[] = []
    // Makes pairs of a name and a function, which fromEntries turns into an object. Calling
    // setHeaderColor('#0B0E14') then adds ['setHeaderColor', '#0B0E14'] to calls. A sixth method
    // doesn't exist, and calling it unasked would throw.
    const noting = (name: string) => [name, (...values: unknown[]) => calls.push([name, ...values])]
    const names = 'expand enableClosingConfirmation setHeaderColor setBackgroundColor ready'
    const WebApp = Object.fromEntries(names.split(' ').map(noting))
    Object.assign(window, { Telegram: { WebApp }, calls })
  })
  await startAnew(page)
  await expect(page).toHaveURL('/store/la-espiga/pos')
  // Compares the whole list, so the order counts, too: ready comes after the colours, and no call
  // is made twice.
  expect(await page.evaluate('calls')).toEqual([
    ['expand'],
    ['enableClosingConfirmation'],
    ['setHeaderColor', '#0B0E14'],
    ['setBackgroundColor', '#0B0E14'],
    ['ready'],
  ])
})

test("Telegram's Back closes the top dialog, then goes back; own pages open in place, others in the browser", async ({
  visit,
}) => {
  const { page, news } = await visit('telegram', 'maria', '/profile')
  const orders = page.getByRole('region', { name: 'Mis pedidos' })
  await orders.getByRole('button', { name: 'Ver todo' }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toBeVisible()
  await pressBack(page)
  await expect(dialog).toBeHidden()
  await orders.getByRole('button', { name: 'Ver todo' }).click()
  await dialog.getByRole('link', { name: 'Panadería La Espiga' }).first().click()
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Factura #')
  await page.getByRole('button', { name: 'Ubicación de la tienda' }).click()
  await expect.poll(() => news.at(-1)).toMatch(/^outside: https:.*maps/)
  // The map opened outside and left the invoice where it was, so one Back returns to the profile,
  // from which the invoice was opened.
  await pressBack(page)
  await expect(page).toHaveURL('/profile')
  await page.goto('/raffles/506218')
  await page.getByRole('button', { name: 'Compartir' }).click()
  await page.getByRole('link', { name: 'Telegram' }).click()
  await expect.poll(() => news.at(-1)).toMatch(/^outside: https:.*t\.me.share.* in Telegram$/)
  await page.goto('/profile')
  // The browser still remembers earlier addresses, but a page loaded by its address counts as the
  // first one. Back then has nowhere to go inside the application.
  await pressBack(page)
  await expect.poll(() => news.at(-1)).toContain('asks whether to close everything')
})

test('a link or a notification that opens the Android application leads to its page', async ({
  visit,
}) => {
  const { page } = await visit('android', 'luis', '/store/la-espiga/dashboard')
  // Without this the phone's clock covers the header.
  await expect(page.locator('[name=viewport]')).toHaveAttribute('content', /viewport-fit=auto/)
  const notice = { id: '1', data: { url: '/store/la-espiga/dashboard?tab=orders' } }
  const pressed = { pushNotificationActionPerformed: { notification: notice } }
  await startAnew(page, pressed)
  await expect(page).toHaveURL(notice.data.url)
  // Leaves the page of the notification. Otherwise the restart below would end at the same address
  // whether the notification was followed again or not.
  await page.getByRole('link', { name: 'Ver tienda pública' }).click()
  await expect(page).toHaveURL('/store/la-espiga')
  // After a restart the phone delivers the same notification again. It is ignored.
  await startAnew(page, pressed)
  // The heading shows that the page has started. Right after the restart the address would still
  // be correct even if the old notification were about to be followed.
  await expect(page.getByRole('heading', { name: 'Panadería La Espiga' })).toBeVisible()
  await expect(page).toHaveURL('/store/la-espiga')
  const url = new URL('/raffles', page.url()).href
  await openBy(page, url)
  await expect(page.getByRole('heading', { name: 'Rifas Activas' })).toBeVisible()
  // An open chat closes for the new page. A window stays open only if it has unsaved text.
  await page.getByTitle('Chat', { exact: true }).click()
  const chat = page.getByRole('dialog', { name: 'Chat' })
  await expect(chat).toBeVisible()
  // A link that opens the chat itself shows it, even if it is open already.
  await openBy(page, new URL('/store/la-espiga?open=chat', page.url()).href)
  await expect(chat.getByRole('radio', { name: 'Clientes' })).toBeChecked()
  await openBy(page, new URL('/profile?open=send', page.url()).href)
  await page.getByLabel('Cantidad de Fuegos').fill('25')
  await openBy(page, new URL('/messages', page.url()).href)
  await expect(page.getByRole('dialog', { name: 'Buzón' })).toBeVisible()
  // The inbox lies above the window for sending, so this Back takes away only the inbox, and the
  // amount below it is untouched. The next Back is for the window itself.
  await pressBack(page)
  await expect(page.getByLabel('Cantidad de Fuegos')).toHaveValue('25')
  await pressBack(page)
  await openBy(page, new URL('/profile?open=buy', page.url()).href)
  await page.getByLabel('Referencia Bancaria').fill('00981234')
  await openBy(page, url)
  await expect(page.getByText('La página que te espera está detrás de esta ventana.')).toBeVisible()
  await expect(page.getByLabel('Referencia Bancaria')).toHaveValue('00981234')
  // Text typed before the phone dropped the page is protected, too.
  await startAnew(page)
  await expect(page.getByLabel('Referencia Bancaria')).toHaveValue('00981234')
  // A second address arrives while /raffles is already waiting. After Back the market appears, so
  // the latest address is the one that counts.
  await openBy(page, new URL('/market', page.url()).href)
  await expect(page.getByText('La página que te espera está detrás de esta ventana.')).toBeVisible()
  await pressBack(page)
  await expect(page.getByRole('heading', { name: 'Mercado' })).toBeVisible()
})

test('a notification that starts the application leads to its page, not to the lobby', async ({
  visit,
}) => {
  const { page } = await visit('android', 'luis')
  const url = '/store/la-espiga/dashboard?tab=orders'
  // On a slow phone the router hears of the new address only after the session was checked.
  await page.addInitScript(() => {
    // Holds back the first popstate and sends a copy a second later. The old event serves as the
    // options of the new one, which thus carries the same state.
    const hearLate = (event: PopStateEvent) => {
      event.stopImmediatePropagation()
      // Must go before the copy is sent, or the copy would be caught and delayed in turn, without
      // end. The true has to match the one given on adding.
      removeEventListener('popstate', hearLate, true)
      setTimeout(() => dispatchEvent(new PopStateEvent('popstate', event)), 1000)
    }
    addEventListener('popstate', hearLate, true)
  })
  // Keeps the check of the session waiting until the address has changed. This fixes the order:
  // new address, session, and only then the delayed event.
  await page.route('**/api/roles/me*', async (route) => {
    await page.waitForURL(url)
    await route.continue()
  })
  await startAnew(page, {
    pushNotificationActionPerformed: { notification: { id: '1', data: { url } } },
  })
  await expect(page.getByRole('link', { name: 'Ver tienda pública' })).toBeVisible()
  await expect(page).toHaveURL(url)
})

test('a buyer called back from the bank because the raffle was cancelled still reads whom to ask for the money', async ({
  visit,
  backend,
}) => {
  const path = `/raffles/${RAFFLE_CODES.moto}`
  const { page } = await visit('android', 'maria', path)
  await page.locator('[data-idx="3"]').click()
  await page.getByRole('button', { name: 'Comprar' }).click()
  // A locator is looked up at each use, so it can be defined before the cancellation that makes
  // the text appear.
  const advice = page.getByRole('dialog').getByText('pide la devolución a Luis Gil')
  cancel(backend, raffleIn(backend.world, RAFFLE_CODES.moto), 'El organizador la canceló.')
  await expect(advice).toBeVisible()
  // The same address as the open page, as on the way back from the bank. The dialog has to stay,
  // because it alone tells the buyer whom to ask.
  await openBy(page, new URL(path, page.url()).href)
  await expect(page.getByText('La página que te espera está detrás de esta ventana.')).toBeVisible()
  await expect(advice).toBeVisible()
})

test('a game held sideways shows its main button in the small space that Telegram leaves', async ({
  visit,
}) => {
  const { page } = await visit('telegram', 'maria', '/games')
  // Vertical swipes are off: otherwise pulling a game's stick down closes the application.
  await expect.poll(() => page.evaluate('Telegram.WebApp.isVerticalSwipesEnabled')).toBe(false)
  await page.setViewportSize({ width: 640, height: 290 })
  for (const [path, name] of [
    ['/roulette/room/640271', '¡Girar!'],
    ['/poker/table/759346', 'Sentarse en el asiento 1'],
    ['/tictactoe/room/115204', 'Unirse por'],
    ['/caida/room/307518', 'Unirse por'],
  ] as const) {
    await page.goto(path)
    // A ratio of 1 asks for the whole button: one that is cut off at the lower edge of the 290
    // pixels fails.
    await expect(page.getByRole('button', { name })).toBeInViewport({ ratio: 1 })
  }
})

test("in Instagram's browser Back closes only on the first page, and a payment is kept", async ({
  visit,
}) => {
  const { page, news } = await visit('instagram', 'maria', '/store/la-espiga')
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const dialog = page.getByRole('dialog')
  // The code that keeps Back inside the shop loads last.
  await page.waitForLoadState('networkidle')
  await press('Cachito de jamón')
  await expect(dialog).toBeVisible()
  await pressBack(page)
  await expect(dialog).toBeHidden()
  await press('Agregar Golfeado')
  await press('Abrir carrito (1)')
  await press('PAGAR AHORA')
  await page.getByLabel('Referencia bancaria').fill('004512')
  // Still empty after Back was pressed: it closed the dialog inside the page, and the application
  // around it was asked for nothing.
  expect(news).toEqual([])

  // A new page of the same context shares its storage, as when the user returns later. The payment
  // has to open by itself, with the reference filled in.
  const reopened = await page.context().newPage()
  await reopened.goto('/store/la-espiga')
  await expect(reopened.getByLabel('Referencia bancaria')).toHaveValue('004512')
  await reopened.goto('/store/la-espiga/invoice/1')
  await reopened.getByRole('button', { name: 'Descargar / PDF' }).click()
  // The attempt to leave for the browser is seen through a console line with the intent address.
  // Listening starts before the click, and a line that never comes ends in a timeout.
  const toBrowser = reopened.waitForEvent('console', (line) => line.text().includes('intent://'))
  await reopened.getByRole('button', { name: 'Abrir', exact: true }).click()
  await toBrowser
})
