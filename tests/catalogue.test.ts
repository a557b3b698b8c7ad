/*
 * Drives a shop's dashboard in a real browser and checks what reaches the backend: products, CSV
 * import and export, categories and travel plans. Tests mostly act through visible labels and
 * roles, then read the backend's own objects, which they also change behind the page's back to
 * play a colleague or a buyer. `backend.failNext` is armed just before the click it should hit,
 * and dialog or download listeners are registered before the action that raises them. The helpers
 * lean on starting data with 13 products in the bakery, so products may be altered, but not added
 * or removed, before `openProducts` runs.
 */
import { readFile } from 'node:fs/promises'
import type { Page, Route } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PASSWORD, PEOPLE, STORES } from '../backend/server/people.ts'
import { addOffer } from '../backend/store_finance/storeOffers.ts'
import { button, expect, passTimeUntil, putAway, signInAs, test } from './app.ts'

/**
 * Used for arming faults and for looking up recorded calls, both of which name a call as method,
 * space and path.
 */
const STORE = `/api/store/${STORES.espiga.id}`
/**
 * Uploaded from memory as a PNG, so the test needs no picture file on disk.
 */
const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

test.use({ viewport: { width: 1280, height: 900 } })

/**
 * Both a page and a locator have these two methods, so a search can be narrowed to one dialog when
 * a label such as "Categoría" also occurs in the list behind it.
 */
type Within = Pick<Page, 'getByRole' | 'getByLabel'>
/**
 * Without `exact`, "Nombre" would also match "Nombre del modificador" and "Nombre del elemento",
 * and an action on several matches fails in Playwright.
 */
const field = (within: Within, label: string) => within.getByLabel(label, { exact: true })
const rows = (page: Page) => page.getByRole('table', { name: 'Productos' }).locator('tbody tr')
/**
 * Matches a part of the row's text, so "Malta" also finds "Malta (copia)". Once a copy exists, a
 * single-row action needs the longer name.
 */
const row = (page: Page, name: string) => rows(page).filter({ hasText: name })
/**
 * Creating and editing share one dialog whose title changes, so the pattern accepts both titles.
 */
const editor = (page: Page) => page.getByRole('dialog', { name: /^(Nuevo|Editar) producto$/ })
const bakery = (backend: Backend) => backend.storeOf(STORES.espiga.id)
/**
 * Looks the product up by its present name on each call and returns the live object, so assigning
 * to it changes the backend without any event to the page. The `!` hides a missing product: after
 * a rename, the old name gives undefined.
 */
const stored = (backend: Backend, name: string) =>
  bakery(backend).products.find((product) => product.name === name)!

async function openProducts(page: Page) {
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard?tab=products')
  // The text proves that the whole list has loaded. A test that adds or removes a product of this
  // store beforehand would wait here until it times out.
  await page.getByText('Mostrando 13 de 13 producto(s).').waitFor()
}

async function save(page: Page) {
  // The dialog closing is the sign that the save succeeded, which lets callers read the backend
  // straight afterwards. Where a save should be refused or fail, the tests click the button
  // themselves, because the dialog then stays open.
  await button(page, 'Guardar cambios').click()
  await expect(editor(page)).toBeHidden()
}

test('a field in a long dialog scrolls into view when the keyboard reaches it', async ({
  page,
}) => {
  // In a lower window the checkbox should start below the visible part of the dialog. With enough
  // room for the whole form, the check would pass without any scrolling.
  await page.setViewportSize({ width: 1280, height: 600 })
  await openProducts(page)
  await button(page, '+ Nuevo producto').click()
  await editor(page).getByRole('checkbox', { name: 'pertenece a otro usuario' }).focus()
  await expect(editor(page).getByText('pertenece a otro usuario')).toBeInViewport()
})

