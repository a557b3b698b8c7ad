/*
 * Drives a store's till in a browser against a back end whose state the tests read and change. A
 * typical test calls `openTill`, rings up products, pays, and compares the page with `sales` and
 * `owedAt`, which look into `backend.world`. Direct changes to that world stand for other devices,
 * and `backend.failNext` has to come before the step whose request it disturbs. Unless a test
 * changes them, a dollar is 245,1 Bs or 100 Fires, and table 2 starts with two Golfeado at $1,20
 * and a juice at $1,75, together $4,15.
 */
import type { Locator, Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PASSWORD, PEOPLE, type PersonName, STORES } from '../backend/server/people.ts'
import { deliveryPricingOf } from '../backend/store/delivery.ts'
import { scanCode } from '../scripts/scanCode.ts'
import { formatInvoiceNumber } from '../src/core/format.ts'
import { button, expect, passTimeUntil, putAway, signInAs, test } from './app.ts'
import { orderBread } from './orders.ts'
import { openSwitcher, signIn, signOut } from './signInSteps.ts'

/**
 * Method and path, in the form that `failNext` and `backend.calls` take. One test cuts off the
 * first five characters to get the bare path for a request of its own.
 */
const CREATE = 'POST /api/store/order/create'
const STORE = `/api/store/${STORES.espiga.id}`
const SOLD = 'Pago procesado con éxito'

test.use({ viewport: { width: 1280, height: 800 } })

/**
 * Returns once the cash box's state is on screen, whether open or closed. Keys pressed earlier
 * could reach a till that is still loading.
 */
async function openTill(page: Page, person: PersonName = 'sofia', slug = 'la-espiga') {
  await signInAs(page, person)
  await page.goto(`/store/${slug}/pos`)
  await page.getByText(/^Caja (abierta|cerrada)/).waitFor()
}

const field = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true })
/**
 * The name is looked for within the card's whole label, so the start of a product's name is
 * enough. An invoice line with the same name isn't matched, as the search stays inside the product
 * list.
 */
const card = (page: Page, name: string | RegExp) =>
  page.getByRole('list', { name: 'Productos' }).getByRole('button', { name })
/**
 * The colon ends the number. Without it, table 1 would also match tables 10, 11 and 12.
 */
const table = (page: Page, number: number) => button(page, new RegExp(`^Mesa ${number}:`))
const lines = (page: Page) => page.getByRole('list', { name: 'Carrito' }).getByRole('listitem')
/**
 * A message can be in the page more than once, and Playwright refuses to check a locator that
 * matches two elements. The first match is enough here.
 */
const said = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).first()).toBeVisible()

/**
 * Expects the payment dialog to be open already. Tests whose first confirmation was refused call
 * it alone to confirm the corrected total, while `pay` opens the dialog first.
 */
async function fillAndConfirm(page: Page) {
  await button(page, 'Insertar monto total en USD (efectivo)').click()
  await button(page, 'Confirmar Pago').click()
}
async function pay(page: Page) {
  await button(page, 'Pagar').click()
  await fillAndConfirm(page)
}

/**
 * The till's orders carry a request id. Those that `orderBread` places for web customers have
 * none, so they don't disturb the counts and positions that the tests check.
 */
const sales = ({ world }: Backend) =>
  world.orders.filter(({ client_request_id }) => client_request_id)
const tabOf = ({ world }: Backend, number: number) =>
  world.tableTabs.find(({ table_label }) => table_label === `Mesa ${number}`)!
/**
 * Gives undefined for a table without an account, and an empty list for one whose account was
 * settled. The two are different results for `toEqual([])`.
 */
const owedAt = (backend: Backend, number: number) =>
  tabOf(backend, number)?.cart_items.map(({ quantity, name }) => `${quantity} ${name}`)
/**
 * Acts as a second device. The line is added as a new one even if the table already has a Malta,
 * and the higher version marks the till's copy as outdated. The account's `total_usdt` stays as it
 * was.
 */
function addElsewhere(backend: Backend, number: number) {
  const tab = tabOf(backend, number)
  tab.cart_items.push({
    id: 'espiga-malta',
    name: 'Malta',
    price_usdt: 1.1,
    quantity: 1,
    modifiers: [],
  })
  tab.version++
}

test('three products with options are paid in two ways and printed by keyboard alone', async ({
  page,
  backend,
}) => {
  await openTill(page)
  const { keyboard } = page
  // Waits for the focus before and after the search, because keys go to whatever has it. `keys`
  // are pressed while the button that adds the product is focused, and must lead back to it for
  // the last Enter.
  const ringUp = async (search: string, ...keys: string[]) => {
    await expect(page.getByRole('searchbox')).toBeFocused()
    await keyboard.type(search)
    await keyboard.press('Enter')
    await expect(button(page, 'Agregar al carrito')).toBeFocused()
    for (const key of keys) await keyboard.press(key)
    await keyboard.press('Enter')
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
  // Three steps back from the button reach an option, Space chooses it, and three steps forward
  // return to the button.
  await ringUp('cafe', ...Array(3).fill('Shift+Tab'), 'Space', ...Array(3).fill('Tab'))
  await ringUp('cachito')
  await ringUp('criollo')
  await keyboard.press('F9')
  await expect(field(page, 'Efectivo Bs')).toBeFocused()
  await keyboard.type('500,50')
  await keyboard.press('F9')
  await said(page, 'Falta completar el pago')
  // The three Tabs reach the button that puts the rest on the card terminal. F9 is then pressed
  // twice, as by an impatient cashier, and still only one order may be sent.
  for (const key of ['Tab', 'Tab', 'Tab', 'Enter', 'F9', 'F9']) await keyboard.press(key)
  await said(page, SOLD)

  const { body } = backend.calls(CREATE)[0]!
  expect(backend.calls(CREATE)).toHaveLength(1)
  expect(body).toMatchObject({
    type: 'dine_in',
    table_number: 'Mesa 1',
    delivery_info: null,
    payment_method: {
      source: 'pos',
      bs_cash: '500.50',
      bs: '',
      fires: '',
      meta: { client_request_id: body.client_request_id },
    },
  })
  // The card pays what the cash leaves open: 8.3 * 245.1 = 2034.33, less 500.50, is 1533.83. One
  // decimal of precision allows for rounding.
  expect(Number(body.payment_method.bs_pos) + 500.5).toBeCloseTo(8.3 * body.currency_snapshot.bs, 1)
  expect(sales(backend)).toMatchObject([{ total_usdt: 8.3, payment_status: 'paid' }])
  await expect(lines(page)).toHaveCount(0)
  await expect(card(page, 'Cachito')).toContainText('Stock: 39')

  // A print dialog can't be examined from here, so `print` is replaced by a function that keeps
  // the page's text at the moment of printing in an attribute of the body.
  await page.evaluate(
    () =>
      void (window.print = () => void (document.body.dataset.printed = document.body.textContent)),
  )
  await expect(page.getByRole('searchbox')).toBeFocused()
  await keyboard.press('F8')
  await expect(button(page, 'Imprimir / PDF')).toBeEnabled()
  // Enter prints without a Tab before it, so the invoice has to open with the focus on its print
  // button.
  await keyboard.press('Enter')
  await expect(page.locator('body')).toHaveAttribute('data-printed', /Total USDT.*Cachito/)
})

test('a phone sells counted variants with one thumb, and refuses sold-out products', async ({
  page,
  backend,
}) => {
  const { products } = backend.storeOf(STORES.espiga.id)
  const loaf = products.find(({ name }) => name === 'Pan canilla')!
  loaf.stock = 0
  const beef = products
    .find(({ name }) => name === 'Empanada')!
    .modifiers!.find(({ name }) => name === 'Carne')!
  // The real stock is set aside and 0 put in its place, so that the till reads this option as sold
  // out.
  const { modifier_stock } = beef
  beef.modifier_stock = 0
  await page.setViewportSize({ width: 360, height: 680 })
  await openTill(page)
  // A cancelled order gives three loaves back after the till has read its products.
  loaf.stock = 3
  await card(page, 'Pan canilla').click()
  await said(page, 'Stock insuficiente para este producto')
  await expect(card(page, 'Pan canilla')).toContainText('Stock: 3')
  // The till still holds the 0 that it has read for this option. The refusal of the bread made it
  // read the products again, but that was before this line.
  beef.modifier_stock = modifier_stock
  await card(page, 'Empanada').click()
  await button(page, 'Agregar al carrito').click()
  await said(page, 'Selecciona al menos una variante')
  // Two of one variant and one of the other make the three articles of the total.
  await button(page, 'Más: Carne').click({ clickCount: 2 })
  await button(page, 'Más: Pabellón').click()
  // The second click of the pair must not add the three pieces again. The quantities 2 and 1 in
  // the sale below prove it.
  await button(page, 'Agregar al carrito').dblclick()
  await expect(button(page, 'Pagar')).toBeInViewport({ ratio: 1 })
  await said(page, 'Total • 3 artículos')
  await expect(button(page, 'Cerrar caja')).toBeHidden()
  await button(page, 'Expandir').click()
  await pay(page)
  await said(page, SOLD)
  await expect(button(page, 'Expandir')).toBeVisible()
  await expect(button(page, /^Factura #/)).toBeVisible()
  expect(sales(backend)).toMatchObject([
    { total_usdt: 3.5, items: [{ quantity: 2 }, { quantity: 1 }] },
  ])
})

test('a product with a stock below 0 can be rung up', async ({ page, backend }) => {
  const { products } = backend.storeOf(STORES.espiga.id)
  // A negative stock doesn't count as sold out, unlike the 0 in the test above.
  products.find(({ name }) => name === 'Pan canilla')!.stock = -1
  await openTill(page)
  await card(page, 'Pan canilla').click()
  await expect(lines(page)).toHaveCount(1)
})

test.describe('under a thumb', () => {
  test.use({ hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } })

  test('a press on the table\'s name does not press "Cerrar caja" below it', async ({
    page,
    backend,
  }) => {
    await openTill(page)
    await button(page, 'Expandir').tap()
    await expect(button(page, 'Cerrar caja')).toBeVisible()
    // The payment button stands right above the navigation, so that the order has room.
    const frame = (await page.getByRole('navigation', { name: 'Principal' }).boundingBox())!
    const payment = (await button(page, 'Pagar').boundingBox())!
    expect(frame.y - payment.y - payment.height).toBeLessThan(20)
    const name = (await page.getByText('Mesa 1', { exact: true }).boundingBox())!
    // Aims four pixels above the lower edge of the name. A touch has some width, so this is where
    // it could be taken for a press on the button underneath.
    await page.touchscreen.tap(name.x + name.width / 2, name.y + name.height - 4)
    await button(page, 'Colapsar').tap()
    await expect(button(page, 'Expandir')).toBeVisible()
    expect(backend.calls(`POST ${STORE}/cash/close`)).toHaveLength(0)
  })
})

test('a sale whose answer got lost is registered once, even after a reload at its table', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  // The order is registered, but the page gets neither this answer nor a later one until
  // `restoreNetwork`, so it can't find out what became of the sale.
  backend.failNext({ call: CREATE, losesAnswer: true, thenAwayFor: Infinity })
  await pay(page)
  await said(page, 'Aún no sabemos si se realizó')
  backend.restoreNetwork()
  await page.reload()
  await expect(lines(page)).toHaveCount(2)
  // Closing the cash box asks first: the sale's money is in the drawer, but not in the sum.
  page.once('dialog', (question) => void question.dismiss())
  await button(page, 'Cerrar caja').click()
  expect(backend.calls(`POST ${STORE}/cash/close`)).toHaveLength(0)
  // The same sale is sent again after the reload. It must be recognised as the one already
  // registered, so that one sale remains and the table's account is emptied.
  await button(page, 'Confirmar de nuevo').click()
  await said(page, SOLD)
  expect(sales(backend)).toHaveLength(1)
  await expect(lines(page)).toHaveCount(0)
  await expect.poll(() => owedAt(backend, 2)).toEqual([])
})

test('after an unanswered sale is confirmed from a new invoice, its guests owe nothing', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  // Here the network stays up and just one answer is lost. The cashier then leaves the sale,
  // starts a new invoice and comes back to the table, where both lines are still open.
  backend.failNext({ call: CREATE, losesAnswer: true })
  await button(page, 'Pagar').click()
  await field(page, 'USD (efectivo)').fill('20')
  await button(page, 'Confirmar Pago').click()
  await said(page, 'Aún no sabemos si se realizó')
  await button(page, 'Cancelar').click()
  await button(page, 'Nueva facturación').click()
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  // The name is typed after the sale was sent. Confirming again must still find the registered
  // sale, and clear the name along with the lines.
  await field(page, 'Nombre del cliente').fill('Ana')
  await button(page, 'Confirmar de nuevo').click()
  await said(page, SOLD)
  await expect(page.getByText(/^Cambio Bs/).first()).toBeVisible()
  await expect(field(page, 'Nombre del cliente')).toHaveValue('')
  await expect.poll(() => owedAt(backend, 2)).toEqual([])
})

