/*
 * Drives the store's purchase invoice screen in a browser and checks the outcome both on the page
 * and in the test backend's own data. A hook signs in and opens the inventory tab; a test then
 * opens a form, fills it through the small locator helpers, and submits it. Several tests make a
 * request fail, lose its answer or hang, then reload, to prove that drafts, created products,
 * invoices and payments are neither lost nor doubled. Tests that change the backend's data read by
 * an open page must reload it or open something that is fetched afresh.
 */
import type { Locator, Page } from '@playwright/test'
import { balanceOf } from '../backend/catalogue/purchases.ts'
import type { Backend } from '../backend/server/backend.ts'
import { STORES } from '../backend/server/people.ts'
import { vanish } from '../scripts/try/apps.ts'
import { button, expect, passTimeUntil, putAway, signInAs, test } from './app.ts'

/**
 * These paths serve both to pick the request that fails next and to intercept requests, so they
 * must stay equal to the paths the page really calls.
 */
const STORE = `/api/store/${STORES.espiga.id}`
const PURCHASES = `${STORE}/inventory/purchases`
/**
 * Playwright resolves a relative upload path against the working directory, so the tests have to
 * be started from the folder that holds `backend`.
 */
const PHOTO = 'backend/uploads/malta.webp'

test.use({ viewport: { width: 1280, height: 900 } })
test.beforeEach(async ({ page }) => {
  // Signing in comes first because the dashboard is opened as this user. The page has therefore
  // loaded its data before a test body begins.
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard?tab=inventory')
})

type Place = Page | Locator
/**
 * The exact match matters: by default a name matches as a substring in any case, so "Proveedor"
 * would also find "Proveedores" and "Nuevo proveedor".
 */
const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true })
/**
 * Exact for the same reason: "Monto" would otherwise match "Monto Bs" and "Monto USDT" too, and
 * Playwright refuses to fill more than one element.
 */
const field = (within: Place, label: string) => within.getByLabel(label, { exact: true })
/**
 * The text may stand in any column, so a row can be found by its invoice number or, where it has
 * none, by "Sin proveedor".
 */
const purchaseRow = (page: Page, text: string) =>
  page.getByRole('table', { name: 'Facturas de compra' }).getByRole('row').filter({ hasText: text })

async function fill(within: Place, texts: Record<string, string>) {
  // Fields are filled one after another in the order written, so a later field may depend on what
  // an earlier one has made the form show.
  for (const [label, text] of Object.entries(texts)) await field(within, label).fill(text)
}

async function newInvoice(page: Page) {
  await button(page, 'Nueva factura de compra').click()
  const form = dialog(page, 'Nueva Orden de Compra')
  // Locators are looked up anew at each use. That is why tests go on using the same `form` and
  // `line` after a reload or after reopening the form. Line numbers start at 1, and the name
  // matches as a substring, so `line(1)` presumes fewer than ten lines.
  return { form, line: (number: number) => form.getByRole('group', { name: `Línea ${number}` }) }
}

async function pick(line: Locator, name: string) {
  // The one search field finds ingredients as well as products: "Harina de trigo" is picked here
  // although its stock is kept among the ingredients.
  await field(line, 'Producto').fill(name)
  // The options are sought in the whole page, not inside the line. A name can match several of
  // them, so the first is taken.
  await line.page().getByRole('option', { name }).first().click()
}

/**
 * Compares names exactly, including case, across all stores. The result holds the backend's own
 * objects, not copies, so a test can change a product through it or see a later change in it.
 */
const productsNamed = ({ world }: Backend, name: string) =>
  world.stores.flatMap(({ products }) => products).filter((product) => product.name === name)
/**
 * Lets a test count what was really sent: an empty result proves that the form stopped before
 * sending anything.
 */
const postsTo = (backend: Backend, end: string) =>
  backend.calls('POST /api/store').filter(({ path }) => path.endsWith(end))