test("a product with variants, pictures and a tier is created, and only that tier's customers see it", async ({
  page,
  backend,
  browser,
}) => {
  // Triples the time limit, as this test fills in nearly the whole form and then signs in two
  // customers.
  test.slow()
  // Has to happen before the page loads its products. The hint about sacks or containers, checked
  // further down, must stay away for a product with this unit.
  stored(backend, 'Malta').unit = 'unit'
  await openProducts(page)
  await button(page, '+ Nuevo producto').click()
  await field(page, 'Nombre').fill('Combo playero')
  await expect(editor(page)).toContainText('Con 0 no se vende ni se ve en tu tienda')
  // Typed key by key so that the field's filter sees each character: "12-a3" is stored as "123".
  await field(page, 'SKU').pressSequentially('12-a3')
  // A decimal comma is accepted, and the price is stored as the number 4.5.
  await field(page, 'Precio USD').fill('4,5')
  await editor(page)
    .locator('[type=file]')
    .setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: PIXEL })
  await expect(page.getByText('1/10 imágenes')).toBeVisible()

  await button(page, 'Nueva').click()
  const category = page.getByRole('dialog', { name: 'Nueva categoría' })
  await field(category, 'Nombre').fill('Combos')
  // Enter must submit the category dialog alone; the product editor under it stays open with its
  // contents and is used on the next step.
  await page.keyboard.press('Enter')
  await expect(category).toBeHidden()
  await field(editor(page), 'Categoría').selectOption({ label: 'Combos' })

  await button(page, /^Visible solo para/).click()
  await button(page, 'Frecuente').click()
  await page.getByText('Este producto pertenece a otro usuario').click()
  await field(page, 'Buscar usuario').pressSequentially('rosa')
  // Typing a name is not enough: the product stores the id of its owner, so Enter without a chosen
  // suggestion must bring up a message instead of accepting the text.
  await page.keyboard.press('Enter')
  await expect(page.getByText('Elige un usuario de la lista')).toBeVisible()
  await page.getByRole('option', { name: /Rosa Mata/ }).click()

  await page.getByText('Usa modificadores', { exact: true }).click()
  // Switching modifiers on without adding a group must block the save and leave the form open.
  await button(page, 'Guardar cambios').click()
  await expect(page.getByText(/^Agrega al menos un modificador/)).toBeVisible()
  await button(page, '+ Agregar grupo').click()
  await field(page, 'Nombre del modificador').fill('Con')
  // This number is a probe for the switch below. Counting stock per option replaces it with the
  // options' sum, 0 at first; switching back must restore 40. The third click leaves counting on
  // for the rest of the test.
  await field(page, 'Stock').fill('40')
  const counting = page.getByText('¿Stock?')
  await counting.click()
  await expect(field(page, 'Stock')).toHaveValue('0')
  await counting.click()
  await expect(field(page, 'Stock')).toHaveValue('40')
  await counting.click()
  // "@" in an option's name searches the shop's products and links the chosen one, while "#color",
  // used for the second option, opens a colour picker.
  await field(page, 'Nombre del elemento').pressSequentially('@mal')
  await page.getByRole('option', { name: 'Malta' }).click()
  // No price is typed for this option: the 3.3 expected in the backend follows from linking three
  // units of the product.
  await field(page, 'Cant.').fill('3')
  await expect(editor(page)).toContainText('Solo se vende mientras alcance «Malta»')
  await expect(page.getByText('no por saco o envase')).toBeHidden()
  // The dot separates thousands, so this means 1004 units, not about one. With the 2 units of the
  // colour below, the product's stock becomes 1006 and is shown as "1.006".
  await field(page, 'Stock Disp.').fill('1.004')
  await button(page, '+ Agregar elemento').click()
  await field(page, 'Nombre del elemento').last().pressSequentially('#color')
  // Five digits are not a colour, so the button stays disabled until the sixth is there. The
  // colour is stored in capitals, as "#3498DB".
  await field(page, 'Código HEX').fill('#3498d')
  await expect(button(page, 'Seleccionar Color')).toBeDisabled()
  await field(page, 'Código HEX').fill('#3498db')
  await button(page, 'Seleccionar Color').click()
  await field(page, 'Stock Disp.').last().fill('2')
  await button(page, '+ Agregar grupo').click()
  // Stock can be counted in one group at a time, as the first group already counts it. The second
  // switch must refuse and stay off, and the group is then removed so that it can't hold up the
  // save.
  await page.getByText('¿Stock?').last().click()
  await expect(page.getByRole('alert')).toHaveText('Junta talla y color en un grupo: «M rojo».')
  await expect(page.getByRole('switch', { name: '¿Stock?' }).last()).not.toBeChecked()
  await button(page, 'Quitar').last().click()
  // A surcharge typed in bolívares is stored in dollars: 490.20 becomes 2, which means a rate of
  // 245.10 Bs per dollar in the test data. Another rate there would break the expectation below.
  await field(page, 'Precio +Bs').last().pressSequentially('490,20')
  await expect(field(page, 'Stock')).toHaveValue('1.006')

  // The first save fails with a server error. The second sends the same form again, which shows
  // that nothing typed was lost.
  backend.failNext({ call: `POST ${STORE}/product`, status: 500 })
  await button(page, 'Guardar cambios').click()
  await expect(page.getByText('Error al crear producto')).toBeVisible()
  await save(page)
  await expect(row(page, 'Combo playero')).toContainText('Con (2)')
  expect(stored(backend, 'Combo playero')).toMatchObject({
    sku: '123',
    price_usdt: 4.5,
    stock: 1006,
    image_url: expect.stringMatching(/^\/uploads\//),
    conjunto_users: [{ id: PEOPLE.rosa.id }],
    modifiers: [
      { name: 'Malta', linked_product_qty: 3, price_adjustment_usdt: 3.3, modifier_stock: 1004 },
      { name: '#3498DB', price_adjustment_usdt: 2, modifier_stock: 2 },
    ],
  })

  for (const [person, count] of [
    ['maria', 1],
    ['valeria', 0],
  ] as const) {
    // A page opened from the browser gets a context of its own, so the customer's session does not
    // replace the merchant's. Later paths start with a slash, so just the origin of this address
    // matters.
    const shop = await browser.newPage({ baseURL: page.url() })
    await signInAs(shop, person)
    await shop.goto('/store/la-espiga')
    // Waits for a product that everyone sees. Without it, a count of 0 would also pass on a shop
    // that has not loaded yet.
    await shop.getByText('Pan canilla').first().waitFor()
    await expect(shop.getByText('Combo playero')).toHaveCount(count)
  }
})

test('an extra is not charged unless it is chosen, and the editor says what buyers have to choose', async ({
  page,
  browser,
}) => {
  await openProducts(page)
  await button(page, '+ Nuevo producto').click()
  await field(page, 'Nombre').fill('Hamburguesa')
  await field(page, 'Precio USD').fill('5')
  await field(page, 'Stock').fill('20')
  await page.getByText('Usa modificadores', { exact: true }).click()
  await button(page, '+ Agregar grupo').click()
  await field(page, 'Nombre del modificador').fill('Para ponerle')
  await field(page, 'Nombre del elemento').fill('Tocineta')
  await field(page, 'Precio +USD').pressSequentially('2')
  await button(page, '+ Agregar elemento').click()
  await field(page, 'Nombre del elemento').last().fill('Queso')
  await field(page, 'Precio +USD').last().pressSequentially('1')
  // A required group comes with its first option chosen, so each buyer would pay 5 + 2 = 7 dollars
  // without asking for bacon. The editor has to say so before the merchant saves.
  await expect(editor(page)).toContainText(
    'Cada cliente elige siempre uno. Viene elegido «Tocineta» (+$2,00).',
  )
  await button(page, 'Son extras: que sea opcional').click()
  await expect(editor(page)).toContainText('Opcional: nadie tiene que elegir.')
  await save(page)

  const shop = await browser.newPage({ baseURL: page.url() })
  await signInAs(shop, 'maria')
  await shop.goto('/store/la-espiga')
  const card = shop.getByRole('article').filter({ hasText: 'Hamburguesa' })
  await expect(card).toContainText('$5,00')
  await button(shop, 'Agregar Hamburguesa').click()
  await button(shop, /^Abrir carrito/).click()
  // With the group optional, adding the product straight from its card costs the plain 5 dollars,
  // not 7.
  await expect(shop.getByRole('dialog')).toContainText('Subtotal tienda actual$5,00')
})