// The first case starts a new invoice with the Quesillo. The second adds it to the same order,
// which then comes to 1.10 + 2.40 = 3.50. In both, 2.40 is left to collect once the first sale
// turns out to be paid.
for (const [who, isNew] of [
  ['the next customer', true],
  ['a product added to it', false],
] as const) {
  test(`an unanswered sale that turns out to be paid does not count for ${who}`, async ({
    page,
    backend,
  }) => {
    await openTill(page)
    await card(page, 'Malta').click()
    backend.failNext({ call: CREATE, losesAnswer: true })
    await pay(page)
    await said(page, 'Aún no sabemos si se realizó')
    await button(page, 'Cancelar').click()
    if (isNew) await button(page, 'Nueva facturación').click()
    await card(page, 'Quesillo').click()
    await pay(page)
    // The first confirmation only settles what became of the earlier sale. The dialog stays open
    // with the new amount, which is why the next step confirms without pressing "Pagar" again.
    await said(page, 'Era la venta anterior, de $1,10. Esta aún falta por cobrar.')
    await fillAndConfirm(page)
    await said(page, SOLD)
    expect(sales(backend).map(({ total_usdt }) => total_usdt)).toEqual([1.1, 2.4])
  })
}

/**
 * Each entry finishes a payment dialog that is already open in a way other than cash. The QR code
 * needs the switch for Fires first, while the mobile payment fills in the whole amount and
 * confirms.
 */
const OTHER_WAYS: [name: string, pay: (page: Page) => Promise<void>][] = [
  [
    'QR',
    async (page) => {
      await page.getByText('Permitir pagos con Fuegos').click()
      await button(page, 'Crear pago QR (Fires)').click()
    },
  ],
  [
    'Pago móvil',
    async (page) => {
      await button(page, /^Insertar monto total en Pago móvil/).click()
      await button(page, 'Confirmar Pago').click()
    },
  ],
]
for (const [name, payOtherwise] of OTHER_WAYS) {
  test(`a sale that may be registered as paid in cash can't be paid again by ${name}`, async ({
    page,
    backend,
  }) => {
    await openTill(page)
    await card(page, 'Pan de jamón').click()
    backend.failNext({ call: CREATE, losesAnswer: true })
    await pay(page)
    await said(page, 'Aún no sabemos si se realizó')
    // The cash is removed so that the second way alone would pay for the sale.
    await field(page, 'USD (efectivo)').fill('')
    await payOtherwise(page)
    await said(page, 'puede estar registrada ya, con el primer pago')
    // The refusal comes before anything is sent: the first attempt remains the only request. A
    // second one with another payment could contradict what is already registered.
    expect(backend.calls(CREATE)).toHaveLength(1)
  })
}

test('change that may have been given in Fires is not handed over in cash as well', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await page.getByRole('combobox', { name: /^Buscar cliente/ }).fill('maría')
  await page.getByRole('option', { name: /María Pérez/ }).click()
  await card(page, 'Malta').click()
  await button(page, 'Pagar').click()
  await field(page, 'USD (efectivo)').fill('20')
  const givesFires = page.getByText('Activar', { exact: true })
  // The customer has an account, so the change from the 20 dollars can be paid to it in Fires.
  // Pressing the same switch again below turns this off, and the change would be due in cash.
  await givesFires.click()
  backend.failNext({ call: CREATE, losesAnswer: true })
  await button(page, 'Confirmar Pago').click()
  await said(page, 'Aún no sabemos si se realizó')
  await givesFires.click()
  await button(page, 'Confirmar Pago').click()
  await said(page, 'puede estar registrada ya')
  // Sending the sale with the other kind of change could give it twice: in Fires by the first
  // request, and in notes from the drawer.
  expect(backend.calls(CREATE)).toHaveLength(1)
})

test('a product removed from an unanswered sale may be invoiced already, and the cashier is told', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await card(page, 'Malta').click()
  await card(page, 'Quesillo').click()
  backend.failNext({ call: CREATE, losesAnswer: true })
  await pay(page)
  await said(page, 'Aún no sabemos si se realizó')
  await button(page, 'Cancelar').click()
  // The first request contained both products, $3,50. Without the Malta just $2,40 is collected,
  // and the invoice that may exist already is not reduced by that, so $1,10 is missing.
  await button(page, 'Menos: Malta').click()
  await pay(page)
  await said(page, 'Faltan por cobrar $1,10')
})

test('a screen reader says what the till adds, asks for and gives back', async ({
  page,
  backend,
}) => {
  await openTill(page)
  const { keyboard } = page
  // Checks for presence and not for visibility, since an announcement for screen readers can be
  // hidden from the eye.
  const hears = (text: string) => expect(page.getByRole('status').getByText(text)).toBeAttached()
  const ringUp = async (search: string) => {
    await page.getByRole('searchbox').fill(search)
    await keyboard.press('Enter')
  }
  await ringUp('mal')
  await hears('1 Malta. Total Bs 269,61')
  await ringUp('mal')
  await hears('2 Malta. Total Bs 539,22')
  await ringUp('cachito')
  await expect(button(page, 'Agregar al carrito')).toBeFocused()
  // F9 must not open the payment on top of the options. After a single Escape no dialog may be
  // left.
  await keyboard.press('F9')
  await keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await table(page, 2).click()
  const question = page.getByRole('dialog', { name: 'Mesa 1' })
  await expect(question).toHaveAccessibleDescription(/Cancelar = descartar/)
  // Escape stays at table 1 with the order as it was: the payment that opens next is still for the
  // two Malta.
  await keyboard.press('Escape')
  await keyboard.press('F9')
  const payment = page.getByRole('dialog', { name: 'Procesar Pago' })
  await expect(payment).toHaveAccessibleDescription(/^Total a Pagar \$2,20 Bs 539,22/)
  await field(page, 'Efectivo Bs').fill('1000')
  await keyboard.press('F9')
  // 1000 - 539,22 = 460,78.
  await hears('Cambio Bs 460,78')
  expect(sales(backend)).toMatchObject([{ total_usdt: 2.2 }])

  orderBread(backend)
  await hears('Pedidos nuevos: 1')

  // When a line disappears with its button, the focus stays in the order.
  for (const name of ['mal', 'queso']) await ringUp(name)
  // Takes away the first line twice. The button that had the focus disappears with its line, and
  // without a new place for the focus a keyboard user would start again at the top of the page.
  for (const left of [1, 0]) {
    await button(page, /^Menos/)
      .first()
      .press('Enter')
    await expect(lines(page)).toHaveCount(left)
    await expect(page.getByRole('list', { name: 'Carrito' })).toBeFocused()
  }
  // The focus is in the order, not in the search field, and the letters still have to end up in
  // the search.
  await keyboard.type('zzz')
  await hears('No hay productos que mostrar')
})

test('one press too many on a line that disappears takes nothing off the next', async ({
  page,
}) => {
  await openTill(page)
  for (const name of ['Malta', 'Quesillo', 'Quesillo']) await card(page, name).click()
  // The first click removes the line. The other two hit whatever has moved up to the same place,
  // which is the button of the Quesillo, and its quantity has to stay at 2.
  await button(page, 'Menos: Malta').click({ clickCount: 3 })
  await expect(lines(page)).toHaveText([/Quesillo/])
  await expect(page.getByLabel('Cantidad: Quesillo')).toHaveValue('2')
})

test('a quantity that isn’t whole has to be corrected before anything is charged', async ({
  page,
  backend,
}) => {
  await openTill(page)
  for (const name of ['Malta', 'Quesillo']) await card(page, name).click()
  const malta = field(page, 'Cantidad: Malta')
  // One amount above 1 and one below. Neither may be rounded, and neither F9 nor the button opens
  // the payment while it stands there.
  for (const typed of ['1,5', '0,5']) {
    await malta.click()
    await page.keyboard.type(typed)
    await expect(malta).toHaveValue(typed)
    await page.keyboard.press('F9')
    await expect(malta).toHaveAccessibleDescription(/^Solo cantidades enteras.+opciones/)
    await button(page, 'Pagar').click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }
  // Sets the order with the "0,5" aside. The next customer's Malta has a field with the same name,
  // and must start at 1 instead of showing the text typed for the other one.
  await button(page, 'Factura adicional').click()
  await card(page, 'Malta').click()
  await expect(malta, 'the next customer’s').toHaveValue('1')
  await button(page, 'Nueva facturación').click()
  await button(page, 'Recuperar facturas').click()
  await button(page, 'Eliminar todas').click()
  const undone = page.getByRole('listitem').filter({ hasText: 'Facturas eliminadas' })
  // The notice leaves the navigation below it free, and stays on the next page.
  await page.getByRole('navigation', { name: 'Principal' }).getByText('Perfil').click()
  await expect(page).toHaveURL('/profile')
  await page.goBack()
  await expect(button(page, 'Recuperar facturas')).toBeDisabled()
  await button(undone, 'Deshacer').click()
  // Something has to be in the current order before the invoice is recovered. It is then set aside
  // in turn, which is why the button for recovering stays enabled afterwards.
  await card(page, 'Quesillo').click()
  await button(page, 'Recuperar facturas').click()
  await button(page, 'Sin nombre').click()
  // The text that was refused comes back too, and not a corrected number, so the cashier still
  // sees what has to be put right.
  await expect(malta).toHaveValue('0,5')
  await expect(button(page, 'Recuperar facturas'), "the next customer's").toBeEnabled()
  await malta.fill('3')
  await pay(page)
  await said(page, SOLD)
  expect(sales(backend)).toMatchObject([{ items: [{ quantity: 3 }, { quantity: 1 }] }])
})

test('an order cleared by mistake can be restored, and a table does not show another one’s change', async ({
  page,
}) => {
  await openTill(page)
  await card(page, 'Quesillo').click()
  await button(page, 'Nueva facturación').click()
  await button(page, 'Deshacer').click()
  await expect(lines(page)).toHaveText([/Quesillo/])
  await button(page, 'Nueva facturación').click()
  await card(page, 'Malta').click()
  // Once the next order has begun, the cleared one can't be brought back with this button, as it
  // would meet the new lines.
  await expect(button(page, 'Deshacer')).toHaveCount(0)
  await button(page, 'Pagar').click()
  await field(page, 'USD (efectivo)').fill('20')
  await button(page, 'Confirmar Pago').click()
  await expect(page.getByText(/^Cambio Bs/).first()).toBeVisible()
  await table(page, 3).click()
  await expect(page.getByText(/^Cambio Bs/)).toHaveCount(0)
})

test('another page, a reload, an expired session or a sign-out lose no order', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await table(page, 3).click()
  await card(page, 'Pan de jamón').click()
  await field(page, 'Nombre del cliente').fill('Ana')
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await page.goBack()
  await expect(lines(page)).toHaveText([/Pan de jamón/])
  await page.reload()
  await expect(lines(page)).toHaveText([/Pan de jamón/])
  await expect(table(page, 3)).toHaveAttribute('aria-pressed', 'true')

  await button(page, 'Pagar').click()
  await field(page, 'USD (efectivo)').fill('20')
  // The session ends with this very request, so the sale isn't registered. The password is asked
  // for on the spot, and the payment entered before is still there to be confirmed.
  backend.failNext({ call: CREATE, endsSessions: true })
  await button(page, 'Confirmar Pago').click()
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await page.keyboard.press('Enter')
  await button(page, 'Confirmar Pago').click()
  await said(page, SOLD)
  // The single sale shows that the attempt without a session left nothing behind. From 20 dollars
  // for 12 there are 8 back, and 8 * 245,1 = 1.960,80.
  expect(sales(backend)).toMatchObject([{ total_usdt: 12, payment_method: { cash_usdt: 20 } }])

  // The change stays on screen while the cashier counts it.
  const change = page.getByText(/^Cambio Bs 1\.960,80\$8,00$/)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(change).toBeVisible()
  // It also outlasts a dropped page, as the cashier may send it through the bank's application.
  await page.reload()
  await expect(change).toBeVisible()
  await card(page, 'Malta').click()
  await expect(change).toHaveCount(0)
  // The stored order belongs to the cashier, so it is still there for the same person after
  // signing out and in again.
  await signOut(page)
  await signIn(page, 'sofia')
  await expect(page).toHaveURL('/lobby')
  await page.goto('/store/la-espiga/pos')
  await expect(lines(page)).toHaveText([/Malta/])
})

