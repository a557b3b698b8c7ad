/*
 * Plays four owners' working days from end to end in a real browser, checking money, stock, hours
 * and seats on the screens of the people involved. The first three tests have an administrator
 * create a store, then let the owner set it up, a customer order online and the owner sell at the
 * till; the last starts from a store that already exists. The steps of a test depend on each
 * other: amounts and remaining stock checked late are sums of the earlier sales, so changing a
 * price or quantity means recalculating the later expectations. Small helpers hold the sequences
 * that several tests repeat.
 */
import type { Locator, Page } from '@playwright/test'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import { another, button, expect, putAway, signInAs, test as base } from './app.ts'

/** `meet` opens a browser for another person. */
const test = base.extend<{ meet: (name: PersonName) => Promise<Page> }>({
  // `provide` hands the function to the test and keeps it available until the test ends. Each call
  // gives one more page, so owner, administrator and customer can be open side by side.
  meet: ({ browser, baseURL }, provide) => provide((name) => another(browser, baseURL, name)),
})
test.use({ viewport: { width: 1280, height: 900 } })

/** Far enough in the future for all of its hours to be free. */
const MONDAY = '2036-01-07'

/**
 * Labels match by substring unless `exact` is set, and "Nombre" would then also find "Nombre del
 * modificador", "Nombre del elemento" and "Nombre del cliente".
 */
const field = (within: Page | Locator, label: string) => within.getByLabel(label, { exact: true })
/**
 * A text may stand in several places at once, and without `first()` Playwright refuses a locator
 * that matches more than one element.
 */
const said = (page: Page, text: string | RegExp) =>
  expect(page.getByText(text).first()).toBeVisible()
/**
 * The product is matched by part of the button's name, since the card's text also carries its
 * stock or free seats.
 */
const card = (page: Page, product: string) =>
  page.getByRole('list', { name: 'Productos' }).getByRole('button', { name: product })
// Part of the name is enough: it may end in "1 nuevo".
const openTab = (page: Page, name: string) =>
  page.getByRole('navigation', { name: 'Panel de tienda' }).getByRole('button', { name }).click()

interface Business {
  name: string
  /**
   * Not typed into the form, so it must equal the address that the application gives the store:
   * "Hilo y Aguja" is opened at `hilo-y-aguja`.
   */
  slug: string
  kind: string
  /** Currencies that the store does not accept. */
  without?: string[]
}

/** An administrator opens the store and gives it to its owner, who sees an empty dashboard. */
async function openBusiness(admin: Page, owner: Page, is: PersonName, store: Business) {
  await admin.goto('/admin/stores')
  await button(admin, 'Crear tienda').click()
  const form = admin.getByRole('dialog', { name: 'Crear tienda' })
  await field(form, 'Nombre').fill(store.name)
  await field(form, 'Tipo de tienda').selectOption(store.kind)
  const currencies = form.getByRole('group', { name: 'Monedas permitidas' })
  // A click flips a currency, so this relies on the form starting with them switched on. A store
  // that names none keeps the form's own choice.
  for (const currency of store.without ?? []) await currencies.getByText(currency).click()
  await button(form, 'Crear tienda').click()
  await said(admin, 'Tienda creada correctamente')

  await admin.goto('/admin/users')
  await button(admin, `Tiendas de ${PEOPLE[is].name}`).click()
  const jobs = admin.getByRole('dialog', { name: 'Roles de tienda' })
  const choice = field(jobs, 'Tienda')
  // `selectOption` with a string needs the whole label or value, while a role's name matches by
  // part. Finding the option first and passing on its value works even if the label says more than
  // the store's name.
  const option = choice.getByRole('option', { name: store.name })
  await choice.selectOption(await option.getAttribute('value'))
  await field(jobs, 'Rol en la tienda').selectOption('Dueño')
  await button(jobs, 'Guardar asignación').click()
  await said(admin, 'Rol de tienda asignado')

  // The owner signs in only after the role is saved, so nothing this session reads can be older
  // than the assignment.
  await signInAs(owner, is)
  await owner.goto(`/store/${store.slug}/dashboard`)
  await expect(owner.getByRole('heading', { name: store.name })).toBeVisible()
}

