/*
 * Follows invoices at the store's till: they are voided, corrected, handed over, printed and
 * looked up, and the closings of the cash box are read. Many tests place an order straight in the
 * backend, open it through one of the till's lists and then compare the page with the backend's
 * orders and balances. The person at the till is signed in before each test. A correction loads
 * the invoice into the cart and makes a new invoice when it is paid, so what was paid already, the
 * discount and the old invoice's own buttons have to take that into account.
 */
import type { Page } from '@playwright/test'
import { breakdownOf } from '../backend/pos/cash.ts'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { announce } from '../backend/store/announce.ts'
import { accountOf } from '../backend/store/storeMoney.ts'
import { formatInvoiceNumber } from '../src/core/format.ts'
import { button, expect, signInAs, test } from './app.ts'
import { orderBread } from './orders.ts'

const TILL = '/store/la-espiga/pos'
const CLOSINGS = '/store/la-espiga/dashboard/batch-close'

test.use({ viewport: { width: 1280, height: 900 } })
// Runs before the body of each test with the same page, so the tests can go straight to the till.
test.beforeEach(({ page }) => signInAs(page, 'luis'))

/**
 * A text may be on the page more than once, and Playwright refuses to check several matches at a
 * time. Callers have to await the result, or the check may come too late.
 */
const said = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).first()).toBeVisible()
/**
 * Looks in the product list alone, as the cart can show the same name.
 */
const product = (page: Page, name: string) =>
  page.getByRole('list', { name: 'Productos' }).getByRole('button', { name })

/**
 * The list's name goes into a pattern as it is, so it must not hold characters that mean something
 * there. Both patterns match the beginning, as the buttons have more text after it. The total
 * shows that the invoice has loaded.
 */
async function openInvoice(
  page: Page,
  list: string,
  { invoice_number }: { invoice_number: number },
) {
  await button(page, new RegExp(`^${list}`)).click()
  await button(page, new RegExp(`^${formatInvoiceNumber(invoice_number)}`)).click()
  await said(page, 'Total (USD)')
}

/**
 * Takes the figures as they are now, so that two calls can be compared. The stock is listed in the
 * order of the products, and so a change to any of them shows.
 */
function holdings(backend: Backend) {
  const { balance, owedToPlatform } = accountOf(backend.world, STORES.espiga.id)
  return {
    balance,
    owedToPlatform,
    fires: backend.world.users.find(({ id }) => id === PEOPLE.maria.id)!.fires_balance,
    stock: backend.storeOf(STORES.espiga.id).products.map(({ stock }) => stock),
  }
}

test('a void gives back stock and Fires once, even if its answer gets lost', async ({
  page,
  backend,
}) => {
  const before = holdings(backend)
  const order = orderBread(backend, { fires: 100 })
  // Makes sure that the order has taken something. Otherwise the comparison at the end would prove
  // nothing.
  expect(holdings(backend).stock).not.toEqual(before.stock)
  const voiding = `POST /api/store/order/${order.id}/credit-note`
  await page.goto(TILL)
  await openInvoice(page, 'Pedidos activos', order)
  await button(page, 'Anular').click()
  // Backing out must send nothing, which the single call counted below confirms.
  await button(page, 'Cancelar').click()
  await button(page, 'Anular').click()
  // The backend voids the invoice but the page does not hear of it. It has to find that out
  // without sending the call again.
  backend.failNext({ call: voiding, losesAnswer: true })
  // Enter confirms with the reason that the field already holds.
  await page.getByLabel('Razón de la anulación:').press('Enter')
  await said(page, 'Factura anulada correctamente (Nota de crédito emitida)')
  expect(backend.calls(voiding).map(({ body }) => body)).toEqual([
    { reason: 'Anulación desde POS', refund_mode: 'cash_adjustment' },
  ])
  expect(holdings(backend)).toEqual(before)

  // A voided invoice is no longer active, so it is looked up among the recent ones. It must offer
  // neither a second void nor a correction.
  await openInvoice(page, 'Ver facturas recientes', order)
  await expect(button(page, /^(Anular|Modificar)$/)).toHaveCount(0)
})