test('a supplier is registered, and a known RIF leads to the stored one', async ({
  page,
  backend,
}) => {
  await button(page, 'Proveedores').click()
  await button(page, 'Nuevo proveedor').click()
  const form = dialog(page, 'Nuevo proveedor')
  await field(form, 'Letra del RIF').selectOption('G')
  // A name of one space has to count as empty, so this attempt is expected to stop at the form.
  // The list of requests below contains just the later, valid one.
  await fill(form, { 'Número del RIF': '20.000.123-4', Nombre: ' ', Email: 'sin-arroba' })
  await button(form, 'Guardar proveedor').click()
  await expect(form).toContainText('El nombre del proveedor es obligatorio')
  await fill(form, { Nombre: ' Aguas del Sur ', Email: '' })
  await button(form, 'Guardar proveedor').click()
  await expect(dialog(page, 'Proveedores')).toContainText('4 registrado(s)')
  // The name arrives trimmed, the emptied email is left out, and letter and digits are joined
  // without punctuation: G with 20.000.123-4 becomes G200001234.
  expect(postsTo(backend, '/suppliers').map(({ body }) => body)).toEqual([
    { name: 'Aguas del Sur', tax_id: 'G200001234' },
  ])

  await expect(form).toBeHidden()
  await button(page, 'Nuevo proveedor').click()
  await fill(form, { 'Número del RIF': '307915248' })
  // Typing the digits of a stored RIF is enough to swap the new supplier form for that supplier's
  // own dialog, with no button pressed.
  const known = dialog(page, 'Proveedor')
  await expect(field(known, 'Identificador fiscal (RIF)')).toHaveValue('J-30791524-8')
  await fill(known, { Teléfono: '0412-1112233' })
  // Meanwhile a colleague corrects the address.
  const stored = backend.world.suppliers.find(({ tax_id }) => tax_id === 'J307915248')!
  // Changed after the dialog has loaded the supplier. If saving sent the whole form instead of the
  // edited phone, it would put the old address back.
  stored.address = 'Av. Bolívar'
  await button(known, 'Guardar cambios').click()
  await expect(dialog(page, 'Proveedores')).toContainText('0412-1112233')
  expect(stored.address).toBe('Av. Bolívar')
})

test('an invoice raises stock and cost and is paid, with a supplier created on the way', async ({
  page,
  backend,
}) => {
  const { form, line } = await newInvoice(page)
  await fill(form, { Factura: 'A-77' })
  await pick(line(1), 'Malta')
  await field(line(1), 'Unid').selectOption('paquete')
  // With tax the line costs 3 x 24 x 1.16 = 83.52 dollars, and stock grows by 3 x 12 = 36 units.
  await fill(line(1), { Cant: '3', 'Unidades por paquete': '12', 'Costo $': '24', 'IVA %': '16' })
  await expect(line(1)).toContainText('📦 3 paq. x 12 uds. = 36 total')
  await button(form, 'Agregar línea').click()
  await pick(line(2), 'Harina de trigo')
  // A cost in bolívares is converted: at 245.10 per dollar, 490.20 is 2 dollars, so ten units add
  // 20 and the invoice totals 103.52.
  await fill(line(2), { Cant: '10', 'Costo Bs': '490,20' })

  await button(form, '+ Crear proveedor').click()
  await fill(dialog(page, 'Nuevo proveedor'), { Nombre: 'Mayorista Sur' })
  // The supplier is stored but the page gets no answer. One click must still end with the new
  // supplier selected in the invoice.
  backend.failNext({ call: `POST ${STORE}/suppliers`, losesAnswer: true })
  await button(page, 'Guardar proveedor').click()
  await expect(field(form, 'Proveedor').locator(':checked')).toHaveText('Mayorista Sur')

  // The first file input belongs to the invoice itself; lines can have file inputs of their own.
  await form.locator('input[type=file]').first().setInputFiles(PHOTO)
  await expect(form.getByAltText('Preview')).toBeVisible()

  // The phone drops the page while its owner answers a call.
  page.once('dialog', (question) => question.accept())
  await page.reload()
  // Reopening the form brings back the draft. Nothing but the photo has to be given again, and the
  // fields filled before the reload are not filled a second time.
  await newInvoice(page)
  await expect(form).toContainText('Vuelve a subir la foto')

  await form.getByText('Efectivo USDT').click()
  // The dot groups thousands: 24,510 bolívares at 245.10 are 100 dollars. With 4 more that makes
  // 104, which is 0.48 above the total of 103.52.
  await fill(form, { 'Monto Bs': '24.510', 'Monto USDT': '4' })
  await button(form, 'Registrar compra').click()
  await expect(page.getByText(/Los pagos no coinciden.*diferencia: \$0,48/)).toBeVisible()
  await fill(form, { 'Monto USDT': '3,52' })
  // The double click tries to send the invoice twice; the count of requests below must stay at
  // one.
  await button(form, 'Registrar compra').dblclick()

  await expect(form).toBeHidden()
  // The three amounts are total, paid and still owed.
  await expect(purchaseRow(page, 'A-77')).toContainText(/Mayorista Sur.*103,52.*103,52.*0,00/)
  expect(postsTo(backend, '/purchases')).toHaveLength(1)
  expect(productsNamed(backend, 'Malta')[0]?.stock).toBe(40 + 36)
  // The ten units bought bring the stock to 55, and the cost per unit is the 2 dollars converted
  // from bolívares.
  expect(backend.world.ingredients[0]).toMatchObject({ current_stock: 55, cost_per_unit_usdt: 2 })
  await expect(page.getByRole('row', { name: /Harina de trigo.*55,00/ })).toBeVisible()
})

