/*
 * Drives the seller and delivery tabs of a store's dashboard in a browser and compares what they
 * show with the state of the test backend. A test often changes that backend directly, in place of
 * another device or a failing network, and then checks that the open page catches up or keeps what
 * was typed. The timing of such changes matters: made before the page loads they are just its
 * data, made later they contradict what it has already read. The tests share the sign-in as luis,
 * and the last one opens a second page for another person.
 */
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { markPaid } from '../backend/store/orderPayment.ts'
import { accountOf } from '../backend/store/storeMoney.ts'
import { formatInvoiceNumber } from '../src/core/format.ts'
import { another, expect, signInAs, test } from './app.ts'

const DASHBOARD = '/store/la-espiga/dashboard'
const POST = `POST /api/store/${STORES.espiga.id}`

test.beforeEach(({ page }) => signInAs(page, 'luis'))

test('a seller adds a shop and takes its order, once', async ({ page, backend }) => {
  await page.goto(`${DASHBOARD}?tab=seller`)
  await page.getByRole('button', { name: 'Nuevo Cliente' }).click()
  // The first number is too short and must be refused. The second mixes a space and a hyphen, and
  // the row shows it in one form, +584125550102.
  await page.getByLabel('Teléfono *').fill('0412')
  await page.getByRole('button', { name: 'Guardar' }).click()
  await expect(page.getByText('Teléfono inválido')).toBeVisible()
  await page.getByLabel('Teléfono *').fill('58 412-5550102')
  await page.getByLabel('Nombre de la Tienda *').fill('Abasto Central')
  await page.getByRole('button', { name: 'Guardar' }).click()
  const row = page.getByRole('list', { name: 'Clientes' }).getByRole('listitem').first()
  await expect(row).toContainText('+584125550102')

  await row.getByRole('button', { name: 'Pedido' }).click()
  await page.getByRole('button', { name: 'Crear Pedido' }).click()
  await expect(page.getByText('Agrega al menos un producto')).toBeVisible()
  const products = page.getByRole('list', { name: 'Productos' }).getByRole('button')
  await products.filter({ hasText: 'Malta' }).click()
  // Malta goes in and out again, then the double click adds two of the first product. The order
  // must hold that one line with quantity 2 and no line for Malta.
  await page.getByRole('button', { name: 'Menos: Malta' }).click()
  await products.first().dblclick()
  const call = `${POST}/seller/orders`
  // The order reaches the backend but its answer is lost, and the network then stays away until
  // `restoreNetwork`. The page can't know whether the order exists, so it must look for it rather
  // than send a second one.
  backend.failNext({ call, losesAnswer: true, thenAwayFor: Infinity })
  await page.getByRole('button', { name: 'Crear Pedido' }).click()
  await expect(page.getByText('El último pedido de este cliente.')).toBeVisible()
  // The form is locked until the first order is found, as it closes then.
  await expect(products.first()).toBeDisabled()
  backend.restoreNetwork()
  await page.getByRole('button', { name: 'Comprobar ahora' }).click()
  await expect(page.getByText('Pedido creado')).toBeVisible()
  // A repeated order would make this two.
  await expect(row).toContainText('1 pedido')
  await expect(page.getByRole('list', { name: 'Top Clientes' })).toContainText('Abasto Central')
  // An array in `toMatchObject` has to match in length too, so a leftover line would fail here.
  expect(backend.world.orders.at(-1)?.items).toMatchObject([
    { product_id: 'espiga-cachito', quantity: 2 },
  ])

  await page.getByRole('searchbox').fill('Abasto del Este')
  await expect(page.getByText('Sin resultados para los filtros aplicados.')).toBeVisible()
})

test('an edited shop keeps the note that was written on another device', async ({
  page,
  backend,
}) => {
  await page.goto(`${DASHBOARD}?tab=seller`)
  await page.getByRole('button', { name: 'Editar' }).first().click()
  const [client] = backend.world.offlineClients
  // Written after the form was opened, so the form still holds the old note. Saving the contact's
  // name must not send that note back over this one.
  client!.notes = 'Cerrado hasta el 10'
  await page.getByLabel('Nombre del Contacto').fill('Ana Salas')
  await page.getByRole('button', { name: 'Actualizar' }).click()
  await expect(page.getByText('Cliente actualizado')).toBeVisible()
  // `client` is the backend's own object, not a copy, so it shows what the save changed as long as
  // the backend updates clients in place.
  expect(client).toMatchObject({ contact_name: 'Ana Salas', notes: 'Cerrado hasta el 10' })
})