test("an order for a table is there for the tablet's next user", async ({ page, backend }) => {
  // Without a listener Playwright dismisses the browser's own questions. With this one they are
  // accepted, which the tests below need wherever leaving the till asks first.
  page.on('dialog', (question) => question.accept())
  const goToProfile = () =>
    page.getByRole('navigation', { name: 'Principal' }).getByText('Perfil').click()
  await openTill(page)
  await table(page, 3).click()
  await expect(table(page, 3)).toHaveAttribute('aria-pressed', 'true')
  await card(page, 'Malta').click()
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await openSwitcher(page)
  await button(page, 'Agregar cuenta').click()
  // Changing the account is enough to store the order on its table, even though the till is no
  // longer the open page.
  await expect.poll(() => owedAt(backend, 3)).toEqual(['1 Malta'])

  // Two steps back: from the sign-in page to the lobby, and from there to the till.
  await page.goBack()
  await page.goBack()
  await card(page, 'Malta').click()
  await goToProfile()
  await button(page, 'Cerrar Sesión').click()
  await expect(page).toHaveURL(/login/)
  // Read without polling, because the account has to be stored before the sign-out is complete.
  // Afterwards nobody would have the right to store it.
  expect(owedAt(backend, 3)).toEqual(['2 Malta'])

  await signIn(page, 'sofia')
  await expect(page).toHaveURL('/lobby')
  await page.goto('/store/la-espiga/pos')
  await table(page, 3).click()
  await expect(lines(page)).toHaveText([/Malta/])
  await card(page, 'Malta').click()
  // Storing fails this time. The sign-out then has to say where the order can be found, as the
  // table doesn't have it.
  backend.failNext({ call: `PUT ${STORE}/tables`, status: 503 })
  // The wait begins before the click that causes the alert. Begun afterwards, it could miss it.
  const told = page.waitForEvent('dialog', (one) => one.type() === 'alert')
  await goToProfile()
  await button(page, 'Cerrar Sesión').click()
  expect((await told).message()).toContain('«Recuperar facturas»')
})

/**
 * Leaves through the profile page, as a cashier would. The questions on the way are native
 * dialogs, so tests with an open order accept them beforehand.
 */
async function signOutAtTill(page: Page) {
  await page.getByRole('navigation', { name: 'Principal' }).getByText('Perfil').click()
  await button(page, 'Cerrar Sesión').click()
  await expect(page).toHaveURL(/login/)
}

/**
 * The address is checked first, because opening the till while the sign-in is still running could
 * interrupt it. A user may land in the lobby or directly at the till.
 */
async function takeOverTill(page: Page, next: 'luis' | 'sofia') {
  await signIn(page, next)
  await expect(page).toHaveURL(/lobby|pos/)
  await page.goto('/store/la-espiga/pos')
}

/**
 * For an order that was open when its cashier left. It must not simply appear on the colleague's
 * screen: it waits under "Recuperar facturas", as "Sin nombre" because no customer was entered.
 */
async function expectMaltaLeftTo(page: Page, next: 'luis') {
  await takeOverTill(page, next)
  await button(page, 'Recuperar facturas').click()
  await button(page, 'Sin nombre').click()
  await expect(lines(page)).toHaveText([/Malta/])
}

test('a table with an unanswered sale isn’t charged again by the next cashier', async ({
  page,
  backend,
}) => {
  page.on('dialog', (question) => question.accept())
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  backend.failNext({ call: CREATE, losesAnswer: true })
  await pay(page)
  await said(page, 'Aún no sabemos si se realizó')
  // Leaves the unanswered sale in favour of a new invoice, so that two things are pending at the
  // sign-out: the table's sale and a Malta that has nothing to do with it.
  await button(page, 'Cancelar').click()
  await button(page, 'Nueva facturación').click()
  await card(page, 'Malta').click()
  await signOutAtTill(page)
  // The table owes nothing, although the till was never told that its sale had succeeded. The next
  // cashier would otherwise see the two lines and charge them again.
  expect(owedAt(backend, 2)).toEqual([])
  expect(sales(backend)).toHaveLength(1)
  await expectMaltaLeftTo(page, 'luis')
})

test('a walk-in customer’s invoice is left to the next cashier, and not added to the last table', async ({
  page,
  backend,
}) => {
  // Remembered before the till opens, for comparison: the table's account must come out of the
  // sign-out exactly as it went in.
  const owed = owedAt(backend, 2)
  page.on('dialog', (question) => question.accept())
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  await button(page, 'Nueva facturación').click()
  await card(page, 'Malta').click()
  await signOutAtTill(page)
  expect(owedAt(backend, 2)).toEqual(owed)
  await expectMaltaLeftTo(page, 'luis')
})

test('in a store without tables an open order is left to the next cashier', async ({
  page,
  backend,
}) => {
  const espiga = backend.world.stores.find(({ slug }) => slug === 'la-espiga')!
  // The settings are copied before the change. The test can then set the number of tables again
  // further down without touching the original object.
  espiga.settings = { ...espiga.settings, tables_count: 0 }
  page.on('dialog', (question) => question.accept())
  await openTill(page)
  await card(page, 'Malta').click()
  await signOutAtTill(page)
  // Sofía comes back before anybody has taken the order.
  await takeOverTill(page, 'sofia')
  // The order's own cashier finds it open again, and not in the list of set-aside invoices, which
  // is empty.
  await expect(lines(page)).toHaveText([/Malta/])
  await expect(button(page, 'Recuperar facturas')).toBeDisabled()
  await signOutAtTill(page)
  await expectMaltaLeftTo(page, 'luis')

  // The store's owner adds the first tables, which show after the next read of the catalogue.
  espiga.settings.tables_count = 12
  // This payment makes the till read the catalogue again, and with it the new number of tables.
  await pay(page)
  await table(page, 12).click()
  await expect(table(page, 12)).toHaveAttribute('aria-pressed', 'true')
  await card(page, 'Malta').click()
  await signOutAtTill(page)
  expect(owedAt(backend, 12)).toEqual(['1 Malta'])
})

test('an order that is open when a session ends is left to the colleague who signs in next', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await table(page, 3).click()
  await card(page, 'Malta').click()
  // The order is neither paid nor put on its table: the request that ends the session is the
  // payment itself. What remains is the copy on this device.
  backend.failNext({ call: CREATE, endsSessions: true })
  await pay(page)
  await button(page, 'Salir y entrar de otra forma').click()
  await expect(page).toHaveURL(/login/)
  await expectMaltaLeftTo(page, 'luis')

  // This session ends on another page, and the order's own cashier comes back first.
  const endSession = async () => {
    await page.goto('/lobby')
    backend.failNext({ call: 'GET /api/roles/me', endsSessions: true })
    await page.reload()
    await expect(page).toHaveURL(/login/)
  }
  await endSession()
  await takeOverTill(page, 'luis')
  // Whoever had the order last gets it back directly. A colleague only gets a note that it is
  // waiting, which is the case checked next.
  await expect(lines(page)).toHaveText([/Malta/])
  await expect(button(page, 'Recuperar facturas')).toBeDisabled()
  await endSession()
  await takeOverTill(page, 'sofia')
  await said(page, 'Mesa 3: quedó un pedido en «Recuperar facturas»')
  // Sofía has left it there, so Luis goes on with it.
  await endSession()
  await takeOverTill(page, 'luis')
  await expect(lines(page)).toHaveText([/Malta/])
  await expect(button(page, 'Recuperar facturas')).toBeDisabled()
})

test('paid lines leave their table even if the page is reloaded before that was stored', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  // Fails the first attempt to take the paid lines off the table. The payment itself succeeds, so
  // the cashier must see the success and no error.
  backend.failNext({ call: `PUT ${STORE}/tables`, status: 503 })
  await pay(page)
  await expect.poll(() => backend.calls(`PUT ${STORE}/tables`)).toHaveLength(1)
  await said(page, SOLD)
  await expect(page.getByText(/^Error al/)).toHaveCount(0)
  await page.reload()
  // After the reload the page has to remember what was still to be removed, and try again. If it
  // forgot, the table would owe a paid account.
  await expect.poll(() => owedAt(backend, 2)).toEqual([])
  await expect(table(page, 2)).toContainText('Bs 0,00')
})

test('a product that costs nothing without an option is added only after a question', async ({
  page,
  backend,
}) => {
  const checkUp = backend
    .storeOf(STORES.espiga.id)
    .products.find(({ id }) => id === 'espiga-cachito')!
  checkUp.price_usdt = 0
  await openTill(page)
  await card(page, 'Cachito').click()
  // The question is answered with no, and the options stay open, so the same button can be pressed
  // a second time.
  page.once('dialog', (question) => void question.dismiss())
  await button(page, 'Agregar al carrito').click()
  await expect(lines(page)).toHaveCount(0)
  // Registered before the click, since the click can't finish until the question has been
  // answered.
  page.once('dialog', (question) => {
    expect(question.message()).toBe('Sin opción cuesta $0,00. ¿Agregarlo así?')
    void question.accept()
  })
  await button(page, 'Agregar al carrito').click()
  await expect(lines(page)).toHaveText(/Cachito.*\$0,00/)
})

test('an option uses up its linked product, and a product that was switched off is refused', async ({
  page,
  backend,
}) => {
  const product = (name: string) =>
    backend.storeOf(STORES.espiga.id).products.find((one) => one.name.startsWith(name))!
  const cheese = Object.assign(product('Queso'), { stock: 2, unit: 'kg' })
  // The option takes 150 g from a product that is counted in kilograms, so the units have to be
  // converted. The amount is a text here, and not a number.
  Object.assign(product('Café').modifiers![0]!, {
    linked_product_id: cheese.id,
    linked_product_qty: '150',
    linked_product_unit: 'g',
  })
  await openTill(page)
  await card(page, 'Café').click()
  await button(page, 'Agregar al carrito').click()
  await card(page, 'Queso').click()
  cheese.is_active = false
  await pay(page)
  await said(page, 'Ya no está disponible: Queso')
  cheese.is_active = true
  await button(page, 'Confirmar Pago').click()
  await said(page, SOLD)
  // 2 kg, less the 1 kg sold by itself, less 0.15 kg used by the option, leaves 0.85. The refused
  // attempt has taken nothing.
  expect(cheese.stock).toBe(0.85)
})

test('a cash box that was closed elsewhere can be opened during a sale, and closing it sums the shift, even if both answers get lost', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await card(page, 'Pan de jamón').click()
  // Closed in the back end alone, so the till still believes the cash box to be open when the
  // payment starts.
  Object.assign(backend.world.cashSessions[0]!, { status: 'closed' })
  await pay(page)
  await field(page, 'Monto inicio USD').fill('12,5')
  // The cash box is opened but the till isn't told. The form still has to close, instead of asking
  // the cashier to open it again.
  backend.failNext({ call: `POST ${STORE}/cash/open`, losesAnswer: true })
  await button(page, 'Confirmar apertura').click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  expect(backend.calls(`POST ${STORE}/cash/open`)[0]!.body).toEqual({
    opening_balance: { usdt: 12.5, bs: 0, fires: 0, tron: 0 },
  })
  await pay(page)
  await said(page, SOLD)
  // Closing also succeeds unheard, and the network stays away. Once it is back, the summary has to
  // appear without another press.
  backend.failNext({ call: `POST ${STORE}/cash/close`, losesAnswer: true, thenAwayFor: Infinity })
  // The next shift's first sale must not have this name.
  await field(page, 'Nombre del cliente').fill('Ana')
  await button(page, 'Cerrar caja').click()
  await said(page, 'No se pudo cerrar la caja')
  backend.restoreNetwork()
  // The shift consists of the one sale of 12 dollars. The opening amount of 12,50 is not part of
  // the sales.
  await expect(page.getByRole('region', { name: 'Ventas del turno' })).toContainText(
    'Total ventas (USD)12,00',
  )
  // The summary outlasts a click beside it and a dropped page, as its sums may be needed in another
  // application.
  await page.mouse.click(5, 300)
  await page.reload()
  await expect(page.getByRole('dialog')).toContainText('Efectivo (USD)12,00')
  await button(page, 'Cerrar resumen').click()
  await expect(field(page, 'Nombre del cliente')).toHaveValue('')
  // With the summary closed and nothing in the order, F9 has nothing to open.
  await page.keyboard.press('F9')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await button(page, 'Abrir caja').first().click()
  await expect(field(page, 'Monto inicio USD')).toHaveValue('')
})

test('a cash box that another till has opened is found open here', async ({ page, backend }) => {
  // The same object is closed and opened several times below. Each change stands for a different
  // till, and this page has to find out for itself.
  const [session] = backend.world.cashSessions
  session!.status = 'closed'
  // The page's clock has to be replaced before the page loads, so that the timers of the till run
  // on it and can be moved forward.
  await page.clock.install()
  await openTill(page)
  await card(page, 'Pan de jamón').click()
  await button(page, 'Abrir caja').last().click()
  await said(page, 'Caja cerrada. Debes abrir la caja para realizar ventas.')
  const counted = field(page, 'Monto inicio USD')
  await counted.fill('12,5')
  session!.status = 'open'
  // A little more than a minute, after which the till has read the state of the cash box again.
  await page.clock.fastForward(61_000)
  await expect(page.getByText(/^Caja abierta/)).toBeAttached()
  // The refresh leaves the sum that is being typed.
  await expect(counted).toHaveValue('12,5')
  await button(page, 'Confirmar apertura').click()
  // The back end refuses to open what is open already. For the cashier the aim is reached, so the
  // form closes and the sale can go on.
  await said(page, 'La caja ya está abierta')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await pay(page)
  await said(page, SOLD)

  session!.status = 'closed'
  await page.reload()
  await said(page, 'Caja cerrada')
  await card(page, 'Pan de jamón').click()
  // Opened elsewhere after the page has read "closed". F9 therefore has to ask the back end before
  // it demands an opening amount.
  session!.status = 'open'
  await page.keyboard.press('F9')
  await expect(page.getByRole('dialog', { name: 'Procesar Pago' })).toBeVisible()
})