test('a purchase on credit is a debt, which is paid later', async ({ page, backend }) => {
  const questions: string[] = []
  page.on('dialog', (question) => {
    questions.push(question.message())
    // The first question is dismissed and later ones are accepted, so the same button first leaves
    // the form open and then registers the debt.
    return questions.length > 1 ? question.accept() : question.dismiss()
  })
  const { form, line } = await newInvoice(page)
  const { id, name } = backend.world.suppliers[0]!
  await field(form, 'Proveedor').selectOption(String(id))
  await fill(form, { Factura: 'C-30' })
  await form.getByText('Efectivo USDT').click()
  // This payment method is chosen but gets no amount, so it must not reduce the debt or block the
  // purchase.
  await form.getByText('Tarjeta débito').click()
  await fill(form, { 'Monto USDT': '50' })
  await pick(line(1), 'Harina de trigo')
  // 90 x 2 = 180, plus 28.80 tax, is 208.80. After the 50 paid, 158.80 remain owed, the sum named
  // in the question.
  await fill(line(1), { Cant: '90', 'Costo $': '2', 'IVA %': '16' })
  await button(form, 'Registrar compra').click()
  await expect
    .poll(() => questions)
    .toEqual([`Quedan $158,80 por pagar a ${name}. ¿Registrar la compra a crédito?`])
  // Declining must leave the form usable, with its amounts intact and nothing sent.
  await expect(button(form, 'Registrar compra')).toBeEnabled()
  await expect(field(form, 'Monto USDT')).toHaveValue('50')
  expect(postsTo(backend, '/purchases')).toHaveLength(0)

  await button(form, 'Registrar compra').click()
  await expect(form).toBeHidden()
  await purchaseRow(page, 'C-30').click()
  const detail = dialog(page, 'Detalle de factura de compra')
  await expect(detail).toContainText('IVA incluido: $28,80 (Bs 7.058,88)')
  await expect(detail).toContainText(/Por pagar:\s*\$158,80/)
  // Paying exactly what is left has to bring the debt to zero.
  await fill(detail, { Monto: '158,80' })
  await button(detail, 'Agregar').click()
  await expect(detail).toContainText(/Por pagar:\s*\$0,00/)
})