test('a seller finds every product of a large store', async ({ page, backend }) => {
  const { products } = backend.storeOf(STORES.espiga.id)
  for (let n = 1; n <= 300; n++) {
    // The copies differ from the first product in id and name alone. They are added before the
    // page loads, so it reads them as part of the store's products.
    products.push({ ...products[0]!, id: `tornillo-${n}`, name: `Tornillo ${n}` })
  }
  await page.goto(`${DASHBOARD}?tab=seller`)
  await page.getByRole('button', { name: 'Pedido', exact: true }).first().click()
  await page.getByRole('button', { name: 'Malta' }).click()
  const search = page.getByRole('searchbox', { name: 'Buscar producto...' })
  await search.click()
  // A small phone's keyboard opens.
  await page.setViewportSize({ width: 360, height: 330 })
  await search.pressSequentially('tornillo 300')
  // A ratio of 1 asks for the whole field to be visible. With only 330 pixels of height, a list
  // that pushes the field away would hide what the seller types.
  await expect(search).toBeInViewport({ ratio: 1 })
  await page.getByRole('button', { name: 'Tornillo 300' }).click()
  await page.getByRole('button', { name: 'Crear Pedido' }).click()
  await expect(page.getByText('Pedido creado')).toBeVisible()
  // The empty object accepts whatever the first line is, here the Malta chosen before the search.
  // It still has to be there: searching must not drop earlier choices.
  expect(backend.world.orders.at(-1)?.items).toMatchObject([{}, { product_id: 'tornillo-300' }])
})

test('an order taken on another device is in the seller’s list and in the till’s lists', async ({
  page,
  backend,
}) => {
  await page.setViewportSize({ width: 1280, height: 900 })
  await page.goto(`${DASHBOARD}?tab=seller`)
  await page.getByRole('link', { name: 'POS' }).click()
  // Opens the till's lists once before the order exists, so that the page has already read them.
  // The second look further down must then show fresh data instead of what was kept.
  await page.getByRole('button', { name: 'Ver facturas recientes' }).click()
  // Right after midnight this is the day's only entry.
  await expect(page.getByRole('list', { name: 'Pendientes de pago QR' })).toBeVisible()
  await page.keyboard.press('Escape')
  await page.goBack()
  const [client] = backend.world.offlineClients
  // Names match by part unless `exact` is set, and "Clientes" is also a part of "Top Clientes".
  const row = page
    .getByRole('list', { name: 'Clientes', exact: true })
    .getByRole('listitem')
    .first()
  await expect(row).toBeVisible()

  // Sent outside the page's own code, so the page gets no hint that an order was made. The token
  // is passed by hand, as the site keeps it in localStorage. No reload follows: the row has to
  // change by itself.
  const answer = await page.request.post(`/api/store/${STORES.espiga.id}/seller/orders`, {
    headers: { authorization: `Bearer ${await page.evaluate(() => localStorage.token)}` },
    data: {
      offline_client_id: client!.id,
      items: [{ product_id: 'espiga-panjamon', quantity: 1 }],
      type: 'pickup',
    },
  })
  const { order } = await answer.json()
  await expect(row).toContainText('1 pedido')
  await page.getByRole('link', { name: 'POS' }).click()
  await page.getByRole('button', { name: 'Ver facturas recientes' }).click()
  const invoices = page.getByRole('table', { name: 'Facturas recientes' })
  await expect(invoices).toContainText(formatInvoiceNumber(order.invoice_number))
})