test('a table keeps its options, and what two devices add to it', async ({ page, backend }) => {
  await openTill(page)
  await card(page, 'Café').click()
  await button(page, /^Grande/).click()
  await button(page, 'Agregar al carrito').click()
  // Table 1 now has a Malta of which this till knows nothing, while the coffee is not stored yet.
  // Storing the coffee must add to the account, not replace it.
  addElsewhere(backend, 1)
  await table(page, 2).click()
  await button(page, 'Aceptar').click()
  await expect(lines(page).first()).toContainText('Golfeado')
  expect(owedAt(backend, 1)).toEqual(['1 Café marrón', '1 Malta'])
  await table(page, 1).click()
  await expect(lines(page).first()).toContainText('Tamaño: Grande')

  await expect(page.getByRole('dialog')).toHaveCount(0)
  await card(page, 'Golfeado').click()
  // Two taps on the table that is open mean something other than one: they offer to clear it for
  // new guests.
  await table(page, 1).dblclick()
  await said(page, '¿Guardar y limpiar esta mesa para una nueva cuenta?')
  // A role locator leaves out what is hidden from assistive technology, which can include the page
  // behind an open dialog. This selector finds the lines regardless: the coffee, the Malta and the
  // Golfeado.
  await expect(page.locator('[aria-label=Carrito] li')).toHaveCount(3)
  await button(page, 'Aceptar').click()
  await expect.poll(() => owedAt(backend, 1)).toEqual([])
  // "Guardar" has kept the account, as it was not paid.
  await button(page, 'Recuperar facturas').click()
  await button(page, 'Sin nombre').click()
  await expect(lines(page)).toHaveCount(3)
})

test('a waiter sees what has run out, and how to store an order on its table', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  await openTill(page)
  await expect(card(page, 'Golfeado')).not.toContainText('Stock: 0')
  const { products } = backend.storeOf(STORES.espiga.id)
  products.find(({ name }) => name === 'Golfeado')!.stock = 0
  // The stock changed after the till had read it. A minute later the card has to show the new
  // value without anybody touching the product.
  await page.clock.fastForward(61_000)
  await table(page, 3).click()
  await expect(card(page, 'Golfeado')).toContainText('Stock: 0')

  // An order that is not stored yet is missing when another till charges the table.
  const isOnlyHere = page.getByText('Toca otra mesa para guardar lo nuevo en la cuenta.')
  await card(page, 'Malta').click()
  await expect(isOnlyHere).toBeVisible()
  // Going to another table is what stores the order, once the question is accepted. The hint then
  // disappears, and the account has the Malta.
  await table(page, 1).click()
  await button(page, 'Aceptar').click()
  await expect(isOnlyHere).toHaveCount(0)
  expect(owedAt(backend, 3)).toEqual(['1 Malta'])
})

test('a payment removes only its own lines from the table, and none of the next sale’s', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  // Two slow answers open two gaps: one while the sale is being registered, the other while its
  // lines are taken off the table. The next steps fall into them.
  backend.failNext({ call: CREATE, delay: 500 })
  backend.failNext({ call: `PUT ${STORE}/tables`, delay: 700 })
  await pay(page)
  await expect.poll(() => backend.calls(CREATE)).toHaveLength(1)
  addElsewhere(backend, 2)
  // Belongs to the next sale, although the first one is still under way. It must be neither
  // charged with that sale nor removed together with its lines.
  await card(page, 'Pan canilla').click()
  // The colleague's Malta arrived after the payment was sent, so it is still owed. The sale is
  // $4,15, the two Golfeado and the juice.
  await expect.poll(() => owedAt(backend, 2)).toEqual(['1 Malta'])
  await expect(lines(page)).toHaveText([/Pan canilla/])
  expect(sales(backend)).toMatchObject([{ total_usdt: 4.15 }])
})

test('guests who pay a part leave the rest on the table, and the cashier is told', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await table(page, 2).click()
  // Takes the quantity from 2 to 1. The other piece stays owed, because it has only been left out
  // of this payment.
  await button(page, 'Menos: Golfeado').click()
  await table(page, 1).click()
  await said(page, 'Al guardar se quita de su cuenta: 1 Golfeado.')
  // Stays at table 2. Going on would have changed the account to the smaller order, and the second
  // piece would no longer be owed by anybody.
  await page.keyboard.press('Escape')
  await pay(page)
  await said(page, 'Por cobrar en Mesa 2: 1 artículo')
  await expect(lines(page)).toHaveText([/Golfeado/])
  await expect.poll(() => owedAt(backend, 2)).toEqual(['1 Golfeado'])

  // The rest can be paid even after the store has given up its tables.
  const espiga = backend.world.stores.find(({ slug }) => slug === 'la-espiga')!
  espiga.settings = { ...espiga.settings, tables_count: 0 }
  await page.reload()
  await pay(page)
  // Table 2 isn't offered any more, but its account still exists. Paying has to empty it, although
  // the store now counts no tables.
  await expect.poll(() => owedAt(backend, 2)).toEqual([])
})

test('after another till has charged a table, its next guests get neither the name nor the discount', async ({
  page,
  backend,
  browser,
  baseURL,
}) => {
  await openTill(page)
  await table(page, 2).click()
  await page.getByRole('combobox', { name: /^Buscar cliente/ }).fill('maría')
  await page.getByRole('option', { name: /María Pérez/ }).click()
  await table(page, 1).click()
  // The customer's name stays when a waiter adds something.
  addElsewhere(backend, 2)
  addElsewhere(backend, 2)
  await table(page, 2).click()
  await said(page, 'Seleccionado: María Pérez')
  // It also stays when another cashier takes over the till.
  page.on('dialog', (question) => question.accept())
  await signOutAtTill(page)
  await takeOverTill(page, 'luis')
  await table(page, 2).click()
  await said(page, 'Seleccionado: María Pérez')
  await table(page, 1).click()

  // A context of its own has separate storage, so this page is a second till with its own cashier
  // and knows nothing of the customer chosen on the first.
  const context = await browser.newContext({ baseURL })
  const other = await context.newPage()
  await openTill(other, 'luis')
  await table(other, 2).click()
  await expect(lines(other).first()).toBeVisible()
  // Kept from before the payment, so that the same lines can be put back for the next guests.
  const served = tabOf(backend, 2).cart_items
  await pay(other)
  await expect.poll(() => owedAt(backend, 2)).toEqual([])
  await context.close()
  // The next guests order the same and more.
  tabOf(backend, 2).cart_items = served
  addElsewhere(backend, 2)
  // The lines look like those of the earlier guests with something added. The first till has to
  // notice that the account was settled in between.
  await table(page, 2).click()
  await expect(lines(page).first()).toBeVisible()
  await expect(page.getByText('Seleccionado: María Pérez')).toBeHidden()
})

test('a customer whom a colleague has named at a table is still there for the first cashier', async ({
  page,
  context,
}) => {
  // Adds an account next to the one that is signed in, instead of signing out. Both cashiers then
  // share one browser and its storage.
  const signInBeside = async (person: PersonName) => {
    await openSwitcher(page)
    await button(page, 'Agregar cuenta').click()
    await signIn(page, person)
    await button(page, /^POS/).click()
    await table(page, 3).click()
  }
  await openTill(page)
  await table(page, 3).click()
  await signInBeside('luis')
  await page.getByRole('combobox', { name: /^Buscar cliente/ }).fill('maría')
  await page.getByRole('option', { name: /María Pérez/ }).click()
  await signInBeside('sofia')
  await said(page, 'Seleccionado: María Pérez')
  // The power fails, and the browser closes.
  await page.close()
  // A new page in the same context, so what the browser has stored is still there, but nothing
  // that lived only in the closed page.
  const later = await context.newPage()
  await later.goto('/store/la-espiga/pos')
  await table(later, 3).click()
  await said(later, 'Seleccionado: María Pérez')
})

test('a waiter’s changes to a table show at the till by themselves', async ({ page, backend }) => {
  await page.clock.install()
  await openTill(page)
  await expect(button(page, 'Mesa 1: Bs 0,00')).toBeVisible()
  // Only the back end is changed. The page has to show 10 * 245,1 = 2.451,00 without a click,
  // merely because time passes.
  tabOf(backend, 1).total_usdt = 10
  await passTimeUntil(page, button(page, 'Mesa 1: Bs 2.451,00'))
})

test('a table that another device has charged is not charged again', async ({ page, backend }) => {
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  const tab = tabOf(backend, 2)
  // Another device has charged the first line, the two Golfeado, so $1,75 for the juice is left.
  // The version rises, as it does with each change of an account.
  Object.assign(tab, { cart_items: tab.cart_items.slice(1), version: 3 })
  await button(page, 'Pagar').click()
  await said(page, 'Revisa la cuenta')
  await expect(page.getByRole('dialog')).toContainText('Total a Pagar $1,75')

  // Now the rest is charged as well, while the payment is open. Confirming has to check once more,
  // and no order may be sent.
  Object.assign(tab, { cart_items: [], version: 4 })
  await fillAndConfirm(page)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await said(page, 'Revisa la cuenta')
  expect(backend.calls(CREATE)).toEqual([])
})

test('the amount collected is the amount invoiced, even if prices change at an open till', async ({
  page,
  backend,
}) => {
  const roll = backend.storeOf(STORES.espiga.id).products.find(({ name }) => name === 'Golfeado')!
  // Sets both fields, as the product carries its price twice.
  const sellAt = (price: number) => Object.assign(roll, { price, price_usdt: price })
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  await card(page, 'Golfeado').click()
  sellAt(1.9)
  // The cashier confirms the old total before the new prices arrive.
  backend.failNext({ call: 'GET /api/store/by-slug', delay: 1000 })
  // The dialog would correct the total when it opens. The delayed catalogue makes the confirmation
  // come first, with the old amount, and the till must not send that.
  await pay(page)
  await said(page, 'Golfeado: $1,20 → $1,90')
  // The two served pieces keep $1,20 and the new one costs $1,90: 2,40 + 1,75 + 1,90 = 6,05.
  await expect(page.getByRole('dialog')).toContainText('Total a Pagar $6,05')
  await fillAndConfirm(page)
  await said(page, SOLD)
  expect(sales(backend)).toMatchObject([
    { total_usdt: 6.05, items: [{ price_usdt: 1.2 }, { price_usdt: 1.9 }, {}] },
  ])
  expect(backend.calls(CREATE)).toHaveLength(1)

  // If the prices can't be read, the sale goes on and the difference is shown.
  await card(page, 'Golfeado').click()
  sellAt(2.5)
  // Both attempts to read the prices fail, and the sale isn't held up by that. 1,90 is collected
  // for something now invoiced at 2,50, which leaves 0,60.
  backend.failNext({ call: 'GET /api/store/by-slug', status: 503, times: 2 })
  await pay(page)
  await said(page, 'Faltan por cobrar $0,60')
})

test('a product that has just been sold online is reported before a card is charged', async ({
  page,
  backend,
}) => {
  const roll = backend.storeOf(STORES.espiga.id).products.find(({ name }) => name === 'Golfeado')!
  roll.stock = 2
  await page.clock.install()
  await openTill(page)
  // The table's guests have been served already, so their lines need no stock.
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  await card(page, 'Golfeado').click()
  roll.stock = 0
  // Opening the payment reads the stock again, so the shortage shows before any money is taken.
  await button(page, 'Pagar').click()
  await expect(page.getByRole('dialog').getByText('Agotado: Golfeado')).toBeVisible()
  roll.stock = 2
  await page.keyboard.press('Escape')
  await button(page, 'Pagar').click()
  await expect(page.getByRole('dialog').getByText('Agotado: Golfeado')).toBeHidden()
  // The last pieces are sold while the customer looks for a card.
  roll.stock = 0
  // The dialog stays open, and it repeats the check by itself. After 16 seconds the new state has
  // to be on screen.
  await page.clock.fastForward(16_000)
  await expect(page.getByRole('dialog').getByText('Agotado: Golfeado')).toBeVisible()
  // The store's owner may also take the product off the list.
  Object.assign(roll, { stock: 2, is_active: false })
  await page.clock.fastForward(16_000)
  const gone = page.getByRole('dialog').getByText('Ya no está disponible: Golfeado')
  await expect(gone).toBeVisible()
  roll.is_active = true
  await page.clock.fastForward(16_000)
  await expect(gone).toBeHidden()
  await fillAndConfirm(page)
  await said(page, SOLD)
})

test("a separate invoice joins the table's account only if the cashier agrees", async ({
  page,
}) => {
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  await button(page, 'Nueva facturación').click()
  await expect(lines(page)).toHaveCount(0)
  await card(page, 'Malta').click()
  // A second tap within half a second asks to clear the table instead.
  await page.waitForTimeout(500)
  const asked = page.waitForEvent('dialog')
  // Not awaited here: the click doesn't finish while a native question is open, so waiting for it
  // first would block the test. It is awaited after the answer.
  const tap = table(page, 2).click()
  const question = await asked
  expect(question.message()).toContain('¿Sumar esta factura a la cuenta de Mesa 2?')
  await question.dismiss()
  await tap
  // After a no, the invoice remains separate and shows its Malta alone, not the lines of the
  // table.
  await expect(lines(page)).toHaveText([/Malta/])
})