test('an edit outlasts a dropped page, leaves untouched options alone, and undoes no sale made meanwhile', async ({
  page,
  backend,
}) => {
  await openProducts(page)
  await button(row(page, 'Cachito'), 'Editar').click()
  await field(page, 'Precio USD').fill('2')
  // Stands for sales made while the editor is open. The page learns of them through the event
  // below.
  stored(backend, 'Cachito de jamón').stock = 38
  // An event sent before the page has subscribed is lost, so it is sent again on each attempt. The
  // short inner timeout ends a failed attempt early enough to leave room for another.
  await expect(async () => {
    backend.emit(`store:${STORES.espiga.id}:orders`, 'store:new-order', {
      storeId: STORES.espiga.id,
      orderId: 'any',
    })
    await expect(field(page, 'Stock')).toHaveValue('38', { timeout: 2000 })
  }).toPass()
  // The phone drops the page while its user reads a price list in another application.
  await putAway(page)
  // Must be registered before the reload, which can raise the browser's question about unsaved
  // changes. Being a `once` listener, it would otherwise stay and accept whichever dialog comes
  // next.
  page.once('dialog', (leaving) => void leaving.accept())
  await page.reload()
  await button(row(page, 'Cachito'), 'Editar').click()
  // The typed price comes back from the draft, as it was never saved to the backend.
  await expect(field(page, 'Precio USD')).toHaveValue('2')
  // A colleague corrects the name, and no event tells this page.
  stored(backend, 'Cachito de jamón').name = 'Cachito grande'
  await save(page)
  // The call is given without a product id and still finds the request, so the start of the path
  // is enough.
  const [update] = backend.calls('PATCH /api/store/product/')
  // The new name was set after the editor had been opened again, so it can be in the body only if
  // saving reads the product afresh and puts just the merchant's own changes on top.
  expect(update!.body).toMatchObject({
    name: 'Cachito grande',
    price_usdt: '2',
    is_menu_item: true,
    has_modifiers: true,
  })
  expect(update!.body).not.toHaveProperty('modifierGroups')
  // Stock was not edited, so it must not be sent: a number from this page would undo sales made
  // since it was read. The same goes for the option groups.
  expect(update!.body).not.toHaveProperty('stock')
})

test('a service with a calendar asks its buyers for an hour', async ({ page, backend }) => {
  // The array is taken once and searched anew by `service`, which therefore also finds products
  // created later in the test.
  const { products } = backend.storeOf(STORES.brisa.id)
  const service = (name: string) => products.find((one) => one.name === name)!
  // A calendar is stored as an ordinary option whose name carries the "#calendario" mark. This
  // shape is expected both for the repaired service and for the new one.
  const asking = {
    has_modifiers: true,
    modifiers: [{ group_name: 'Cita', name: 'Elegir horario #calendario', max_selection: 1 }],
  }
  // This service got its calendar before a calendar came with the option: saving adds it.
  Object.assign(service('Manicure'), { modifiers: [], has_modifiers: false })
  await signInAs(page, 'admin')
  await page.goto('/store/brisa-spa/dashboard?tab=products')
  await button(row(page, 'Manicure'), 'Editar').click()
  await field(page, 'Precio USD').fill('10')
  await save(page)
  expect(service('Manicure')).toMatchObject({ price_usdt: 10, ...asking })

  await button(page, '+ Nuevo producto').click()
  await field(page, 'Nombre').fill('Barba')
  await field(page, 'Tipo de ítem').selectOption('Servicio')
  // A locator is resolved again at each use, so this one still works after the page has moved to
  // the shop and back.
  const calendar = page.getByText('Activar calendario para este servicio')
  await calendar.click()
  await save(page)
  expect(service('Barba')).toMatchObject({ has_calendar: true, ...asking })
  await page.goto('/store/brisa-spa')
  await button(page, 'Agregar Barba').click()
  await button(page, 'Agregar al carrito').click()
  // Doubles as the check: it fails unless adding the service has led the buyer to a choice of
  // professionals.
  await page.getByLabel('Profesional').selectOption('Patricia León')

  await page.goto('/store/brisa-spa/dashboard?tab=products')
  await button(row(page, 'Barba'), 'Editar').click()
  await calendar.click()
  await save(page)
  // Switching the calendar off also has to remove the option that came with it. As that was the
  // sole option, the product ends up without modifiers.
  expect(service('Barba')).toMatchObject({
    has_calendar: false,
    has_modifiers: false,
    modifiers: [],
  })

  // Deleting names the open bookings: their customers still come.
  await button(page, 'Borrar productos').click()
  await row(page, 'Masaje relajante').locator('label').first().click()
  // The browser's question blocks the page, so the click below can't finish until it is answered;
  // the answer must be prepared first. It is dismissed, so nothing is deleted, and its text is
  // handed on for the check.
  const asked = page.waitForEvent('dialog').then(async (question) => {
    await question.dismiss()
    return question.message()
  })
  await button(page, 'Borrar seleccionados (1)').click()
  // The date and time of the booking are matched loosely, as any digits and separators.
  expect(await asked).toMatch(
    /^¿Seguro que deseas borrar 1 producto\(s\)\? Esta acción no se puede deshacer\.\n\nSigue reservado: Masaje relajante: [\d/, :]+ María Pérez\./,
  )
})

