/*
 * Plays customers, visitors and staff on the public page of a store, from finding a product to
 * ordering it. A test first changes the backend's world or plants a scan, then opens an address,
 * because the page takes its products, offers and open dialog from these. What was put in the cart
 * is checked in the browser's localStorage, where each customer has an own key, and orders and
 * claims are checked in the backend. Prices are followed from card to dialog to cart, above all
 * those of offers, which hold only for a claimed quantity.
 */
import type { Page } from '@playwright/test'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { bigStore } from '../scripts/bigStore.ts'
import type { CartLine } from '../src/store/orders/cartRecords.ts'
import { expect, passTimeUntil, signInAs, test } from './app.ts'
import { fillCart, openCart } from './shopping.ts'

/**
 * Matches part of a name and searches the whole page, so 'Pan canilla' also finds 'Agregar Pan
 * canilla'. Where several buttons fit, tests take the first or give a longer name.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
/**
 * Finds the list item by its heading, so that a product's name in a message or dialog is not taken
 * for its card.
 */
const card = (page: Page, name: string) =>
  page.getByRole('listitem').filter({ has: page.getByRole('heading', { name }) })
const search = (page: Page) => page.getByLabel('Buscar en esta tienda')

/**
 * The function runs in the browser and cannot see the test's variables, which is why the key is
 * handed over as an argument. A cart that was never stored reads as an empty list.
 */
const cartOf = (page: Page, owner: string = PEOPLE.maria.id) =>
  page.evaluate(
    (key) => JSON.parse(localStorage.getItem(key) ?? '[]') as CartLine[],
    `tq_global_store_cart_v1:${owner}`,
  )

/** Stores a scanned offer, as the lobby and scanned codes do before they lead to the store. */
const rememberScan = (page: Page, offer_id: string, age = 0) =>
  page.addInitScript(
    (scan) => {
      // Init scripts run again on each navigation and reload. The mark in sessionStorage lets the
      // scan be written only the first time, so a later load finds what the page or the test has
      // since made of it.
      if (!sessionStorage.getItem('scanned')) localStorage.setItem('ogt_last_scan', scan)
      sessionStorage.setItem('scanned', '1')
    },
    JSON.stringify({ offer_id, scanned_at: Date.now() - age }),
  )

