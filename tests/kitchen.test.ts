/*
 * Works the kitchen board as the cook and compares what it shows and sends with the state of a
 * back end that runs inside the test. Orders made by `orderBread` are live objects of that back
 * end: a test changes their fields directly and then either announces the change or stays silent,
 * to make the page find it by an event, a reconnection or a poll. `card` and `column` tell where
 * an order stands, and `sent` lists the statuses that the page has asked for. Tests about waiting
 * install a fake clock before they open the page, so that its timers obey them.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import { announce } from '../backend/store/announce.ts'
import { expect, passTimeUntil, putAway, signInAs, test } from './app.ts'
import { orderBread } from './orders.ts'

const KITCHEN = '/store/la-espiga/kitchen'
/**
 * Serves as the beginning of a path: the order's id follows, so the moves of different orders are
 * all found.
 */
const STATUS = 'POST /api/store/order/'

test.use({ viewport: { width: 1280, height: 1000 } })
test.beforeEach(({ page }) => signInAs(page, 'luis'))

const column = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
/**
 * The space after the number keeps #12 from also matching #123.
 */
const card = (page: Page, name: string, { invoice_number }: { invoice_number: number }) =>
  column(page, name)
    .getByRole('listitem')
    .filter({ hasText: `#${invoice_number} ` })
const sent = (backend: Backend) => backend.calls(STATUS).map(({ body }) => body.status)

test('a new order rings, and is moved by tap and by drag until it is handed over', async ({
  page,
  backend,
}) => {
  await page.goto(KITCHEN)
  await column(page, 'Pendientes').waitFor()
  // The page has finished its first reads before the order exists, so the order is new to it and
  // has to ring.
  await page.waitForLoadState('networkidle')
  const order = orderBread(backend)
  await expect(page.getByText('¡Nueva Orden!')).toBeVisible()
  await expect(card(page, 'Pendientes', order)).toContainText(/🥡 Pickup.*0m.*1xPan de jamón/)

  // A card dropped on its own column must not send a status. The list at the end of the test would
  // show it.
  await card(page, 'Pendientes', order).dragTo(
    column(page, 'Pendientes').getByRole('heading', { level: 2 }),
  )
  // The second click of the pair must not send another move: `preparing` is expected once.
  await card(page, 'Pendientes', order).getByRole('button', { name: 'Cocinar' }).dblclick()
  await card(page, 'Preparando', order).dragTo(column(page, 'Pendientes'))
  await expect(card(page, 'Pendientes', order)).toContainText('Confirmado')
  await card(page, 'Pendientes', order).dragTo(column(page, 'Listos'))
  await card(page, 'Listos', order).getByRole('button', { name: 'Entregado' }).click()
  await expect(card(page, 'Listos', order)).toBeHidden()
  expect(sent(backend)).toEqual(['preparing', 'confirmed', 'ready', 'completed'])
})

