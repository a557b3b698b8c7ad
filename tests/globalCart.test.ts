/*
 * Browser tests of the bag, a dialog that pays the carts of several stores with one request. They
 * run against a back end whose data a test can read and change. A test puts lines in the cart, as
 * JSON through openBag or earlier through leaveInCart, then opens the bag and presses the button
 * found by payAll. Trouble is arranged with backend.failNext, page.route or a direct change to
 * backend.world. Results are read from the page and from what the back end holds, through
 * newOrders and backend.calls. The cart is kept in localStorage, so two tabs of one browser
 * context share it.
 */
import type { Page, Route } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import type { CartLine } from '../src/store/orders/cartRecords.ts'
import { addLine } from '../src/storefront/globalCart/cartLines.ts'
import { expect, signInAs, test } from './app.ts'
import {
  button,
  claimOffer,
  confirmButton,
  fillCart as leaveInCart,
  holdSlot,
  openCart,
  payWith,
} from './shopping.ts'

/**
 * The name by which failNext picks the request to disturb and calls counts it. One such call
 * carries an order for each store in the bag.
 */
const BULK = 'POST /api/store/order/create-bulk'
/**
 * The key ends in the buyer's id, so it must belong to the account that openBag signs in.
 */
const CART = `tq_global_store_cart_v1:${PEOPLE.maria.id}`

/** Fills the cart with bread and a cream: two stores, 23.10 dollars. */
function fillCart({ world }: Backend): CartLine[] {
  // addLine returns a new result instead of being read for side effects, so its lines are fed into
  // the next round. The prices behind the tests are 12 for the bread, 1.20 for each of three
  // Golfeados and 7.50 for the cream: 12 + 3.60 + 7.50 = 23.10.
  let lines: CartLine[] = []
  for (const [name, quantity] of [
    ['Pan de jamón', 1],
    ['Golfeado', 3],
    ['Crema hidratante', 1],
  ] as const) {
    // The store is found through the product's name, so a name that no store sells fails at once
    // on the next property read. If two stores sold the same name, the first in world.stores would
    // be taken.
    const store = world.stores.find(({ products }) => products.some((one) => one.name === name))!
    const product = store.products.find((one) => one.name === name)!
    const { id, slug } = store
    lines = addLine(lines, {
      product,
      quantity,
      modifiers: [],
      store: { id, slug, name: store.name },
      docForms: [],
      appointment: null,
      extra: null,
    }).lines
  }
  return lines
}

async function openBag(page: Page, lines: CartLine[]): Promise<void> {
  await signInAs(page, 'maria')
  // An init script runs before the page's own scripts on every load, so the application finds the
  // cart on its first read. It must therefore be added before goto.
  await page.addInitScript(
    ([key, cart]) => {
      // The script runs again on a reload, and without this check it would put back products that
      // were ordered or removed. The check also keeps a cart left by leaveInCart, which is why
      // some tests call openBag with an empty list.
      if (!localStorage.getItem(key)) localStorage.setItem(key, cart)
    },
    [CART, JSON.stringify(lines)] as const,
  )
  await page.goto('/games')
  await page.getByRole('button', { name: 'Mi Bolso' }).click()
  await expect(bag(page)).toBeVisible()
}
const bag = (page: Page) => page.getByRole('dialog', { name: 'Mi Bolso' })
const payAll = (page: Page) => bag(page).getByRole('button', { name: 'PAGAR TODO GLOBAL' })
/**
 * Picks the orders placed during a test. The second condition also catches an order of the bag
 * that carries no client_request_id.
 */
const newOrders = ({ world }: Backend) =>
  world.orders.filter(
    ({ client_request_id, payment_method }) =>
      client_request_id || payment_method.source === 'global_cart_checkout',
  )

test('a double tap on the bin removes one product', async ({ page, backend }) => {
  await openBag(page, fillCart(backend))
  // The second tap may land after the first has taken the line away and another has moved into its
  // place. The Golfeado must survive it.
  await button(page, 'Quitar: Pan de jamón').dblclick()
  await expect(button(page, 'Quitar: Pan de jamón')).toBeHidden()
  await expect(button(page, 'Quitar: Golfeado')).toBeVisible()
})