test.describe('a customer', () => {
  test.beforeEach(({ page }) => signInAs(page, 'maria'))

  test('finds a product and counts it up and down on its card', async ({ page, backend }) => {
    const { products } = backend.world.stores[0]!
    // A product without stock must not be listed at all. The change has to come before the page is
    // opened, which reads the products then.
    products.find(({ name }) => name === 'Golfeado')!.stock = '0'
    await page.goto('/store/la-espiga')
    // One price in three currencies: 1,50 dollars at 245,10 bolívares each are 367,65, and at 100
    // Fires each 150.
    await expect(card(page, 'Cachito de jamón')).toContainText('$1,50 USD≈ Bs 367,65≈ 150 🔥')
    await expect(card(page, 'Golfeado')).toHaveCount(0)
    await expect(button(page, /Abrir carrito/)).toHaveCount(0)

    await button(page, 'Bebidas').click()
    await expect(page.getByRole('listitem')).toHaveCount(3)
    // Typed without the accent, the word must still find 'jamón'. The search also reaches beyond
    // the category chosen before, which is only drinks.
    await search(page).fill('jamon')
    await expect(page.getByText('Resultados para "jamon"')).toBeVisible()
    await expect(page.getByRole('listitem')).toHaveCount(2)

    await button(page, 'Agregar Pan de jamón').dblclick()
    await expect(page.getByText('Actualizado: Pan de jamón')).toBeVisible()
    await expect(button(page, 'Abrir carrito (2)')).toBeVisible()
    await button(page, 'Quitar Pan de jamón').click()
    await expect(button(page, 'Abrir carrito (1)')).toBeVisible()
    // The list must have exactly this one line, since toMatchObject ignores extra fields but not
    // extra array items. The two clicks and the removal have changed the quantity of a single
    // line.
    expect(await cartOf(page)).toMatchObject([
      { signature: 'espiga-panjamon-none', quantity: 1, store_id: STORES.espiga.id },
    ])
    await button(page, 'Quitar Pan de jamón').click()
    await expect(button(page, /Abrir carrito/)).toHaveCount(0)
    await button(page, 'Ver todas las categorías').click()
    // The chosen category outlasts the search and is still pressed when all categories are shown.
    await expect(button(page, 'Bebidas')).toHaveAttribute('aria-pressed', 'true')
  })

  test('has the open product in the address, and opens the product of a link', async ({ page }) => {
    // The address names a product that the store does not have. The page says so, and opening
    // another product must replace that value but keep the referral beside it.
    await page.goto('/store/la-espiga?ref=rosa&product=otra')
    await expect(page.getByText('Ese producto ya no se ofrece aquí.')).toBeVisible()
    await card(page, 'Pan canilla').getByText('$0,80 USD').click()
    await page.getByRole('dialog', { name: 'Pan canilla' }).getByLabel('Cerrar').click()
    await card(page, 'Pan canilla').locator('img').click()
    await expect(page.getByRole('dialog', { name: 'Pan canilla' })).toBeVisible()
    await expect(page).toHaveURL('/store/la-espiga?ref=rosa&product=espiga-canilla')
    // After a reload the address is all that tells which product was open. Closing the dialog then
    // takes the product out of the address again.
    await page.reload()
    await page.getByRole('dialog', { name: 'Pan canilla' }).getByLabel('Cerrar').click()
    await expect(page.getByRole('dialog')).toBeHidden()
    await expect(page).toHaveURL('/store/la-espiga?ref=rosa')

    // Links can also name a product as 'trip' or 'product_id'. The latter opens the dialog too,
    // but is gone from the address while the dialog is still open.
    await page.goto('/store/brisa-spa?trip=brisa-losroques')
    await expect(page.getByRole('dialog', { name: 'Escapada a Los Roques' })).toBeVisible()
    await page.goto('/store/la-espiga?product_id=espiga-cafe')
    await expect(page.getByRole('dialog', { name: 'Café marrón' })).toBeVisible()
    await expect(button(page, 'Pequeño')).toHaveAttribute('aria-pressed', 'true')
    await expect(page).toHaveURL('/store/la-espiga')
  })

  test('comes back from the CV builder with one line for the CV', async ({ page }) => {
    await page.goto(
      '/store/la-espiga?cv_callback=true&cv_id=cv9&product_id=espiga-cafe&modifier_id=tama-o-grande&modifier_group=Tama%C3%B1o&from_store=la-espiga',
    )
    await expect(page.getByText('Currículum listo para compra')).toBeVisible()
    await expect(page.getByRole('dialog', { name: 'Café marrón' })).toBeVisible()
    // The parameters of the way back are removed once they are used, so that reading the page
    // again does not start from them a second time.
    await expect(page).toHaveURL('/store/la-espiga')
    expect(await cartOf(page)).toMatchObject([
      { quantity: 1, unitPrice: 1.3, extra: { cv_builder_id: 'cv9' } },
    ])
  })

  test('gets a scanned offer at its price', async ({ page, backend }) => {
    await rememberScan(page, 'offer-cachitos')
    await page.goto('/store/la-espiga?ogt_offer=offer-cachitos')
    const popup = page.getByRole('dialog', { name: '2x1 en cachitos hasta el domingo' })
    await expect(popup).toContainText('Cantidad: 2')
    const claim = 'POST /api/gran-tarvo-offers/offer-cachitos/claim'
    // The claim is answered with status 200 but an empty body. Without a claim in it the page must
    // report a failure, and the popup must stay so that the next click can try again.
    backend.failNext({ call: claim, status: 200, body: {} })
    await button(page, 'Aprovechar').click()
    await expect(page.getByText('No se pudo reclamar la oferta')).toBeVisible()
    await button(page, 'Aprovechar').click()
    await expect(popup).toBeHidden()
    const [claimId] = backend.world.offerClaims.keys()
    // The offer's 1,50 is spread over its two pieces, 0,75 each. The line carries the claim's key,
    // by which the order can be tied to the claim.
    expect(await cartOf(page)).toMatchObject([
      { quantity: 2, unitPrice: 0.75, totalPrice: 1.5, extra: { ogt: { claim_id: claimId } } },
    ])

    // The offer is valid until the order, even if the phone drops the page before.
    await page.reload()
    await button(page, 'Abrir carrito (2)').click()
    await expect(popup).toBeHidden()
    await button(page, 'PAGAR AHORA').click()
    await page.getByLabel('Método de pago').selectOption({ label: 'Pago con Fuegos' })
    await button(page, 'Insertar monto total').click()
    await button(page, 'Confirmar pedido').click()
    await expect(page.getByText('Orden creada exitosamente')).toBeVisible()
    expect(backend.world.orders.at(-1)).toMatchObject({ total_usdt: 1.5 })
    // The order took two pieces, and the card shows the lower stock without a reload.
    await expect(card(page, 'Cachito de jamón')).toContainText('Stock disponible: 38')
  })

  test('adds with "+" what the dialog adds, and is asked for options without a default', async ({
    page,
    backend,
  }) => {
    const { products } = backend.world.stores[0]!
    // The pizza itself costs nothing and its sizes cost 9 and 13, so its card has to show the
    // cheapest choice, 9, instead of 0.
    const sizes = [9, 13].map((price_adjustment_usdt) => ({
      id: `t${price_adjustment_usdt}`,
      group_name: 'Tamaño',
      name: `De ${price_adjustment_usdt} dólares`,
      price_adjustment_usdt,
    }))
    products.unshift({
      ...products[0]!,
      id: 'pizza',
      name: 'Pizza',
      price_usdt: 0,
      modifiers: sizes,
    })
    await page.goto('/store/la-espiga')
    await expect(card(page, 'Pizza')).toContainText('$9,00 USD')
    // No size is preset, so "+" opens the dialog instead of adding. The breakfast below has a
    // preset drink and goes straight into the cart, with that drink on its line.
    await button(page, 'Agregar Pizza').click()
    await page.getByRole('dialog').getByRole('button', { name: 'De 13 dólares' }).click()
    await button(page, 'Agregar al carrito').click()
    await expect(page.getByRole('dialog')).toBeHidden()
    await button(page, 'Agregar Desayuno criollo').click()
    await expect(page.getByText('Agregado: Desayuno criollo')).toBeVisible()
    const sold = (await cartOf(page)).map(({ unitPrice, modifiers }) => [
      unitPrice,
      ...modifiers.map(({ name }) => name),
    ])
    expect(sold).toEqual([
      [13, 'De 13 dólares'],
      [5.5, 'Café marrón'],
    ])
  })

  test('chooses the variants of an offer, up to its quantity', async ({ page, backend }) => {
    // Moves the offer for two pieces to a product with variants, before the page looks the offer
    // up.
    Object.assign(backend.world.offerTerms[0]!, { product_id: 'espiga-empanada' })
    await rememberScan(page, 'offer-cachitos')
    await page.goto('/store/la-espiga?offer_id=offer-cachitos')
    await button(page, 'Aprovechar').click()
    // The first chosen variant replaces the suggested one.
    await button(page, 'Más: Pollo').click()
    await button(page, 'Más: Pabellón').click()
    // One Pollo and one Pabellón make up the offer's two pieces, so no variant can be raised
    // further, not even one with none chosen.
    await expect(button(page, 'Más: Pabellón')).toBeDisabled()
    await expect(button(page, 'Más: Carne')).toBeDisabled()
    await button(page, 'Agregar al carrito').click()
    await expect(page.getByRole('dialog')).toBeHidden()
    expect(await cartOf(page)).toMatchObject([
      { quantity: 1, unitPrice: 0.5, modifiers: [{ name: 'Pollo' }] },
      { quantity: 1, unitPrice: 0.75, modifiers: [{ name: 'Pabellón' }] },
    ])
    await button(page, /Abrir carrito/).click()
    // The cart keeps the same limit: a line bought through the offer cannot grow at the offer's
    // price.
    await expect(button(page, 'Más: Empanada').first()).toBeDisabled()
  })

  test("keeps an offer's price until its product is in the cart", async ({ page, backend }) => {
    // The override makes the two prices easy to tell apart: 150 with the offer, 180 without.
    backend.world.offerTerms.find(({ id }) => id === 'offer-los-roques')!.price_override_usdt = 150
    await rememberScan(page, 'offer-los-roques')
    await page.goto('/store/brisa-spa?offer_id=offer-los-roques')
    await button(page, 'Aprovechar').click()
    const dialog = page.getByRole('dialog', { name: 'Escapada a Los Roques' })
    await expect(dialog).toContainText('$150,00 USD')
    // Closing the dialog without adding must not use up the offer, so the next opening still shows
    // 150. Only after the product is in the cart does the price go back to 180.
    await page.keyboard.press('Escape')
    await expect(dialog).toBeHidden()
    const reopen = () => card(page, 'Escapada a Los Roques').getByRole('heading').click()
    await reopen()
    await expect(dialog).toContainText('$150,00 USD')
    await button(page, 'Agregar al carrito').click()
    await expect(dialog).toBeHidden()
    expect(await cartOf(page)).toMatchObject([{ quantity: 1, totalPrice: 150 }])
    await reopen()
    await expect(dialog).toContainText('$180,00 USD')
  })

  test('is told once that an offer is over, and nothing about an old scan', async ({
    page,
    backend,
  }) => {
    const lookUps = () => backend.calls('GET /api/gran-tarvo-offers/resolve').length
    // With no terms left the look-up finds nothing, though the scan and the address still name the
    // offer.
    backend.world.offerTerms = []
    await rememberScan(page, 'offer-cachitos')
    await page.goto('/store/la-espiga?offer_id=offer-cachitos')
    await expect.poll(lookUps).toBe(1)
    await expect(page.getByText('Esa oferta ya terminó.')).toBeVisible()
    // Opening and closing a product changes the address and back, which must not set off a second
    // look-up of the offer.
    await button(page, 'Pan canilla').first().click()
    await page.getByRole('dialog', { name: 'Pan canilla' }).getByLabel('Cerrar').click()
    await expect(page).toHaveURL('/store/la-espiga?offer_id=offer-cachitos')
    await expect(page.getByRole('dialog')).toBeHidden()

    // Plants a scan that is 601 seconds old, just over ten minutes. It goes in directly, because
    // the init script writes only once in a tab.
    await page.evaluate(
      (scan) => localStorage.setItem('ogt_last_scan', scan),
      JSON.stringify({ offer_id: 'offer-cachitos', scanned_at: Date.now() - 601_000 }),
    )
    await page.reload()
    // Waits for the products first, so that the count below is taken from a loaded page. It is
    // still the one look-up from before the reload.
    await expect(card(page, 'Pan canilla')).toBeVisible()
    expect(lookUps()).toBe(1)
  })

  test('shares a product with their own code', async ({ page, context }) => {
    // Without these permissions the browser may refuse to write the link or to let the test read
    // it back.
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await page.goto('/store/la-espiga')
    await card(page, 'Quesillo').getByRole('button', { name: 'Compartir link' }).click()
    const dialog = page.getByRole('dialog', { name: 'Compartir Producto' })
    await expect(dialog).toContainText('/store/la-espiga?product=espiga-quesillo&ref=maria')
    await expect(dialog).toContainText('Este link incluye tu código de referido')
    await button(page, 'Copiar Link').click()
    await expect(button(page, '¡Copiado!')).toBeVisible()
    const copied = await page.evaluate(() => navigator.clipboard.readText())
    expect(copied).toContain('¡Mira este producto en Panadería La Espiga!\n\n🛍️ Quesillo')
  })

  test('scrolls through thousands of products, of which few are drawn at a time', async ({
    page,
    backend,
  }) => {
    backend.world.stores.push(bigStore(backend.world.stores[1]!))
    await page.goto('/store/mil-cosas')
    // Each item states the length of the whole list, so assistive technology hears 2000 although
    // fewer than 40 items exist in the page.
    await expect(page.getByRole('listitem').first()).toHaveAttribute('aria-setsize', '2000')
    const last = page.getByRole('heading', { name: / 2000$/ })
    // Rows are drawn while scrolling, so one press of End may not reach the last product. The
    // short timeout makes a failed try give way quickly to the next press.
    await expect(async () => {
      await page.keyboard.press('End')
      await expect(last).toBeInViewport({ timeout: 200 })
    }).toPass()
    expect(await page.getByRole('listitem').count()).toBeLessThan(40)
    await button(page, 'Pasillo 2').first().click()
    // Choosing a category from the far end of the list must lead back to the start of the new,
    // shorter one.
    await expect(page.getByRole('listitem').first()).toBeInViewport()
    await expect(page.getByRole('listitem').first()).toHaveAttribute('aria-setsize', '50')
  })

  test('finds every product, even if the code for long lists got lost', async ({
    page,
    backend,
  }) => {
    backend.world.stores.push(bigStore(backend.world.stores[1]!))
    await page.route('**/assets/rowWindow-*.js', (route) => route.abort())
    // The phone has a signal, but no call gets through, so the page does not reload.
    await page.route('**/assets/index-*.js', (route) =>
      route.request().method() === 'HEAD' ? route.abort() : route.continue(),
    )
    // The wait is set up before the page is opened, or a request sent early on could be missed.
    const givenUp = page.waitForRequest((request) => request.method() === 'HEAD')
    await page.goto('/store/mil-cosas')
    await givenUp
    // No scrolling comes before this, so the last heading can be found only if all products have
    // been drawn without the missing code.
    await page.getByRole('heading', { name: / 2000$/ }).scrollIntoViewIfNeeded()
    await expect(page.getByRole('heading', { name: / 2000$/ })).toBeInViewport()
  })
})