test("the cook reads an order's notes, and is told when it ends", async ({
  page,
  context,
  backend,
}) => {
  // The order is an hour old, far beyond the 20 minutes after which a card counts as late, but it
  // is scheduled for 2099 and so must not be marked.
  const order = Object.assign(orderBread(backend), {
    notes: 'Sin sal',
    payment_method: { source: 'pos', meta: { corrects: 307 } },
    scheduled_order: { enabled: true, scheduled_for: '2099-12-28T10:00' },
    created_at: new Date(Date.now() - 3_600_000).toISOString(),
  })
  // The dashboard refreshes the list before its board hears of the change, which is still reported.
  await page.goto('/store/la-espiga/dashboard?tab=kitchen')
  const waiting = card(page, 'Pendientes', order)
  await expect(waiting).toContainText(/Para el 28\/12\/2099, 10:00.*Corrige la #307.*Sin sal/)
  await expect(waiting.getByLabel('Con retraso')).toBeHidden()
  // An event reaches only those who are connected, so the change waits until the cook is online.
  await expect.poll(() => backend.onlineNow()).toBe(1)
  order.status = 'void'
  announce(backend, 'store:order-updated', order)
  await expect(page.getByText(`#${order.invoice_number} anulada`)).toBeVisible()
  await expect(waiting).toBeHidden()

  // The payment fields are set in the same turn that creates the order, so the back end cannot
  // answer a request with the order half made.
  const sold = Object.assign(orderBread(backend), { payment_method: { source: 'pos_qr' } })
  await expect(card(page, 'Pendientes', sold)).toContainText('Espera el pago por QR')
  Object.assign(sold, { status: 'confirmed', payment_status: 'paid' })
  announce(backend, 'store:order-paid', sold)
  await expect(page.getByText(`#${sold.invoice_number} pagada`)).toBeVisible()

  const next = Object.assign(orderBread(backend), { status: 'preparing' })
  await expect(card(page, 'Preparando', next)).toBeVisible()
  next.notes = 'Sin nueces'
  // The kitchen's phone has its screen off, so the note also comes as a push message.
  await putAway(page)
  announce(backend, 'store:order-updated', next)
  const note = `#${next.invoice_number}: Sin nueces`
  await expect(page.getByText(note)).toBeVisible()
  // The push is recorded in its own time, hence the retries. The list must hold this one message
  // alone, so the earlier changes, made while the page was in view, pushed nothing.
  await expect(() => expect(backend.world.pushes).toMatchObject([{ body: note }])).toPass()
  await putAway(page, false)
  await page.getByRole('button', { name: 'Entendido' }).click()

  // Two tabs show the same board, and both tell of the new note.
  const older = await context.newPage()
  await older.goto(KITCHEN)
  await expect(card(older, 'Preparando', next)).toBeVisible()
  next.notes = 'Sin leche'
  announce(backend, 'store:order-updated', next)
  // The first tab confirms before the second is checked, so a confirmation in one tab must not
  // take the notice from the other.
  for (const tab of [older, page]) {
    await expect(tab.getByText(`#${next.invoice_number}: Sin leche`)).toBeVisible()
    await tab.getByRole('button', { name: 'Entendido' }).click()
  }
  await older.close()

  // This cancellation is not announced. The page can learn of it only by reading the order after
  // its connection returns.
  next.status = 'cancelled'
  // The connection is back only for a moment: the order's first reads fail.
  const sale = `GET /api/store/order/${next.store_id}/invoice/${next.invoice_number}`
  // Three reads are lost on the way, so the page has to keep trying until a fourth one gets
  // through.
  backend.failNext({ call: sale, times: 3, neverArrives: true })
  backend.dropConnections(PEOPLE.luis.id)
  await expect(page.getByText(`#${next.invoice_number} anulada`)).toBeVisible()
  await page.getByRole('button', { name: 'Entendido' }).click()

  // The order ends while the cook looks at another tab of the dashboard.
  const other = Object.assign(orderBread(backend), { status: 'preparing' })
  await expect(card(page, 'Preparando', other)).toBeVisible()
  await page.getByRole('button', { name: 'Productos' }).click()
  // Waits until the board is gone, so that the cancellation arrives while no card is on display.
  await expect(card(page, 'Preparando', other)).toBeHidden()
  other.status = 'cancelled'
  announce(backend, 'store:order-updated', other)
  await page.getByRole('button', { name: 'Cocina' }).click()
  await expect(page.getByText(`#${other.invoice_number} anulada`)).toBeVisible()
  await page.getByRole('button', { name: 'Entendido' }).click()

  // The power fails and the browser closes: the next page tells what has ended.
  const last = Object.assign(orderBread(backend), { status: 'preparing' })
  // The card must have been on the board before the page closes, otherwise the next page would
  // have no reason to report this order.
  await expect(card(page, 'Preparando', last)).toBeVisible()
  last.status = 'cancelled'
  await page.close()
  // A new page of the same context shares the stored data of the closed one, as after a restart of
  // the browser.
  const later = await context.newPage()
  await later.goto(KITCHEN)
  // The pattern fits any cancelled order, and `toHaveText` fails on more than one match. Notices
  // that were confirmed earlier must therefore not come back.
  const news = later.getByText(/^#\d+ anulada$/)
  await expect(news).toHaveText(`#${last.invoice_number} anulada`)
  // It says so again until somebody confirms it.
  await later.reload()
  await expect(news).toHaveText(`#${last.invoice_number} anulada`)
  // The notice stays with its kitchen: another store may have an order of the same number.
  await later.getByRole('link', { name: 'Lobby' }).click()
  await expect(news).toBeHidden()
})

test('an order that a colleague has finished stays ready, even if an outdated tablet moves it', async ({
  page,
  backend,
}) => {
  const orders = [orderBread(backend), orderBread(backend)]
  await page.goto(KITCHEN)
  // These locators look in the pending column at the time of each press, so both presses need the
  // cards to be still there.
  const cook = orders.map((order) =>
    card(page, 'Pendientes', order).getByRole('button', { name: 'Cocinar' }),
  )
  await cook[1]!.waitFor()
  await page.waitForLoadState('networkidle')
  // The list that is read after a reconnection arrives late.
  let go!: () => void
  // The promise runs its function at once, so `go` is set before anything can call it.
  const late = new Promise<void>((resolve) => (go = resolve))
  // Set only after the first list has arrived, so the page has its cards. From here on each read
  // of the list waits for `go`, and the page goes on showing both orders as pending although they
  // are ready.
  await page.route('**/orders/active', (route) => late.then(() => route.continue()))
  for (const order of orders) order.status = 'ready'
  backend.dropConnections(PEOPLE.luis.id)
  await expect.poll(() => backend.onlineNow()).toBe(1)
  // The first press starts another read of the list before the second press is sent.
  for (const one of cook) await one.click()
  go()
  await expect(page.getByText('Alguien más ya avanzó este pedido').first()).toBeVisible()
  for (const order of orders) await expect(card(page, 'Listos', order)).toBeVisible()
  // The page gave up both moves by itself. A status sent from the old board would have taken a
  // finished order back to the stove.
  expect(sent(backend)).toEqual([])
})

test.describe('on a touch screen', () => {
  test.use({ hasTouch: true, viewport: { width: 390, height: 844 } })

  test('a finger drags a card by its head', async ({ page, backend }) => {
    const order = orderBread(backend)
    await page.goto(KITCHEN)
    const { x, y } = (await card(page, 'Pendientes', order).boundingBox())!
    // Touches are sent through Chromium's own protocol, as `dragTo` works with the mouse. This
    // ties the test to that browser.
    const devtools = await page.context().newCDPSession(page)
    // The finger lands 40 pixels inside the card and moves on by 70 at a time, ending 280 pixels
    // further right, over the next column. Several small moves are sent, as a finger would make
    // them.
    for (const step of [0, 1, 2, 3, 4]) {
      await devtools.send('Input.dispatchTouchEvent', {
        type: step === 0 ? 'touchStart' : 'touchMove',
        touchPoints: [{ x: x + 40 + step * 70, y: y + 20 }],
      })
    }
    await devtools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
    await expect(card(page, 'Preparando', order)).toBeVisible()
  })
})

test("a lost connection's orders appear at once, and live events arrive again", async ({
  page,
  backend,
}) => {
  await page.goto(KITCHEN)
  await column(page, 'Pendientes').waitFor()
  await expect.poll(() => backend.onlineNow()).toBe(1)
  // The order is stored in the real world, but its event goes to an `emit` that does nothing. The
  // page has to find it when it reads the list again.
  const missed = orderBread({ world: backend.world, emit: () => undefined })
  backend.dropConnections(PEOPLE.luis.id)
  await expect(card(page, 'Pendientes', missed)).toBeVisible()
  // The list may be back before the page receives live events again, and an event sent too early
  // is lost. It is therefore sent anew until a notice shows, which can leave several of them,
  // hence `first`.
  await expect(async () => {
    backend.emit(`store:${missed.store_id}:kitchen`, 'store:new-order', {})
    await expect(page.getByText('¡Nueva Orden!').first()).toBeVisible({ timeout: 500 })
  }).toPass()
})

test('unchanged orders are not sent again, and a new one appears', async ({ page, backend }) => {
  const first = orderBread(backend)
  await page.clock.install()
  await page.goto(KITCHEN)
  await card(page, 'Pendientes', first).waitFor()
  // Lets the first read end before the counting starts, since that one does carry the orders.
  await page.waitForLoadState('networkidle')
  const sizes: number[] = []
  page.on('requestfinished', async (call) => {
    if (call.url().endsWith('/orders/active')) sizes.push((await call.sizes()).responseBodySize)
  })
  // The size is added only after it has been fetched, so the test waits for two entries and not
  // for two requests. An empty list would make `Math.max` return minus infinity.
  await passTimeUntil(page, () => sizes.length > 1)
  expect(Math.max(...sizes)).toBe(0)

  // No event is sent for this order, so only the poll can find it.
  const second = orderBread({ world: backend.world, emit: () => undefined })
  await passTimeUntil(page, card(page, 'Pendientes', second))
})

test('a busy back end delays the moves and keeps their order, even after leaving the tab', async ({
  page,
  backend,
}) => {
  const [first, second] = [orderBread(backend), orderBread(backend)]
  await page.clock.install()
  await page.goto('/store/la-espiga/dashboard?tab=kitchen')
  // Only the first move is refused, with 20 seconds to wait. The second order's move has to queue
  // behind it although nothing refuses that one.
  backend.failNext({ call: STATUS, status: 429, body: { retryAfter: 20 } })
  await card(page, 'Pendientes', first).getByRole('button').click()
  await expect(page.getByText('Demasiadas solicitudes. Reintentando en 20s...')).toBeVisible()
  await card(page, 'Pendientes', second).getByRole('button').click()
  await expect(card(page, 'Pendientes', second).getByRole('button')).toBeDisabled()
  await page.getByRole('button', { name: 'Resumen' }).click()

  await passTimeUntil(page, () => second.status === 'preparing')
  // The id is the fifth part, as the path starts with a slash: `/api/store/order/7` splits into an
  // empty text, `api`, `store`, `order` and `7`. The first order appears twice, once refused and
  // once repeated, and only then the second.
  expect(backend.calls(STATUS).map(({ path }) => path.split('/')[4])).toEqual([
    first.id,
    first.id,
    second.id,
  ])
})

test('a card is marked as late after 20 minutes, without a refresh', async ({ page, backend }) => {
  const order = orderBread(backend)
  await page.clock.install()
  await page.goto(KITCHEN)
  const waiting = card(page, 'Pendientes', order)
  await waiting.waitFor()
  // The time reads as minutes and seconds. At 20 minutes the card is not yet late; the mark comes
  // with the next minute.
  await page.clock.fastForward('20:00')
  await expect(waiting).toContainText('20m')
  await expect(waiting.getByLabel('Con retraso')).toBeHidden()
  await page.clock.fastForward('01:00')
  await expect(waiting.getByLabel('Con retraso')).toBeVisible()
})

test('a store without tables has no board', async ({ page, backend }) => {
  // The order is made only to learn which store the board belongs to.
  backend.storeOf(orderBread(backend).store_id).store_type = 'estetica'
  await page.goto(KITCHEN)
  await expect(page.getByText('KDS No Disponible')).toBeVisible()
})

test('a closed store still cooks its open orders, and its board returns when it opens', async ({
  page,
  backend,
}) => {
  const order = orderBread(backend)
  const store = backend.storeOf(order.store_id)
  store.subscription_status = 'inactive'
  await page.clock.install()
  await page.goto(KITCHEN)
  await expect(page.getByText('Tienda inactiva')).toBeVisible()
  await expect(card(page, 'Pendientes', order)).toBeVisible()

  // Every order has to end, as one that is still open would keep the board on the page.
  for (const open of backend.world.orders) open.status = 'completed'
  const board = page.getByRole('region', { name: 'Pendientes' })
  // `passTimeUntil` waits for something to be there, so the missing board is put as a main area
  // that does not contain it.
  await passTimeUntil(page, page.getByRole('main').filter({ hasNot: board }))
  await expect(page.getByText('Tienda inactiva')).toBeVisible()

  store.subscription_status = 'active'
  await passTimeUntil(page, board)
  await expect(page.getByText('Tienda inactiva')).toBeHidden()
})