async function saveProduct(owner: Page) {
  await button(owner, 'Guardar cambios').click()
  // Waiting for the dialog to go shows that the save was accepted, and lets the next product start
  // with a single "Nombre" on the screen. It needs a page with no other dialog open.
  await expect(owner.getByRole('dialog')).toHaveCount(0)
}

/** Orders the cart's products, to be paid in the store. */
async function orderAndPayThere(customer: Page, method: string, amount: string) {
  await button(customer, /^Abrir carrito/).click()
  await button(customer, 'PAGAR AHORA').click()
  await field(customer, 'Método de pago').selectOption(method)
  await button(customer, 'Insertar monto total').click()
  // The amount is compared before confirming and without a currency sign, in the local format:
  // "2.451,00" for bolívares, "25,00" for dollars.
  await expect(customer.getByLabel(/^Monto en/)).toHaveValue(amount)
  await button(customer, 'Confirmar pedido').click()
  await said(customer, 'Orden creada exitosamente')
}

async function openTill(owner: Page, slug: string, bolivars = '') {
  await owner.goto(`/store/${slug}/pos`)
  await button(owner, 'Abrir caja').first().click()
  await field(owner, 'Monto inicio Bs').fill(bolivars)
  await button(owner, 'Confirmar apertura').click()
  // The wait matters because callers go straight on to sell, which needs an open till.
  await said(owner, 'Caja abierta')
}

/**
 * Needs an open till, a filled cart and a store that accepts dollars in cash. The clothing store
 * refuses them, so its test types the bolívares itself.
 */
async function chargeInDollars(owner: Page) {
  await button(owner, 'Pagar').click()
  await button(owner, 'Insertar monto total en USD (efectivo)').click()
  await button(owner, 'Confirmar Pago').click()
  await said(owner, 'Pago procesado con éxito')
}