test('a new price also applies for the seller at once', async ({ page }) => {
  await page.setViewportSize({ width: 1280, height: 900 })
  await page.goto(`${DASHBOARD}?tab=seller`)
  const openOrder = () => page.getByRole('button', { name: 'Pedido', exact: true }).first().click()
  const offered = page.getByRole('list', { name: 'Productos' }).getByRole('listitem')
  const cachito = offered.filter({ hasText: 'Cachito' })
  await openOrder()
  // Opening the form first makes the page read the old price. It also proves that 7,35 is not
  // there from the start, or the last check would mean nothing.
  await expect(cachito).not.toContainText('$7,35')
  await page.getByRole('button', { name: 'Cancelar' }).click()

  await page.getByRole('button', { name: 'Productos' }).click()
  const row = page.getByRole('row').filter({ hasText: 'Cachito' })
  await row.getByRole('button', { name: 'Editar' }).click()
  await page.getByLabel('Precio USD', { exact: true }).fill('7,35')
  await page.getByRole('button', { name: 'Guardar cambios' }).click()
  await expect(row).toContainText('7,35')

  // The way back goes through the tabs without a reload, so a price kept from the first opening
  // would still show here.
  await page.getByRole('button', { name: 'Vendedores' }).click()
  await openOrder()
  await expect(cachito).toContainText('$7,35')
})

test("a shop is told today's price, even for products chosen before it was read", async ({
  page,
  backend,
}) => {
  const openOrder = () => page.getByRole('button', { name: 'Pedido', exact: true }).first().click()
  const bread = page.getByRole('list', { name: 'Productos' }).getByText('Pan de jamón')
  await page.clock.install()
  await page.goto(`${DASHBOARD}?tab=seller`)
  await openOrder()
  await expect(bread).toBeVisible()
  await page.getByRole('button', { name: 'Cancelar' }).click()
  const offered = backend
    .storeOf(STORES.espiga.id)
    .products.find(({ id }) => id === 'espiga-panjamon')!
  offered.price_usdt = 13
  // '03:00' means three minutes. The prices read at the first opening are old by then, and the
  // form has to ask for them again.
  await page.clock.fastForward('03:00')
  // Calling `arrive` lets the held product request go on. The assignment is certain, because a
  // promise runs its function at once.
  let arrive!: () => void
  const arrival = new Promise<void>((resolve) => (arrive = resolve))
  // Has to be set before the form opens, so that its read is held. The bread is then chosen at the
  // old $12,00, and the total must move to $13,00 when the answer comes.
  await page.route(/\/products\?/, (route) => arrival.then(() => route.continue()))
  await openOrder()
  await bread.click()
  await expect(page.getByText('$12,00 USDT')).toBeVisible()
  arrive()
  await expect(page.getByText('$13,00 USDT')).toBeVisible()

  // The price changes only now: the open dialog would read it before.
  await page.route(/\/seller\/orders$/, (route) => {
    // Runs when the order is already on its way, so the page has sent it believing in $13,00. The
    // backend sets $14,00, and the seller must be told the price that counts.
    offered.price_usdt = 14
    return route.continue()
  })
  await page.getByRole('button', { name: 'Crear Pedido' }).click()
  await expect(
    page.getByText('Cambiaron los precios: el pedido quedó en $14,00', { exact: true }),
  ).toBeVisible()
})