test('a bought product with counted variants can be sold', async ({ page, backend }) => {
  const { form, line } = await newInvoice(page)
  await pick(line(1), 'Empanada')
  await fill(line(1), { Cant: '24', 'Costo $': '0,40' })
  await button(line(1), /cada variante$/).click()
  // Once the variants account for all 24 units of the line, the button that asks for them goes
  // away.
  await field(line(1), 'Cantidad').first().fill('24')
  await expect(button(line(1), /cada variante$/)).toBeHidden()
  const [empanada] = productsNamed(backend, 'Empanada')
  // The number is taken before the purchase because `empanada` is the backend's live object, whose
  // stock changes when the invoice is registered.
  const before = Number(empanada!.modifiers![0]!.modifier_stock)
  await button(form, 'Registrar compra').click()
  await expect(form).toBeHidden()
  expect(empanada!.modifiers![0]!.modifier_stock).toBe(before + 24)
})

test('a second try uses what the first one has created', async ({ page, backend }) => {
  const { form, line } = await newInvoice(page)
  await fill(line(1), { Producto: 'Gorra', Cant: '5', 'Costo $': '2' })
  await button(line(1), 'Más opciones').click()
  // The wait starts before the file is chosen, or the message could appear unobserved.
  const refusal = page.waitForEvent('dialog')
  // Six mebibytes, just enough to exceed the limit of 5 MB.
  const large = { name: 'gorra.png', mimeType: 'image/png', buffer: Buffer.alloc(6 * 2 ** 20) }
  // Not awaited, because the open message box blocks the page, and choosing the file may not
  // finish until the box is accepted below.
  void line(1).locator('input[type=file]').setInputFiles(large)
  expect((await refusal).message()).toBe('Imagen muy grande (máx 5MB)')
  await (await refusal).accept()
  await line(1).locator('input[type=file]').setInputFiles(PHOTO)
  await expect(page.getByText('Imagen lista para guardar')).toBeVisible()
  await button(line(1), 'Grupo modificador').click()
  await fill(line(1), { 'Nombre grupo': 'Color', Nombre: '#color' })
  await button(page, 'Seleccionar Color').click()
  // The last "Cant" is that of the variant. Its 4 replaces the 5 typed for the line, so stock is 4
  // and the total is 4 x 2 = 8.
  await field(line(1), 'Cant').last().fill('4')

  // The refusal comes after the new product has been created, so the second click has to reuse
  // that product.
  backend.failNext({ call: `POST ${PURCHASES}`, status: 400, body: { error: 'Mes cerrado' } })
  await button(form, 'Registrar compra').click()
  await expect(page.getByText('Mes cerrado')).toBeVisible()
  await button(form, 'Registrar compra').click()
  await expect(form).toBeHidden()

  // Matching against an array also checks its length, so a second "Gorra" would fail here.
  expect(productsNamed(backend, 'Gorra')).toMatchObject([
    { stock: 4, image_url: expect.stringContaining('/uploads/'), modifiers: [{ name: '#FF0000' }] },
  ])
  // No payment was entered, and the invoice counts as paid in full.
  expect(balanceOf(backend.world.purchases[0]!)).toEqual({ total: 8, paid: 8, outstanding: 0 })
})

test('a refused purchase shows where to create its products, and a known invoice is asked about', async ({
  page,
  backend,
}) => {
  const questions: string[] = []
  page.on('dialog', (question) => {
    questions.push(question.message())
    void (questions.length > 1 ? question.accept() : question.dismiss())
  })
  const { form, line } = await newInvoice(page)
  await field(line(1), 'Tipo').selectOption('Ing')
  // "1.500" means 1500 and not one and a half: 1500 x 0.01 gives the 15 dollars checked at the
  // end.
  await fill(line(1), { Ingrediente: 'Sémola', Cant: '1.500', 'Costo $': '0,01' })
  await button(form, 'Registrar compra').click()
  // The button for creating the ingredient is offered in the line once the purchase has been
  // refused for lack of it.
  await button(line(1), '+ Crear ingrediente').click()
  await expect(button(line(1), 'Desvincular')).toBeVisible()

  // Taken now because new purchases are put at the front: after registration, index 0 is the new
  // invoice.
  const [known] = backend.world.purchases
  await field(form, 'Proveedor').selectOption(String(known!.supplier_id))
  // Leading zeros are dropped, yet the form must still recognise the number as one already
  // registered for this supplier.
  await fill(form, { Factura: known!.invoice_number!.replace(/^0+/, '') })
  await button(form, 'Registrar compra').click()
  await expect
    .poll(() => questions)
    .toEqual([expect.stringMatching(/^La factura \w+ de .* ya está/)])
  expect(postsTo(backend, '/purchases')).toHaveLength(0)
  await button(form, 'Registrar compra').click()
  await expect(form).toBeHidden()
  expect(backend.world.purchases[0]!.items).toMatchObject([{ quantity: 1500, total_cost_usdt: 15 }])
})