test('a separate invoice at a table uses today’s prices, and leaves the table’s account as it is', async ({
  page,
  backend,
}) => {
  page.on('dialog', (question) => question.accept())
  const roll = backend.storeOf(STORES.espiga.id).products.find(({ name }) => name === 'Golfeado')!
  await openTill(page)
  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  await button(page, 'Nueva facturación').click()
  await card(page, 'Golfeado').click()
  // The piece is on a separate invoice and hasn't been served, so the new price applies to it. The
  // table's own two keep theirs.
  Object.assign(roll, { price: 1.9, price_usdt: 1.9 })
  await button(page, 'Pagar').click()
  await said(page, 'Golfeado: $1,20 → $1,90')
  await fillAndConfirm(page)
  await said(page, SOLD)

  await table(page, 2).click()
  await expect(lines(page)).toHaveCount(2)
  await page.keyboard.press('F8')
  await button(page, 'Modificar').click()
  await expect(lines(page)).toHaveText([/Golfeado.*1,90/])
  await pay(page)
  await said(page, /^Anula la factura #\d+ si esta venta la reemplaza/)
  // The first sale and its correction are both there at 1,90. The till asks to void the first
  // invoice by hand, if the second one replaces it.
  await expect.poll(() => sales(backend).map(({ total_usdt }) => total_usdt)).toEqual([1.9, 1.9])
  await expect(lines(page)).toHaveCount(0)
  expect(owedAt(backend, 2)).toEqual(['2 Golfeado', '1 Jugo de parchita'])
})

test('price changes leave the amounts in view on a small phone', async ({ page, backend }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await openTill(page)
  for (const name of ['Pan canilla', 'Pan de jamón', 'Queso', 'Pastelito']) {
    await card(page, name).click()
  }
  // Changes the price of each of the four products in the order, which makes the list of changes
  // in the dialog as long as it can be for them.
  for (const product of backend.storeOf(STORES.espiga.id).products) product.price_usdt = 3
  await button(page, 'Pagar').click()
  await said(page, 'Pan canilla: $0,80 → $3,00')
  const amount = await field(page, 'Efectivo Bs').boundingBox()
  const outstanding = await page.getByText('Restante en USD').boundingBox()
  // The lower edge of the amount has to lie above the upper edge of the remaining sum. Otherwise
  // the long list would have pushed one behind the other.
  expect(amount!.y + amount!.height).toBeLessThan(outstanding!.y)
})

test('a small phone shows products above its keyboard, even held sideways', async ({ page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await openTill(page)
  const search = page.getByRole('searchbox', { name: 'Buscar producto...' })
  for (const width of [360, 640]) {
    await search.click()
    // The reduced height stands for the keyboard, which leaves 330 pixels. The second width is
    // that of the phone turned on its side.
    await page.setViewportSize({ width, height: 330 })
    await search.pressSequentially('jug')
    await expect(search).toBeInViewport({ ratio: 1 })
    // This checks where the product is: Playwright's click scrolls to it first.
    const name = card(page, /^Jugo de parchita/).getByText('Jugo de parchita')
    await expect
      .poll(() =>
        name.evaluate((text) => {
          // Asks the browser which element is on top at a point just inside the name. If something
          // covers it, or it lies outside the window, the result isn't part of the name and the
          // poll goes on.
          const { x, y } = text.getBoundingClientRect()
          return text.contains(document.elementFromPoint(x + 4, y + 8))
        }),
      )
      .toBe(true)
    await search.fill('')
  }
})

test('above a phone’s keyboard, an amount stays in view while it is typed', async ({ page }) => {
  await openTill(page)
  await page.getByRole('combobox', { name: /^Buscar cliente/ }).fill('maría')
  await page.getByRole('option', { name: /María Pérez/ }).click()
  await card(page, 'Malta').click()
  await button(page, 'Pagar').click()
  // The keyboard opens after the dialog, so the dialog has to adapt while it is open.
  await page.setViewportSize({ width: 390, height: 450 })
  await field(page, 'USD (efectivo)').pressSequentially('20')
  const change = await page.getByText('Cambio', { exact: true }).boundingBox()
  const amount = await field(page, 'USD (efectivo)').boundingBox()
  expect(amount!.y + amount!.height).toBeLessThan(change!.y)
})

test('until the day’s rates are read, the till sells only in dollars', async ({ page }) => {
  // `fail` answers the request for the rates with an error, and `unroute` lets it through again.
  // The test uses this twice, before the rates are known and after.
  const rates = '**/api/economy/fiat-context'
  const fail = () => page.route(rates, (route) => route.fulfill({ status: 503 }))
  await fail()
  await openTill(page)
  await card(page, 'Golfeado').click()
  await expect(card(page, 'Golfeado')).not.toContainText('Bs')
  await expect(button(page, 'Mesa 1: $0,00')).toBeVisible()
  await button(page, 'Pagar').click()
  await said(page, 'No se puede cobrar en Bs ni en Fuegos')
  await expect(page.getByRole('dialog')).not.toContainText(/Bs \d|Tasa:/)
  for (const name of ['Efectivo Bs', 'Punto de venta', 'Fuegos 🔥']) {
    await expect(field(page, name)).toBeDisabled()
  }
  await expect(button(page, 'Crear pago QR (Fires)')).toBeDisabled()
  await fillAndConfirm(page)
  await said(page, SOLD)

  await card(page, 'Golfeado').click()
  await button(page, 'Pagar').click()
  await button(page, 'Reintentar').click()
  await page.unroute(rates)
  await button(page, 'Insertar monto total en Efectivo Bs').click()
  // 1,20 * 245,1 = 294,12.
  await expect(field(page, 'Efectivo Bs')).toHaveValue('294,12')
  // From here on the rates can't be read again. Those that were read before stay in use, for this
  // sale and for the prices on the cards.
  await fail()
  await button(page, 'Confirmar Pago').click()
  await expect(lines(page)).toHaveCount(0)
  await expect(card(page, 'Golfeado')).toContainText('Bs 294,12')
})

test('after its subscription has ended, a store can only charge tables that have been served', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await card(page, 'Malta').click()
  // Ends after the till has loaded, so it learns of this from the check that opens with the
  // payment.
  backend.storeOf(STORES.espiga.id).subscription_status = 'inactive'
  await button(page, 'Pagar').click()
  const refusal = page.getByRole('dialog').getByText('Esta tienda está inactiva')
  await expect(refusal).toBeVisible()
  await button(page, 'Cancelar').click()
  await table(page, 2).click()
  // "Cancelar" discards the Malta and goes on to table 2. Its guests have eaten already, so their
  // account can be charged in spite of the refusal above.
  await button(page.getByRole('dialog', { name: 'Mesa 1' }), 'Cancelar').click()
  await expect(lines(page)).toHaveCount(2)
  await button(page, 'Pagar').click()
  await expect(button(page, 'Confirmar Pago')).toBeVisible()
  await expect(refusal).toHaveCount(0)
  await fillAndConfirm(page)
  await said(page, SOLD)
})

// Two ways to hear of the payment: from the event while the page is open, or by asking after the
// page was lost.
for (const isDropped of [false, true]) {
  test(`the till is told that a QR code was paid, ${isDropped ? 'even after a reload' : 'at once'}`, async ({
    page,
    backend,
  }) => {
    await openTill(page)
    await card(page, 'Pan de jamón').click()
    await button(page, 'Pagar').click()
    await page.getByText('Permitir pagos con Fuegos').click()
    // The reads fail, so that only the live event can tell it.
    const call = 'GET /api/store/order/qr/'
    if (!isDropped) backend.failNext({ call, status: 503, times: Infinity })
    await button(page, 'Crear pago QR (Fires)').click()
    await said(page, 'Pago QR en espera')
    if (isDropped) {
      // The phone drops the page while the cashier answers a message.
      await page.reload()
      await said(page, 'Pago QR en espera')
      // The shift ends, and the next cashier has to be told.
      page.on('dialog', (question) => question.accept())
      await signOutAtTill(page)
      await takeOverTill(page, 'luis')
      await said(page, 'Pago QR en espera')
    }
    // Plays the customer who pays. The newest bill is the one whose code is on the screen.
    await page.request.post(`/api/local/qr/${backend.world.orderBills.at(-1)!.id}/paid`)
    await said(page, 'Pago QR confirmado para la orden actual')
  })
}

test('several customers can pay by QR at the same time, and the cashier is told of each', async ({
  page,
  backend,
}) => {
  await openTill(page)
  const panel = page.getByRole('region', { name: 'Pago QR en espera' })
  const sell = async (product: string, fires: string) => {
    await card(page, product).click()
    await button(page, 'Pagar').click()
    // The switch is pressed for the first sale alone. It stays on for the following ones, and a
    // second press would turn it off.
    if (fires === '120') await page.getByText('Permitir pagos con Fuegos').click()
    await button(page, 'Crear pago QR (Fires)').click()
    await expect(panel).toContainText(`${fires} Fires`)
  }
  await sell('Golfeado', '120')
  await sell('Pan de jamón', '1.200')
  await sell('Queso guayanés', '420')
  // In the order of the sales: 120, 1.200 and 420 Fires. They are paid in another order, so that
  // the panel has to tell them apart.
  const [first, missed, second] = backend.world.orderBills.slice(-3)
  const payByQr = ({ id }: { id: string }) => page.request.post(`/api/local/qr/${id}/paid`)
  // This code is paid while the till is closed and a later one is on its screen.
  await page.goto('/lobby')
  await payByQr(missed!)
  await page.goBack()
  await said(page, 'Pago QR confirmado:')
  // The code paid in the meantime is reported, but the panel keeps the latest one that is still
  // open.
  await expect(panel).toContainText('420 Fires')
  await payByQr(second!)
  await said(page, 'Pago QR confirmado para la orden actual')
  await expect(panel).toContainText('120 Fires')
  // A cashier who sends the link leaves the page for it, so a push message tells of the payment.
  await putAway(page)
  await payByQr(first!)
  await expect(panel).toHaveCount(0)
  const call = { body: expect.stringContaining('Pago QR confirmado') }
  // Exactly one message: the first two payments were seen at the till itself and needed none.
  await expect(() => expect(backend.world.pushes).toMatchObject([call])).toPass()
})

test('“Pedidos activos” glows for web orders that wait to be accepted, but not for the till’s own', async ({
  page,
  backend,
}) => {
  const early = orderBread(backend)
  await openTill(page)
  const orders = button(page, /^Pedidos activos/)
  const glowing = button(page, 'Pedidos activos (hay nuevos)')
  await expect(glowing).toBeVisible()
  // On a phone the button is folded away, and a number stands for it.
  const { width, height } = page.viewportSize()!
  await page.setViewportSize({ width: 360, height: 680 })
  await button(page, 'Expandir (1)').click()
  await expect(button(page, 'Colapsar')).toBeVisible()
  await page.setViewportSize({ width, height })
  await orders.click()
  await expect(page.getByRole('dialog')).toContainText(formatInvoiceNumber(early.invoice_number))
  await page.keyboard.press('Escape')
  await expect(glowing).toHaveCount(0)

  await card(page, 'Pan de jamón').click()
  await button(page, 'Pagar').click()
  await page.getByText('Permitir pagos con Fuegos').click()
  await button(page, 'Crear pago QR (Fires)').click()
  const panel = page.getByRole('region', { name: 'Pago QR en espera' })
  await expect(panel).toBeVisible()
  await expect(glowing).toHaveCount(0)
  // A further web order makes the button glow again, although the list was opened before. The
  // till's own QR order in between did not.
  orderBread(backend)
  await expect(glowing).toBeVisible()
  await orders.click()
  await page.keyboard.press('Escape')
  await expect(glowing).toHaveCount(0)

  // The first of the till's own orders is the one that waits for its QR payment. It is cancelled
  // over the network, as another device would do it.
  const { id } = sales(backend)[0]!
  await page.request.post(`/api/store/order/${id}/status`, {
    headers: { authorization: 'Bearer token-sofia' },
    data: { status: 'cancelled', reason: 'Error' },
  })
  await said(page, 'del pago QR fue anulada')
  await expect(panel).toHaveCount(0)

  // The event of this order gets lost, as on a tablet without signal.
  orderBread({ world: backend.world, emit: () => undefined })
  // A broken connection may have swallowed events, so after reconnecting the till has to ask for
  // the orders instead of relying on them.
  backend.dropConnections(PEOPLE.sofia.id)
  await expect(glowing).toBeVisible()
})

test('a sale by QR waits for its payment, even if the event is missed', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  await openTill(page)
  await card(page, 'Pan de jamón').click()
  await button(page, 'Pagar').click()
  await page.getByText('Permitir pagos con Fuegos').click()
  // Even the smallest amount in another field is refused, since the QR code is for the whole sum.
  // A typed 0 counts as empty.
  await field(page, 'Efectivo Bs').fill('0,01')
  await button(page, 'Crear pago QR (Fires)').click()
  await said(page, 'deja todos los campos de pago en cero')
  await field(page, 'Efectivo Bs').fill('0')
  // The order itself was created before this failed. The link is then made for that order, and the
  // single sale checked below shows that no second one was needed.
  backend.failNext({ call: 'POST /api/store/order/qr/start', status: 500 })
  await button(page, 'Crear pago QR (Fires)').click()
  await said(page, 'Orden creada, pero falló la creación de la sesión de pago QR')
  const panel = page.getByRole('region', { name: 'Pago QR en espera' })
  await button(page, 'Crear link de pago').click()
  await expect(panel).toContainText(`/store/la-espiga/qr/`)
  // An expired code is not checked until it is extended.
  const asked = () => backend.calls('GET /api/store/order/qr/').length
  await expect.poll(asked).toBe(1)
  backend.world.orderBills.at(-1)!.expires_at = 0
  await passTimeUntil(page, () => asked() === 2)
  // `runFor` fires each timer as often as it comes due, while `fastForward` fires it once at most.
  // Twenty seconds without a further question show that the checks have really stopped.
  await page.clock.runFor(20_000)
  expect(asked()).toBe(2)
  await button(page, 'Extender 5 min').click()
  await said(page, 'Sesión de pago QR extendida por 5 minutos')
  expect(sales(backend)).toMatchObject([{ payment_status: 'unpaid' }])

  // Paid without any event, so only the repeated question can find it. That also proves that
  // extending the code has started the checks again.
  sales(backend)[0]!.payment_status = 'paid'
  await passTimeUntil(page, page.getByText('Pago QR confirmado para la orden actual'))
  await expect(panel).toHaveCount(0)

  await card(page, 'Pan de jamón').click()
  await button(page, 'Pagar').click()
  await button(page, 'Crear pago QR (Fires)').click()
  await expect(panel).toBeVisible()
  const unpaid = sales(backend).find(({ payment_status }) => payment_status === 'unpaid')!
  // Voided directly in the world, which sends no event. The till notices it after its connection
  // has dropped.
  unpaid.status = 'void'
  backend.dropConnections(PEOPLE.sofia.id)
  const number = formatInvoiceNumber(unpaid.invoice_number)
  await passTimeUntil(page, page.getByText(`La orden #${number} del pago QR fue anulada`))
  await expect(panel).toHaveCount(0)
})