test('an order that is cancelled twice and then voided is given back once', async ({
  page,
  backend,
}) => {
  const before = holdings(backend)
  const { id } = orderBread(backend, { fires: 100 })
  await page.goto(TILL)
  // The token is read from the page's storage, so a page of the store has to be open by now.
  const headers = { authorization: `Bearer ${await page.evaluate(() => localStorage.token)}` }
  const data = { status: 'cancelled', reason: 'Error' }
  // These calls go straight to the API. The first one gives everything back, and the repeats have
  // to succeed without giving anything back again, which is why the holdings are compared after
  // each step.
  for (const step of ['status', 'status', 'credit-note']) {
    await expect(
      await page.request.post(`/api/store/order/${id}/${step}`, { headers, data }),
    ).toBeOK()
    expect(holdings(backend)).toEqual(before)
  }
})

test('an invoice replaces the cart only if the cashier agrees', async ({ page, backend }) => {
  const order = orderBread(backend)
  await page.goto(TILL)
  await product(page, 'Malta').click()
  await openInvoice(page, 'Ver facturas recientes', order)
  // The first press is agreed to once and then refused, so the cart stays. The second is agreed to
  // both times.
  const answers = [true, false, true, true]
  page.on('dialog', (question) => void (answers.shift() ? question.accept() : question.dismiss()))
  // The open invoice can hide the cart from the accessibility tree, so hidden lists have to be
  // included.
  const cart = page.getByRole('list', { name: 'Carrito', includeHidden: true })
  await button(page, 'Modificar').click()
  await expect(cart).toContainText('Malta')
  await button(page, 'Modificar').click()
  await said(page, 'Productos cargados al carrito para modificar')
  await expect(cart).toContainText('Pan de jamón')
  await expect(cart).not.toContainText('Malta')
  // The replaced cart can be brought back: it is stored nowhere else.
  await button(page, 'Recuperar facturas').click()
  // The cart was put aside without a name, and is listed like that.
  await page.getByRole('dialog').getByRole('button', { name: 'Sin nombre' }).click()
  await expect(cart).toContainText('Malta')
})

test("an invoice can't be corrected before its driver has handed over the cash", async ({
  page,
  backend,
}) => {
  const order = orderBread(backend)
  order.type = 'delivery'
  // The buyer has confirmed the delivery.
  order.status = 'completed'
  order.transport_status = 'delivered_pending'
  page.on('dialog', (question) => question.accept())
  await page.goto(TILL)
  await openInvoice(page, 'Ver facturas recientes', order)
  await button(page, 'Modificar').click()
  await said(page, /^Su transportista cobró \$12,00/)
  // The driver has handed over the $12,00, so the invoice counts as paid and the trip as finished.
  // The reload makes the page read the order again.
  order.payment_status = 'paid'
  order.transport_status = 'completed'
  await page.reload()
  await openInvoice(page, 'Ver facturas recientes', order)
  await button(page, 'Modificar').click()
  await said(page, 'Productos cargados al carrito para modificar')
})