test('a client who has paid a part owes the rest at the desk, in the history and on the invoice', async ({
  page,
  backend,
}) => {
  await page.setViewportSize({ width: 1280, height: 900 })
  const [client] = backend.world.offlineClients
  await page.goto(`${DASHBOARD}?tab=seller`)
  await page.getByRole('button', { name: 'Pedido', exact: true }).first().click()
  await page.getByRole('list', { name: 'Productos' }).getByText('Pan de jamón').click()
  await page.getByRole('button', { name: 'Crear Pedido' }).click()
  await expect(page.getByText('Pedido creado')).toBeVisible()
  const order = backend.world.orders.at(-1)!
  // Ties the order to this client, so that the debt followed below is theirs.
  expect(client!.order_ids).toContain(order.id)

  await page.getByRole('button', { name: /^Pedidos/ }).click()
  const row = page
    .getByRole('table', { name: 'Pedidos activos' })
    .getByRole('row')
    .filter({ hasText: `#${order.invoice_number}` })
  await expect(row).toContainText('Debe $12,00')
  await row.getByRole('button', { name: 'Cobrar' }).click()
  // The field holds all that has been paid so far, not an addition: 12,00 less 5 leaves 7,00.
  await page.getByLabel('Pago: cash_usdt').fill('5')
  await page.getByRole('button', { name: 'Guardar' }).click()
  await expect(row).toContainText('Debe $7,00')
  // Two more dollars are typed, and the phone drops the page while the bank's application is open.
  const advice = page.getByText('Si paga otra parte, súmala al monto que ves.')
  await row.getByRole('button', { name: 'Cobrar' }).click()
  await expect(advice).toBeVisible()
  // 7 is the 5 already stored plus the two new dollars. It is not saved, so the backend still
  // counts 5.
  await page.getByLabel('Pago: cash_usdt').fill('7')
  // Leaving with unsaved input makes the page ask, and the reload would wait for the answer.
  page.on('dialog', (question) => void question.accept())
  await page.reload()
  await row.getByRole('button', { name: 'Cobrar' }).click()
  await expect(page.getByLabel('Pago: cash_usdt')).toHaveValue('7')
  await expect(page.getByText('Con los cambios que no guardaste')).toBeVisible()
  await expect(advice).toBeHidden()
  // Closes without saving. The debt therefore stays at $7,00 through all the steps that follow,
  // although 7 had been typed.
  await page.getByRole('button', { name: 'Cerrar' }).last().click()
  // Each press moves the order one state on and brings up the button for the next, so the sequence
  // can't be changed.
  for (const step of ['Aceptar', 'Cocinar', 'Marcar listo', 'Completar']) {
    await row.getByRole('button', { name: step }).click()
  }
  const sold = page
    .getByRole('table', { name: 'Historial de ventas' })
    .getByRole('row')
    .filter({ hasText: formatInvoiceNumber(order.invoice_number) })
  await expect(sold).toContainText('Falta $7,00')
  await sold.click()
  await expect(page.getByText('Por pagar: $7,00')).toBeVisible()
  // Weeks later the debt is still in dollars. On paper the day of the rate stands beside it.
  backend.world.fiat.bcvRate = { rate: '300' }
  await page.reload()
  await expect(page.locator('dl > div').last()).toHaveText('Total (Bs)Bs 3.600,00')
  await expect(page.getByText('Por pagar: $7,00 (Bs 2.100,00 hoy)')).toBeVisible()
  // Print styles show another sentence, with the date of the rate: $7,00 at 300 is Bs 2.100,00.
  // The emulation is undone afterwards, as the till is checked on screen.
  await page.emulateMedia({ media: 'print' })
  await expect(
    page.getByText(/^Por pagar al [\d/]+: \$7,00 \(Bs 2\.100,00 ese día\)$/),
  ).toBeVisible()
  await page.emulateMedia({ media: null })
  await page.goto('/store/la-espiga/pos')
  await page.getByRole('button', { name: 'Ver facturas recientes' }).click()
  await page
    .getByRole('button', { name: new RegExp(`^${formatInvoiceNumber(order.invoice_number)}`) })
    .click()
  // With `exact`, an amount in bolívares behind the dollars would fail.
  await expect(page.getByText('Por pagar: $7,00', { exact: true })).toBeVisible()
})