test("an offer's code that the phone's camera opens leads to it, even after signing in", async ({
  page,
}) => {
  await page.goto('/305070')
  const popup = page.getByRole('dialog', { name: '2x1 en cachitos hasta el domingo' })
  await expect(popup).toBeVisible()
  await expect(page).toHaveURL('/store/la-espiga?offer_id=offer-cachitos')
  await button(page, 'Aprovechar').click()
  await button(page, 'Entrar').click()
  await signInAs(page, 'maria')
  // The login address holds the way back in 'next', offer included. After signing in the offer has
  // to be accepted once more, now as maria.
  await page.goto(new URL(page.url()).searchParams.get('next')!)
  await button(page, 'Aprovechar').click()
  await expect(popup).toBeHidden()
  expect(await cartOf(page)).toMatchObject([{ quantity: 2, totalPrice: 1.5 }])
})

test('a visitor can look around, and signs in to buy', async ({ page, backend }) => {
  const questions: string[] = []
  let wants = false
  // The page asks through the browser's own dialogs, which block it until they are answered. The
  // flag decides the answer, first no and later yes.
  page.on('dialog', (question) => {
    questions.push(question.message())
    void (wants ? question.accept() : question.dismiss())
  })
  await rememberScan(page, 'offer-cachitos')
  await page.goto('/store/la-espiga?ref=rosa&offer_id=offer-cachitos')
  await button(page, 'Aprovechar').click()
  await expect(page.getByText('Inicia sesión para usar la oferta')).toBeVisible()
  await button(page, 'Ahora no').click()
  await expect(page.getByRole('dialog')).toBeHidden()

  await button(page, 'Agregar Pan canilla').click()
  await expect.poll(() => questions).toHaveLength(1)
  expect(questions[0]).toMatch(/^Debes estar registrado para comprar este producto/)
  // Allows no question mark before 'store/', so a login address that only carries the store in
  // 'next' does not pass.
  await expect(page).toHaveURL(/^[^?]+store/)
  wants = true
  await button(page, 'Agregar Pan canilla').click()
  await expect(page.getByText('Debes iniciar sesión o registrarte para comprar')).toBeVisible()
  // Decoded, 'next' is the store with the wanted product and the referral. The declined offer is
  // not in it, and the referral also stands on its own for the login page.
  await expect(page).toHaveURL(
    '/login?next=%2Fstore%2Fla-espiga%3Fproduct%3Despiga-canilla%26ref%3Drosa&ref=rosa',
  )
  // Nothing is put in the cart of a visitor, even after agreeing to sign in.
  expect(await cartOf(page, 'anon')).toEqual([])
  expect(backend.calls('GET /api/store/by-slug/la-espiga')).toHaveLength(1)
})