test('a typed name that exists already or is typed twice creates no second product', async ({
  page,
  backend,
}) => {
  const { form, line } = await newInvoice(page)
  // Differs from the stored "Malta" by case alone. The form must ask for a choice instead of
  // creating a near duplicate.
  await fill(line(1), { Producto: 'malta', Cant: '10', 'Costo $': '0,80' })
  for (const number of [2, 3]) {
    await button(form, 'Agregar línea').click()
    await fill(line(number), { Producto: 'Gorra', Cant: '5', 'Costo $': '2' })
  }
  await button(form, 'Registrar compra').click()
  await expect(page.getByText(/^Selecciona o crea el producto/)).toBeVisible()
  await pick(line(1), 'Malta')
  await button(form, 'Registrar compra').click()
  await expect(form).toBeHidden()
  expect(productsNamed(backend, 'malta')).toHaveLength(0)
  expect(productsNamed(backend, 'Malta')).toMatchObject([{ stock: 40 + 10 }])
  expect(productsNamed(backend, 'Gorra')).toMatchObject([{ stock: 10 }])
})

test('a new store can create its first category inside its first invoice', async ({
  page,
  backend,
}) => {
  Object.assign(backend.storeOf(STORES.espiga.id), { categories: [], products: [] })
  // The page has already loaded the old categories and products, so it must read the emptied store
  // again.
  await page.reload()
  const { form, line } = await newInvoice(page)
  await fill(line(1), { Producto: 'Velas', Cant: '12', 'Costo $': '0,50' })
  await button(form, 'Registrar compra').click()
  await button(line(1), '+ Crear producto').click()
  await fill(dialog(page, 'Nueva categoría'), { Nombre: 'Fiesta' })
  await button(page, 'Guardar categoría').click()
  await expect(dialog(page, 'Nueva categoría')).toBeHidden()
  await button(form, 'Registrar compra').click()
  await expect(form).toBeHidden()
  const [category] = backend.storeOf(STORES.espiga.id).categories
  // Comparing ids shows that the product was filed under the category created from within the
  // invoice.
  expect(productsNamed(backend, 'Velas')).toMatchObject([{ stock: 12, category_id: category!.id }])
})

test('a purchase waits for a picture that is still being uploaded', async ({ page, backend }) => {
  const { form, line } = await newInvoice(page)
  await fill(line(1), { Producto: 'Catalina', Cant: '4', 'Costo $': '1' })
  await button(line(1), 'Más opciones').click()
  let letThrough = () => {}
  // A promise runs its function at once, so `letThrough` is already the real release when the
  // upload is intercepted.
  const isAllowed = new Promise<void>((resolve) => (letThrough = resolve))
  await page.route('**/api/upload', async (route) => {
    await isAllowed
    await route.continue()
  })
  await line(1).locator('input[type=file]').setInputFiles(PHOTO)
  await expect(form.getByRole('button', { name: /Registrar compra/ })).toBeDisabled()
  // Enter tries to submit past the disabled button. A purchase sent now would create the product
  // without its picture, and the last check would fail.
  await field(line(1), 'Cant').press('Enter')
  letThrough()
  await button(form, 'Registrar compra').click()
  await expect(form).toBeHidden()
  expect(productsNamed(backend, 'Catalina')).toMatchObject([
    { image_url: expect.stringContaining('/') },
  ])
})