test('the bag orders from every store at once, and from each once', async ({ page, backend }) => {
  await openBag(page, fillCart(backend))
  await expect(bag(page)).toContainText('5 productos en total')
  // The text of neighbouring elements is joined without a space, which is why the label and the
  // amount touch in this and later expectations.
  await expect(bag(page)).toContainText('Total Global$23,10 USD')
  await bag(page).getByRole('button', { name: 'Menos: Golfeado' }).click()
  await expect(bag(page)).toContainText('Total Global$21,90 USD')
  // The delay keeps the first request open while the second click of the double click arrives.
  // With an instant answer the test could pass without ever meeting a repeated press.
  backend.failNext({ call: BULK, delay: 300 })
  await payAll(page).dblclick()
  await expect(page.getByText('¡Gracias! Se han creado 2 órdenes.')).toBeVisible()
  await expect(page).toHaveURL('/profile')

  expect(backend.calls(BULK)).toHaveLength(1)
  // One Golfeado was taken off, so the bakery's order is 12 + 2 × 1.20 = 14.40 and the whole bag
  // 14.40 + 7.50 = 21.90. toMatchObject ignores extra fields, but the orders array must have
  // exactly these two entries in this order.
  expect(backend.calls(BULK)[0]!.body).toMatchObject({
    payment_method: { source: 'global_cart_checkout', method: 'cash_usdt' },
    orders: [
      { store_id: STORES.espiga.id, subtotal_usdt: 14.4, total_usdt: 14.4, delivery_info: null },
      { store_id: STORES.brisa.id, items: [{ name: 'Crema hidratante', quantity: 1 }] },
    ],
  })
  // The totals that the back end stored, not just those sent. A repeated order would make this
  // list longer.
  expect(newOrders(backend).map(({ total_usdt }) => total_usdt)).toEqual([14.4, 7.5])
  await page.getByRole('button', { name: 'Mi Bolso' }).click()
  await expect(bag(page)).toContainText('Tu carrito está vacío')
})

test('a buyer who opens another page during a slow order stays there', async ({
  page,
  backend,
}) => {
  await openBag(page, fillCart(backend))
  backend.failNext({ call: BULK, delay: 2000 })
  await payAll(page).click()
  // The bag may be closed only once the request has reached the back end; closing it sooner would
  // test an order that was never sent.
  await expect.poll(() => backend.calls(BULK).length).toBe(1)
  await page.keyboard.press('Escape')
  await expect(bag(page)).toBeHidden()
  await expect(page.getByText('¡Gracias! Se han creado 2 órdenes.')).toBeVisible()
  // The address is checked after the thanks appear, because that is when a finished order would
  // otherwise lead to /profile, as it does when the bag stays open.
  await expect(page).toHaveURL('/games')
})

test('an order that was being sent when the phone dropped the page waits to be confirmed', async ({
  page,
  backend,
}) => {
  await openBag(page, fillCart(backend))
  backend.failNext({ call: BULK, delay: 2000 })
  await payAll(page).click()
  // Reloading before the back end has the request would leave nothing to confirm. The long delay
  // ensures that the answer is still outstanding when the page goes.
  await expect.poll(() => backend.calls(BULK).length).toBe(1)
  await page.reload()
  await button(page, 'Confirmar de nuevo').click()
  await expect(page).toHaveURL('/profile')
  // Two stores, two orders: had the confirmation ordered everything again, there would be four.
  expect(newOrders(backend)).toHaveLength(2)
})