test('a long order outlasts a mistaken press and a reload, shows its total, and earns nothing once cancelled', async ({
  page,
  backend,
}) => {
  // A function, as the debt is read three times: above zero once the order is paid, and zero after
  // it is cancelled.
  const owedToLuis = () => accountOf(backend.world, STORES.espiga.id).owedToSellers[PEOPLE.luis.id]
  await page.goto(`${DASHBOARD}?tab=seller`)
  await page.getByRole('button', { name: 'Pedido', exact: true }).first().click()
  const products = page.getByRole('list', { name: 'Productos' }).getByRole('button')
  for (let n = 0; n < 6; n++) await products.nth(n).click()
  // This form has no options, so it can't sell the breakfast.
  await expect(page.getByRole('listitem').filter({ hasText: 'Desayuno criollo' })).toContainText(
    'Tiene opciones: véndelo en Caja',
  )
  // A soft check records its failure and lets the test go on, so the rest still runs if the total
  // is out of view.
  await expect.soft(page.getByText('$21,00 USDT')).toBeInViewport({ ratio: 1 })
  // The answer has to be prepared before the press, which opens the question. Refusing it keeps
  // the order on screen.
  page.once('dialog', (question) => void question.dismiss())
  await page.getByRole('button', { name: 'Cancelar' }).click()

  const quesillo = backend
    .storeOf(STORES.espiga.id)
    .products.find(({ name }) => name === 'Quesillo')!
  // Sold out after it was chosen. The restored order keeps the product and its total of $21,00 but
  // marks it, and can still be sent.
  quesillo.stock = 0
  // The phone drops the page while the seller asks the shop for its address in a chat.
  backend.world.offlineClients[0]!.location = { address: 'Calle 5' }
  await page.getByLabel('Notas').fill('Pagan el lunes')
  page.once('dialog', (question) => void question.accept())
  await page.reload()
  await page.getByRole('button', { name: 'Pedido', exact: true }).first().click()
  await expect(page.getByText('$21,00 USDT')).toBeVisible()
  await expect(page.getByRole('listitem').filter({ hasText: 'Quesillo' })).toContainText('Agotado')
  // The address arrived while the note was being typed. Both must survive: the address comes first
  // and the typed text follows on its own line.
  await expect(page.getByLabel('Notas')).toHaveValue('Entregar en: Calle 5\nPagan el lunes')
  await page.getByRole('button', { name: 'Crear Pedido' }).click()
  await expect(page.getByText('Pedido creado')).toBeVisible()
  // Paid straight in the backend, as the subject here is the seller's share and not the payment
  // form.
  markPaid(backend, backend.world.orders.at(-1)!)
  expect(owedToLuis()).toBeGreaterThan(0)

  await page
    .getByRole('button', { name: /^Pedidos/ })
    .first()
    .click()
  const row = page.getByRole('row').filter({ hasText: '$21,00' })
  await row.getByRole('button', { name: 'Cancelar' }).click()
  await expect(page.getByText('Pedido cancelado')).toBeVisible()
  expect(owedToLuis()).toBe(0)
  await page.getByRole('button', { name: 'Vendedores' }).click()
  // The seller's own view must agree with the account, where the share has gone back to 0.
  await expect(page.getByRole('main')).toContainText('Ingresos (90 días)$0,00')
})

test('a street without coordinates gets a fare, which can be stored', async ({ page, backend }) => {
  await page.goto(`${DASHBOARD}?tab=delivery`)
  await page.getByLabel('Destino', { exact: true }).fill('Calle 5, 10')
  await page.getByLabel('Precio por km (🔥)').fill('2,5')
  await page.getByRole('button', { name: 'Calcular precio/km' }).click()
  await expect(page.getByText('Total sugerido: 24,50 🔥')).toBeVisible()
  // The comparison covers the whole `to_location`, so the street must go out as text alone, with
  // no coordinates made up for it.
  const [quoted] = backend.calls('POST /api/transport/quote')
  expect(quoted?.body).toHaveProperty('to_location', { address: 'Calle 5, 10', label: 'Destino' })
  // Another device has changed the total, and the read after the save fails.
  backend.world.deliverySettings[STORES.espiga.id] = { customKmRate: '1', customTotalFare: '9' }
  const settings = `/api/store/${STORES.espiga.id}/delivery-settings`
  await page.route(`**${settings}`, (route) => {
    const isSave = route.request().method() === 'POST'
    // Armed before the save goes on, so the read that follows it already fails. Earlier reads pass
    // untouched.
    if (isSave) backend.failNext({ call: `GET ${settings}`, status: 500, times: 9 })
    return route.continue()
  })
  const save = page.getByRole('button', { name: 'Guardar configuración' })
  await save.click()
  await expect(page.getByText('Configuración guardada')).toBeVisible()
  await expect(save).toBeEnabled()
  // With no fresh read to rely on, the form has to keep the rate just saved instead of falling
  // back to an older one.
  await expect(page.getByLabel('Precio por km (🔥)')).toHaveValue('2,50')
  // The rate comes from this form as '2.5', while the total of '9' from the other device stays.
  // Sending every field of the form would have overwritten it.
  expect(backend.world.deliverySettings[STORES.espiga.id]).toEqual({
    customKmRate: '2.5',
    customTotalFare: '9',
    customValhallaFare: '4.93',
  })

  await page.getByLabel('Destino / Dirección').fill('Muy lejos')
  await page.getByRole('button', { name: 'Cotizar con Valhalla' }).click()
  await expect(page.getByText('La tienda no llega hasta esa dirección')).toBeVisible()

  const link = page.getByLabel('Link (Google Maps opcional)')
  // A customer may send only the link that WhatsApp shares.
  await link.fill('https://maps.app.goo.gl/PlazaVenezuela')
  // While both fields are filled, the address decides. Once it is emptied below, the link itself
  // is sent as the address.
  await expect(page.getByText('La tarifa es hasta la dirección.')).toBeVisible()
  await page.getByLabel('Destino / Dirección').fill('')
  await page.getByRole('button', { name: 'Cotizar con Valhalla' }).click()
  // Repeated until it passes, because the press returns before the request has been recorded, and
  // until then the last call is an earlier one.
  await expect(() =>
    expect(backend.calls('POST /api/transport/quote').at(-1)?.body).toHaveProperty('to_location', {
      address: 'https://maps.app.goo.gl/PlazaVenezuela',
      label: 'Entrega',
    }),
  ).toPass()
  const fare = page.getByText(/^≈ .+ USDT$/)
  await expect(fare).toBeVisible()
  // The fare shown belongs to the previous destination, so it must go as soon as another is typed.
  await page.getByLabel('Destino / Dirección').fill('Petare')
  await expect(fare).toBeHidden()
})