/** Registers an invoice whose answer gets lost, and leaves the network away. */
async function registerUnanswered(page: Page, backend: Backend) {
  const { form, line } = await newInvoice(page)
  await pick(line(1), 'Harina de trigo')
  await fill(line(1), { Cant: '10', 'Costo $': '1' })
  // The invoice is stored, but neither its answer nor later requests get through until the test
  // calls `restoreNetwork`.
  backend.failNext({ call: `POST ${PURCHASES}`, losesAnswer: true, thenAwayFor: Infinity })
  await button(form, 'Registrar compra').click()
  await expect(form).toContainText('Aún no sabemos si se realizó')
  return { form, line }
}

test('an invoice whose answer got lost is found after a reload, and gets its payment', async ({
  page,
  backend,
}) => {
  const { form, line } = await registerUnanswered(page, backend)
  // While the outcome is unknown the form is locked, since changing or resending it could register
  // a second, different invoice.
  await expect(field(line(1), 'Cant')).toBeDisabled()
  await expect(button(form, 'Registrar compra')).toBeDisabled()

  backend.restoreNetwork()
  let letThrough = () => {}
  const isAllowed = new Promise<void>((resolve) => (letThrough = resolve))
  // Holding these requests back keeps the outcome open after the reload, long enough to see that
  // the form is still locked.
  await page.route(`**${PURCHASES}`, async (route) => {
    await isAllowed
    await route.continue()
  })
  await page.reload()
  await newInvoice(page)
  await expect(field(line(1), 'Cant')).toHaveValue('10')
  await expect(button(form, 'Registrar compra')).toBeDisabled()
  letThrough()
  await expect(purchaseRow(page, 'Sin proveedor')).toContainText(/10,00.*10,00.*0,00/)
  await expect(form).toBeHidden()
  // The count would be higher if the invoice had been registered again instead of being found.
  expect(backend.world.purchases).toHaveLength(5)
  expect(backend.world.purchases[0]?.payments).toHaveLength(1)
})

test('a second invoice can be begun before the first is confirmed, and outlasts a reload', async ({
  page,
  backend,
}) => {
  const { form, line } = await registerUnanswered(page, backend)
  // Closing the form does not give up the unconfirmed invoice; its confirmation still appears
  // after the reload.
  await button(form, 'Cancelar').click()
  await newInvoice(page)
  await fill(line(1), { Cant: '7', 'Costo $': '2' })
  backend.restoreNetwork()
  // Leaving the page raises a question. With a listener present Playwright does not answer by
  // itself, so the listener must accept or the reload would hang.
  page.once('dialog', (leaving) => void leaving.accept())
  await page.reload()
  await expect(page.getByText('Compra registrada')).toBeVisible()
  await newInvoice(page)
  // The second draft must survive both the reload and the confirmation of the first invoice.
  await expect(field(line(1), 'Cant')).toHaveValue('7')
})

test('a new price from an invoice offers to change the price in Fires, even on a bad connection', async ({
  page,
  backend,
}) => {
  // The product needs a price in Fires beforehand, so that raising the dollar price from 1 to 2
  // leaves it out of step.
  Object.assign(productsNamed(backend, 'Malta')[0]!, { price_usdt: 1, price_fires: 100 })
  await page.reload()
  const { form, line } = await newInvoice(page)
  await pick(line(1), 'Malta')
  await fill(line(1), { Cant: '10', 'Costo $': '1' })
  await button(line(1), 'Más opciones').click()
  await field(form, 'Precio de venta').selectOption({ label: 'Precio fijo' })
  await field(form, 'Precio venta USD').fill('2')
  backend.failNext({ call: `POST ${PURCHASES}`, losesAnswer: true, thenAwayFor: Infinity })
  await button(form, 'Registrar compra').click()
  await expect(form).toContainText('Aún no sabemos si se realizó')
  backend.restoreNetwork()
  // The notice depends on the page finding out by itself that the purchase went through, hence the
  // longer wait.
  await expect(page.getByText('Precio en Fuegos de antes: Malta')).toBeVisible({ timeout: 15_000 })
})