test('a product that is being written outlasts an expired session', async ({ page, backend }) => {
  await openProducts(page)
  await button(page, '+ Nuevo producto').click()
  await field(page, 'Nombre').fill('Catalina')
  // The session ends at the moment of saving. The page must ask for the password above the open
  // editor instead of leaving for a sign-in page, which would discard the form.
  backend.failNext({ call: `POST ${STORE}`, endsSessions: true })
  await button(page, 'Guardar cambios').click()
  await page.getByLabel('Tu contraseña').fill(PASSWORD)
  await page.keyboard.press('Enter')
  // Signing in again leaves the editor open, and the save is pressed once more.
  await save(page)
  expect(stored(backend, 'Catalina')).toBeDefined()
})

/** Stores a new product without telling the page that it worked. */
async function createUnanswered(page: Page, backend: Backend, name: string) {
  await openProducts(page)
  await button(page, '+ Nuevo producto').click()
  await field(page, 'Nombre').fill(name)
  // The product is stored, but its answer is dropped and the network stays away, so the page can't
  // find out what happened. This lasts until `restoreNetwork` is called, which is left to the
  // caller.
  backend.failNext({ call: `POST ${STORE}/product`, losesAnswer: true, thenAwayFor: Infinity })
  await button(page, 'Guardar cambios').click()
  await expect(editor(page)).toContainText('Aún no sabemos si se realizó')
  // The form is locked until the outcome is known, as it closes then.
  await expect(field(page, 'Nombre')).toBeDisabled()
}

/**
 * Drops the page before the new product is confirmed. The confirmation comes while another product
 * is open.
 */
async function findBesideAnother(page: Page, backend: Backend) {
  await putAway(page)
  // Restored after the page is put away. In the other order, the open page could confirm the
  // product by itself, and the reload would no longer find an unconfirmed one.
  backend.restoreNetwork()
  page.once('dialog', (leaving) => void leaving.accept())
  await page.reload()
  // The new product is opened to add its photo.
  await button(row(page, 'Tequeño'), 'Editar').click()
  // The confirmation arrives for the earlier attempt while the stored product itself is being
  // edited. Closing the editor afterwards leaves the list free for the test to open a new form.
  await expect(page.getByText('Producto creado')).toBeVisible()
  await button(editor(page), 'Cancelar').click()
}

test('a product is created, copied and imported once, though each answer gets lost', async ({
  page,
  backend,
}) => {
  await createUnanswered(page, backend, 'Tequeño')
  // A second click here could create the product twice, so the button stays locked while the
  // outcome is open.
  await expect(button(page, 'Guardar cambios')).toBeDisabled()
  backend.restoreNetwork()
  // Restoring the network changes the test's backend, not the browser, so the browser's own
  // "online" event has to be sent by hand to wake the page.
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(editor(page)).toBeHidden({ timeout: 15_000 })

  backend.failNext({ call: 'POST /api/store/product/', losesAnswer: true })
  await button(row(page, 'Tequeño'), 'Duplicar').click()
  await expect(page.getByText('Producto duplicado')).toBeVisible()

  await button(page, 'Importar CSV').click()
  await page.locator('[type=file]').setInputFiles({
    name: 'a.csv',
    mimeType: 'text/csv',
    buffer: Buffer.from('nombre\nTequeño XL'),
  })
  backend.failNext({ call: `POST ${STORE}/products/bulk`, losesAnswer: true })
  await button(page, 'Comenzar Importación').click()
  await expect(page.getByText('Importación completada: 1 creados.')).toBeVisible()
  // The original, its copy and "Tequeño XL" make three. Each of the three calls lost its answer,
  // so a careless repetition would show up here as a fourth row.
  await expect(row(page, 'Tequeño')).toHaveCount(3)
})

test('a new product that turns out to be stored leaves no draft behind', async ({
  page,
  backend,
}) => {
  await createUnanswered(page, backend, 'Tequeño')
  await findBesideAnother(page, backend)
  // The draft belonged to a product that now exists. Offering it again would invite the merchant
  // to create a second one.
  await button(page, '+ Nuevo producto').click()
  await expect(field(page, 'Nombre')).toHaveValue('')
})

test('a second new product can be begun before the first is confirmed, and its draft is kept', async ({
  page,
  backend,
}) => {
  await createUnanswered(page, backend, 'Tequeño')
  // Closing the editor while the outcome is unknown asks a question first, so its answer is
  // prepared here.
  page.once('dialog', (leaving) => void leaving.accept())
  await button(editor(page), 'Cancelar').click()
  await button(page, '+ Nuevo producto').click()
  await field(page, 'Nombre').pressSequentially('Tequeño XL')
  await expect(field(page, 'Nombre')).toHaveValue('Tequeño XL')
  await findBesideAnother(page, backend)
  await button(page, '+ Nuevo producto').click()
  // Confirming the first product may clear its own draft, but not that of the second one, which
  // was begun in the meantime.
  await expect(field(page, 'Nombre')).toHaveValue('Tequeño XL')
  await button(page, 'Empezar de cero').click()
  await expect(field(page, 'Nombre')).toHaveValue('')
  await expect(editor(page)).not.toContainText('Sigues con lo que dejaste')
})

