/*
 * Drives the shop, the till, deliveries, rides, Fires and raffles in a browser against a back end
 * switched to its bare form, and checks that people still read the right amounts and are paid
 * once. A test signs people in through the `player` fixture, each with a page of their own, and
 * acts through what those pages show. The same `backend` object is open to the test, so it can
 * prepare `backend.world` beforehand and read orders from it afterwards. Such reads are polled or
 * come after a visible result, because the back end answers in its own time.
 */
import { RAFFLE_CODES } from '../backend/raffles/seed.ts'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { placeOrder } from '../backend/store/placeOrder.ts'
import { formatInvoiceNumber } from '../src/core/format.ts'
import { button } from './app.ts'
import { expect, test } from './players.ts'
import { confirmButton, fillCart } from './shopping.ts'

// The back end without the additions in `backend/wanted.ts`, as the real one may be at first.
test.beforeEach(({ backend }) => {
  // The hook and the test that follows share one `backend`, so the flag is set before the first
  // page is opened.
  backend.isBare = true
})

const DESK = '/store/la-espiga/dashboard?tab=orders'
const BREAD = 'espiga-panjamon'

test('a web order for another day gives its change once', async ({ player, backend }) => {
  const { page } = await player('maria')
  await fillCart(page, backend, 'maria', [{ product: BREAD }])
  await page.goto('/store/la-espiga')
  await button(page, /Abrir carrito/).click()
  await button(page, 'PAGAR AHORA').click()
  await page.getByLabel('Método de pago').selectOption({ label: 'Efectivo (USD)' })
  await page.getByLabel('Monto en USD').fill('20')
  await page.getByText(/^Convertir el cambio/).click()
  await button(page, 'Pedir para otra fecha y hora').click()
  // The field takes year, month, day, while the pages show the day first: 2099-01-02 is read back
  // below as 02/01/2099.
  await page.getByLabel('Fecha y hora del pedido').fill('2099-01-02T10:00')
  await confirmButton(page).click()
  await expect(page.getByText('Orden creada exitosamente')).toBeVisible()

  const desk = (await player('luis', DESK)).page
  const row = desk.getByRole('row').filter({ hasText: 'María' }).first()
  await expect(row).toContainText('Para el 02/01/2099, 10:00')
  // With $12,00 for the bread, as the till test reads it, 20 dollars leave 8, which come back as
  // 800 Fires. So the whole 20 is collected and no cash is handed back.
  await expect(row).toContainText('Cobra $20,00 al entregarNo des cambio: recibe 800,00 🔥')
  await page.goto('/store/la-espiga/invoice/1')
  await expect(page.getByRole('main')).toContainText('Para el 02/01/2099, 10:00')
})

test('a sale that is corrected at the till shows what was paid for it', async ({
  player,
  backend,
}) => {
  const { page } = await player('luis')
  // The invoice may lack the payment, too.
  await page.route('**/api/store/order/*/invoice/*', async (route) => {
    // The real answer is fetched and passed on without the two payment fields, so the $12,00
    // expected further down cannot rest on them.
    const { order } = await (await route.fetch()).json()
    delete order.payment_status
    delete order.payment_method
    await route.fulfill({ json: { order } })
  })
  await page.setViewportSize({ width: 1280, height: 900 })
  await page.goto('/store/la-espiga/pos')
  const payment = page.getByRole('dialog')
  const ringUp = async (name: string) => {
    await page.getByRole('list', { name: 'Productos' }).getByRole('button', { name }).click()
    await button(page, 'Pagar').click()
  }
  // Waiting for the dialog to go matters: the order is read from the back end right after the
  // first payment, without polling.
  const pay = async () => {
    await button(page, 'Insertar monto total en USD (efectivo)').click()
    await button(page, 'Confirmar Pago').click()
    await expect(payment).toHaveCount(0)
  }
  // Uses `sold`, which is declared further down. Calling this before the first sale is paid would
  // throw, as the constant has no value until then.
  const openSale = async () => {
    await button(page, 'Ver facturas recientes').click()
    await button(page, new RegExp(`^${formatInvoiceNumber(sold.invoice_number)}`)).click()
  }
  await ringUp('Pan de jamón')
  await pay()
  const sold = backend.world.orders.at(-1)!
  await openSale()
  await button(page, 'Modificar').click()
  await ringUp('Malta')
  await expect(payment).toContainText('ya tiene pagados $12,00')
  await pay()
  await openSale()
  await button(page, 'Anular').click()
  await expect(payment).toContainText('Devuelve $12,00 a quien compró si no lo contaste en otra')
})