test('a store can deliver once its wallet can pay a driver', async ({ page, backend }) => {
  // Emptied before the page loads, so the warning is there from the start. It must go after the
  // deposit without a reload.
  accountOf(backend.world, STORES.espiga.id).balance = 0
  await page.goto(`${DASHBOARD}?tab=delivery`)
  await expect(page.getByText(/la billetera de la tienda: tiene 0 🔥/)).toBeVisible()
  const warning = page.getByText('Tus clientes no pueden pedir delivery.')
  await expect(warning).toBeVisible()
  await page.getByRole('button', { name: 'Recargar' }).click()
  const deposit = page.getByRole('dialog').getByRole('form', { name: 'Recargar tienda' })
  await deposit.getByRole('button', { name: '500' }).click()
  await deposit.getByRole('button', { name: 'Transferir a tienda' }).click()
  await expect(page.getByText(/Depósito enviado/)).toBeVisible()
  await expect(warning).toBeHidden()
})

test('a driver can be added to the staff once, until removed', async ({ page }) => {
  await page.goto(`${DASHBOARD}?tab=delivery`)
  await page.getByLabel('Seleccionar de la lista').selectOption({ label: 'Carlos Rivas (@carlos)' })
  await expect(page.getByText('Transportista certificado asignado')).toBeVisible()
  // Finds by search the person just added from the list. The second way in must know that he is
  // already on the staff and refuse him.
  await page.getByLabel('Buscar transportista').fill('carlos')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('button', { name: 'Agregar a Carlos Rivas' })).toBeDisabled()
  page.once('dialog', (question) => void question.accept())
  await page.getByRole('button', { name: 'Remover' }).click()
  // The empty list shows that nobody else was on the staff and that the question was accepted.
  await expect(page.getByText('No tienes personal de delivery asignado aún.')).toBeVisible()
})

test('a member with only a field seller’s rights gets to their own clients', async ({
  browser,
  baseURL,
  backend,
}) => {
  const sofia = backend.world.staff.find(({ user_id }) => user_id === PEOPLE.sofia.id)!
  // Replaces the whole list of permissions and clears the flags, so nothing but this one right is
  // left. It happens before sofia's page is opened, which then starts with the reduced rights.
  Object.assign(sofia, { permissions: ['store.seller.orders.create'], permission_flags: {} })
  // The usual `page` is already signed in as luis, so sofia gets one of her own.
  const page = await another(browser, baseURL, 'sofia')
  await page.goto('/lobby')
  await page.getByRole('button', { name: 'Panel de tienda' }).click()
  await expect(page.getByRole('heading', { name: 'Vendedores' })).toBeVisible()
  const tabs = page.getByRole('navigation', { name: 'Panel de tienda' }).getByRole('button')
  // A list in `toHaveText` must match in number and order, so one more tab would fail.
  await expect(tabs).toHaveText(['Vendedores'])
})