test('after an import, the old prices of portions, Fires and offers can be updated', async ({
  page,
  backend,
}) => {
  const whole = stored(backend, 'Golfeado')
  const portions = stored(backend, 'Quesillo')
  // The starting values fit together: 2 dollars equal 200 Fires, half a product costs 1 and the
  // offer costs 1.50. Raising the price to 3 should therefore suggest 300 Fires and 1.50 for the
  // half.
  Object.assign(whole, { price_usdt: 2, price_fires: 200 })
  portions.has_modifiers = true
  portions.modifiers = [
    {
      id: 'half',
      group_name: 'Peso',
      name: 'Medio',
      price_adjustment_usdt: 1,
      linked_product_id: whole.id,
      linked_product_qty: 0.5,
      linked_product_unit: 'kg',
    },
  ]
  const texts = { title: 'Golfeado de enero', body: null }
  const pictures = { hero_image_url: null, lobby_image_url: null }
  const terms = { product_id: whole.id, price_override_usdt: 1.5 }
  addOffer(backend.world, bakery(backend), 'store', { ...texts, ...pictures }, terms)
  await openProducts(page)
  await button(page, 'Importar CSV').click()
  await page.locator('[type=file]').setInputFiles({
    name: 'precios.csv',
    mimeType: 'text/csv',
    buffer: Buffer.from(`id;nombre;precio_usdt\n${whole.id};Golfeado;3`),
  })
  // The first try changes the prices, but its answer gets lost.
  backend.failNext({ call: `POST ${STORE}/products/bulk`, losesAnswer: true })
  await button(page, 'Comenzar Importación').click()
  await page.getByText('Error en la importación masiva').waitFor()
  // The notice about offers has to appear even though this request for them gets lost.
  backend.failNext({
    call: `GET /api/gran-tarvo-offers/store/${STORES.espiga.id}`,
    neverArrives: true,
  })
  // By now the backend already holds the new price, so comparing with it would show no change. The
  // notices must still work from the prices before the first try.
  await button(page, 'Comenzar Importación').click()
  await expect(page.getByText('Opciones con el precio de antes: Quesillo')).toBeVisible()
  await expect(
    page.getByText('Ofertas con el precio de antes: Golfeado de enero ($1,50)'),
  ).toBeVisible()
  await button(page, 'Desactivar').click()
  // The click returns before the backend has changed, hence the polling here and after the next
  // two clicks.
  await expect.poll(() => backend.world.offerTerms[0]!.is_active).toBe(false)
  // This notice is shown once there is room beside the import's result.
  await expect(page.getByText('Precio en Fuegos de antes: Golfeado')).toBeVisible()
  // The notices for Fires and for portions both offer this button, so the first one is picked.
  // After it is used one button is left, and the next click needs no `first()`.
  await button(page, 'Actualizar').first().click()
  await expect.poll(() => stored(backend, 'Golfeado').price_fires).toBe(300)
  await button(page, 'Actualizar').click()
  await expect
    .poll(() => stored(backend, 'Quesillo').modifiers?.[0]?.price_adjustment_usdt)
    .toBe(1.5)
})

test('a name that exists leads to that product; Escape closes only the suggestions', async ({
  page,
}) => {
  await openProducts(page)
  await button(page, '+ Nuevo producto').click()
  await field(page, 'Nombre').pressSequentially('caf')
  await page.getByRole('option', { name: /Café marrón/ }).waitFor()
  // Escape has to close the suggestions alone. If it closed the editor too, typing on in the next
  // step would fail.
  await page.keyboard.press('Escape')
  // The field now reads "cafe", which must find "Café marrón" without the accent.
  await field(page, 'Nombre').pressSequentially('e')
  await page.getByRole('option', { name: /Café marrón/ }).click()
  // Choosing the existing product turns the form for a new one into its editor; the modifier name
  // checked next shows that its options were loaded, too.
  await expect(page.getByRole('heading', { name: 'Editar producto' })).toBeVisible()
  await expect(field(page, 'Nombre del modificador')).toHaveValue('Tamaño')
  await button(page, 'Cancelar').click()
  await expect(editor(page)).toBeHidden()
})

test('a mistyped price doesn’t reach the portions that are sold from the product', async ({
  page,
  backend,
}) => {
  const [bread, sandwich] = ['Pan canilla', 'Cachito de jamón'].map((name) => stored(backend, name))
  const price = Number(bread!.price_usdt)
  // Two units at the current price make the option match its source, so it counts as up to date
  // until the price of the bread changes.
  const half = {
    id: 'medio',
    name: 'Medio',
    group_name: 'Pan',
    linked_product_id: bread!.id,
    linked_product_qty: 2,
    price_adjustment_usdt: price * 2,
  }
  Object.assign(sandwich!, { has_modifiers: true, modifiers: [half] })
  await openProducts(page)
  const offer = page.getByText('Opciones con el precio de antes: Cachito de jamón')
  // 80 is the slip and 8 the correction. Each save offers to update the linked option but leaves
  // it alone, so the slip never gets into it. The final click works out 8 × 2 = 16, not 160.
  for (const typed of ['80', '8']) {
    await button(row(page, 'Pan canilla'), 'Editar').click()
    await field(page, 'Precio USD').fill(typed)
    await save(page)
    await expect(offer).toBeVisible()
  }
  await button(page, 'Actualizar').click()
  await expect
    .poll(() => Number(stored(backend, 'Cachito de jamón').modifiers![0]!.price_adjustment_usdt))
    .toBe(16)
})

test('a product that opens late does not replace what is being typed', async ({ page }) => {
  await openProducts(page)
  // Holds the release function of each delayed request, oldest first, so the test decides when an
  // answer may reach the page.
  const late: (() => void)[] = []
  await page.route('**/api/store/product/*', async (route) => {
    await new Promise<void>((answer) => late.push(answer))
    await route.continue()
  })
  const edit = button(row(page, 'Pan canilla'), 'Editar')
  await edit.click()
  await edit.click()
  // Both requests must be held before the first is let go; otherwise the second answer could not
  // be timed to come after the typing.
  await expect.poll(() => late.length).toBe(2)
  const nextAnswer = () => {
    // Listening starts before the request is released, as a quick answer would otherwise be
    // missed.
    const answered = page.waitForResponse('**/api/store/product/*')
    late.shift()!()
    return answered
  }
  await nextAnswer()
  await field(page, 'Precio USD').fill('0,95')
  await nextAnswer()
  // Nothing visible happens when the late answer is rightly ignored, so there is no event to wait
  // for. The pause gives a wrong overwrite time to show.
  await page.waitForTimeout(300)
  await expect(field(page, 'Precio USD')).toHaveValue('0,95')
})