test('a QR code is cancelled if its guests pay in cash, and they still get the last piece', async ({
  page,
  backend,
}) => {
  page.on('dialog', (question) => question.accept())
  const { products } = backend.storeOf(STORES.espiga.id)
  // A single piece, held by the order that waits for its QR payment. The corrected sale can have
  // it only if the first order gives it back.
  products.find(({ name }) => name === 'Pan de jamón')!.stock = 1
  await openTill(page)
  await card(page, 'Pan de jamón').click()
  await button(page, 'Pagar').click()
  await page.getByText('Permitir pagos con Fuegos').click()
  await button(page, 'Crear pago QR (Fires)').click()
  const panel = page.getByRole('region', { name: 'Pago QR en espera' })
  await expect(panel).toBeVisible()

  // Reopens the last invoice as a new order. For an unpaid QR sale this also cancels the code, so
  // that it can't be paid as well.
  const chargeAnew = async () => {
    await page.keyboard.press('F8')
    await button(page, 'Modificar').click()
    await expect(lines(page)).toHaveText([/Pan de jamón/])
  }
  await chargeAnew()
  await expect(panel).toHaveCount(0)
  // The cashier has cancelled it deliberately, so the notice meant for cancellations from
  // elsewhere must stay away.
  await expect(page.getByText('del pago QR fue anulada')).toHaveCount(0)
  await pay(page)
  await said(page, SOLD)
  expect(sales(backend)).toMatchObject([
    { status: 'cancelled', payment_status: 'unpaid' },
    { payment_status: 'paid' },
  ])

  // The corrected sale contains the same piece. It replaces the paid one even after an attempt by
  // QR.
  const paid = sales(backend)[1]!.id
  await chargeAnew()
  await button(page, 'Pagar').click()
  await button(page, 'Crear pago QR (Fires)').click()
  await expect(panel).toBeVisible()
  await chargeAnew()
  await expect(panel).toHaveCount(0)
  await pay(page)
  // Counting from 0, number 2 is the abandoned QR attempt and number 3 the final sale. That one
  // has to point to the paid sale, not to the attempt in between.
  await expect.poll(() => sales(backend)[3]?.corrects).toBe(paid)
})

test('a delivery stays with the invoice for which it was quoted', async ({ page, backend }) => {
  const link = 'https://maps.google.com/?q=10.49,-66.85'
  // The embedded map is answered with an empty page, so the test doesn't depend on an outside
  // service.
  await page.route('**/export/embed.html*', (route) => route.fulfill({ body: '' }))
  await openTill(page)
  await card(page, 'Pan de jamón').click()
  await field(page, 'Nombre del cliente').fill('Ana')
  await button(page, 'Delivery').click()
  await said(page, 'Es la dirección de la tienda')
  await expect(button(page, 'Guardar')).toBeDisabled()
  await field(page, 'Dirección / referencia').fill('Calle 1')
  await button(page, 'Cotizar con Valhalla').click()
  await said(page, 'Ver ruta sugerida')
  // The address becomes more precise after the quote, and a link is added. The link decides where
  // the courier goes, so the fee has to be that to its coordinates.
  await field(page, 'Dirección / referencia').fill('Calle 1, casa 22')
  await field(page, 'Link (opcional)').fill(link)
  await button(page, 'Guardar').click()
  await button(page, 'Delivery configurado').click()
  await field(page, 'Dirección / referencia').fill('Otra parte')
  await said(page, 'El transportista sigue este link')
  await button(page, 'Cotizar con Valhalla').click()
  await said(page, 'Ver ruta sugerida')
  // The other address and its new quote are dropped. The invoice keeps "Calle 1, casa 22", as the
  // request checked below shows.
  await button(page, 'Cancelar').click()

  await button(page, 'Factura adicional').click()
  await card(page, 'Malta').click()
  // This is the other customer's sale, paid while the delivery waits with its own invoice. It must
  // go out without any delivery.
  await pay(page)
  await said(page, SOLD)
  await page.reload()
  await button(page, 'Recuperar facturas').click()
  await button(page, 'Ana').click()
  await pay(page)
  await expect.poll(() => sales(backend)[1]?.transport_status).toBe('open')
  const [first, second] = backend.calls(CREATE).map(({ body }) => body)
  expect(first).toMatchObject({ type: 'dine_in', delivery_info: null })
  expect(second.delivery_info).toEqual({
    customer: { name: 'Ana', phone: null },
    address: 'Calle 1, casa 22',
    link,
  })
  // The fee is that to the link's place, both when it was quoted and when it was charged.
  expect(backend.world.rides[0]!.to_location).toMatchObject({ coords: { lat: 10.49, lng: -66.85 } })
  // The total includes the fee, and the cash filled in by the button covers it to the cent.
  expect(Number(second.payment_method.cash_usdt)).toBe(sales(backend)[1]!.total_usdt)
  await expect(button(page, 'Recuperar facturas')).toBeDisabled()

  // Ana adds a drink by phone. The corrected invoice keeps the delivery.
  page.on('dialog', (question) => question.accept())
  await page.keyboard.press('F8')
  await button(page, 'Modificar').click()
  await card(page, 'Malta').click()
  await pay(page)
  await expect.poll(() => sales(backend)[2]?.transport_status).toBe('open')
  expect(backend.calls(CREATE)[2]!.body.delivery_info).toMatchObject(second.delivery_info)
})

test('a search for a product that only members may buy asks for the customer first', async ({
  page,
  backend,
}) => {
  const { products, id } = backend.storeOf(STORES.espiga.id)
  const maria = backend.world.storeCustomers.find(
    (one) => one.store_id === id && one.user_id === PEOPLE.maria.id,
  )!
  // Restricts the product to the level that this customer has, and makes the restriction count at
  // the till as well. Before she is chosen, the search explains why nothing is shown.
  Object.assign(
    products.find(({ name }) => name === 'Golfeado')!,
    {
      tier_visibility_affects_pos: true,
      assigned_tiers: [{ tier_id: maria.tier_id, mode: 'include' }],
    },
  )
  await openTill(page)
  await page.keyboard.type('golfeado')
  await said(page, /elige primero al cliente/)
  await page.getByRole('combobox', { name: /^Buscar cliente/ }).fill('maría')
  await page.getByRole('option', { name: /María/ }).click()
  await expect(card(page, 'Golfeado')).toBeVisible()
})

test('the product that Enter adds is in view, even if the list was scrolled down', async ({
  page,
  backend,
}) => {
  const { products } = backend.world.stores.find(({ id }) => id === STORES.espiga.id)!
  const bread = products.find(({ name }) => name === 'Pan canilla')!
  // Copies of a real product with ids and names of their own. Four hundred of them make the list
  // far longer than the screen.
  const shelf = (name: string, count: number) =>
    Array.from({ length: count }, (_, n) => ({
      ...bread,
      id: `${name}-${n}`,
      name: `${name} ${n}`,
    }))
  products.push(...shelf('Torta', 200), ...shelf('Galleta', 200))
  await openTill(page)
  for (const search of ['torta', 'galleta']) {
    await page.mouse.move(400, 500)
    await page.mouse.wheel(0, 4000)
    // The list draws just the part near the screen, so a card that was scrolled away isn't in the
    // page at all.
    await expect(card(page, 'Pan canilla')).toHaveCount(0)
    // Selects the text in the search field, so that typing replaces the previous search.
    await page.keyboard.press('ControlOrMeta+a')
    await page.keyboard.type(search)
    await expect(card(page, new RegExp(`^${search} 0`, 'i'))).toBeInViewport({ ratio: 1 })
  }
  await page.keyboard.press('Enter')
  await expect(lines(page)).toContainText('Galleta 0')
})

test('a scanned code adds its product, whichever category is open', async ({ page, backend }) => {
  const { products, categories } = backend.world.stores.find(({ id }) => id === STORES.espiga.id)!
  // The order is that of the catalogue, not of the expression, which is why the expected name is
  // taken from `first` at the end.
  const [first, second] = products.filter(({ name }) => /Pan canilla|Quesillo/.test(name))
  first!.sku = '7591306117706'
  // Begins with the whole of the other code. A search for the beginning would find both products,
  // while a scan has to find the exact one.
  second!.sku = '75913061177061'
  // A category to which the scanned product doesn't belong, so the open category can't be what
  // finds it.
  const other = categories.find(({ id }) => id !== first!.category_id)!
  await openTill(page)
  await page.getByRole('button', { name: other.name, exact: true }).click()
  await page.getByRole('searchbox', { name: 'Buscar producto...' }).fill(first!.sku)
  await page.keyboard.press('Enter')
  await expect(lines(page)).toHaveCount(1)
  await expect(lines(page)).toContainText(first!.name)
})

test('a scanned code of two products leaves the choice to the cashier', async ({
  page,
  backend,
}) => {
  const { products } = backend.world.stores.find(({ id }) => id === STORES.espiga.id)!
  const twins = products.filter(({ name }) => /Pan canilla|Quesillo/.test(name))
  for (const twin of twins) twin.sku = '7591306117706'
  await openTill(page)
  await page.getByRole('searchbox', { name: 'Buscar producto...' }).fill('7591306117706')
  await page.keyboard.press('Enter')
  // Both candidates are shown and none is added. Picking the first would sell the wrong product in
  // half of the cases, without a word.
  for (const { name } of twins) await expect(card(page, name)).toBeVisible()
  await expect(lines(page)).toHaveCount(0)
  await card(page, 'Quesillo').click()
  await expect(lines(page)).toContainText('Quesillo')
})

test('a scan adds its product wherever the cursor is, and changes no field', async ({
  page,
  backend,
}) => {
  const { products } = backend.world.stores.find(({ id }) => id === STORES.espiga.id)!
  const coded = products.filter(({ name }) => /Pan canilla|Quesillo/.test(name))
  // Twelve shared digits and a last one of 0 or 1, so the two codes differ only at their end.
  for (const [at, one] of coded.entries()) one.sku = `759130611770${at}`
  const [first, second] = coded.map(({ sku }) => sku!)
  await openTill(page)
  await card(page, 'Malta').click()
  await scanCode(page, first!)
  const fields = { 'Cantidad: Malta': '2', 'Nombre del cliente': 'Ana' }
  for (const [name, text] of Object.entries(fields)) {
    await field(page, name).fill(text)
    await scanCode(page, second!)
    await expect(field(page, name)).toHaveValue(text)
  }
  await scanCode(page, '7501000000000')
  await said(page, 'Ningún producto tiene el código 7501000000000')
  // The last line was scanned twice, once from each field: 2 * 2,40 = 4,80. The unknown code has
  // added nothing.
  await expect(lines(page)).toContainText(['Malta$2,20', '$0,80', '$4,80'])

  // A scan during the payment adds a product, and its Enter confirms nothing.
  await button(page, 'Pagar').click()
  await button(page, 'Insertar monto total en USD (efectivo)').click()
  await field(page, 'USD (efectivo)').focus()
  await scanCode(page, first!)
  // 7,80 was entered for 2,20 + 0,80 + 4,80. The piece scanned during the payment adds 0,80, which
  // is now missing, and the digits have not gone into the amount.
  await said(page, /^Restante en USD \$0,80$/)
  await expect(field(page, 'USD (efectivo)')).toHaveValue('7,80')
  expect(sales(backend)).toEqual([])
})