test("a clothing store that takes only bolívares finds the closing's amount in its drawer", async ({
  page: owner,
  meet,
}) => {
  const slug = 'hilo-y-aguja'
  await openBusiness(await meet('admin'), owner, 'valeria', {
    name: 'Hilo y Aguja',
    slug,
    kind: 'Minorista',
    without: ['Coins', 'Fires', 'USD'],
  })

  await openTab(owner, 'Configuración')
  // Also flips what is clicked. The storefront check further down depends on the result: the price
  // is entered as USD 10 but must be shown in bolívares.
  const currencies = owner.getByRole('group', { name: 'Monedas visibles' })
  for (const name of ['Bolívares (Bs)', 'USD / USDT']) await currencies.getByText(name).click()
  await button(owner, 'Guardar configuración de tienda').click()
  await said(owner, 'Configuración actualizada')

  await openTab(owner, 'Productos')
  await button(owner, '+ Nuevo producto').click()
  await field(owner, 'Nombre').fill('Franela')
  await field(owner, 'Precio USD').fill('10')
  await owner.getByText('Usa modificadores', { exact: true }).click()
  await button(owner, '+ Agregar grupo').click()
  await field(owner, 'Nombre del modificador').fill('Talla')
  await owner.getByText('¿Stock?').click()
  await field(owner, 'Nombre del elemento').fill('M')
  await field(owner, 'Stock Disp.').fill('5')
  await button(owner, '+ Agregar elemento').click()
  // Both sizes now have fields with the same labels, so `last()` picks the new row and leaves M
  // with its 5 pieces.
  await field(owner, 'Nombre del elemento').last().fill('L')
  await field(owner, 'Stock Disp.').last().fill('2')
  await saveProduct(owner)

  const maria = await meet('maria')
  await maria.goto(`/store/${slug}`)
  // Anchored at the start so that the bolívar price must follow the name directly. USD 10 at
  // 245,10 per dollar gives 2.451,00; `\s` also accepts a non-breaking space after "Bs".
  await expect(maria.getByRole('article')).toContainText(/^FranelaBs\s2\.451,00Stock/)
  await button(maria, 'Agregar Franela').click()
  await button(maria, 'Más: L').click()
  await button(maria, 'Agregar al carrito').click()
  await orderAndPayThere(maria, 'Bs en efectivo', '2.451,00')
  await openTab(owner, 'Pedidos')
  await button(owner, 'Aceptar').click()
  // The next step leaves the dashboard, so the acceptance has to be visible first.
  await expect(button(owner, 'Entregar')).toBeVisible()

  // The till opens before the order is handed over, because the cash collected at delivery must
  // count in this session's closing.
  await openTill(owner, slug, '500')
  await button(owner, /^Pedidos activos/).click()
  await button(owner, /^\d+ \S/).click()
  const invoice = owner.getByRole('dialog', { name: /Factura #/ })
  await expect(invoice).toContainText('Cobra Bs 2.451,00 al entregar')
  await expect(invoice).toContainText(/Talla:\s*L/)
  await button(invoice, 'Entregado').click()
  await said(owner, 'Pedido completado')
  await owner.keyboard.press('Escape')
  // One Escape closes one layer. Without this wait the second press could arrive while the invoice
  // is still open.
  await expect(invoice).toBeHidden()
  await owner.keyboard.press('Escape')

  // A customer without an account buys two and gets change.
  await card(owner, 'Franela').click()
  // Two clicks in one gesture add two pieces: 2 × 2.451 = 4.902, which leaves 98 in change from
  // 5.000.
  await button(owner, 'Más: M').click({ clickCount: 2 })
  await button(owner, 'Agregar al carrito').click()
  await button(owner, 'Pagar').click()
  await field(owner, 'Efectivo Bs').fill('5000')
  await expect(owner.getByRole('dialog')).toContainText('CambioBs 98,00')
  await button(owner, 'Confirmar Pago').click()
  await said(owner, 'Pago procesado con éxito')
  // The card adds up the sizes: 5 M and 2 L make 7, less María's L and the two M sold here.
  await expect(card(owner, 'Franela')).toContainText('Stock: 4')

  // The drawer holds 500 from the morning, and 2.451 + 5.000 − 98 from the sales.
  await button(owner, 'Cerrar caja').click()
  const closing = owner.getByRole('dialog', { name: 'Cierre de caja' })
  await expect(closing.getByRole('region', { name: 'Monto de inicio' })).toContainText('Bs500,00')
  // Three shirts at USD 10 make 30, although they were paid for in bolívares.
  await expect(closing).toContainText('Total ventas (USD)30,00')
  // Sales only: the opening 500 has its own region and must not be added here.
  await expect(closing).toContainText('Desglose de pagosBs en efectivo7.353,00')
  await owner.goto(`/store/${slug}/dashboard?tab=orders`)
  await expect(owner.getByRole('table', { name: 'Historial de ventas' })).toContainText('En tienda')
})

test('a salon gives each service its own duration, and books no hour twice', async ({
  page: owner,
  meet,
}) => {
  const slug = 'tijera-fina'
  const salon = { name: 'Tijera Fina', slug, kind: 'Estética' }
  await openBusiness(await meet('admin'), owner, 'rosa', salon)

  await openTab(owner, 'Mis citas')
  // Starting state: the owner cannot be booked until the staff switch below is turned on.
  await said(owner, /^Nadie puede reservar con Rosa Mata todavía/)
  await openTab(owner, 'Configuración')
  await button(owner, 'Gestionar Roles / Staff…').click()
  await owner.getByRole('tab', { name: 'Staff' }).click()
  await owner.getByText('Habilitado').click()
  await said(owner, 'Configuración de citas del staff actualizada')
  await button(owner, 'Cerrar').first().click()
  await openTab(owner, 'Mis citas')
  // The default range need not reach `MONDAY`; 9000 days are more than 24 years.
  await field(owner, 'Máx. días hacia adelante').fill('9000')
  await field(owner, 'Lunes: inicio').fill('09:00')
  await field(owner, 'Lunes: fin').fill('12:00')
  await button(owner, 'Guardar calendario').click()
  await said(owner, 'Calendario guardado')

  await openTab(owner, 'Productos')
  // The durations differ on purpose, so that a booking of 60 minutes has to block two starts of
  // the 30-minute service.
  for (const [name, price, minutes] of [
    ['Corte', '10', '30'],
    ['Tinte', '25', '60'],
  ] as const) {
    await button(owner, '+ Nuevo producto').click()
    await field(owner, 'Tipo de ítem').selectOption('Servicio')
    await field(owner, 'Nombre').fill(name)
    await field(owner, 'Precio USD').fill(price)
    await owner.getByText('Activar calendario para este servicio').click()
    await field(owner, 'Duración estándar (minutos)').fill(minutes)
    await saveProduct(owner)
  }

  const maria = await meet('maria')
  await maria.goto(`/store/${slug}`)
  await button(maria, 'Agregar Tinte').click()
  // Pressed twice for a service: the first press leads to the calendar, the second adds the item
  // once its hour is reserved.
  await button(maria, 'Agregar al carrito').click()
  await field(maria, 'Fecha').fill(MONDAY)
  await button(maria, '10:00 - 11:00').click()
  await button(maria, 'Reservar horario').click()
  await button(maria, 'Agregar al carrito').click()
  await orderAndPayThere(maria, 'Efectivo (USD)', '25,00')

  // Ana calls, and is offered the hours that María's appointment leaves free.
  await openTill(owner, slug)
  await card(owner, 'Corte').click()
  await button(owner, 'Elegir horario').click()
  await field(owner, 'Fecha').fill(MONDAY)
  const free = owner.getByRole('group', { name: 'Horarios' }).getByRole('button')
  const hours = ['09:00 - 09:30', '09:30 - 10:00', '11:00 - 11:30', '11:30 - 12:00']
  // A list must match in number and order, so this also proves that 10:00 and 10:30 are gone. From
  // 09:00 to 12:00 there are six half hours, and the dye takes two.
  await expect(free).toHaveText(hours)
  await free.nth(1).click()
  await button(owner, 'Reservar horario').click()
  await button(owner, 'Agregar al carrito').click()
  await field(owner, 'Nombre del cliente').fill('Ana Rojas')
  await chargeInDollars(owner)

  // Ordered by hour and not by booking: Ana booked later but comes first with 09:30.
  const mine = owner.getByRole('list', { name: 'Mis citas' }).getByRole('listitem')
  await expect(mine).toHaveText([/^Corte.*09:30 · Ana Rojas/, /^Tinte.*10:00 · María Pérez/])
})

test('a travel agency sells its seats in the market and at the counter, and none twice', async ({
  page: owner,
  meet,
}) => {
  const slug = 'full-day-mar-azul'
  const agency = { name: 'Full Day Mar Azul', slug, kind: 'Viajes' }
  await openBusiness(await meet('admin'), owner, 'carlos', agency)

  await openTab(owner, 'Viajes')
  await button(owner, 'Nuevo producto servicio').click()
  await field(owner, 'Nombre').fill('Cayo Sal')
  // The phone drops the page while the owner writes to somebody in another application.
  await putAway(owner)
  // Must be registered before `reload`, which raises the browser's question about unsaved changes
  // and waits for an answer.
  owner.once('dialog', (leaving) => void leaving.accept())
  await owner.reload()
  await button(owner, 'Nuevo producto servicio').click()
  // Reopening the form has to bring back the name typed before the reload.
  await expect(field(owner, 'Nombre')).toHaveValue('Cayo Sal')
  await field(owner, 'Precio USD').fill('45')
  await saveProduct(owner)
  await field(owner, 'Producto servicio').selectOption('Cayo Sal')
  await field(owner, 'Destino').fill('Chichiriviche')
  await field(owner, 'Capacidad total').fill('4')
  await owner.getByText('Publicar en tienda pública / mercado').click()
  await button(owner, 'Crear plan').click()
  const plan = button(owner, /^Cayo Sal/)
  await expect(plan).toContainText('Reservados: 0 / 4')

  const maria = await meet('maria')
  // Loads the market afresh on each call, so the second visit shows the seats left after the
  // counter sale.
  const openTrip = async () => {
    await maria.goto('/market')
    const sections = maria.getByRole('group', { name: 'Secciones del mercado' })
    await sections.getByRole('button', { name: 'Viajes' }).click()
    await button(maria, /Cayo Sal/).click()
  }
  await openTrip()
  // The trip starts with one traveller, so one press makes two: 2 × 45 = 90 in the total below.
  await button(maria, 'Más: Viajeros').click()
  await button(maria, 'Reservar ahora').click()
  await said(maria, 'Viaje agregado al carrito')
  await button(maria, /Mi Bolso/).click()
  await expect(maria.getByRole('dialog')).toContainText('Total Global$90,00 USD')
  await button(maria, 'PAGAR TODO GLOBAL').click()
  await said(maria, 'Se ha creado 1 orden')

  await openTill(owner, slug)
  // Capacity 4 less María's 2. The counter sale then takes one more, leaving 1.
  await expect(card(owner, 'Cayo Sal')).toContainText('Cupos: 2')
  await card(owner, 'Cayo Sal').click()
  await chargeInDollars(owner)
  await expect(card(owner, 'Cayo Sal')).toContainText('Cupos: 1')
  await button(owner, 'Cerrar caja').click()
  // Only the seat sold at the counter is cash in this drawer; María's 90 from the market is not
  // part of it.
  await expect(owner.getByRole('dialog')).toContainText('Efectivo (USD)45,00')

  // One seat is left, so no second traveller can be added.
  await openTrip()
  await expect(maria.getByRole('dialog')).toContainText('Cupos1 / 4')
  await expect(button(maria, 'Más: Viajeros')).toBeDisabled()
  await owner.goto(`/store/${slug}/dashboard?tab=travel-plans`)
  // `plan` is looked up anew at each use, so it still works after the navigation. Two seats and
  // one make 3.
  await expect(plan).toContainText('Reservados: 3 / 4')
})

test('a product made for one customer is found at the till and in the chat, even if both were open before', async ({
  page: owner,
  meet,
}) => {
  const slug = 'la-espiga'
  const till = await meet('sofia')
  await till.goto(`/store/${slug}/pos`)
  // Seeing a known product proves that the till had read its catalogue before the new one existed.
  // Otherwise its first reading might already contain the cake.
  await expect(card(till, 'Malta')).toBeVisible()
  const maria = await meet('maria')
  await maria.goto(`/store/${slug}`)
  await maria.getByTitle('Chat', { exact: true }).click()

  await signInAs(owner, 'luis')
  await owner.goto(`/store/${slug}/dashboard?tab=products`)
  await button(owner, '+ Nuevo producto').click()
  await field(owner, 'Nombre').fill('Torta de María')
  await field(owner, 'Stock').fill('1')
  await field(owner, 'Precio USD').fill('30')
  await saveProduct(owner)

  // Neither page is reloaded from here on. The search is lower case and stops before the accent,
  // so a partial match must be enough.
  await till.getByPlaceholder('Buscar producto...').fill('torta de mar')
  await expect(card(till, 'Torta de María')).toBeVisible()

  await owner.getByTitle('Chat', { exact: true }).click()
  await owner.getByRole('group', { name: 'Conversaciones' }).getByText('Clientes').click()
  const inbox = owner.getByRole('dialog', { name: 'Chat' })
  await inbox.getByRole('button', { name: /^María Pérez/ }).click()
  // The command only searches. The owner then picks the result, and María receives it as a link
  // that opens the product.
  await owner.getByPlaceholder(/^Escribe \/SKU/).fill('/SKU torta de mar')
  await owner.keyboard.press('Enter')
  await inbox.getByRole('button', { name: /^Torta de María/ }).click()
  await maria.getByRole('link', { name: /^Torta de María/ }).click()
  await expect(maria.getByRole('dialog', { name: 'Torta de María' })).toBeVisible()
})
