/*
 * Drives a store's order desk in a real browser, from new orders to invoices, history and the cash
 * box. The tests change the backend's world directly or place orders in it, then check the rows on
 * screen and the calls that the backend received. Objects taken from the world are the backend's
 * own, so a change to one is what the next read returns, and a step taken on screen can be seen in
 * it. Lost answers, outages and races are staged with failNext or with a route that holds, drops
 * or outdates an answer. Such a fault has to be set up before the press or read that it is meant
 * for.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName, STORES } from '../backend/server/people.ts'
import { announce } from '../backend/store/announce.ts'
import { clockInVenezuela } from '../src/core/dates/venezuela.ts'
import { formatUsd } from '../src/core/format.ts'
import { expect, passTimeUntil, signInAs, test } from './app.ts'
import { orderBread } from './orders.ts'

const DESK = '/store/la-espiga/dashboard?tab=orders'
const STORE = `/api/store/${STORES.espiga.id}`
/**
 * Calls for both lists begin with this text; '/active' or '/history' after it picks one of them.
 */
const LISTS = `GET /api/store/order/${STORES.espiga.id}/orders`

test.use({ viewport: { width: 1280, height: 900 } })

/**
 * Returns once the count of orders in progress shows, so the desk is drawn by then. The query is
 * added to an address that already has one, so it has to begin with '&'.
 */
async function openDesk(page: Page, person: PersonName = 'luis', query = '') {
  await signInAs(page, person)
  await page.goto(DESK + query)
  await page.getByText(/\d+ en proceso/).waitFor()
}

/**
 * Takes a page or a locator, so a search can be limited to one row. For a text the whole name must
 * match; for a pattern Playwright ignores 'exact'.
 */
const button = (within: Pick<Page, 'getByRole'>, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true })
/**
 * The exact text keeps #30 from finding #305 as well. The locator is evaluated anew at each use,
 * so it follows the row when the list is sorted again.
 */
const activeRow = (page: Page, { invoice_number }: { invoice_number: number }) =>
  page
    .getByRole('table', { name: 'Pedidos activos' })
    .getByRole('row')
    .filter({ has: page.getByText(`Factura/Pedido: #${invoice_number}`, { exact: true }) })
const historyRows = (page: Page) =>
  page.getByRole('table', { name: 'Historial de ventas' }).locator('tbody tr')

/**
 * Returns the last match as the backend's own object. The status is looked up just once, so the
 * result stays the same order after its status changes.
 */
const orderThatIs = ({ world }: Backend, status: string) =>
  world.orders.findLast((order) => order.status === status)!

/**
 * The menu item is looked up on the whole page, not within the row.
 */
async function pickInvoiceTool(page: Page, order: { invoice_number: number }, tool: string) {
  await button(activeRow(page, order), 'Opciones de la factura').click()
  await page.getByRole('menuitem', { name: tool }).click()
}

// The desk is open before the order is placed, so the row has to come in by itself, without a
// reload.
test('a new order shows at once, stands out, and is taken through all its steps', async ({
  page,
  backend,
}) => {
  await openDesk(page)
  const order = orderBread(backend)
  // A newer order that the store has sold itself, by QR.
  const sold = orderThatIs(backend, 'preparing')
  // One minute ahead makes this sale the newer of the two. The new order still has to stand first,
  // so its place can't come from the time alone.
  sold.created_at = new Date(Date.now() + 60_000).toISOString()
  const row = activeRow(page, order)
  await expect(row).toContainText('Nuevo')
  const rows = page.getByRole('table', { name: 'Pedidos activos' }).locator('tbody tr')
  await expect(rows.first()).toContainText(`#${order.invoice_number}`)
  // The store's own sale is not marked as new.
  await expect(rows.getByText('Nuevo', { exact: true })).toHaveCount(1)
  await expect(button(page, /Pedidos\s*1 nuevo/)).toBeVisible()

  // The second press must not send the step again or trigger the one after it: the calls checked
  // below contain 'confirmed' once.
  await button(row, 'Aceptar').dblclick({ delay: 150 })
  await expect(page.getByText('Pedido aceptado')).toBeVisible()
  await expect(row).not.toContainText('Nuevo')
  for (const step of ['Cocinar', 'Marcar listo', 'Completar']) {
    // The backend takes the step, but its answer gets lost. The desk has to find out that it
    // worked, as a blind repeat would add a second call to the list below.
    backend.failNext({ call: 'POST /api/store/order/', losesAnswer: true })
    await button(row, step).click()
  }
  await expect(page.getByText('Pedido completado')).toBeVisible()
  await expect(row).toBeHidden()
  expect(backend.calls('POST /api/store/order/').map(({ body }) => body.status)).toEqual([
    'confirmed',
    'preparing',
    'ready',
    'completed',
  ])
  await expect(historyRows(page).filter({ hasText: String(order.invoice_number) })).toContainText(
    'completed · paid',
  )
})