test('a number typed after Enter in a quantity adds no product', async ({ page, backend }) => {
  const { products } = backend.world.stores.find(({ id }) => id === STORES.espiga.id)!
  // The new name contains the number that is typed below, so a search for "12" does find a
  // product, and Enter could add it.
  products.find(({ name }) => name === 'Quesillo')!.name = 'Quesillo 12'
  const search = page.getByRole('searchbox', { name: 'Buscar producto...' })
  await openTill(page)
  await card(page, 'Malta').click()
  await field(page, 'Cantidad: Malta').fill('2')
  // The first Enter leaves the quantity. The digits then go to the search field, where they
  // probably were meant as a quantity, so the two Enters after them must not add what they find.
  for (const key of ['Enter', '1', '2', 'Enter', 'Enter']) await page.keyboard.press(key)
  await expect(search).toHaveValue('12')
  await expect(lines(page)).toHaveCount(1)
  await page.keyboard.type('quesillo')
  await page.keyboard.press('Enter')
  await expect(lines(page)).toContainText(['Malta$2,20', 'Quesillo 12'])
  // A new amount replaces the one typed before the payment was closed.
  const dollars = field(page, 'USD (efectivo)')
  // The dialog is closed without paying and opened again. If the earlier 3 were kept and not
  // selected, typing 6 would give 36.
  for (const typed of ['3', '6']) {
    await page.keyboard.press('F9')
    await dollars.focus()
    await page.keyboard.type(typed)
    await expect(dollars).toHaveValue(typed)
    await page.keyboard.press('Escape')
    await expect(dollars).toBeHidden()
  }
})

test('a product whose whole name is typed comes before longer names', async ({ page, backend }) => {
  const { products } = backend.world.stores.find(({ id }) => id === STORES.espiga.id)!
  // Puts a longer name at the start of the catalogue, so the order of the products alone would
  // bring the wrong one first.
  products[0]!.name = 'Malta grande'
  await openTill(page)
  await page.keyboard.type('malta')
  await page.keyboard.press('Enter')
  await expect(lines(page)).toContainText('Malta$1,10')
})

test("a delivery can't be sold with Fires that an earlier one needs", async ({ page, backend }) => {
  const { world } = backend
  // Another delivery waits with a fee of 59 dollars, which is 5.900 of the store's 6.000 Fires.
  // The 100 that are left don't cover a second one, although the balance by itself would.
  world.storeAccounts[STORES.espiga.id]!.balance = 6000
  world.orders.push({
    ...world.orders.find(({ store_id }) => store_id === STORES.espiga.id)!,
    id: 'still-waits',
    type: 'delivery',
    status: 'pending',
    delivery_cost_usdt: 59,
    created_at: new Date().toISOString(),
  })
  await page.route('**/export/embed.html*', (route) => route.fulfill({ body: '' }))
  await openTill(page)
  await card(page, 'Pan de jamón').click()
  await button(page, 'Delivery').click()
  await field(page, 'Dirección / referencia').fill('Calle 1, casa 22')
  await button(page, 'Cotizar con Valhalla').click()
  await said(page, 'Otras entregas por pagar: 5.900,00 🔥')
  await said(page, /^Faltan .* para cubrir el delivery/)
  await expect(button(page, 'Guardar')).toBeDisabled()
})

test('a delivery that becomes free with a larger order is free at the till, too', async ({
  page,
  backend,
}) => {
  const usual = deliveryPricingOf(backend.world, STORES.espiga.id)
  // The usual prices stay, apart from the limit of 20 dollars. One bread at 12 stays below it and
  // two at 24 pass it.
  backend.world.deliveryPricing[STORES.espiga.id] = { ...usual, free_delivery_from_usdt: 20 }
  await openTill(page)
  await card(page, 'Pan de jamón').click()
  await button(page, 'Delivery').click()
  await field(page, 'Dirección / referencia').fill('Calle 1, casa 22')
  await button(page, 'Guardar').click()
  await button(page, 'Delivery configurado').waitFor()
  await card(page, 'Pan de jamón').click()
  await button(page, 'Pagar').click()
  // The delivery was saved with its fee when the order was still small. The payment shows it
  // crossed out by the 0, and the sale comes to 24 with nothing added.
  await said(page, /^Delivery: .* → \$0,00$/)
  await fillAndConfirm(page)
  await said(page, SOLD)
  expect(sales(backend)).toMatchObject([{ total_usdt: 24, type: 'delivery' }])
  expect(Number(backend.calls(CREATE)[0]!.body.payment_method.cash_usdt)).toBe(24)
})

test('a new customer with a known customer’s phone number is kept after a dropped page', async ({
  page,
  backend,
}) => {
  const pedro = backend.world.storeCustomers.find((one) => one.full_name === 'Pedro Salas')!
  // A document of another type than the one offered at first. If the till took it over together
  // with the name, the type would change under the number already typed.
  pedro.ci_full = 'E-84123456'
  await openTill(page)
  await button(page, 'Nuevo cliente').click()
  await field(page, 'Número de CI').fill('20111222')
  await field(page, 'Teléfono').fill('0412-555 01 77')
  await field(page, 'Nombre completo').click()
  await expect(field(page, 'Nombre completo')).toHaveValue('Pedro Salas')
  await field(page, 'Nombre completo').fill('Ana Salas')
  // The phone drops the page while the cashier reads her cédula in a chat.
  await putAway(page)
  await page.reload()
  await button(page, 'Nuevo cliente').click()
  await expect(field(page, 'Número de CI')).toHaveValue('20111222')
  await expect(field(page, 'Nombre completo')).toHaveValue('Ana Salas')
  await expect(page.getByLabel('Tipo')).toHaveValue('V')
})

test('customers are registered and found, and get their change in Fires', async ({
  page,
  backend,
}) => {
  await openTill(page)
  await button(page, 'Nuevo cliente').click()
  // Leaving the phone field starts the search for its owner, which is why the click goes to
  // another field. The name that appears shows that the search is done.
  const enterPedro = async () => {
    await field(page, 'Teléfono').fill('0412-555 01 77')
    await field(page, 'Número de CI').click()
    await expect(field(page, 'Nombre completo')).toHaveValue('Pedro Salas')
  }
  await enterPedro()
  // Pedro is a customer already, so saving selects him.
  await button(page, 'Guardar cliente').click()
  await said(page, /Seleccionado: Pedro Salas/)
  await button(page, 'Nuevo cliente').click()
  await enterPedro()
  await field(page, 'Número de CI').fill('14.000.317')
  await button(page, 'Guardar cliente').click()
  await said(page, 'Ya existe un cliente con ese documento')
  await field(page, 'Número de CI').fill('V-20555123')
  // The session ends in the middle of saving. The form has to survive the password, and no error
  // may be left over from the interrupted attempt.
  backend.failNext({ call: `POST ${STORE}/customers`, endsSessions: true })
  await button(page, 'Guardar cliente').click()
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await page.keyboard.press('Enter')
  await expect(page.getByLabel('Tu contraseña')).toBeHidden()
  await expect(page.getByRole('alert')).toBeHidden()
  // The customer is stored, but the answer is lost. The till still has to select the new customer,
  // and not report that the document exists already.
  backend.failNext({ call: `POST ${STORE}/customers`, losesAnswer: true })
  await button(page, 'Guardar cliente').click()
  await said(page, /Seleccionado: Pedro Salas \(V-20555123\) • \+584125550177/)

  await page.getByRole('combobox', { name: /^Buscar cliente/ }).fill('maría')
  await page.getByRole('option', { name: /María Pérez/ }).click()
  const maria = backend.world.users.find(({ id }) => id === PEOPLE.maria.id)!
  // The balance before the sale, as the fixture may start with any amount.
  const before = maria.fires_balance
  await card(page, 'Pan de jamón').click()
  await button(page, 'Pagar').click()
  await field(page, 'USD (efectivo)').fill('20')
  await page.getByText('Activar', { exact: true }).click()
  await button(page, 'Confirmar Pago').click()
  await said(page, SOLD)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByText(/^Cambio/)).toHaveCount(0)
  // 20 - 12 leaves 8 dollars, converted at the rate that was sent with the sale. No change in cash
  // may be shown beside it.
  expect(maria.fires_balance - before).toBe(
    8 * backend.calls(CREATE)[0]!.body.currency_snapshot.fires,
  )
})

test('a customer’s discount is taken off before the payment, by today’s percentage', async ({
  page,
  backend,
}) => {
  const { storeCustomers, orderBills } = backend.world
  const client = storeCustomers.find(({ user_id }) => user_id === PEOPLE.maria.id)!
  client.discount_override_percentage = 10
  page.on('dialog', (question) => question.accept())
  await openTill(page)
  await page.getByRole('combobox', { name: /^Buscar cliente/ }).fill('maría')
  await page.getByRole('option', { name: /María Pérez/ }).click()
  await card(page, 'Pan de jamón').click()
  // 10% of 12 is 1,20.
  await said(page, 'Descuento del cliente (10%) -$1,20')
  await field(page, 'Teléfono / referencia').fill('La casa azul')
  // Changed while the order is open. The payment has to show the new discount of 2,40 before money
  // changes hands, and charge 9,60.
  client.discount_override_percentage = 20
  await button(page, 'Pagar').click()
  await said(page, 'Descuento: $1,20 → $2,40')
  await expect(page.getByRole('dialog')).toContainText('Total a Pagar $9,60')
  await expect(page.getByRole('dialog')).toContainText('Cliente: María Pérez')
  await fillAndConfirm(page)
  await said(page, SOLD)
  expect(sales(backend)).toMatchObject([{ total_usdt: 9.6, payment_method: { cash_usdt: 9.6 } }])
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await page.keyboard.press('F8')
  await button(page, 'Modificar').click()
  await said(page, 'Descuento del cliente (20%) -$2,40')
  await button(page, 'Pagar').click()
  await page.getByText('Permitir pagos con Fuegos').click()
  await button(page, 'Crear pago QR (Fires)').click()
  await said(page, 'Orden lista para pago QR: 960 Fires')
  // The corrected invoice has the same discount: 9,60 at 100 Fires to the dollar is 960, and not
  // the 1.200 of the full price.
  expect(orderBills.at(-1)!.total_fires).toBe(960)
})

test('an open order is charged at the rate of the day on which it is paid', async ({
  page,
  backend,
}) => {
  const { fiat, orders, users } = backend.world
  const client = users.find(({ id }) => id === PEOPLE.maria.id)!
  // She signed up by SMS, and has no name yet.
  client.display_name = 'u840240758'
  fiat.bcvRate = { rate: 245 }
  // The customer offered bolívares at the first rate, 12 * 245 = 2.940. At the second rate the
  // same 12 dollars are 3.600, and that is what the till has to charge.
  const { invoice_number } = orderBread(backend, { bs_cash: 12 * 245 })
  fiat.bcvRate = { rate: 300 }
  page.on('dialog', (question) => question.accept())
  await openTill(page)
  await button(page, 'Ver facturas recientes').click()
  await page.getByRole('dialog').getByText(formatInvoiceNumber(invoice_number)).click()
  await button(page, 'Modificar').click()
  await expect(field(page, 'Nombre del cliente')).toHaveValue(client.phone!)
  await said(page, `Seleccionado: ${client.phone}`)
  await button(page, 'Pagar').click()
  await expect(page.getByRole('dialog')).toContainText('Total a Pagar $12,00 Bs 3.600,00')
  await fillAndConfirm(page)
  await said(page, SOLD)
  expect(orders.at(-1)).toMatchObject({ total_usdt: 12, total_bsv: 3600 })
})