test('a lost answer and a second tab cause no second order', async ({ page, context, backend }) => {
  // This back end does not recognise a repeated order of several stores by its id.
  backend.isBare = true
  await openBag(page, fillCart(backend))
  // With losesAnswer the back end takes the orders but the page gets no answer, so the page cannot
  // tell whether they exist.
  backend.failNext({ call: BULK, losesAnswer: true })
  await payAll(page).click()
  await expect(page.getByText('No recibimos respuesta')).toBeVisible()
  await expect(bag(page)).toContainText('5 productos en total')
  // The buyer tries to empty the bag while the order is unconfirmed. Whatever these clicks do to
  // the lines, confirming must still finish the order that was sent.
  for (const name of ['Pan de jamón', 'Golfeado', 'Crema hidratante']) {
    await bag(page)
      .getByRole('button', { name: `Quitar: ${name}` })
      .click()
  }

  // A page of the same context shares localStorage, so this tab learns of the unconfirmed order
  // from there. The init script belongs to the first page alone and does not run here.
  const other = await context.newPage()
  await signInAs(other, 'maria')
  // An unconfirmed order opens the bag by itself.
  await other.goto('/games')
  await expect(button(other, 'Confirmar de nuevo')).toBeVisible()
  // Holds the first tab's request for its orders until the second tab has pressed the same button.
  // That makes both confirmations overlap, the moment at which each could decide to order again.
  const confirmThere = async (route: Route) => {
    await button(other, 'Confirmar de nuevo').click()
    await route.continue()
  }
  // Must be installed before the first tab confirms. It is limited to one use because a later
  // request would look for a button that the second tab no longer shows.
  await page.route('**/order/my*', confirmThere, { times: 1 })
  await button(page, 'Confirmar de nuevo').click()
  await expect(page).toHaveURL('/profile')
  await expect(other).toHaveURL('/profile')
  expect(newOrders(backend)).toHaveLength(2)
})

test('an order that one store cancels before its answer came stays in the bag, and is named', async ({
  page,
  backend,
}) => {
  await openBag(page, fillCart(backend))
  backend.failNext({ call: BULK, losesAnswer: true })
  await payAll(page).click()
  await expect(page.getByText('No recibimos respuesta')).toBeVisible()
  // The orders are already in the back end although their answer was lost. Index 1 is Brisa's,
  // since the bag sends the bakery first, and it has to be cancelled before the page asks again.
  newOrders(backend)[1]!.status = 'cancelled'
  await button(page, 'Confirmar de nuevo').click()
  // The buyer is told about both stores: one order thanked for, the other named as having arrived.
  // Only the cream then remains of the five products.
  await expect(page.getByText('Tu pedido en Brisa Spa y Viajes había llegado')).toBeVisible()
  await expect(page.getByText('¡Gracias! Se ha creado 1 orden.')).toBeVisible()
  await button(page, 'Mi Bolso').click()
  await expect(bag(page)).toContainText('1 producto en total')
  await expect(bag(page)).toContainText('Crema hidratante')
})

test("if only one store gets its order, the other's products stay in the bag, and it is named", async ({
  page,
  backend,
}) => {
  await openBag(page, fillCart(backend))
  // The request really reaches the back end, and only its answer is cut to the first order. The
  // page still reads success: true, so it has to compare the returned orders with the stores it
  // sent instead of relying on that flag.
  await page.route('**/api/store/order/create-bulk', async (route) => {
    const answer = await route.fetch()
    const { orders } = await answer.json()
    await route.fulfill({ response: answer, json: { success: true, orders: orders.slice(0, 1) } })
  })
  await payAll(page).click()
  await expect(page.getByText('¡Gracias! Se ha creado 1 orden.')).toBeVisible()
  await expect(page.getByText('No se creó tu pedido en Brisa Spa y Viajes')).toBeVisible()
  await button(page, 'Mi Bolso').click()
  await expect(bag(page)).toContainText('1 producto en total')
  await expect(bag(page)).toContainText('Crema hidratante')
})

test('if one store refuses, nothing is ordered in any', async ({ page, backend }) => {
  const lines = fillCart(backend)
  await openBag(page, lines)
  // The stock falls only after the bag has become payable, so that the shortage is met by the
  // payment and not while the bag opens.
  await expect(payAll(page)).toBeEnabled()
  backend.world.stores[1]!.products.find(({ name }) => name === 'Crema hidratante')!.stock = 0
  await payAll(page).click()
  await expect(page.getByText('Error al procesar el pago global')).toBeVisible()
  await expect(bag(page)).toContainText('Agotado: Crema hidratante')
  // The bakery had everything in stock, yet it must not get an order either. The bag also keeps
  // all five products, so the buyer can correct it and pay again.
  expect(newOrders(backend)).toEqual([])
  await expect(bag(page)).toContainText('5 productos en total')
})