// The owner is led to the dashboard's products and sofia to the point of sale. The constant types
// keep the names narrow enough for signInAs.
for (const [name, label, path] of [
  ['luis', 'Productos', '/store/la-espiga/dashboard?tab=products'],
  ['sofia', 'POS', '/store/la-espiga/pos'],
] as const) {
  test(`${name} gets from the store to "${label}"`, async ({ page }) => {
    await signInAs(page, name)
    await page.goto('/store/la-espiga')
    await expect(page.getByRole('link', { name: label, exact: true })).toHaveAttribute('href', path)
  })
}

test('a store says that it is closed, and where it is', async ({ page, context, backend }) => {
  const [store] = backend.world.stores
  // The stored map address is a script, not a web page. The button must build its own map search
  // from the written address instead.
  Object.assign(store!, {
    subscription_status: 'inactive',
    location: { address: 'Chacao, Caracas', maps_url: 'javascript:alert(1)' },
  })
  // Set on the context, not the page, because the map opens in a new tab. The same goes for the
  // wait below, which starts together with the click so that the tab is not missed.
  await context.route('https://www.google.com/**', (route) => route.fulfill({ body: 'mapa' }))
  await page.goto('/store/la-espiga')
  await expect(page.getByText('Esta tienda está inactiva. No recibe órdenes.')).toBeVisible()
  const [map] = await Promise.all([context.waitForEvent('page'), button(page, /Ubicación/).click()])
  await expect(map).toHaveURL('https://www.google.com/maps/search/?api=1&query=Chacao%2C+Caracas')
  await expect.poll(() => map.isClosed()).toBe(true)
})