test('the list sorts and copies, deletes ticked rows that a search hides, and archives a sold product', async ({
  page,
  backend,
}) => {
  // One product is switched off and the other taken off the menu. Both reasons must show the same
  // "No visible" mark, which makes two.
  stored(backend, 'Malta').is_active = false
  stored(backend, 'Quesillo').is_menu_item = false
  await openProducts(page)
  await expect(page.getByText('No visible')).toHaveCount(2)
  // Each click on the heading reverses the order, and the third returns to the first order instead
  // of ending the sorting.
  for (const first of ['Pan canilla', 'Pan de jamón', 'Pan canilla']) {
    await button(page, 'USD / Bs').click()
    await expect(rows(page).first()).toContainText(first)
  }
  const acceptsFires = row(page, 'Malta').getByRole('checkbox')
  // The first attempt is refused, so the tick has to go back to what the backend holds; the second
  // succeeds and the tick must stay.
  backend.failNext({ call: 'PATCH /api/store/product/espiga-malta', status: 500 })
  await acceptsFires.check()
  await expect(page.getByText('Error al actualizar producto')).toBeVisible()
  await expect(acceptsFires).not.toBeChecked()
  await acceptsFires.check()
  await expect(page.getByText('Producto actualizado')).toBeVisible()
  await expect(acceptsFires).toBeChecked()
  await button(row(page, 'Malta'), 'Duplicar').click()
  await row(page, 'Malta (copia)').waitFor()

  await button(page, 'Borrar productos').click()
  // The ticking box is reached through the row's first label, since the row also has the checkbox
  // for Fires.
  await row(page, 'Malta (copia)').locator('label').first().click()
  // The search hides the ticked copy. It must stay selected, so the button below counts 2 although
  // one row is in view.
  await page.getByRole('searchbox').fill('ahumado')
  await expect(rows(page)).toHaveCount(1)
  await rows(page).locator('label').first().click()
  page.once('dialog', (question) => void question.accept())
  await button(page, 'Borrar seleccionados (2)').click()
  await expect(page.getByText('Eliminados: 1 • Archivados: 1')).toBeVisible()
  // The search text is still in place, and the one product it matched is gone.
  await expect(
    page.getByText('No se encontraron productos con los filtros aplicados.'),
  ).toBeVisible()
  await expect(button(page, 'Borrar productos')).toBeVisible()
  // 13 products and one copy make 14. The deleted copy and the archived product both leave this
  // list, so 12 remain.
  expect(bakery(backend).products).toHaveLength(12)
})

test('deleted products are reported as deleted, even if the answer got lost', async ({
  page,
  backend,
}) => {
  await openProducts(page)
  await button(page, 'Borrar productos').click()
  await row(page, 'Malta').locator('label').first().click()
  // The product is already gone when the page notices the missing answer. Reporting what is left
  // to delete would say 0, but the merchant must still read 1.
  backend.failNext({
    call: `POST ${STORE}/products/bulk-delete`,
    losesAnswer: true,
  })
  page.once('dialog', (question) => void question.accept())
  await button(page, 'Borrar seleccionados (1)').click()
  await expect(page.getByText('Productos eliminados: 1')).toBeVisible()
  await expect(button(page, 'Borrar productos')).toBeVisible()
})

test('the exported catalogue imports again without doubling, and "TODO" writes all seven files', async ({
  page,
  backend,
}) => {
  await openProducts(page)
  const download = page.waitForEvent('download')
  await button(page, 'Exportar CSV').click()
  const file = await readFile(await (await download).path(), 'utf8')
  // One exported line gets a new name and is recognised by its id, while the added line has no id
  // and becomes a new product. That gives 13 + 1 = 14 lines.
  const edited = `${file.replace('Golfeado', 'Golfeado XL')}\n;Tequeño;;;;;Fiesta;si;;;5;;0.5`

  await button(page, 'Importar CSV').click()
  await page
    .locator('[type=file]')
    .setInputFiles({ name: 'productos.csv', mimeType: 'text/csv', buffer: Buffer.from(edited) })
  // The preview lists five of the 14 products and sums up the other nine.
  await expect(page.getByText('Y 9 productos más...')).toBeVisible()
  // A double click must start one import; the number of recorded calls below proves it.
  await button(page, 'Comenzar Importación').dblclick()
  await expect(
    page.getByText('Importación completada: 1 creados, 13 actualizados, 0 ignorados.'),
  ).toBeVisible()
  await expect(row(page, 'Tequeño')).toContainText('Fiesta')
  await expect(row(page, 'Golfeado XL')).toContainText('Dulces')
  expect(backend.calls(`POST ${STORE}/products/bulk`)).toHaveLength(1)

  // The new product has neither id nor code in the file, so its name identifies it.
  await button(page, 'Importar CSV').click()
  // No file is chosen this time: the dialog still has the one from the first import.
  await button(page, 'Comenzar Importación').click()
  await expect(
    page.getByText('Importación completada: 0 creados, 14 actualizados, 0 ignorados.'),
  ).toBeVisible()

  const names: string[] = []
  // Registered before the click, because the seven downloads come one after another and an early
  // one would be missed.
  page.on('download', (one) => names.push(one.suggestedFilename()))
  await button(page, 'Exportar TODO (CSV)').click()
  await expect.poll(() => names, { timeout: 15_000 }).toHaveLength(7)
  expect(names.slice(0, 2)).toEqual(['productos-la-espiga.csv', 'inventario-la-espiga.csv'])
})