test('an ended offer is named, and a delivery shows its address', async ({ page, backend }) => {
  // Long on purpose: further down, the button beside it must still be fully visible.
  const address = 'Av. Francisco de Miranda, edificio Torre Alta, piso 12, Chacao'
  const { offer, ogt } = claimOffer(backend)
  await leaveInCart(page, backend, 'maria', [
    { product: 'espiga-cachito', extra: { ogt } },
    { slug: 'brisa-spa', product: 'brisa-crema' },
  ])
  await openCart(page)
  await button(page, 'Agregar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill(address)
  // The full label contains the delivery price, so only its beginning is matched.
  await button(page, /^AGREGAR/).click()
  await button(page, 'Cerrar carrito').click()
  await button(page, 'Mi Bolso').click()
  // Typed once, in the bakery's cart, the address appears for both stores of the bag.
  await expect(bag(page).getByText(address)).toHaveCount(2)
  await expect(button(page, 'Quitar delivery')).toBeInViewport({ ratio: 1 })
  await expect(payAll(page)).toBeEnabled()
  // Both changes come after the bag is payable. It opened with a running offer and two delivering
  // stores, and has to notice at payment that neither still holds.
  offer.is_active = false
  // The second store no longer delivers, like a garage sale.
  delete backend.world.stores[1]!.can_do_delivery
  await payAll(page).click()
  await expect(bag(page)).toContainText('La oferta de Cachito de jamón terminó')
  // The buyer has to remove that delivery: it does not become a pickup by itself.
  await button(page, 'Quitar delivery').click()
  await expect(bag(page)).toContainText(
    'Delivery Brisa Spa y ViajesRetiro en tiendaEsta tienda no hace delivery por ahora',
  )
})

test('stores without a common currency are paid one by one', async ({ page, backend }) => {
  // stores[0] is the bakery. Brisa keeps its own currencies, so the two share none until both
  // bakery products are removed below.
  backend.world.stores[0]!.settings!.catalog_display_currencies = ['ves']
  await openBag(page, fillCart(backend))
  await expect(bag(page)).toContainText('No hay un método de pago común')
  await expect(payAll(page)).toBeDisabled()
  for (const name of ['Pan de jamón', 'Golfeado']) {
    await bag(page)
      .getByRole('button', { name: `Quitar: ${name}` })
      .click()
  }
  await expect(payAll(page)).toBeEnabled()
  await bag(page).getByRole('button', { name: 'Ir a tienda' }).last().click()
  await expect(page).toHaveURL('/store/brisa-spa')
})

test('a store that takes only bolívares is paid in them', async ({ page, backend }) => {
  backend.world.stores[0]!.settings!.catalog_display_currencies = ['ves']
  await leaveInCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openBag(page, [])
  // The 12-dollar bread costs Bs 2.941,20, which is 245.10 for each dollar. Cash in bolívares is
  // preselected, and the order must then carry the amount under the method chosen instead, bs_pos.
  await expect(bag(page)).toContainText('Total GlobalBs 2.941,20Bs en efectivo')
  await expect(bag(page)).toContainText('¿Pago móvil, o para otro día? Paga en cada tienda.')
  await bag(page).getByLabel('Método de Pago Global').selectOption('Punto de venta')
  await payAll(page).click()
  await expect(page).toHaveURL('/profile')
  expect(newOrders(backend)).toMatchObject([{ payment_method: { bs_pos: 2941.2 } }])
})

test('a buyer with too few Fires for the whole bag reads how many are missing', async ({
  page,
  backend,
}) => {
  await leaveInCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openBag(page, [])
  await bag(page).getByLabel('Método de Pago Global').selectOption('Pago con Fuegos')
  await payAll(page).click()
  // Pressing pay opens this dialog with the missing amount in place of placing an order.
  await expect(page.getByRole('dialog', { name: 'Fuegos insuficientes' })).toContainText('700')
})

test("the bag orders at today's prices, confirms appointments and books seats", async ({
  page,
  backend,
}) => {
  const passengers = [{ full_name: 'María', document_id: 'V-1' }]
  await leaveInCart(page, backend, 'maria', [
    { slug: 'brisa-spa', product: 'brisa-manicure', appointment: holdSlot(backend, 'h1') },
    {
      slug: 'brisa-spa',
      product: 'brisa-losroques',
      extra: { travel_booking: { seats: 1, passengers, metadata: {} } },
    },
  ])
  // Products are taken by position, the second and the fourth, so reordering Brisa's products in
  // the test data would change the wrong ones.
  const [, manicure, , trip] = backend.world.stores[1]!.products
  // The price changes after the product was put in the cart and before the bag opens. The total of
  // 190 is the new 10 plus 180 for the trip, so a price remembered by the cart would show.
  manicure!.price_usdt = 10
  await openBag(page, [])
  await expect(bag(page)).toContainText('Total Global$190,00 USD')
  await expect(bag(page)).toContainText('05/01/2099')
  await expect(button(page, 'Más: Escapada a Los Roques')).toBeDisabled()
  await payAll(page).click()
  await expect(page.getByText('¡Gracias! Se ha creado 1 orden.')).toBeVisible()
  // The held appointment now carries the id of the placed order, and the one seat has brought
  // booked_count to 12.
  expect(backend.world.appointments.at(-1)!.order_id).toBe(backend.world.orders[0]!.id)
  expect(trip!.travel_plan_details!.booked_count).toBe(12)
})

test('after typing 11, eleven of twelve travellers are left', async ({ page, backend }) => {
  const trip = backend.world.stores[1]!.products.find(({ id }) => id === 'brisa-losroques')!
  // Frees the seats that others had booked, so that one cart line can hold twelve.
  trip.travel_plan_details!.booked_count = 0
  const passengers = Array.from({ length: 12 }, (_, seat) => ({
    full_name: `Viajera ${seat + 1}`,
    document_id: '',
  }))
  const extra = { travel_booking: { seats: 12, passengers, metadata: {} } }
  await leaveInCart(page, backend, 'maria', [
    { slug: 'brisa-spa', product: 'brisa-losroques', quantity: 12, extra },
  ])
  await openBag(page, [])
  const seats = bag(page).getByRole('textbox', { name: 'Escapada a Los Roques' })
  await seats.click()
  // The field passes through 1 on its way to 11. Cutting the list at that point would lose the
  // names of eleven travellers, so all twelve must still be there until Enter is pressed.
  await page.keyboard.type('11')
  await expect(bag(page)).toContainText('Viajera 12')
  await seats.press('Enter')
  // Travellers are dropped from the end of the list: the first eleven keep their names.
  await expect(bag(page)).toContainText('Viajera 10 · Viajera 11')
  await expect(bag(page)).not.toContainText('Viajera 12')

  // A number that is typed but not yet entered counts as the starting point for the minus button:
  // 5 becomes 4, whereas starting from the last entered value would give 11 - 1 = 10. A dispatched
  // click leaves the focus alone, while a real one would first blur the field and enter the 5.
  await seats.click()
  await page.keyboard.type('5')
  // On an iPhone the field keeps its focus when a button is pressed.
  await button(page, 'Menos: Escapada a Los Roques').dispatchEvent('click')
  await expect(seats).toHaveValue('4')
  await expect(bag(page)).toContainText('Viajera 4')
  await expect(bag(page)).not.toContainText('Viajera 5')
})

test('nothing is delivered without a fee, and a manicure not at all', async ({ page, backend }) => {
  await leaveInCart(page, backend, 'maria', [
    { product: 'espiga-panjamon' },
    { slug: 'brisa-spa', product: 'brisa-manicure', appointment: holdSlot(backend, 'h1') },
  ])
  await openCart(page)
  await button(page, 'Agregar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill('Una isla')
  // For an address out of reach the button reads CONFIGURAR and shows no price.
  await button(page, 'CONFIGURAR').click()
  await button(page, 'Cerrar carrito').click()
  await button(page, 'Mi Bolso').click()
  await expect(bag(page)).toContainText('La tienda no llega hasta esa dirección')
  // The bag has two stores but counts one delivery, because the manicure cannot be delivered.
  await expect(bag(page)).toContainText('Total Delivery (1 tienda)')
  // This first press must send nothing. The single call counted at the end belongs to the second
  // press, made after the delivery was removed.
  await payAll(page).click()
  await bag(page).getByRole('button', { name: 'Quitar delivery' }).click()
  await payAll(page).click()
  await expect(page).toHaveURL('/profile')
  expect(backend.calls(BULK)).toHaveLength(1)
  expect(newOrders(backend)).toMatchObject([{ type: 'pickup' }, { type: 'pickup' }])
})

test('a delivery shown in the bag holds in each store, whichever is paid first', async ({
  page,
  backend,
}) => {
  await leaveInCart(page, backend, 'maria', [
    { product: 'espiga-panjamon' },
    { slug: 'brisa-spa', product: 'brisa-crema' },
  ])
  await openCart(page)
  await button(page, 'Agregar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche, Altamira')
  await button(page, 'AGREGAR ($1,85 DELIVERY)').click()
  await button(page, 'Cerrar carrito').click()
  await button(page, 'Mi Bolso').click()
  // Run before and after the bakery is paid, to show that its payment does not take the delivery
  // from the other store. Any amount is accepted, since only the presence of a fee matters.
  const creamIsDelivered = () => expect(bag(page)).toContainText(/Delivery Brisa Spa y Viajes\$\d/)
  await creamIsDelivered()
  await page.keyboard.press('Escape')
  await button(page, /Abrir carrito/).click()
  // A correction in one store applies to all that share the address.
  await button(page, 'Cambiar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche 5, Altamira')
  await button(page, /AGREGAR \(/).click()
  await payWith(page, 'Efectivo (USD)')
  await confirmButton(page).click()
  // Waits until the bakery's order exists, so that the bag is opened in the state after that
  // payment.
  await expect.poll(() => newOrders(backend)).toHaveLength(1)

  await button(page, 'Mi Bolso').click()
  await creamIsDelivered()
  await bag(page).getByRole('button', { name: 'Ir a tienda' }).click()
  await expect(page).toHaveURL('/store/brisa-spa')
  await button(page, /Abrir carrito/).click()
  await payWith(page, 'Efectivo (USD)')
  await confirmButton(page).click()
  const sent = {
    type: 'delivery',
    invoice: { delivery_info: { address: 'Av. Luis Roche 5, Altamira' } },
  }
  // Both orders carry the corrected address, although it was typed only in the bakery and Brisa
  // was paid later.
  await expect.poll(() => newOrders(backend)).toMatchObject([sent, sent])
})

test('an address belongs to one order, and is only offered to the next', async ({
  page,
  backend,
}) => {
  await leaveInCart(page, backend, 'maria', [
    { product: 'espiga-panjamon' },
    { slug: 'brisa-spa', product: 'brisa-crema' },
  ])
  // A store that was paid as a pickup stays one, whatever address the bread gets.
  await openCart(page, { slug: 'brisa-spa' })
  // payWith chooses the method, and without confirmButton no order is placed. It is enough to
  // settle this store as a pickup, which the bakery's address must not change afterwards.
  await payWith(page, 'Efectivo (USD)')
  await openCart(page)
  await button(page, 'Agregar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche, Altamira')
  await button(page, 'AGREGAR ($1,85 DELIVERY)').click()
  await button(page, 'Cerrar carrito').click()
  await button(page, 'Mi Bolso').click()
  await expect(bag(page)).toContainText('Delivery Brisa Spa y ViajesRetiro en tienda')
  await page.keyboard.press('Escape')
  await button(page, /Abrir carrito/).click()
  await payWith(page, 'Efectivo (USD)')
  await confirmButton(page).click()
  await expect.poll(() => newOrders(backend)).toMatchObject([{ type: 'delivery' }])

  // A new product in the bakery, after its delivery was ordered, begins as a pickup: the old
  // address went with the old order.
  await button(page, 'Agregar Golfeado').click()
  await button(page, 'Mi Bolso').click()
  await expect(bag(page)).toContainText('Delivery Panadería La EspigaRetiro en tienda')
  // The earlier address is filled in without typing, and for this one store only. Of the two
  // orders that follow, one is therefore a pickup and one a delivery.
  await button(page, 'Pedir delivery').last().click()
  await expect(bag(page).getByText('Av. Luis Roche, Altamira')).toHaveCount(1)
  await payAll(page).click()
  await expect
    .poll(() => newOrders(backend))
    .toMatchObject([{ type: 'delivery' }, { type: 'pickup' }, { type: 'delivery' }])
})

test('an order for another day is not placed for now', async ({ page, backend }) => {
  await leaveInCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  await button(page, 'Pedir para otra fecha y hora').click()
  await page.getByLabel('Fecha y hora del pedido').fill('2099-01-05T10:00')
  // Closing the payment does not forget the chosen date. The bag then refuses to order and names
  // the store with the reason.
  await button(page, 'Cancelar').click()
  await button(page, 'Cerrar carrito').click()
  await button(page, 'Mi Bolso').click()
  await payAll(page).click()
  await expect(page.getByText('La Espiga: Lo programaste para otra fecha')).toBeVisible()
  await bag(page).getByRole('button', { name: 'Ir a tienda' }).click()
  await openCart(page)
  await payWith(page, 'Efectivo (USD)')
  await confirmButton(page).click()
  // The date was not entered again in the store, so it was remembered. The list has exactly one
  // entry, which also shows that the attempt in the bag ordered nothing.
  await expect
    .poll(() => newOrders(backend))
    .toMatchObject([{ scheduled_order: { scheduled_for: '2099-01-05T10:00' } }])
})

test('an order that may have been paid by transfer is finished or cancelled in its own store', async ({
  page,
  context,
  backend,
}) => {
  await leaveInCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'PAGAR AHORA').click()
  // Inserting the amount is the step after which a transfer may have been made. From here on the
  // payment counts as begun, even if the page is left.
  await button(page, 'Insertar monto total').click()
  // The phone drops the page while the buyer is in the bank's application.
  await page.goto('/games')
  // Closing another tab's payment, which has no transfer, does not cancel this one.
  const other = await context.newPage()
  await openCart(other)
  await button(other, 'PAGAR AHORA').click()
  await button(other, 'Cancelar').click()
  await other.close()
  await button(page, 'Mi Bolso').click()
  await expect(bag(page)).toContainText('Empezaste a pagarlo por transferencia')
  await payAll(page).click()
  await expect(page.getByText('La Espiga: Empezaste a pagarlo por transferencia')).toBeVisible()
  expect(newOrders(backend)).toHaveLength(0)
  await bag(page).getByRole('button', { name: 'Ir a tienda' }).click()
  // The store reopens the unfinished payment by itself, at the field for the bank reference.
  // Cancelling it here lifts the block, and the bag can then order the bread.
  await expect(page.getByLabel('Referencia bancaria')).toBeVisible()
  await button(page, 'Cancelar').click()
  await button(page, 'Cerrar carrito').click()
  await button(page, 'Mi Bolso').click()
  await payAll(page).click()
  await expect.poll(() => newOrders(backend)).toHaveLength(1)
})

test('a delivery removed in the bag is gone from the store’s own payment', async ({
  page,
  backend,
}) => {
  await leaveInCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await openCart(page)
  await button(page, 'Agregar ubicación de envío').click()
  await page.getByLabel('Dirección de entrega').fill('Av. Luis Roche, Altamira')
  await button(page, 'AGREGAR ($1,85 DELIVERY)').click()
  await button(page, 'Cerrar carrito').click()
  await button(page, 'Mi Bolso').click()
  // The opposite direction to a delivery set in a store and shown in the bag: what is removed here
  // must reach the store's own cart before it is paid there.
  await bag(page).getByRole('button', { name: 'Quitar: 🚚 Delivery' }).click()
  await page.keyboard.press('Escape')
  await button(page, /Abrir carrito/).click()
  await payWith(page, 'Efectivo (USD)')
  await confirmButton(page).click()
  await expect.poll(() => newOrders(backend)).toMatchObject([{ type: 'pickup' }])
})