test('an order that is stored at its table keeps its options', async ({ player, backend }) => {
  const { page } = await player('luis')
  await page.setViewportSize({ width: 1280, height: 900 })
  await page.goto('/store/la-espiga/pos')
  const order = page.getByRole('list', { name: 'Carrito' })
  await page
    .getByRole('list', { name: 'Productos' })
    .getByRole('button', { name: 'Café marrón' })
    .click()
  await page.getByRole('dialog').getByText('Grande').click()
  await button(page, 'Agregar al carrito').click()
  // The order was begun at Mesa 1. Going to Mesa 3 puts it away and shows a cart without it, and
  // going back must bring it with its option.
  await button(page, /^Mesa 3:/).click()
  await button(page, 'Aceptar').click()
  await expect(order.getByText('Grande')).toBeHidden()
  await button(page, /^Mesa 1:/).click()
  await expect(order).toContainText('Grande')
  // The tabs kept by the back end lack the option, so what the cart shows cannot have come from
  // them.
  expect(JSON.stringify(backend.world.tableTabs)).not.toContain('Grande')
})

test('a driver is told that there is cash to collect, and the store counts it', async ({
  player,
  backend,
}) => {
  // Empties the array in place, so that whoever else holds it also sees no seeded rides.
  backend.world.rides.length = 0
  const order = placeOrder(backend, {
    storeId: STORES.espiga.id,
    items: [{ product_id: BREAD, quantity: 1, modifiers: [], doc_forms: [], cv_builder_id: null }],
    payment: { source: 'storefront', cash_usdt: 20 },
    type: 'delivery',
    place: { address: 'Av. Luis Roche, Altamira' },
    customer: backend.world.users.find(({ id }) => id === PEOPLE.maria.id),
  })
  const desk = (await player('luis', DESK)).page
  const row = desk.getByRole('row').filter({ hasText: 'María' }).first()
  await button(row, 'Aceptar').click()
  // Cash of 20 less 6,15 of change means that the order comes to $13,85. The driver is not told
  // this sum below, just to ask for it in the store.
  await expect(row).toContainText('Cobra $20,00 al entregar y da $6,15 de cambio')

  const { page } = await player('carlos', '/transport')
  const trip = page.getByRole('main').getByRole('listitem').filter({ hasText: 'Espiga' }).first()
  await button(trip, 'Aceptar Pedido').click()
  await expect(trip).toContainText('Pregunta en la tienda qué debes cobrar al entregar')
  await button(trip, 'Llegué a la tienda').click()
  for (const step of ['Recoger pedido (Foto)', 'Entregado (Foto)']) {
    // The wait starts before the click and is awaited after it; otherwise the file chooser could
    // open before anyone listens.
    const camera = page.waitForEvent('filechooser')
    await button(page.getByRole('dialog'), step).click()
    await (await camera).setFiles('backend/uploads/panjamon.webp')
  }
  await button(row, 'Verificar Entrega 🔥').click()
  // `order` is the object that the back end itself changes, so polling it shows the new status
  // without another lookup.
  await expect.poll(() => order).toMatchObject({ status: 'completed', payment_status: 'paid' })
})

test('Fires bought by bank transfer arrive once staff has found the money', async ({ player }) => {
  const { page, balance } = await player('maria', '/profile?open=buy')
  await page.getByLabel('Cantidad de Fuegos a Solicitar').fill('250')
  await page.getByLabel('Referencia Bancaria').fill('004512')
  await button(page, 'Enviar Solicitud').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  const staff = (await player('admin', '/admin/fire-requests')).page
  await button(staff, 'Aprobar a maria').click()
  await button(staff, 'Confirmar Aprobación').click()
  // The 250 Fires come on top of the 500 that maria starts with.
  await expect.poll(() => balance('fires')).toBe(750)
})

test('a ride is accepted, completed and paid', async ({ player }) => {
  const carlos = await player('carlos', '/transport')
  const ride = carlos.page.getByRole('listitem').filter({ hasText: 'Valeria' })
  await button(ride, 'Aceptar').click()
  const trip = carlos.page.getByRole('dialog')
  await button(trip, 'Aceptar').click()
  await button(trip, 'Confirmar Llegada').click()
  const { page } = await player('valeria', '/games')
  await button(page, 'Solicitud de transporte activa').click()
  await button(page, 'Confirmo que llegó').click()
  // The whole history is compared, so a payment listed twice would not match.
  await expect.poll(carlos.history).toEqual([['transfer_in', 315]])
})

test('raffle numbers are paid once', async ({ player }) => {
  const { page, balance } = await player('maria', `/raffles/${RAFFLE_CODES.pot}`)
  const cell = (idx: number) => page.locator(`[data-idx="${idx}"]`)
  for (const idx of [3, 5]) await cell(idx).click()
  await button(page, 'Comprar').click()
  await button(page, 'Confirmar Compra').click()
  // The balance is read once, without polling, so the purchase must show first. Two numbers take
  // 100 of 500 Fires; paying twice would leave less than 400.
  await expect(cell(5)).toHaveAccessibleName('5, tuyo')
  expect(balance('fires')).toBe(400)
})