// Without this rule a row could jump away under the pointer while its step is still on the way.
test('an order keeps its place until its step is answered, and the notice names it', async ({
  page,
  backend,
}) => {
  await openDesk(page)
  const order = orderBread(backend)
  const rows = page.getByRole('table', { name: 'Pedidos activos' }).locator('tbody tr')
  const first = rows.first()
  let answer = () => {}
  // The promise runs its function at once, so 'answer' already releases the route when the route
  // is set up.
  const answered = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/order/*/status', async (route) => {
    // The backend takes the step here, before the wait. Only the answer is held back, which lets
    // the live event overtake it.
    const response = await route.fetch()
    await answered
    await route.fulfill({ response })
  })
  await button(activeRow(page, order), 'Aceptar').click()
  // The live event arrives before the answer, and the list is read again.
  await expect.poll(() => order.status).toBe('confirmed')
  // The row of a second order proves that the desk has taken in news since the press, so the place
  // checked next is not just an old picture.
  const next = orderBread(backend)
  await expect(activeRow(page, next)).toBeVisible()
  await expect(first).toContainText(`#${order.invoice_number}`)
  await expect(first).toHaveAttribute('aria-busy', 'true')
  await expect(button(first, 'Aceptar')).toBeDisabled()
  answer()
  await expect(page.getByText(`Pedido aceptado: #${order.invoice_number}, María`)).toBeVisible()
  // Once the step is answered the list is sorted again, and the order that is still new moves to
  // the top.
  await expect(first).toContainText(`#${next.invoice_number}`)
  // The pressed button is gone, so the focus has to move on to the next step of the same order,
  // although its row has moved.
  const onwards = button(activeRow(page, order), 'Cocinar')
  await expect(onwards, 'a keyboard goes on from there').toBeFocused()
})

test("when a row leaves, the keyboard's focus goes to the next one", async ({ page, backend }) => {
  // Clears the desk, so that the three orders placed next are its only rows and the last departure
  // leaves it empty.
  for (const order of backend.world.orders) order.status = 'cancelled'
  // The newest order stands on top, so they are placed in reverse: from top to bottom the rows are
  // first, voided, last.
  const [last, voided, first] = [orderBread(backend), orderBread(backend), orderBread(backend)]
  await openDesk(page)
  // Pressing a key on a locator focuses it first, as a keyboard user would have done.
  await button(activeRow(page, first), 'Cancelar').press('Enter')
  await expect(activeRow(page, voided)).toBeFocused()

  // This dialog can't return the focus, as its row has left.
  await button(activeRow(page, voided), 'Opciones de la factura').press('Enter')
  await page.getByRole('menuitem', { name: 'Anular' }).press('Enter')
  await page.getByLabel('Motivo (obligatorio)').fill('Repetida')
  await button(page, 'Emitir NC').press('Enter')
  await expect(activeRow(page, last)).toBeFocused()

  await button(activeRow(page, last), 'Cancelar').press('Enter')
  // With no row left, the text about the empty list takes the focus, so that it doesn't fall back
  // to the top of the page.
  await expect(page.locator(':focus')).toHaveText('No hay pedidos activos en este momento.')

  // On another page the focus goes to the title.
  const invoice = historyRows(page).first().getByRole('button')
  await invoice.press('Enter')
  await expect(page.getByRole('heading', { name: /Factura #/, level: 1 })).toBeFocused()
})

test('an order names its products and appointment, and cancelling a later appointment asks first', async ({
  page,
  backend,
}) => {
  const order = orderBread(backend, { bs_transfer: 2941.2 })
  // A date in next year is still to come whenever the test runs. At 14:00 UTC it is 10:00 in
  // Venezuela, so the day is the 29th in both.
  const start_at = `${new Date().getFullYear() + 1}-05-29T14:00:00.000Z`
  // Copies an existing appointment for its other fields; its own id and the order's id tie it to
  // this order alone.
  backend.world.appointments.push({
    ...backend.world.appointments[0]!,
    id: 'wedding',
    order_id: order.id,
    start_at,
  })
  // The desk has to show the phone number in place of such a name, both in the row and in the text
  // about the refund.
  Object.assign(order.invoice.customer!, { name: 'u318134898', phone: '+584125551234' })
  await openDesk(page)
  const row = activeRow(page, order)
  await expect(row).toContainText('1 × Pan de jamón')
  await expect(row).toContainText(/Cita: 29\/05/)
  await expect(row).toContainText('👤 +584125551234')
  const asked: string[] = []
  // The message is stored before it is counted: at the first question the count is 1 and it is
  // declined, at the second it is 2 and it is accepted.
  page.on('dialog', (question) => {
    asked.push(question.message())
    void (asked.length > 1 ? question.accept() : question.dismiss())
  })
  await button(row, 'Cancelar').click()
  // Declining must leave the order as it was in the backend too, not just on screen.
  expect(order.status).toBe('pending')
  await page.waitForTimeout(600)
  await button(row, 'Cancelar').click()
  await expect(row).toBeHidden()
  // Both presses have to ask the same question, so declining once doesn't silence it.
  expect(asked).toEqual(
    Array(2).fill(expect.stringMatching(/^La cita es el 29\/05.*¿Cancelarla\?$/)),
  )
  // This notice is separate from the confirmation, which disappears earlier.
  const notices = page.getByRole('region', { name: 'Avisos' })
  // The 2941.2 paid by transfer appears in the local format, with a point for thousands and two
  // decimals.
  await expect(notices.getByText(/^Devuelve Bs 2.941,20 a /)).toBeVisible()
  // The history still says it after the notice has disappeared.
  await expect(historyRows(page).filter({ hasText: String(order.invoice_number) })).toContainText(
    'Devuelve Bs 2.941,20 a +584125551234',
  )
})

test('one transfer pays one order, and its reference stays visible', async ({ page, backend }) => {
  // Both orders get the same reference, as if a customer had sent one proof of payment twice.
  const paid = { bs_transfer: 2941.2, meta: { transfer_reference: '00112233' } }
  const [first, second] = [orderBread(backend, paid), orderBread(backend, paid)]
  await openDesk(page)
  const row = activeRow(page, second)
  // The later order names the earlier one, so staff can compare them before accepting.
  await expect(row).toContainText(`ref. 00112233 (también en la #${first.invoice_number})`)
  const asked = page.waitForEvent('dialog')
  // Not awaited yet: the click can't finish while the dialog is open, so waiting here would block
  // the test.
  const pressed = button(row, 'Aceptar').click()
  const question = await asked
  expect(question.message()).toContain(`también en la #${first.invoice_number}`)
  await question.accept()
  await pressed
  await expect(page.getByText('Pedido aceptado')).toBeVisible()

  await page.getByLabel('Buscar en el historial').fill('00112233')
  // The search finds both orders by their reference, though neither has ended: the history also
  // holds orders in progress.
  await expect(historyRows(page)).toHaveCount(2)
  await historyRows(page).getByText('ref. 00112233').first().click()
  await expect(page.getByText('Pago: Transf. Bs 2.941,20 ref. 00112233')).toBeVisible()
})

test('after a lost connection no order is missing, and live events arrive again', async ({
  page,
  backend,
}) => {
  // An administrator is not on the staff, and gets events only from the store's rooms.
  await openDesk(page, 'admin')
  // Shows that events reach this viewer before the connection is cut, so the last check has
  // something to compare with.
  await expect(activeRow(page, orderBread(backend))).toBeVisible()
  // An emit that does nothing places the order without an event. Just a new read of the list can
  // reveal it.
  const unheard = orderBread({ world: backend.world, emit() {} })
  backend.dropConnections(PEOPLE.admin.id)
  // The longer limit leaves time for the browser to connect again.
  await expect(activeRow(page, unheard)).toBeVisible({ timeout: 15_000 })
  // This order does send its event, so its row shows that the administrator hears the store's
  // rooms again after the break.
  await expect(activeRow(page, orderBread(backend))).toBeVisible()
})

test('an order that arrives while the desk opens is listed, even without an event', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'luis')
  await page.goto('/games')
  // The connection has to exist before the desk opens. Otherwise the read that follows a new
  // connection would find the order and hide a mistake here.
  await expect.poll(() => backend.onlineNow()).toBe(1)
  let order: { invoice_number: number } | undefined
  await page.route('**/orders/active', async (route) => {
    const response = await route.fetch()
    // Placed after the answer was fetched, so that answer lacks it. The assignment works once, so
    // later reads place no further orders and return this one.
    order ??= orderBread({ world: backend.world, emit() {} })
    await route.fulfill({ response })
  })
  // The desk opens over the existing connection: a new one has everything read again.
  await page.evaluate((desk) => {
    // Changing the address this way fires no event, so popstate is sent by hand to make the app
    // follow. Loading the page would open a new connection.
    history.pushState(null, '', desk)
    dispatchEvent(new PopStateEvent('popstate'))
  }, DESK)
  await page.getByText(/\d+ en proceso/).waitFor()
  await expect(activeRow(page, order!)).toBeVisible()
})