test('a returned part of a purchase is refunded at its old price, rate and discount', async ({
  page,
  backend,
}) => {
  const { fiat, storeCustomers } = backend.world
  const client = storeCustomers.find(({ user_id }) => user_id === PEOPLE.maria.id)!
  client.discount_override_percentage = 10
  const bread = backend
    .storeOf(STORES.espiga.id)
    .products.find(({ name }) => name === 'Pan de jamón')!
  fiat.bcvRate = { rate: 245.1 }
  // Two for 10,80 each. This includes the discount, which is not taken off again.
  const transfer = 21.6 * 245.1
  // The purchase is placed as the shop's page would do it, without opening one. The till's tests
  // of old prices need an order that was made before the changes below.
  await page.request.post(CREATE.slice(5), {
    headers: { authorization: 'Bearer token-maria' },
    data: {
      store_id: STORES.espiga.id,
      items: [{ product_id: bread.id, quantity: 2, modifiers: [], doc_forms: [] }],
      type: 'pickup',
      payment_method: { source: 'storefront', bs: transfer, bs_transfer: transfer },
    },
  })
  fiat.bcvRate = { rate: 251.8 }
  // Price, rate and discount all differ now from those of the purchase, so a value taken from
  // today would show in the totals.
  bread.price_usdt = 13
  client.discount_override_percentage = 5
  page.on('dialog', (question) => question.accept())
  await openTill(page)
  const last = () => backend.world.orders.at(-1)!
  await button(page, 'Ver facturas recientes').click()
  await page.getByRole('dialog').getByText(formatInvoiceNumber(last().invoice_number)).click()
  await button(page, 'Modificar').click()
  await field(page, 'Cantidad: Pan de jamón').fill('1')
  await said(page, 'Seleccionado: María Pérez')
  await button(page, 'Pagar').click()
  // The whole earlier transfer is entered as paid. One bread at 10,80 is kept, so the other 10,80
  // is due as change, and 10,80 * 245,1 = 2.647,08.
  await field(page, 'Pago móvil / Transferencia').fill(transfer.toFixed(2))
  await expect(page.getByRole('dialog')).toContainText('Total a Pagar $10,80 Bs 2.647,08')
  await expect(page.getByRole('dialog')).toContainText('Cambio en USD$10,80')
  await button(page, 'Confirmar Pago').click()
  await said(page, SOLD)
  expect(last()).toMatchObject({ total_usdt: 10.8, total_bsv: 2647.08 })
  await expect(page.getByRole('dialog')).toHaveCount(0)

  // An added piece has today's price and discount.
  await page.keyboard.press('F8')
  await button(page, 'Modificar').click()
  await said(page, 'Seleccionado: María Pérez')
  await card(page, 'Pan de jamón').click()
  await button(page, 'Pagar').click()
  // The old piece stays at 10,80. The new one costs 13 less 5%, which is 12,35, and together they
  // make 23,15.
  await expect(page.getByRole('dialog')).toContainText('Total a Pagar $23,15')
  await fillAndConfirm(page)
  await expect.poll(() => last().total_usdt).toBe(23.15)
  await expect(page.getByRole('dialog')).toHaveCount(0)

  // An order that is emptied before anything new is added is no correction any more.
  await page.keyboard.press('F8')
  await button(page, 'Modificar').click()
  // The two pieces are separate lines because their prices differ, so the button exists twice and
  // the first is named explicitly.
  await button(page, 'Menos: Pan de jamón').first().click()
  await button(page, 'Menos: Pan de jamón').click()
  await said(page, /^Ya no modificas la factura/)
})

test('an appointment and a document belong to their own lines', async ({ page, backend }) => {
  // The test uses a fixed day in 2036, so the calendars have to allow bookings that far ahead.
  for (const calendar of backend.world.calendars) calendar.max_days_ahead = 10_000
  const FORMS = '**/api/documents/**'
  // The questions of the gift card can't be loaded at first. The card must then not be added
  // without them.
  await page.route(FORMS, (route) => route.abort())
  const { products } = backend.storeOf(STORES.brisa.id)
  // A service has no stock to run out of, so a 0 here must neither be shown nor prevent the sale.
  for (const one of products) if (one.product_type === 'service') one.stock = 0
  await page.clock.install()
  await openTill(page, 'admin', 'brisa-spa')
  await expect(card(page, 'Escapada a Los Roques')).toContainText('Cupos: 7')
  await expect(page.getByText('Stock: 0')).toHaveCount(0)
  await expect(button(page, 'Abrir caja').first()).toBeDisabled()
  await card(page, 'Corte de cabello').click()
  await button(page, 'Elegir horario').click()
  // The date field turns "07/01/36" into the year 36.
  await page.getByLabel('Fecha', { exact: true }).fill('0036-01-07')
  await page.getByRole('group', { name: 'Horarios' }).getByRole('button').first().click()
  await button(page, 'Reservar horario').click()
  // An appointment is for one person. Without one, the service can be sold several times.
  await expect(button(page, 'Más: Cantidad')).toBeDisabled()
  await button(page, 'Agregar al carrito').click()
  await expect(button(page, 'Más: Corte de cabello')).toBeDisabled()
  await field(page, 'Cantidad: Corte de cabello').fill('2')
  await expect(field(page, 'Cantidad: Corte de cabello')).toHaveValue('1')
  await card(page, 'Corte de cabello').click()
  await expect(page.getByText('Sin hora reservada')).toBeVisible()
  await button(page, 'Agregar al carrito').click()

  await card(page, 'Tarjeta de regalo').click()
  await button(page, 'Agregar al carrito').click()
  await said(page, 'No pudimos leer las preguntas de esta opción')
  await page.unroute(FORMS)
  const recipient = page.getByLabel('Para quién es')
  await expect(async () => {
    // On a busy machine the form may have opened after the last look. Only this button reads its
    // questions again.
    if (!(await recipient.isVisible()))
      await button(page, 'Agregar al carrito').click({ timeout: 500 })
    await expect(recipient).toBeVisible({ timeout: 500 })
  }).toPass()
  await recipient.fill('Valeria')
  await page.getByRole('textbox', { name: 'Dedicatoria *' }).fill('Feliz día')
  await button(page, 'Continuar').click()
  await button(page, 'Sí, están correctos').click()
  await button(page, 'Agregar al carrito').click()
  await expect(lines(page)).toHaveCount(3)
  // The answers can be corrected in the order.
  await button(page, 'Editar: Dedicatoria de la tarjeta').click()
  await expect(recipient).toHaveValue('Valeria')
  await recipient.fill('Valentina')
  // Closing the form asks first, and the answer is no.
  await page.keyboard.press('Escape')
  await button(page, 'Cancelar').click()
  await expect(recipient).toHaveValue('Valentina')
  await button(page, 'Continuar').click()
  await button(page, 'Sí, están correctos').click()
  await expect(lines(page).first()).toContainText('07/01/2036')
  // An hour later the hold on the appointment has run out. The line says so, and the sale below
  // still goes through with the appointment.
  await page.clock.fastForward('01:00:00')
  await expect(lines(page).first()).toContainText('La reserva venció')

  await page.keyboard.press('F9')
  await button(page, 'Confirmar apertura').click()
  await pay(page)
  await said(page, SOLD)
  const { items, table_number } = backend.calls(CREATE)[0]!.body
  expect(table_number).toBe('POS-1')
  // One appointment, one service without, and one gift card with its document. Two lines of the
  // same service would be mixed up if they were told apart by product alone.
  expect(items.map((item: any) => [Boolean(item.appointment), item.doc_forms.length])).toEqual([
    [true, 0],
    [false, 0],
    [false, 1],
  ])
  expect(items[2].doc_forms[0].field_values.para).toBe('Valentina')
  // The appointment made at the till has been tied to the order that paid for it.
  expect(backend.world.appointments.at(-1)!.order_id).toBe(sales(backend)[0]!.id)

  page.on('dialog', (question) => question.accept())
  await page.keyboard.press('F8')
  // The invoice is all that a walk-in customer takes home, so it names the appointment.
  await expect(
    page.getByText(/^Cita: 07\/01\/2036, .* · Corte de cabello con Daniela Rojas$/),
  ).toBeVisible()
  await button(page, 'Modificar').click()
  await said(page, /se pierde su hora reservada/)
  // The line says that the appointment is lost: nothing else does.
  await expect(lines(page).first()).toContainText('Sin hora reservada')
})

test('an appointment removed from the order is free for the client’s other service', async ({
  page,
  backend,
}) => {
  // Allows the same fixed day as the test above.
  for (const calendar of backend.world.calendars) calendar.max_days_ahead = 10_000
  await openTill(page, 'admin', 'brisa-spa')
  // Opens a service and returns its first free hour without taking it. The caller can read the
  // time first and then pass the hour to `book`.
  const firstHourFor = async (service: string) => {
    await card(page, service).click()
    await button(page, 'Elegir horario').click()
    await page.getByLabel('Fecha', { exact: true }).fill('2036-01-07')
    return page.getByRole('group', { name: 'Horarios' }).getByRole('button').first()
  }
  const book = async (hour: Locator) => {
    await hour.click()
    await button(page, 'Reservar horario').click()
    await button(page, 'Agregar al carrito').click()
  }
  const hour = await firstHourFor('Corte de cabello')
  // Read before booking, because the list of hours is gone afterwards.
  const time = await hour.innerText()
  await book(hour)
  await button(page, 'Menos: Corte de cabello').click()
  const sameHour = await firstHourFor('Manicure')
  // The same hour is free again once its line was removed, even for another service. If the hold
  // had stayed, a later hour would come first.
  await expect(sameHour).toHaveText(time)
  await book(sameHour)
  await button(page, 'Factura adicional').click()
  await button(page, 'Recuperar facturas').click()
  await button(page, 'Eliminar todas').click()
  // Deleting a set-aside invoice has to release its appointment, too.
  await expect(await firstHourFor('Corte de cabello'), 'the next client’s').toHaveText(time)
})

test('the order shows its newest line, and can be widened or folded away', async ({ page }) => {
  await openTill(page)
  const plain = [
    'Pan canilla',
    'Pan de jamón',
    'Pastelito',
    'Queso',
    'Golfeado',
    'Torta',
    'Quesillo',
    'Jugo',
  ]
  for (const name of plain) await card(page, name).click()
  await expect(lines(page).last()).toBeInViewport({ ratio: 0.9 })
  // Emptied and typed again: seven products with one piece and one with twelve make the 19 on the
  // folded panel.
  await field(page, 'Cantidad: Jugo de parchita').fill('')
  await page.keyboard.type('12')

  const panel = page.getByRole('region', { name: 'Orden Actual' })
  // The panel starts 450 pixels wide on the right, so this is its left edge. Pulling it to 600 and
  // then towards 900 leaves it at 600, its largest width.
  await page.mouse.move(1280 - 450, 400)
  await page.mouse.down()
  await page.mouse.move(1280 - 600, 400)
  await page.mouse.move(1280 - 900, 400)
  await page.mouse.up()
  await expect(panel).toHaveCSS('width', '600px')
  await button(page, 'Colapsar panel').click()
  await expect(button(page, 'Ver Carrito (19)')).toBeVisible()
})

test('an open till reads its cashier’s rights again, but not the whole catalogue', async ({
  page,
  backend,
}) => {
  const rights = () => backend.calls(`GET /api/store/${STORES.brisa.id}/staff/me`).length
  const catalogues = () => backend.calls('GET /api/store/by-slug').length
  await page.clock.install()
  // This is not her main store, and the device has not stored her rights yet.
  await openTill(page, 'patricia', 'brisa-spa')
  // Counted after the till has loaded, so that only what happens during the two minutes is
  // compared.
  const [asked, read] = [rights(), catalogues()]
  await page.clock.fastForward(120_000)
  await expect.poll(rights).toBeGreaterThan(asked)
  // The rights alone are small. Reading the whole catalogue just to learn them would burden a till
  // that is open all day.
  expect(catalogues()).toBe(read)
})

test('a cashier gets the till as soon as the right is given, and is told when it is taken away', async ({
  page,
  backend,
}) => {
  const patricia = backend.world.staff.find(({ id }) => id === 'patricia')!
  // Replaces the list by one that lets the cashier into the store but not to the till. Later steps
  // add and remove a single right at its end.
  patricia.permissions = ['store.dashboard.access']
  await page.clock.install()
  await signInAs(page, 'patricia')
  await page.goto('/store/brisa-spa/pos')
  // Without the right, the till's address leads back to the store's own page.
  await expect(page).toHaveURL('/store/brisa-spa')
  await expect(button(page, 'Mi Bolso')).toBeVisible()
  patricia.permissions.push('store.pos.access')
  await page.clock.fastForward(120_000)
  await expect(page.getByRole('link', { name: 'POS' })).toBeVisible()
  // On a slow connection the till loads before the cashier's rights.
  backend.failNext({ call: `GET /api/store/${STORES.brisa.id}/staff/me`, delay: 1000, times: 2 })
  await page.getByRole('link', { name: 'POS' }).click()
  await page.getByText(/^Caja (abierta|cerrada)/).waitFor()
  patricia.permissions.pop()
  await page.clock.fastForward(120_000)
  // The right was taken away while the till was open, so the cashier has to be told why the page
  // disappears.
  await said(page, 'Ya no tienes acceso a esa página de la tienda')
  patricia.permissions.push('store.pos.access')
  await page.clock.fastForward(120_000)
  await page.getByRole('link', { name: 'POS' }).click()
  await page.getByText(/^Caja (abierta|cerrada)/).waitFor()
  // With the right restored, the earlier message must not come back when the till opens.
  await expect(page.getByText('Ya no tienes acceso')).toBeHidden()
})

test('a refused catalogue leads to the lobby, and says why', async ({ page, backend }) => {
  await signInAs(page, 'admin')
  // Refuses repeated requests as well, so that a second attempt doesn't succeed and hide the
  // refusal.
  backend.failNext({ call: 'GET /api/store/by-slug', status: 403, times: 5 })
  await page.goto('/store/la-espiga/pos')
  await said(page, 'No tienes permisos para acceder al POS de esta tienda')
  await expect(page).toHaveURL('/lobby')
  // One message only: the till and the lobby must not both report the same refusal.
  await expect(page.getByText(/permiso|permitido/)).toHaveCount(1)
})