test('an invoice outlasts a page that is dropped while it is being sent', async ({
  page,
  backend,
}) => {
  const { form, line } = await newInvoice(page)
  await fill(line(1), { Producto: 'Gorra', Cant: '5', 'Costo $': '2' })
  const isMade = new Promise<void>((resolve) =>
    page.route('**/product', async (route) => {
      // The backend creates the product, but the route never passes the answer on, so the page is
      // dropped without knowing about it.
      await route.fetch()
      resolve()
    }),
  )
  await button(form, 'Registrar compra').click()
  await isMade
  await page.reload()
  await page.unrouteAll({ behavior: 'ignoreErrors' })

  await newInvoice(page)
  // This time the purchase does not reach the backend at all, so after the reload it must be
  // reported as not done and be open to another try.
  backend.failNext({ call: `POST ${PURCHASES}`, neverArrives: true, thenAwayFor: Infinity })
  await button(form, 'Registrar compra').click()
  await expect(form).toContainText('Aún no sabemos si se realizó')
  backend.restoreNetwork()
  await page.reload()
  await expect(page.getByText('La operación anterior no se realizó')).toBeVisible()

  await newInvoice(page)
  await button(form, 'Registrar compra').click()
  await expect(form).toBeHidden()
  // Three submissions, one product: the one made before the first reload is found and used, and
  // its stock is counted once.
  expect(productsNamed(backend, 'Gorra')).toMatchObject([{ stock: 5 }])
  await newInvoice(page)
  // Success must also clear the stored draft, or the finished invoice would come back in the next
  // form.
  await expect(field(line(1), 'Producto')).toHaveValue('')
})

test('payments interrupted by a reload are sent automatically, once', async ({ page, backend }) => {
  // Installed before the payment is sent, so that the timers behind its repetition can be moved
  // forward instead of waited for.
  await page.clock.install()
  const { form, line } = await newInvoice(page)
  await pick(line(1), 'Harina de trigo')
  await fill(line(1), { Cant: '10', 'Costo $': '1' })
  // The handler neither continues nor answers, so the payment hangs and does not reach the
  // backend.
  await page.route('**/payments', () => undefined)
  const paying = page.waitForRequest('**/payments')
  await button(form, 'Registrar compra').click()
  await paying
  // Leaving for another page cuts the payment off in mid-flight, after the invoice itself was
  // registered.
  await page.goto('/profile')
  await page.unrouteAll({ behavior: 'ignoreErrors' })
  await page.goto('/store/la-espiga/dashboard?tab=inventory')

  await expect(page.getByText('no llegó la respuesta de sus pagos')).toBeVisible()
  await page.clock.fastForward(31_000)
  await passTimeUntil(page, page.getByText('Pagos registrados'))
  await expect(purchaseRow(page, 'Sin proveedor')).toContainText(/10,00.*10,00.*0,00/)
  // The intercepted request was not delivered, so this single payment comes from the automatic
  // repetition.
  expect(backend.world.purchases[0]?.payments).toHaveLength(1)
})

test('a long invoice draws all its rows for the printer', async ({ page, backend }) => {
  const purchase = backend.world.purchases[0]!
  // Each copy gets its own id from 0 to 119. No reload is needed because opening an invoice
  // fetches its details.
  purchase.items = Array.from({ length: 120 }, (_, id) => ({ ...purchase.items[0]!, id }))
  await purchaseRow(page, purchase.invoice_number!).click()
  // Counts rows present in the document, so a table that draws just the visible part of a long
  // list would fail.
  await expect(page.getByRole('table', { name: 'Ítems' }).locator('tbody tr')).toHaveCount(120)
})