test('an order that arrived while an invoice was open is listed on the way back', async ({
  page,
  backend,
}) => {
  await openDesk(page)
  // Waiting for this row makes sure that the desk is receiving news before it is left.
  await expect(activeRow(page, orderBread(backend))).toBeVisible()
  await activeRow(page, orderThatIs(backend, 'ready')).getByText('Pickup').click()
  await expect(page.getByRole('heading', { name: /Factura #/ })).toBeVisible()
  // Arrives while the invoice covers the desk, so the list kept from before can't contain it.
  const order = orderBread(backend)
  await page.goBack()
  await expect(activeRow(page, order)).toBeVisible()
})

// Three events are sent straight to the viewer, and the rows have to change by their contents
// alone.
test('an event changes only its own fields, and only in its own store', async ({
  page,
  backend,
}) => {
  await openDesk(page)
  await expect(activeRow(page, orderBread(backend))).toBeVisible()
  const [ready, preparing] = [orderThatIs(backend, 'ready'), orderThatIs(backend, 'preparing')]
  // From here on reads of the active list are refused. What changes in the rows can then come only
  // from the events, and not from a fresh list.
  backend.failNext({ call: `${LISTS}/active`, status: 403, times: 99 })
  const tell = (event: object) =>
    backend.emit(`user:${PEOPLE.luis.id}`, 'store:order-updated', event)

  // Names an order of this store but comes from another one, so it must be ignored.
  tell({ storeId: STORES.brisa.id, orderId: ready.id, status: 'cancelled' })
  // Has no status, so 'Listo' must stay while the payment changes.
  tell({ orderId: ready.id, paymentStatus: 'unpaid' })
  // The ids have other spellings here, and both forms have to be understood.
  tell({ store_id: STORES.espiga.id, order_id: preparing.id, status: 'void' })
  // This was the last event sent. Once it has worked, the wrong one has had its chance to do harm,
  // and the next check means something.
  await expect(activeRow(page, preparing)).toBeHidden()
  await expect(activeRow(page, ready)).toContainText(/Listo\s*Sin pagar/)
})

test('an order whose step did not arrive shows its old state again', async ({ page, backend }) => {
  await openDesk(page)
  const order = orderThatIs(backend, 'ready')
  // The outage doesn't end during the test, so the desk can't ask for the true state and has to
  // put back the one it had.
  backend.failNext({ call: 'POST /api/store/order/', neverArrives: true, thenAwayFor: Infinity })
  await button(activeRow(page, order), 'Cancelar').click()
  await expect(page.getByText('No se pudo actualizar el estado del pedido')).toBeVisible()
  await expect(activeRow(page, order)).toContainText('Listo')
})

// The order leaves the list although the request failed. The desk must not take its absence as
// proof that the cancelling worked.
test('an order that a colleague has handed over is not reported as cancelled', async ({
  page,
  backend,
}) => {
  await openDesk(page)
  const order = orderThatIs(backend, 'ready')
  await page.route('**/order/*/status', async (route) => {
    // The colleague's change lands in the backend first, and the request is then dropped without
    // getting there.
    order.status = 'completed'
    await route.abort()
  })
  const row = activeRow(page, order)
  await button(row, 'Cancelar').click()
  await expect(page.getByText('No se pudo actualizar el estado del pedido')).toBeVisible()
  await expect(row).toBeHidden()
})

test('a cancelled order is reported as cancelled even if the answer got lost', async ({
  page,
  backend,
}) => {
  const order = orderThatIs(backend, 'ready')
  // Without an invoice number the row shows the order's code, so it has to be found by that text.
  Object.assign(order, { invoice_number: null, code: 'QZ-7' })
  await openDesk(page)
  await page.route('**/order/*/status', async (route) => {
    // Lets the backend cancel the order and drops just the answer. The desk has to check the
    // order's state before it reports anything.
    await route.fetch()
    await route.abort()
  })
  const row = page.getByRole('row').filter({ hasText: '#QZ-7' })
  await button(row, 'Cancelar').click()
  await expect(page.getByText('Pedido cancelado')).toBeVisible()
})

test('a delivery has to be confirmed before its order can be completed', async ({
  page,
  backend,
}) => {
  // Chosen before the other order becomes 'ready' too, as the search by status might find that one
  // instead.
  const waiting = Object.assign(orderThatIs(backend, 'ready'), { type: 'delivery' })
  const brought = backend.world.orders.find(({ id }) => id === 'espiga-order-delivered')!
  Object.assign(brought, { status: 'ready', payment_status: 'unpaid' })
  // The customer handed over 1 more than the price. The question further down must name the total,
  // not the cash that was given.
  brought.payment_method = { source: 'storefront', cash_usdt: brought.total_usdt + 1 }
  await openDesk(page)
  // The delivery is still waiting for a driver, so completing it asks first. The question is
  // declined.
  await button(activeRow(page, waiting), 'Completar').click()
  const asked: string[] = []
  page.on('dialog', (question) => {
    asked.push(question.message())
    void question.accept()
  })
  // Completing the order first leaves its cash out of the shift.
  await expect(button(activeRow(page, brought), 'Completar')).toHaveCount(0)
  await expect(button(activeRow(page, brought), 'Cancelar')).toBeVisible()
  // A successful but empty answer stands for a delivery that has no transport request. The desk
  // has to stop there with a notice.
  backend.failNext({ call: 'GET /api/transport/requests/by-order/', status: 200, body: {} })
  await button(page, 'Verificar Entrega 🔥').click()
  await expect(page.getByText('No se encontró solicitud de transporte asociada')).toBeVisible()
  // Covers both attempts so far: neither the declined question nor the missing transport request
  // may complete an order.
  expect(backend.calls('POST /api/store/order/')).toEqual([])

  await button(page, 'Verificar Entrega 🔥').click()
  await expect(page.getByText('Entrega confirmada y pago liberado')).toBeVisible()
  await expect(page.getByText('Pedido completado')).toBeVisible()
  // The delivered order no longer counts as in progress, while the one still waiting does.
  await expect(page.getByText('3 en proceso')).toBeVisible()
  expect(asked[0]).toContain(`Recibe antes los ${formatUsd(brought.total_usdt)} que cobró.`)
  expect(brought.payment_status).toBe('paid')
})

test("the day's sales match the rows that they open, even over several pages", async ({
  page,
  backend,
}) => {
  const sold = { ...orderThatIs(backend, 'ready'), created_at: new Date().toISOString() }
  // One sale from 2020, one voided today and 130 completed today. The sum must hold the 130 alone,
  // while the list that opens has 130 + 1 = 131 records.
  backend.world.orders = [
    { ...sold, id: 'old', status: 'completed', created_at: '2020-01-01T12:00:00.000Z' },
    { ...sold, id: 'voided', status: 'void' },
    ...Array.from({ length: 130 }, (_, n) => ({
      ...sold,
      id: `${n}`,
      status: 'completed' as const,
    })),
  ]
  await openDesk(page)
  const sales = button(page, /^Ventas de hoy/)
  // The history shows 25 rows at a time, so a sum taken from the rows on screen would be far too
  // low.
  await expect(sales).toContainText(formatUsd(130 * sold.total_usdt))
  await expect(sales).toContainText('130 pedidos de hoy cobrados, sin 1 anulado')
  await sales.click()
  await expect(page.getByText('131 registros')).toBeVisible()
})

test('a desk that stays open overnight begins a new day', async ({ page, backend }) => {
  const order = orderThatIs(backend, 'preparing')
  order.created_at = new Date().toISOString()
  // Creation and appointment fall on the same day, so both labels in the row have to change at
  // midnight.
  order.scheduled_order = { enabled: true, scheduled_for: order.created_at }
  // Installed before the desk opens, so that the page's timers run on the clock that is moved
  // later.
  await page.clock.install()
  await openDesk(page)
  await expect(activeRow(page, order)).toContainText('Para hoy')
  await expect(activeRow(page, order)).toContainText('Hoy, ')
  const sales = button(page, /^Ventas de hoy/)
  await expect(sales).not.toContainText('$0,00')
  await sales.click()
  await expect(button(page, 'Período: Hoy')).toBeVisible()

  // A full day passes at once, without a reload, so the desk has to notice the new date itself.
  await page.clock.fastForward('24:00:00')
  await expect(activeRow(page, order)).toContainText('Para ayer')
  await expect(activeRow(page, order)).toContainText('Ayer, ')
  await expect(sales).toContainText('$0,00')
  // The chosen period keeps its date and changes its name. The rows on screen don't switch to
  // another day unasked.
  await expect(button(page, 'Período: Ayer')).toBeVisible()
})

test("a desk whose clock is a day ahead shows today's sales and dates correctly", async ({
  page,
  backend,
}) => {
  // Gives the desk a time to compare its own clock with.
  backend.tellsTime = true
  const order = orderThatIs(backend, 'preparing')
  order.created_at = new Date().toISOString()
  order.scheduled_order = { enabled: true, scheduled_for: order.created_at }
  // 86,400,000 ms are 24 hours. Going by this clock alone, the order would be labelled as
  // yesterday's and today's sales would be zero.
  await page.clock.install({ time: Date.now() + 86_400_000 })
  await openDesk(page)
  await expect(activeRow(page, order)).toContainText('Para hoy')
  await expect(button(page, /^Ventas de hoy/)).not.toContainText('$0,00')
})

test.describe('at a desk abroad', () => {
  test.use({ timezoneId: 'Europe/Madrid' })

  test('an order for the store\'s today says "today"', async ({ page, backend }) => {
    const order = orderThatIs(backend, 'preparing')
    // At this hour it is the same day in both places.
    const noon = new Date().setUTCHours(12, 0, 0, 0)
    // 12:00 UTC is 08:00 in Venezuela and 13:00 or 14:00 in Madrid, depending on the season.
    await page.clock.setFixedTime(noon)
    order.scheduled_order = { enabled: true, scheduled_for: clockInVenezuela(noon) }
    await openDesk(page)
    await expect(activeRow(page, order)).toContainText('Para hoy')
  })
})

// Reading the payments of a day is kept apart from the lists, which are read far more often.
test("a day's payments are read again only if an order is paid or ends", async ({
  page,
  backend,
}) => {
  await openDesk(page)
  // This row shows that the desk has connected, after which it reads everything once more.
  await expect(activeRow(page, orderBread(backend))).toBeVisible()
  // Counts the history reads that ask for paid orders; other reads of the history don't matter
  // here.
  const readsOfPayments = () =>
    backend.calls(`${LISTS}/history`).filter(({ query }) => query.payment_status === 'paid').length
  const atFirst = readsOfPayments()
  const order = orderThatIs(backend, 'preparing')
  const row = activeRow(page, order)
  await button(row, 'Marcar listo').click()
  await expect(page.getByText('Pedido marcado como listo')).toBeVisible()
  // Changed without an event, so that an ordinary read of the list brings the payment to the desk
  // first.
  order.payment_status = 'paid'
  await expect(activeRow(page, orderBread(backend))).toBeVisible()
  // Neither the step to 'ready' nor the new order may cause another read of the payments. The new
  // row proves that the desk had time to react.
  expect(readsOfPayments()).toBe(atFirst)
  // The list has shown the payment already, before its event arrives.
  announce(backend, 'store:order-paid', order)
  await expect.poll(readsOfPayments).toBeGreaterThan(atFirst)
  // One event may cause more than one read, so the count is taken again before the next step.
  const afterPayment = readsOfPayments()
  await button(row, 'Completar').click()
  await expect.poll(readsOfPayments).toBeGreaterThan(afterPayment)
})

test('an order that was handed over unpaid is listed until its payment is entered', async ({
  page,
  backend,
}) => {
  // Both are fetched before their fields change. The cancelled one is unpaid as well, but nobody
  // owes for it, so the figures must leave it out.
  const [sold, cancelled] = [orderThatIs(backend, 'completed'), orderThatIs(backend, 'cancelled')]
  Object.assign(sold, { payment_status: 'unpaid', payment_method: { source: 'seller' } })
  cancelled.payment_status = 'unpaid'
  await openDesk(page)
  const owed = button(page, /^Sin pagar/)
  await expect(owed).toContainText('1 abierto, 1 entregado')
  await owed.click()
  await expect(page.getByText('2 registros')).toBeVisible()
  // A click needs exactly one match, so of the two rows listed just one may offer these options.
  await button(historyRows(page), 'Opciones de la factura').click()
  await page.getByRole('menuitem', { name: 'Editar' }).click()
  await page.getByLabel('Pago: cash_usdt').fill(String(sold.total_usdt))
  await button(page, 'Guardar').click()
  // Payment in full takes the delivered order out of the debts and leaves the open one that was
  // there before.
  await expect(owed).toContainText('1 pedido abierto')
  await expect(page.getByText('1 registro', { exact: true })).toBeVisible()
})

test('the history keeps filters and page in the address', async ({ page, backend }) => {
  // Page 200 lies beyond the end. The desk has to fall back to the last page, where there is no
  // next one.
  await openDesk(page, 'luis', '&orders.page=200')
  await expect(button(page, 'Sig. →')).toBeDisabled()
  await page.getByLabel('Tipo', { exact: true }).selectOption('Mesa')
  // A new filter starts again at the first page, as the old page number might not exist in the
  // shorter list.
  await expect(page.getByText(/^Mostrando 1–25 de/)).toBeVisible()
  await page.getByLabel('Vendedor', { exact: true }).selectOption('Sofía Luna')
  await button(page, '2').click()
  // After a reload nothing but the address can bring back the filters and the page.
  await page.reload()
  await expect(page.getByText(/^Mostrando 26–50 de/)).toBeVisible()
  // Other history reads carry no type, so the search skips them. Page 2 with 25 rows a page gives
  // an offset of 25.
  expect(backend.calls(`${LISTS}/history`).findLast(({ query }) => query.type)!.query).toEqual({
    limit: '25',
    offset: '25',
    type: 'table',
    seller_id: PEOPLE.sofia.id,
  })

  await page.getByLabel('Buscar en el historial').fill(' 0000003 ')
  await expect(page.getByText('Sin resultados para los filtros aplicados.')).toBeVisible()
  // The text is typed before the cleared address arrives, as on a slow phone.
  await button(page, '✕ Limpiar filtros').evaluate((clear: HTMLElement) => {
    // The click and the typing happen in one go, so the app can't update in between. The typed
    // text must survive the clearing that arrives after it.
    clear.click()
    document.querySelector<HTMLInputElement>('input[type=search]')!.select()
    document.execCommand('insertText', false, 'rangel')
  })
  await expect(historyRows(page)).toHaveCount(1)
  await historyRows(page).getByText('José Rangel').click()
  await expect(page).toHaveURL('/store/la-espiga/invoice/3?from=reports')
})

// The address names an order that is no longer active. The desk says so, and its button narrows
// the history to that one order.
test('a message about an ended order leads to it in the history', async ({ page }) => {
  await openDesk(page, 'luis', '&order=3')
  await expect(page.getByText('El pedido #3 ya no está activo.')).toBeVisible()
  await button(page, 'Ver en el historial').click()
  await expect(historyRows(page)).toHaveCount(1)
  await expect(historyRows(page)).toContainText('José Rangel')
})

test('columns can be chosen while the pointer rests on their button', async ({ page }) => {
  await openDesk(page)
  const totals = page.getByRole('columnheader', { name: 'Total USD/VES - Ref' })
  await expect(totals).toBeVisible()
  await button(page, 'Columnas').hover()
  const choice = page.getByRole('dialog', { name: 'Columnas' })
  await choice.getByText('Total').click()
  await expect(totals).toBeHidden()
  // Moving the pointer elsewhere closes the choice; while it was over the choice itself, it had to
  // stay open.
  await page.getByRole('heading', { name: 'Historial de ventas' }).hover()
  await expect(choice).toBeHidden()
})

test('a double click closes the cash box once, and it can be opened again', async ({
  page,
  backend,
}) => {
  await openDesk(page)
  await button(page, 'Cerrar caja').dblclick({ delay: 150 })
  await expect(page.getByText('Caja cerrada actualmente.')).toBeVisible()
  await button(page, 'Abrir caja').click()
  await expect(page.getByText(/^Caja abierta desde/)).toBeVisible()
  // Two calls in all: one closes the box and one opens it with zero balances. A second press that
  // got through would add a third.
  expect(backend.calls(`POST ${STORE}/cash`).map(({ body }) => body)).toEqual([
    {},
    { opening_balance: { usdt: 0, fires: 0, bs: 0, tron: 0 } },
  ])
})

test('closing a shift that has ended leaves the next one open', async ({ page, backend }) => {
  await openDesk(page)
  // The live connection makes the page read the cash box again.
  await expect.poll(() => backend.calls(`GET ${STORE}/cash`).length).toBe(2)
  const { cashSessions } = backend.world
  // Copied while the old shift is still open, so the copy stays open when the original is closed
  // in the next step.
  const next = { ...cashSessions[0]!, id: 'next' }
  cashSessions[0]!.status = 'closed'
  cashSessions.unshift(next)
  // The desk still shows the old shift, so this press is meant for that one and must not close its
  // successor.
  await button(page, 'Cerrar caja').click()
  await expect(page.getByText('Ese turno ya se cerró.')).toBeVisible()
  const asked = page.waitForEvent('dialog')
  // Not awaited, as the click waits for an answer to the dialog. The question is needed because
  // the shift on screen has changed since the last press.
  void button(page, 'Cerrar caja').click()
  expect((await asked).message()).toContain('Este es otro turno')
  await (await asked).dismiss()
  expect(next.status).toBe('open')
})

test('the browser asks before the page closes while a shift is being closed', async ({
  page,
  backend,
}) => {
  await openDesk(page)
  const questions: string[] = []
  page.on('dialog', (dialog) => {
    questions.push(dialog.type())
    void dialog.dismiss()
  })
  // The read that follows the connection has to be over, or it would use up the delay that is set
  // next.
  await expect.poll(() => backend.calls(`GET ${STORE}/cash`).length).toBe(2)
  // Keeps the closing unfinished for 1.5 seconds, which is long enough for the reload to fall into
  // it.
  backend.failNext({ call: `GET ${STORE}/cash`, delay: 1500 })
  await button(page, 'Cerrar caja').click()
  // Started from within the page because the reload is going to be refused, and a reload by
  // Playwright would wait for it.
  await page.evaluate(() => location.reload())
  await expect.poll(() => questions).toEqual(['beforeunload'])
  // Dismissing the question keeps the page open, so the closing can finish there, with a single
  // call.
  await expect(page.getByText('Caja cerrada actualmente.')).toBeVisible()
  expect(backend.calls(`POST ${STORE}/cash`)).toHaveLength(1)
})

test('a failed read looks neither like an empty list nor like a closed cash box', async ({
  page,
  backend,
}) => {
  // The first text covers both order lists. So many failures outlast the attempts that the desk
  // makes.
  for (const call of [LISTS, `GET ${STORE}/cash`])
    backend.failNext({ call, status: 500, times: 99 })
  await page.clock.install()
  // The usual opening waits for the count of orders, which can't be relied on when the list fails
  // to load.
  await signInAs(page, 'luis')
  await page.goto(DESK)
  await passTimeUntil(page, page.getByText('No se pudo leer el estado de la caja.'))
  await passTimeUntil(page, page.getByText('No se pudieron cargar los pedidos activos.'))
  await passTimeUntil(page, page.getByText('No se pudo cargar el historial de ventas.'))
  // An offer to open the box would claim that it is closed, and a sum of zero would claim that
  // nothing was sold. Neither is known.
  await expect(button(page, 'Abrir caja')).toBeHidden()
  await expect(page.getByText('$0,00')).toBeHidden()
})

test('staff who may only see reports can change neither cash box nor invoices', async ({
  page,
  backend,
}) => {
  // Replaces the whole set of permissions before the desk opens, which leaves the right to look
  // but not to change.
  backend.world.staff.find(({ id }) => id === 'staff-sofia')!.permissions = [
    'store.dashboard.access',
    'store.reports.view',
  ]
  await openDesk(page, 'sofia')
  await expect(page.getByText('Solo lectura de caja')).toBeVisible()
  await expect(button(page, 'Cerrar caja')).toBeDisabled()
  await expect(button(page, 'Opciones de la factura')).toHaveCount(0)
})

test('an edit keeps a payment made meanwhile, and shows in the log', async ({ page, backend }) => {
  await openDesk(page)
  const order = orderThatIs(backend, 'pending')
  await pickInvoiceTool(page, order, 'Log')
  await expect(page.getByText('Sin movimientos.')).toBeVisible()
  await page.keyboard.press('Escape')

  await pickInvoiceTool(page, order, 'Editar')
  // Typed key by key, so unfinished amounts such as '1.' have to survive on the way. The full text
  // means 1250.5.
  await page.getByLabel('Pago: bs_pos').pressSequentially('1.250,5')
  order.payment_method.fires = 210
  // This order is placed just to send news, which makes the desk read the list and find the
  // payment.
  orderBread(backend)
  // The open form has to take in the new payment before saving, or it would write the old state
  // over it.
  await expect(page.getByLabel('Pago: fires')).toHaveValue('210')
  await button(page, 'Guardar').click()
  await expect(page.getByText('Factura actualizada')).toBeVisible()
  // Holds the typed amount, the payment made meanwhile and the source, which the form had no
  // reason to touch.
  expect(order.payment_method).toMatchObject({ source: 'pos_qr', bs_pos: 1250.5, fires: 210 })

  await pickInvoiceTool(page, order, 'Log')
  await expect(page.getByRole('dialog').getByRole('listitem')).toContainText(
    /Edición.*Por: Luis Gil/,
  )
})

test('an edit keeps a payment that completed the order, even if no list on screen shows it', async ({
  page,
  backend,
}) => {
  // With this filter the history shows cancelled orders alone, so a completed order appears in
  // neither list.
  await openDesk(page, 'luis', '&orders.status=cancelled')
  const order = orderThatIs(backend, 'pending')
  await pickInvoiceTool(page, order, 'Editar')
  await page.getByLabel('Mesa', { exact: true }).fill('Terraza')
  order.payment_method.fires = 210
  order.status = 'completed'
  orderBread(backend)
  // The value can't come from a list on screen, so the form has to learn about its order in
  // another way.
  await expect(page.getByLabel('Pago: fires')).toHaveValue('210')
  await button(page, 'Guardar').click()
  await expect(page.getByText('Factura actualizada')).toBeVisible()
  expect(order).toMatchObject({
    payment_method: { fires: 210 },
    invoice: { table_number: 'Terraza' },
  })
})

test('a void needs a reason, and a lost answer issues one credit note', async ({
  page,
  backend,
}) => {
  const order = orderThatIs(backend, 'ready')
  // Both fields describe the same 900. The amount to return is 900,00 and not the sum of 1.800,00.
  order.payment_method = { source: 'storefront', bs: 900, bs_transfer: 900 }
  await openDesk(page)
  const call = `POST /api/store/order/${order.id}/credit-note`
  await pickInvoiceTool(page, order, 'Anular')
  await expect(page.getByText(/^Devuelve Bs 900,00 a /)).toBeVisible()
  // Blanks alone don't count as a reason, and nothing may be sent for them.
  await page.getByLabel('Motivo (obligatorio)').fill('  ')
  await button(page, 'Emitir NC').click()
  await expect(page.getByText('Debes indicar un motivo')).toBeVisible()

  // Set after the refused attempt, so that it meets the real one: the note is issued and its
  // answer gets lost.
  backend.failNext({ call, losesAnswer: true })
  await page.getByLabel('Motivo (obligatorio)').fill(' Cobro doble ')
  await button(page, 'Emitir NC').click()
  await expect(page.getByText('Nota de crédito emitida')).toBeVisible()
  await expect(page.getByText('3 en proceso')).toBeVisible()
  // A single call, with the blanks around the reason removed. A repeat after the lost answer could
  // have issued a second note.
  expect(backend.calls(call).map(({ body }) => body)).toEqual([
    { reason: 'Cobro doble', refund_mode: 'cash_adjustment' },
  ])
})