test("the last sale's change disappears when its invoice is corrected", async ({ page }) => {
  page.on('dialog', (question) => question.accept())
  await page.goto(TILL)
  await product(page, 'Malta').click()
  await button(page, 'Pagar').click()
  // Pays 10 for a drink of 1,10, so that there is change to show.
  await page.getByRole('textbox', { name: 'USD (efectivo)', exact: true }).fill('10')
  await button(page, 'Confirmar Pago').click()
  const change = page.getByText(/^Cambio Bs/).first()
  await expect(change).toBeVisible()
  // Another table does not show it, and it is still there on the way back.
  await button(page, /^Mesa 3:/).click()
  await expect(change).toHaveCount(0)
  await button(page, /^Mesa 1:/).click()
  await expect(change).toBeVisible()
  await button(page, /^Factura #/).click()
  await button(page, 'Modificar').click()
  await expect(page.getByRole('list', { name: 'Carrito' })).toContainText('Malta')
  // The amount belongs to a sale that is now being replaced, so it would mislead the cashier.
  await expect(change).toHaveCount(0)
  // The corrected invoice counts what its buyer has paid already.
  await button(page, 'Pagar').click()
  // Of the 10 only 1,10 counts as paid, because the rest was given back as change.
  await said(page, /ya tiene pagados \$1,10/)
  await page.getByRole('textbox', { name: 'USD (efectivo)', exact: true }).fill('10')
  await button(page, 'Confirmar Pago').click()
  // Opens the invoice that was corrected, which now has to name the one that took its place.
  await button(page, 'Ver').click()
  await said(page, /^Ya se facturó la #\d+, que corrige esta/)
})

test('a part payment that arrives during a correction is counted, and the rest can stay open', async ({
  page,
  backend,
}) => {
  const order = orderBread(backend)
  order.status = 'confirmed'
  page.on('dialog', (question) => question.accept())
  await page.goto(TILL)
  await openInvoice(page, 'Pedidos activos', order)
  await button(page, 'Modificar').click()
  await said(page, 'Productos cargados al carrito para modificar')
  // The money arrives when the cart is already loaded, so the till has to look at the order again
  // before it asks for payment.
  order.payment_method = { source: 'storefront', cash_usdt: 5 }
  await button(page, 'Pagar').click()
  await said(page, /ya tiene pagados \$5,00/)
  // Nothing is typed here: 12 less the 5 already paid leaves 7, and the sale may be saved with
  // that still owed.
  await button(page, 'Confirmar Pago').click()
  await said(page, 'Venta registrada. Quedan por pagar $7,00')
  // New orders are added at the end. This one takes over the payment of the old one and stays
  // unpaid.
  expect(backend.world.orders.at(-1)).toMatchObject({
    payment_status: 'unpaid',
    payment_method: { source: 'storefront', cash_usdt: 5 },
  })
})

test('a web order can be paid and handed over at the counter, but only with the cash box open', async ({
  page,
  backend,
}) => {
  const order = orderBread(backend)
  order.status = 'preparing'
  const { cashSessions } = backend.world
  // Taking the open session out of the list closes the cash box. It is kept, so that it can be put
  // back further down.
  const shift = cashSessions.shift()!
  await page.goto(TILL)
  await openInvoice(page, 'Pedidos activos', order)
  await said(page, 'Cobra $12,00 al entregar')
  // An order that is still being prepared can't be handed over yet.
  await expect(button(page, 'Entregado')).toHaveCount(0)
  order.status = 'ready'
  // Tells the open page about the new status, so that the button appears without a reload.
  announce(backend, 'store:order-updated', order)
  await button(page, 'Entregado').click()
  await said(page, 'Caja cerrada. Debes abrir la caja para realizar ventas.')
  // The refusal must come before anything is booked.
  expect(order.payment_status).toBe('unpaid')

  cashSessions.unshift(shift)
  await page.keyboard.press('Escape')
  // The rest runs at the size of a phone, where the button has to work too.
  await page.setViewportSize({ width: 390, height: 844 })
  await button(page, 'Entregado').click()
  await said(page, 'Pedido completado')
  await expect(page.getByText('Cobra $12,00 al entregar')).toHaveCount(0)
  expect(order).toMatchObject({ status: 'completed', payment_status: 'paid' })
  // The money has to be booked as dollars in cash, since it goes into the cash box.
  expect(breakdownOf([order])).toEqual({ cash_usdt: 12 })
})

test('a web order that was corrected and paid is not paid again when it is handed over', async ({
  page,
  backend,
}) => {
  const order = orderBread(backend)
  order.status = 'ready'
  // Keeps the text of the questions. The first, about the correction, is agreed to, and the later
  // ones are refused.
  const questions: string[] = []
  page.on('dialog', (question) => {
    questions.push(question.message())
    void (questions.length === 1 ? question.accept() : question.dismiss())
  })
  await page.goto(TILL)
  await openInvoice(page, 'Pedidos activos', order)
  // Corrects the order with one more loaf, pays the new invoice, opens the old one again and tries
  // to hand it over.
  for (const step of [
    'Modificar',
    'Más: Pan de jamón',
    'Pagar',
    'Insertar monto total en USD (efectivo)',
    'Confirmar Pago',
    'Ver',
    'Entregado',
  ]) {
    await button(page, step).click()
  }
  // The kitchen and the order desk ask the same question.
  await page.goto('/store/la-espiga/kitchen')
  await page
    .getByRole('article')
    .filter({ hasText: `#${order.invoice_number}` })
    .filter({ hasText: /Ya se facturó la #\d+, que corrige esta/ })
    .getByRole('button', { name: 'Entregado' })
    .click()
  await page.goto('/store/la-espiga/dashboard?tab=orders')
  await page
    .getByRole('row')
    .filter({ hasText: /Ya se facturó la/ })
    .getByRole('button', { name: 'Completar' })
    .click()
  const asked = /^Ya se facturó la #\d+, que corrige esta\..*¿Cobrar también esta\?$/
  // The first question was about the correction. The other three come from the till, the kitchen
  // and the order desk, and since they were refused the old order must be neither completed nor
  // paid.
  expect(questions.slice(1)).toEqual(Array(3).fill(expect.stringMatching(asked)))
  expect(order).toMatchObject({ status: 'ready', payment_status: 'unpaid' })
  // The new invoice must not have the till's table, or the kitchen serves the order there.
  expect(backend.world.orders.at(-1)!.invoice.table_number).toBe('')
  // The buyer reads that only the new invoice has to be paid.
  await page.goto(`/store/la-espiga/invoice/${order.invoice_number}`)
  await expect(page.getByText(/^Solo se paga la factura #\d+, que corrige esta\.$/)).toBeVisible()
  await expect(page.getByText(/^Por pagar/)).toHaveCount(0)
  // The voided invoice links to the new one, as older messages still lead here.
  order.status = 'void'
  await page.reload()
  await page
    .getByText(/^Ahora es la/)
    .getByRole('link')
    .click()
  // The link has led to the new invoice, which is not voided.
  await expect(page.getByText('Factura anulada')).toBeHidden()
})

test('a buyer can pay in cash and take the order before anybody has accepted it', async ({
  page,
  backend,
}) => {
  // Set before the till opens. The order keeps the status it was placed with, so nobody at the
  // store has accepted it when it is handed over.
  backend.storeOf(STORES.espiga.id).store_type = 'minorista'
  const order = orderBread(backend)
  await page.goto(TILL)
  await openInvoice(page, 'Pedidos activos', order)
  await button(page, 'Entregado').click()
  await said(page, 'Pedido completado')
  expect(order).toMatchObject({ status: 'completed', payment_status: 'paid' })
})

test('a discount that the web shop gave is given only once when the order is corrected', async ({
  page,
  backend,
}) => {
  const { storeCustomers } = backend.world
  const client = storeCustomers.find(({ user_id }) => user_id === PEOPLE.maria.id)!
  // Has to be set before the order is placed, or the web shop would charge the full price.
  client.discount_override_percentage = 10
  const order = orderBread(backend)
  page.on('dialog', (question) => question.accept())
  await page.goto(TILL)
  await openInvoice(page, 'Pedidos activos', order)
  await button(page, 'Modificar').click()
  await said(page, 'Seleccionado: María Pérez')
  // 12 less 10 % is 10,80. Taking the discount off a second time would give 9,72.
  await said(page, /≈ 10,80 USD/)
})

test('the last sale prints as a ticket', async ({ page }) => {
  await page.goto(TILL)
  // Replaced after the till has loaded, which is enough because the test does not load another
  // page. The title is noted while printing, as it becomes the suggested file name.
  await page.evaluate(() => {
    window.print = () => void (document.body.dataset.printedAs = document.title)
  })
  await product(page, 'Malta').click()
  for (const step of [
    'Pagar',
    'Insertar monto total en USD (efectivo)',
    'Confirmar Pago',
    /^Factura #/,
    'Imprimir / PDF',
  ]) {
    await button(page, step).click()
  }
  await expect(page.locator('body')).toHaveAttribute('data-printed-as', /Espiga - Factura \d{7}$/)
  await expect(page.locator('[data-printed]')).toContainText(/Factura #.*Malta.*Total \(Bs\)/)
})

test("unpaid QR sales are listed apart, with their link, and at first only today's invoices are read", async ({
  page,
  backend,
}) => {
  await page.goto(TILL)
  await button(page, 'Ver facturas recientes').click()
  await expect(page.getByRole('list', { name: 'Pendientes de pago QR' })).toContainText('210 Fires')
  await page.getByText('Ver solo hoy').click()
  // Lists the names of the parameters of each call. The first has a range of dates for today, and
  // the second, sent once the box is cleared, has none.
  const asked = () =>
    backend
      .calls(`GET /api/store/order/${STORES.espiga.id}/orders/history`)
      .map(({ query }) => Object.keys(query).join())
  // The second call may still be under way after the click, so the list is asked for repeatedly.
  await expect.poll(asked).toEqual(['limit,offset,from,to', 'limit,offset'])
  await button(page, 'Ver').click()
  await said(page, /Link de pago: .*\/store\/la-espiga\/qr\/qr-espiga/)
})

test('an old invoice can still be found and opened', async ({ page }) => {
  await page.goto(TILL)
  await button(page, 'Ver facturas recientes').click()
  await page.getByText('Ver solo hoy').click()
  const row = page.getByRole('table', { name: 'Facturas recientes' }).getByRole('row')
  const earlier = button(page, 'Ver anteriores')
  // count() does not wait, so the button has to be there before the rows are counted.
  await expect(earlier).toBeVisible()
  const atFirst = await row.count()
  await earlier.click()
  await expect.poll(() => row.count()).toBeGreaterThan(atFirst)
  // The number may be typed with its leading zeros, just as it is printed.
  await page.getByLabel('Una anterior, por su número').fill('0000100')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('heading', { name: /Factura #0000100$/ })).toBeVisible()
  await expect(button(page, 'Anular')).toBeVisible()
  await expect(button(page, 'Modificar')).toBeVisible()
})

test('a quote is summed, saved under its total, and emptied when it closes', async ({ page }) => {
  await page.goto(TILL)
  await button(page, 'Cotización').click()
  await page.getByLabel('Buscar producto para cotizar...').fill('malta')
  // The search ignores case and leaves a single product.
  await expect(button(page, 'Agregar a cotización')).toHaveCount(1)
  await button(page, 'Agregar a cotización').click()
  // One less than 1 takes the product out, and an empty quote can't be printed.
  await button(page, 'Menos: Malta').click()
  await expect(button(page, 'Imprimir / PDF')).toBeDisabled()
  // Three presses add three drinks at 1,10, which makes 3,30.
  await button(page, 'Agregar a cotización').click({ clickCount: 3 })
  await said(page, '(3,30 USD)')
  // The printed quote names the store and the rate.
  await expect(page.getByText(/^Panadería La Espiga.* • Tasa: Bs 245,10.*3 ×Malta/)).toBeAttached()
  // Starts to listen before the click, as the download could otherwise begin unnoticed. The same
  // order is needed for the closings below.
  const saved = page.waitForEvent('download')
  await button(page, 'Imprimir / PDF').click()
  // The total of 3,30 goes into the name without its comma.
  expect((await saved).suggestedFilename()).toBe('cotizacion330.pdf')

  await button(page, 'Cerrar').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  // The quoted drinks must not end up in the till's cart, which is still empty.
  await expect(button(page, 'Pagar')).toBeDisabled()
  await button(page, 'Cotización').click()
  await said(page, 'No hay productos seleccionados.')
})

test('the closings list only closed cash boxes, each with its detail and its PDF', async ({
  page,
  backend,
}) => {
  await page.goto(CLOSINGS)
  const rows = page.getByRole('list', { name: 'Cierres registrados' }).getByRole('button')
  // One session is still open and must not be listed.
  await expect(rows).toHaveCount(backend.world.cashSessions.length - 1)
  await expect(button(page, 'Generar PDF')).toBeDisabled()
  await rows.first().click()
  await said(page, 'Desglose de pagos')
  const saved = page.waitForEvent('download')
  await button(page, 'Generar PDF').click()
  // The name ends with the id of the session, so that two closings do not share one.
  expect((await saved).suggestedFilename()).toMatch(/^cierre-lote-.* La Espiga-espiga-cash-1\.pdf$/)
  await button(page, 'Actualizar').click()
  await said(page, 'Actualizado')

  // An unknown id in the address gets a message instead of an empty page.
  await page.goto(`${CLOSINGS}/ninguno`)
  await said(page, 'No se encontró el cierre seleccionado.')
})