test('a list saved by a spreadsheet keeps its prices, and a line with two possible meanings is named', async ({
  page,
  backend,
}) => {
  await openProducts(page)
  await button(page, 'Importar CSV').click()
  // With a comma as decimal sign, "12,50" is clear, but "2,500" can mean two and a half or two
  // thousand five hundred. That line is reported and left out rather than guessed.
  const lines = ['nombre;id;stock;precio_usdt', 'Piñata;;3;12,50', 'Nevera;;1;2,500']
  const known = stored(backend, 'Cachito de jamón')
  await page.locator('[type=file]').setInputFiles({
    name: 'precios.csv',
    mimeType: 'text/csv',
    buffer: Buffer.from([...lines, `;${known.id};7;1,75`, 'Globo;;9;'].join('\r\n'), 'latin1'),
  })
  await expect(page.getByText('Línea 3 (Nevera), precio_usdt: «2,500»')).toBeVisible()
  await expect(page.getByText('El archivo cambia el stock de 1 producto.')).toBeVisible()
  await expect(page.getByText('1 producto nuevo sin precio: se venderá a $0,00.')).toBeVisible()
  // Copied as a number before the import, since `known` is the live object and would show a
  // changed stock, too.
  const inStock = known.stock
  await page.getByText('Dejar el stock como está').click()
  await button(page, 'Comenzar Importación').click()
  await expect(page.getByText(/^Importación completada: 2 creados, 1 actualizados/)).toBeVisible()
  // Leaving stock as it is applies to existing products; a new one still takes the 3 from the
  // file.
  expect(stored(backend, 'Piñata')).toMatchObject({ price_usdt: 12.5, stock: 3 })
  expect(stored(backend, 'Cachito de jamón')).toMatchObject({
    price_usdt: 1.75,
    stock: inStock,
  })
  expect(bakery(backend).products.some(({ name }) => name === 'Nevera')).toBe(false)
})

test('staff who may not change the catalogue can read it, and see no buttons that would be refused', async ({
  page,
  backend,
}) => {
  // Set before signing in, so that the page starts with the reduced rights.
  backend.world.staff.find(({ id }) => id === 'staff-sofia')!.permissions = [
    'store.dashboard.access',
  ]
  await signInAs(page, 'sofia')
  await page.goto('/store/la-espiga/dashboard?tab=products')
  await expect(row(page, 'Malta').getByRole('checkbox')).toBeDisabled()
  await row(page, 'Malta').click()
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(button(page, 'Exportar CSV')).toBeVisible()
  // Checked after the export button has appeared, so that missing buttons can't be mistaken for a
  // page that is still loading.
  await expect(button(page, /Nuevo|Importar|Borrar|Editar|Duplicar/)).toHaveCount(0)
})

test('a new category whose answer got lost is stored once', async ({ page, backend }) => {
  await openProducts(page)
  await button(page, 'Categorías').click()
  backend.failNext({ call: `POST ${STORE}/category`, losesAnswer: true })
  const name = page.getByRole('dialog').locator('form').getByRole('textbox').first()
  // The space at the end must be trimmed: the category is looked up as "Tortas" below.
  await name.fill('Tortas ')
  // The browser shows a lone "e" in a number field but gives no value: the form asks to correct it.
  const order = page.getByRole('dialog').getByRole('spinbutton').first()
  await order.pressSequentially('e')
  await name.press('Enter')
  await expect(order).toBeFocused()
  await order.fill('0')
  await name.press('Enter')
  await expect(page.getByText('Categoría creada')).toBeVisible()
  expect(bakery(backend).categories.filter((one) => one.name === 'Tortas')).toHaveLength(1)
})

test('categories can be sorted, need a name, and are deleted after a question', async ({
  page,
  backend,
}) => {
  await openProducts(page)
  await field(page, 'Categoría').selectOption('Dulces')
  await expect(row(page, 'Pan canilla')).toBeHidden()
  await button(page, 'Categorías').click()
  const lines = page.getByRole('list', { name: 'Categorías' }).getByRole('listitem')
  // The Home key on the handle moves the category to the top without dragging, so `lines.first()`
  // is "Bebidas" from here on.
  await button(page, 'Mover Bebidas').press('Home')
  await field(lines.first(), 'Nombre').fill(' ')
  await button(page, 'Guardar orden').click()
  await expect(page.getByText('El nombre de la categoría es obligatorio')).toBeVisible()
  // A name made of spaces has to be refused in the browser, before any request is sent.
  expect(backend.calls(`PATCH ${STORE}/categories/`)).toEqual([])

  await field(lines.first(), 'Nombre').fill('Para tomar')
  // An emptied order field must not block the save: the first category ends up with 0, and the
  // others follow from 1 in their order.
  await field(lines.first(), 'Orden').fill('')
  await button(page, 'Guardar orden').click()
  await expect(page.getByText('Hay cambios sin guardar')).toBeHidden()
  expect(bakery(backend).categories.map(({ name, sort_order }) => `${sort_order} ${name}`)).toEqual(
    ['0 Para tomar', '1 Panes', '2 Desayunos', '3 Dulces'],
  )

  page.once('dialog', (question) => void question.accept())
  await button(lines.last(), 'Borrar').click()
  await expect(page.getByText('3 registradas')).toBeVisible()
  // Deleting a category keeps its products and just clears their link to it.
  expect(stored(backend, 'Golfeado').category_id).toBeNull()
  // The filter of the deleted category is gone, too.
  await button(page, 'Cerrar').click()
  await expect(row(page, 'Pan canilla')).toBeVisible()
})