test('a store that does not answer can be read again, and an unknown one leads away', async ({
  page,
  backend,
}) => {
  const call = 'GET /api/store/by-slug/'
  // Three reads fail, whichever store they ask for, and the one after them gets through.
  backend.failNext({ call, status: 503, times: 3 })
  await signInAs(page, 'maria')
  // The clock is replaced before the page loads, so its waits between tries use the test's time
  // and can be passed quickly.
  await page.clock.install()
  await page.goto('/store/la-espiga')
  await passTimeUntil(page, page.getByText('Tienda no disponible'))
  await button(page, 'Reintentar').click()
  await expect(page.getByRole('heading', { name: 'Panadería La Espiga' })).toBeVisible()
  await page.goto('/store/no-existe')
  await expect(page).toHaveURL('/lobby')
})

test.describe('on a phone', () => {
  test.use({ hasTouch: true, isMobile: true })

  test('no text of a store makes its page wider than the screen', async ({ page, backend }) => {
    const trip = backend.world.stores[1]!.products.find(({ id }) => id === 'brisa-losroques')!
    const destination = 'Archipiélago Los Roques, Gran Roque, posada frente a la laguna'
    trip.description =
      'Mira el video: https://videos.example.com/reel/C4xYz12AbCd/?share=MzRlODBiNWFlZA==&utm_source=qr'
    // Fills the badge up to 60 characters without a space. Like the long link above, it gives the
    // browser no ordinary place to break the line.
    Object.assign(trip.travel_plan_details!, { destination, promo_badge: '#'.padEnd(60, 'playa') })
    // The same destination goes into the booking, so that the cart's line has to fit the long text
    // as well.
    const travel_booking = { seats: 1, passengers: [], metadata: { destination } }
    await fillCart(page, backend, 'maria', [
      { slug: 'brisa-spa', product: 'brisa-losroques', extra: { travel_booking } },
    ])
    await openCart(page, { slug: 'brisa-spa' })
    await expect(button(page, 'PAGAR AHORA')).toBeInViewport({ ratio: 1 })
    // Both widths are compared with 390 and not just with each other, because a mobile browser can
    // widen its view to fit content that is too wide.
    expect(await page.evaluate(() => [innerWidth, document.documentElement.scrollWidth])).toEqual([
      390, 390,
    ])
  })
})