test('a photo is read into the form, and opens from the registered invoice', async ({ page }) => {
  const { form, line } = await newInvoice(page)
  await expect(button(form, 'Extraer datos')).toBeDisabled()
  await form.locator('input[type=file]').setInputFiles(PHOTO)
  await button(form, 'Extraer datos').click()
  await expect(field(form, 'Proveedor')).toHaveValue('supplier-molinos')
  await expect(field(line(2), 'Costo $')).toHaveValue('0,50')
  // The flour is found as an ingredient. Reading the photo again adds nothing.
  await expect(field(line(1), 'Tipo')).toHaveValue('ingredient')
  await button(form, 'Leer factura').click()
  await page.getByText('El asistente analizó la factura (preview)').waitFor()
  await expect(line(2)).toBeVisible()
  await expect(line(3)).toBeHidden()
  await button(line(1), 'Desvincular').click()
  await fill(line(1), { Ingrediente: 'Sémola' })
  await button(line(1), 'Más opciones').click()
  await button(line(1), '+ Crear ingrediente').click()
  await expect(button(line(1), 'Desvincular')).toBeVisible()
  await button(form, 'Registrar compra').click()

  await purchaseRow(page, '001342').click()
  // The wait is set up before the click so that the new tab cannot open unnoticed.
  const opened = page.context().waitForEvent('page')
  await page.getByAltText('Imagen de la factura').click()
  await expect(await opened).toHaveURL(/^blob:/)
})

test('the data read from a photo are kept even if the phone drops the page', async ({ page }) => {
  const { form } = await newInvoice(page)
  await form.locator('input[type=file]').setInputFiles(PHOTO)
  await putAway(page)
  await button(form, 'Extraer datos').click()
  await expect(field(form, 'Proveedor')).toHaveValue('supplier-molinos')
  await page.evaluate(vanish)
  // Nothing is typed or clicked between the supplier appearing and this reload, so the data read
  // must have been stored without help from the user.
  await page.reload()
  await expect(field((await newInvoice(page)).form, 'Proveedor')).toHaveValue('supplier-molinos')
})

test('a payment in bolívares lowers the debt once, even if its answer gets lost', async ({
  page,
  backend,
}) => {
  await purchaseRow(page, '004518').click()
  const detail = dialog(page, 'Detalle de factura de compra')
  await expect(detail).toContainText(/Por pagar:\s*\$71,00/)
  await field(detail, 'Divisa').selectOption('bs')
  await fill(detail, { Monto: '2.500' })
  await button(detail, 'Agregar').click()
  // An amount in bolívares cannot be turned into dollars without a rate, so the payment is stopped
  // here and not sent.
  await expect(detail).toContainText('Tasa inválida')

  // 2500 / 250 = 10 dollars, which lowers the debt from 71 to 61. Counting the payment twice would
  // give 51.
  await fill(detail, { 'Tasa Bs/USD': '250' })
  // The path of a payment begins with that of the purchases, so this also catches the payment
  // about to be sent.
  backend.failNext({ call: `POST ${PURCHASES}`, losesAnswer: true })
  await button(detail, 'Agregar').click()
  await expect(detail).toContainText(/Por pagar:\s*\$61,00/)
  await expect(field(detail, 'Monto')).toHaveValue('')
  // The original amount and its rate are sent, and the dollar amount is left null. A single entry
  // shows that the lost answer led to no second payment.
  expect(postsTo(backend, '/payments').map(({ body }) => body)).toMatchObject([
    { currency: 'bs', amount_original: 2500, amount_usdt: null, exchange_rate: 250, paid_at: null },
  ])
  await button(detail, 'Cerrar').click()
  await expect(purchaseRow(page, '004518')).toContainText('61,00')
})

test('an invoice that cannot be read says so and closes', async ({ page, backend }) => {
  // This status is not tried again, so that the test needs no timer.
  backend.failNext({ call: `GET ${PURCHASES}/`, status: 401, body: {} })
  // The list has already loaded, so the refused request is the one for this invoice's details. The
  // dialog must close instead of staying open and empty.
  await purchaseRow(page, '004518').click()
  await expect(page.getByText('No se pudo cargar la factura de compra')).toBeVisible()
  await expect(page.getByRole('dialog')).toBeHidden()
})