test('a trip outlasts a reload as a draft, is published, changed and deleted', async ({
  page,
  backend,
}) => {
  const massage = () =>
    backend.storeOf(STORES.brisa.id).products.find(({ id }) => id === 'brisa-masaje')!
  // Installed before the page loads, so that the test can move the page's time forward for the
  // autosave instead of waiting.
  await page.clock.install()
  await signInAs(page, 'admin')
  await page.goto('/store/brisa-spa/dashboard?tab=travel-plans')
  await field(page, 'Destino').fill('Mérida')
  await field(page, 'Producto servicio').selectOption('brisa-masaje')
  // Valid JSON, but not a list, so it passes a plain syntax check and must still be refused later
  // on.
  await field(page, 'FAQ JSON').fill('{}')
  await passTimeUntil(page, page.getByText('Autoguardado local'))
  await page.reload()
  // After the reload the draft comes back once the same service is chosen again.
  await field(page, 'Producto servicio').selectOption('brisa-masaje')
  await expect(page.getByText('Borrador recuperado')).toBeVisible()
  await button(page, 'Crear plan').click()
  await expect(page.getByText('Escribe la capacidad total del viaje')).toBeVisible()
  await field(page, 'Capacidad total').fill('12')
  await button(page, 'Crear plan').click()
  await expect(page.getByText('El campo faq debe ser un JSON array válido')).toBeVisible()

  await field(page, 'FAQ JSON').fill('')
  await button(page, 'Crear plan').click()
  await expect(button(page, /^Masaje relajante/)).toContainText('Solo preview privada')
  await field(page, 'Capacidad total').fill('20')
  await page.getByText('Publicar en tienda pública / mercado').click()
  await button(page, 'Actualizar plan').click()
  await expect(button(page, /^Masaje relajante/)).toContainText('Reservados: 0 / 20')
  // The plan is stored on the service product itself, not as a separate record, which is why the
  // product is read here.
  expect(massage()).toMatchObject({
    service_subtype: 'travel_plan',
    travel_plan_details: { destination: 'Mérida', is_public_visible: true },
  })

  page.once('dialog', (question) => void question.accept())
  await button(page, 'Eliminar').click()
  await expect(button(page, /^Masaje relajante/)).toBeHidden()
  await expect(field(page, 'Destino')).toHaveValue('')
})

test("a colleague's new departure stays when another part of the trip is changed", async ({
  page,
  backend,
}) => {
  // Looked up on each call, so that a save which replaces the details object can't leave the test
  // with an old one.
  const trip = () =>
    backend.storeOf(STORES.brisa.id).products.find(({ id }) => id === 'brisa-losroques')!
      .travel_plan_details!
  await page.clock.install()
  await signInAs(page, 'admin')
  await page.goto('/store/brisa-spa/dashboard?tab=travel-plans')
  await button(page, /^Escapada a Los Roques/).click()
  trip().departure_at = '2031-02-12T08:00'
  await field(page, 'Capacidad total').fill('31')
  // No event announces the new departure; the page has to pick it up by itself as time passes.
  await passTimeUntil(page, button(page, /^Escapada a Los Roques.*12\/02\/2031/))
  await button(page, 'Actualizar plan').click()
  await expect(page.getByText('Plan de viaje actualizado')).toBeVisible()
  expect(trip()).toMatchObject({ total_capacity: 31, departure_at: '2031-02-12T08:00' })

  // It also stays if this page has not heard of it, and another date was tried here.
  trip().departure_at = '2031-02-13T08:00'
  // The date is changed and then put back to the one this page knows. It must count as untouched,
  // or the save would overwrite the colleague's 13 February.
  for (const day of [20, 12]) await field(page, 'Salida').fill(`2031-02-${day}T08:00`)
  await field(page, 'Capacidad total').fill('32')
  await button(page, 'Actualizar plan').click()
  await expect.poll(() => trip().total_capacity).toBe(32)
  expect(trip().departure_at).toBe('2031-02-13T08:00')

  // The boat did not leave, and the phone drops the page while the new date is agreed on elsewhere.
  const { booked_count } = trip()
  trip().departure_at = '2025-02-13T08:00'
  // Without its `date` header an answer can't correct the page's clock.
  const answerWithoutTime = async (route: Route) => {
    // The real answer is fetched and passed on with its body and other headers unchanged.
    const response = await route.fetch()
    await route.fulfill({ response, headers: { ...response.headers(), date: '' } })
  }
  // The reload cancels calls that are under way.
  await page.route('**/api/**', (route) => answerWithoutTime(route).catch(() => {}))
  // One minute before departure: 08:00 in Venezuela, four hours behind UTC, is 12:00 UTC. The two
  // clock settings lie on either side of that moment.
  await page.clock.setSystemTime('2025-02-13T11:59:00Z')
  await page.reload()
  await button(page, /^Escapada a Los Roques/).click()
  await field(page, 'Salida').fill('2031-02-14T08:00')
  const travellers = page.getByText('se suspendió: 11 cupos vendidos pasan a la nueva fecha')
  // The autosave shows that the page has dealt with the new date, so the check below, that nothing
  // is offered yet, does not come too early.
  await expect(page.getByText('Autoguardado local')).toBeVisible()
  await expect(travellers).toBeHidden()
  await page.clock.setSystemTime('2025-02-13T12:01:00Z')
  // Now the departure has passed, so the merchant may say that the trip did not take place and its
  // 11 sold seats move to the new date. This choice must survive the reload, just as the date
  // does.
  await travellers.click()
  await putAway(page)
  page.once('dialog', (leaving) => void leaving.accept())
  await page.reload()
  // Pressed without opening the trip again, so the page must have restored both the trip and its
  // draft by itself.
  await button(page, 'Actualizar plan').click()
  await expect.poll(() => trip().departure_at).toBe('2031-02-14T08:00')
  // Moving the trip must neither free nor add any seats.
  expect(trip().booked_count).toBe(booked_count)
})

test('changes of a trip outlast a dropped page, even if an order is opened before the trips are read', async ({
  page,
  backend,
}) => {
  await signInAs(page, 'admin')
  await page.goto('/store/brisa-spa/dashboard?tab=travel-plans')
  await button(page, /^Escapada a Los Roques/).click()
  await field(page, 'Punto de encuentro').fill('Muelle 3')
  await putAway(page)
  page.once('dialog', (leaving) => void leaving.accept())
  // Holds the list of trips back for three seconds, long enough to switch to the orders and back
  // while it is still awaited. The draft must not be dropped just because its trip is not known
  // yet.
  backend.failNext({ call: `GET /api/store/${STORES.brisa.id}/travel-plans`, delay: 3000 })
  await page.reload()
  for (const tab of ['Pedidos', 'Viajes']) await button(page, tab).click()
  await expect(field(page, 'Punto de encuentro')).toHaveValue('Muelle 3')
})
