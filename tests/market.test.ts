/*
 * Drives the /market page, its search, bag and dialogs, and the pages of places and franchises, as
 * a visitor or a signed-in person. Tests arrange data in `backend.world`, queue failures with
 * `failNext`, act through the page, and then compare the screen with the requests received, the
 * visitor's cart in localStorage or the orders created. The small locators at the top are shared
 * by all groups, and the hooks after them give clipboard access and set a flag before every page
 * load. Where retries, typing pauses or changing pictures matter, the page's clock is installed
 * before the page opens.
 */
import type { Page } from '@playwright/test'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { manyStores } from '../scripts/bigStore.ts'
import type { CartLine } from '../src/store/orders/cartRecords.ts'
import { expect, passTimeUntil, signInAs, test } from './app.ts'
import { button } from './shopping.ts'
import { signIn } from './signInSteps.ts'

/**
 * Method and path together, in the form that both `failNext` and `calls` take.
 */
const LIST = 'GET /api/store/public-list'
const SEARCH = 'GET /api/store/public/search-products'
const SHORT_LINK = 'POST /api/short-links'
const INTEREST = 'POST /api/public/store-interest'

const tab = (page: Page, name: string) =>
  page.getByRole('group', { name: 'Secciones del mercado' }).getByRole('button', { name })
/**
 * Matches part of the text of any list item, so rows of the search count as well while they are
 * open.
 */
const card = (page: Page, name: string) => page.getByRole('listitem').filter({ hasText: name })
const field = (page: Page) => page.getByPlaceholder('¿Qué estás buscando hoy?...')
/**
 * Limited to the search, so that the cards of the page behind it are not counted.
 */
const hits = (page: Page) => page.getByRole('search').getByRole('listitem')
const copied = (page: Page) => page.evaluate(() => navigator.clipboard.readText())
/**
 * The cart of someone who is not signed in. A key that was never written reads as an empty cart.
 */
const visitorsCart = (page: Page) =>
  page.evaluate(
    () => JSON.parse(localStorage.getItem('tq_global_store_cart_v1:anon') ?? '[]') as CartLine[],
  )

// `copied` reads the clipboard from inside the page, which needs the browser's permission.
test.use({ permissions: ['clipboard-read', 'clipboard-write'] })
// Marks the modal as already shown. Many tests look for a dialog without naming it, and one that
// opened by itself would match too.
test.beforeEach(({ page }) =>
  page.addInitScript(() => localStorage.setItem('push_permission_modal_shown', 'true')),
)

test.describe('the lists', () => {
  test('tell apart two stores of the same name, and two departures of the same trip', async ({
    page,
    backend,
  }) => {
    const { stores } = backend.world
    const bakery = stores.find(({ slug }) => slug === 'la-espiga')!
    // The copy is shallow: both stores share one array of products, so both sell the canilla
    // searched for below.
    stores.push({ ...bakery, id: 'other', slug: 'la-espiga-2', location: { city: 'Valencia' } })
    const { products } = stores.find(({ slug }) => slug === 'brisa-spa')!
    const trip = products.find(({ id }) => id === 'brisa-losroques')!
    // The details need a copy of their own, or the new date would also move the first departure.
    // Noon UTC keeps the date at 12 February on either side of the Atlantic.
    const travel_plan_details = {
      ...trip.travel_plan_details!,
      departure_at: '2031-02-12T12:00:00Z',
    }
    products.push({ ...trip, id: 'brisa-later', travel_plan_details })
    await page.goto('/market')
    await expect(page.getByRole('link', { name: /La Espiga.*Valencia/ })).toBeVisible()
    await expect(page.getByRole('link', { name: /La Espiga.*Caracas/ })).toBeVisible()
    await field(page).fill('canilla')
    await expect(hits(page)).toContainText([/@la-espiga\)/, /@la-espiga-2/])
    await field(page).fill('los roques')
    await expect(hits(page).filter({ hasText: '12/02/2031' })).toHaveCount(1)
    // The last button of the row is the one that adds it to the bag.
    await hits(page).filter({ hasText: '12/02/2031' }).getByRole('button').last().click()
    await button(page, 'Mi Bolso').press('Enter')
    await expect(page.getByRole('dialog')).toContainText('12/02/2031')
  })

  test('show a visitor each tab’s own entries, without garage sales', async ({ page, backend }) => {
    const { stores } = backend.world
    // Put first, so that it would take the first card if garage sales were not left out.
    stores.unshift({ ...stores[0]!, id: 'g', slug: 'garage-sale-1', name: 'Garaje de Rosa' })
    await page.goto('/market')
    // The locator must match a single element, so this also proves that just one card carries the
    // mark.
    await expect(page.locator('[data-tutorial-target=market-store-card]')).toContainText(
      /Panadería La Espiga\s*DELIVERY/,
    )
    await expect(field(page)).toHaveAttribute('data-tutorial-target', 'market-search')
    await expect(page.getByRole('link', { name: 'POS' })).toHaveCount(0)
    // A single read of 200 stores is enough here.
    expect(backend.calls(LIST).map(({ query }) => query)).toEqual([{ limit: '200', offset: '0' }])
    // A visitor has no jobs, so nobody asks for them.
    expect(backend.calls('GET /api/admin/store-staff')).toEqual([])

    await tab(page, 'Global').click()
    await expect(card(page, 'El Conuco')).toBeVisible()
    await expect(page.getByText(/Garaje de Rosa|Doña Petra La Florida|Compartir/)).toHaveCount(0)
    // The malls come up twice on purpose, with the fairs in between.
    for (const [name, place] of [
      ['Centros Comerciales', 'Galerías El Samán'],
      ['Ferias', 'Feria del Productor'],
      ['Centros Comerciales', 'Paseo La Marina'],
    ] as const) {
      await tab(page, name).click()
      await expect(page.getByText(`Ver tiendas en ${place}`)).toBeVisible()
    }
    const kinds = backend.calls('GET /api/market/places').map(({ query }) => query.type)
    // Three visits, two requests: the second visit to the malls uses what was read before.
    expect(kinds).toEqual(['mall', 'fair'])
    await expect(button(page, /Arepera Doña Petra\s*3 sucursales/)).toBeVisible()
  })

  test('draw their first cards only once', async ({ page, backend }) => {
    backend.world.stores.push(...manyStores(backend.world.stores, 30))
    // Marks the first card the moment it is added and then stops watching. If the page later
    // replaced that element, the mark would be gone with it.
    await page.addInitScript(() => {
      new MutationObserver((_, observer) => {
        const first = document.querySelector('[data-tutorial-target=market-store-card]')
        first?.setAttribute('data-testid', 'first-drawn')
        if (first) observer.disconnect()
      }).observe(document, { childList: true, subtree: true })
    })
    await page.goto('/market')
    // By the fifth entry the list has gone beyond its first card, which is when a redraw would
    // show.
    await expect(page.locator('[aria-posinset="5"]')).toBeAttached()
    await expect(page.getByTestId('first-drawn')).toBeVisible()
  })

  test('say that they failed, and do not look empty', async ({ page, backend }) => {
    await page.clock.install()
    // The three failures are used up before the message is checked, so the read that the button
    // starts succeeds.
    backend.failNext({ call: LIST, status: 500, times: 3 })
    // Enough failures to last for the whole test, whatever the page retries.
    backend.failNext({ call: 'GET /api/store/trips/public', status: 500, times: 99 })
    await page.goto('/market')
    await passTimeUntil(page, page.getByText('No pudimos cargar las tiendas'))
    await button(page, 'Reintentar').click()
    await expect(card(page, 'La Espiga')).toBeVisible()
    await tab(page, 'Viajes').click()
    await passTimeUntil(page, page.getByText('No pudimos cargar los viajes'))
    // Neither the text for an empty tab nor the one for loading may stand beside the failure.
    await expect(page.getByText(/Próximamente|Cargando\.\.\./)).toHaveCount(0)
  })

  test('reach the last of 1,000 stores, even if one page fails', async ({ page, backend }) => {
    await page.clock.install()
    // These come on top of the stores already there, so there are more than 1,000 and a sixth page
    // of 200 is needed.
    backend.world.stores.push(...manyStores(backend.world.stores, 1000))
    await page.goto('/market')
    await expect(card(page, 'La Espiga')).toBeVisible()
    // The other pages are read on scrolling, not in advance.
    expect(backend.calls(LIST)).toHaveLength(1)
    const toTheEnd = () => page.evaluate(() => window.scrollTo(0, document.body.scrollHeight))

    // Hits the second page, since the first has already arrived.
    backend.failNext({ call: LIST, status: 500, times: 3 })
    await toTheEnd()
    await passTimeUntil(page, button(page, 'Reintentar'))
    await button(page, 'Reintentar').click()
    // Every new page makes the document longer, so one scroll does not reach the end. The short
    // timeout lets the next round start soon.
    await expect(async () => {
      await toTheEnd()
      await expect(card(page, 'Tienda 1000')).toBeVisible({ timeout: 300 })
    }).toPass()
    // Though over 1,000 stores are loaded, only those near the view are in the document.
    expect(await page.getByRole('listitem').count()).toBeLessThan(40)
    // The set removes the repeated reads of the failed page but keeps the order, so it shows that
    // no page was skipped.
    const offsets = new Set(backend.calls(LIST).map(({ query }) => query.offset))
    expect([...offsets]).toEqual(['0', '200', '400', '600', '800', '1000'])

    // Back from a store, the list is at the same place.
    await card(page, 'Tienda 1000').click()
    await expect(page.getByRole('heading', { name: 'Tienda 1000' })).toBeVisible()
    await page.goBack()
    await expect(card(page, 'Tienda 1000')).toBeInViewport()
  })

  test('a drag scrolls the tabs by twice its distance, ends at their edge and presses none', async ({
    page,
  }) => {
    // Narrow enough for the row of tabs to overflow, or there would be nothing to scroll.
    await page.setViewportSize({ width: 390, height: 844 })
    await page.goto('/market')
    await expect(card(page, 'La Espiga')).toBeVisible()
    const row = page.getByRole('group', { name: 'Secciones del mercado' })
    const box = (await tab(page, 'Global').boundingBox())!
    // A point on the 'Global' tab: releasing there without a drag would press it.
    const [x, y] = [box.x + 60, box.y + 20]
    await page.mouse.move(x, y)
    await page.mouse.down()
    // 30 pixels to the left scroll the row by 60.
    await page.mouse.move(x - 30, y)
    await page.mouse.up()
    await expect(tab(page, 'Todo')).toHaveAttribute('aria-pressed', 'true')
    await page.mouse.down()
    // Leaves the row downwards with the button held, which ends the drag. The next move goes 60
    // pixels further left and would add 120 if it still counted; `scrollLeft` stays at 60.
    await page.mouse.move(x - 30, y + 100)
    await page.mouse.move(x - 90, y)
    await expect(row).toHaveJSProperty('scrollLeft', 60)
  })
})

test.describe('a store’s card', () => {
  // The last value is the number of till links expected on the card of the second store.
  for (const [role, is_active, shown] of [
    ['Mesonero', true, 1],
    ['marketing', true, 0],
    ['owner', false, 0],
  ] as const) {
    test(`leads ${role} (active: ${is_active}) to the till: ${shown}`, async ({
      page,
      backend,
    }) => {
      const { staff } = backend.world
      const own = staff.find(({ user_id }) => user_id === PEOPLE.sofia.id)!
      // A second job beside her first, which stays active and serves as the comparison.
      staff.push({ ...own, id: 'second', store_id: STORES.brisa.id, role, is_active })
      await signInAs(page, 'sofia')
      await page.goto('/market')
      const till = (store: string) => card(page, store).getByRole('link', { name: 'POS' })
      // Checked first, because this link shows that her jobs have been read. Only then does a
      // count of 0 for the other store say something.
      await expect(till('La Espiga')).toHaveAttribute('href', '/store/la-espiga/pos')
      await expect(till('Brisa Spa')).toHaveCount(shown)
    })
  }

  test('shares one short link, which opens the store and names its sender', async ({
    page,
    backend,
  }) => {
    await signInAs(page, 'maria')
    await page.goto('/market')
    const share = card(page, 'El Conuco').getByRole('button', { name: 'Compartir' })
    await share.click()
    await expect(page.getByText('Link de tienda copiado')).toBeVisible()
    // The button sits in a card that leads to the store, and pressing it must not open that store.
    await expect(page).toHaveURL('/market')
    const link = await copied(page)
    expect(link).toMatch(/\/\d{6}$/)
    // The body that the page sent is kept: it is posted again below, and its address is what the
    // short link must lead to.
    const { body } = backend.calls(SHORT_LINK)[0]!
    expect(body).toMatchObject({
      target_url: expect.stringMatching(/^\/store\/el-conuco\?ref=\w+$/),
      metadata: { type: 'store_referral', store_slug: 'el-conuco' },
    })
    // The same body gets the same short link, not a second one.
    const again = await page.request.post('/api/short-links', { data: body })
    expect(await again.json()).toEqual({ short_url: link })
    // Begins with a slash like a path of this site, but a browser reads two slashes as the start
    // of another host.
    const foreign = { data: { target_url: '//evil.example' } }
    expect((await page.request.post('/api/short-links', foreign)).status()).toBe(400)

    await page.goto(link)
    await expect(page).toHaveURL(body.target_url)
    await expect(page.getByRole('heading', { name: 'Frutería El Conuco' })).toBeVisible()
    const kept = await page.evaluate(() => localStorage.getItem('tq_referral_code'))
    // The part after '=' is the sender's code, which the browser keeps after the visit.
    expect(kept).toContain(body.target_url.split('=')[1])
  })

  test('shows the long link if neither back end nor clipboard work', async ({
    page,
    backend,
    baseURL,
  }) => {
    // Both ways of the clipboard refuse, and so does the older copy command, which leaves the
    // prompt as the last resort.
    await page.addInitScript(() => {
      const refuse = () => Promise.reject(new Error('refused'))
      Object.assign(navigator.clipboard, { write: refuse, writeText: refuse })
      document.execCommand = () => false
    })
    backend.failNext({ call: SHORT_LINK, status: 500 })
    const prompts: string[] = []
    // Has to be registered before the click. A prompt that a listener receives must also be
    // answered, or the page stays blocked.
    page.on('dialog', (prompt) => {
      prompts.push(`${prompt.message()} ${prompt.defaultValue()}`)
      void prompt.dismiss()
    })
    await page.goto('/market')
    await button(page, 'Compartir').first().click()
    await expect(page.getByText('No se pudo copiar el link')).toBeVisible()
    // The whole list is compared, so a second prompt would fail too. A visitor has no code, so the
    // link ends with the store.
    expect(prompts).toEqual([`Copia este link de tienda: ${baseURL}/store/la-espiga`])
  })
})

test.describe('the search', () => {
  test('searches once for each pause, and drops late and failed answers', async ({
    page,
    backend,
  }) => {
    await page.clock.install()
    await page.goto('/market')
    await expect(card(page, 'La Espiga')).toBeVisible()
    // From here on time passes only through `runFor`, which makes the pauses in typing exact. The
    // moment lies ahead because the clock can't be paused in its past.
    await page.clock.pauseAt(Date.now() + 60_000)
    const type = async (text: string, pause: number) => {
      await field(page).fill(text)
      await page.clock.runFor(pause)
    }
    const asked = () => backend.calls(SEARCH).map(({ query }) => query.q)
    // One letter between blanks is not searched for, however long the pause.
    await type(' c ', 500)
    // 300 ms are too short, so 'ma' is replaced before it is asked for. The 400 ms after 'man' are
    // enough.
    await type('ma', 300)
    // Keeps the answer for 'man' under way while 'cafe' is typed; its rows must not replace the
    // newer ones.
    backend.failNext({ call: SEARCH, delay: 800 })
    await type('man', 400)
    await expect.poll(asked).toEqual(['man'])
    await expect(page.getByText('Buscando productos...')).toBeVisible()
    await page.clock.resume()

    await field(page).fill('cafe')
    await expect(hits(page).first()).toContainText('Café marrón')
    // With rows on screen a failure changes nothing: those for 'cafe' stay.
    backend.failNext({ call: SEARCH, status: 500 })
    await field(page).fill('cafet')
    await expect.poll(asked).toContain('cafet')
    await expect(hits(page).first()).toContainText('Café marrón')
    await field(page).fill(' zz')
    // The text is quoted as typed, with its leading blank.
    await expect(page.getByText('No encontramos productos que coincidan con " zz"')).toBeVisible()
    // The search before this one found nothing, so there are no rows to keep, and the failure
    // offers a retry instead.
    backend.failNext({ call: SEARCH, status: 500 })
    await field(page).fill('oso')
    await button(page, 'Reintentar').click()
    await expect(hits(page)).toContainText(['Oso de peluche'])
    await page.getByRole('heading', { name: 'Mercado' }).click()
    await expect(hits(page)).toHaveCount(0)
  })

  test('lets a visitor add a product by keyboard, at one price in row, dialog and cart', async ({
    page,
  }) => {
    // Passes on the real answer without its prices, since a field set to undefined is left out of
    // JSON. The row, the dialog and the cart then have to find the same price another way.
    await page.route('**/search-products*', async (route) => {
      const found: object[] = await (await route.fetch()).json()
      await route.fulfill({ json: found.map((hit) => ({ ...hit, price: undefined })) })
    })
    await page.goto('/market')
    await field(page).fill('molido')
    await expect(hits(page)).toContainText([/680 🔥≈ \$6,80 USD/])
    // The keys lead from the field to the button that adds, and the two presses of Enter make it
    // 2.
    for (const key of ['ArrowDown', 'Tab', 'Tab', 'Enter', 'Enter']) await page.keyboard.press(key)
    await expect(hits(page).getByRole('textbox')).toHaveValue('2')
    await expect(hits(page).getByRole('status'), 'the button keeps the focus').toHaveText('2')
    await button(page, /^Café molido/).press('Enter')
    await expect(page.getByRole('dialog')).toContainText('$6,80')
    await button(page, 'Agregar al carrito').click()
    // Two from the row and one from the dialog end up in a single line. 680 🔥 stand for $6,80, so
    // 100 make a dollar.
    expect(await visitorsCart(page)).toMatchObject([
      { quantity: 3, unitPrice: 6.8, store_slug: 'avila-norte', store_name: 'Café Ávila Norte' },
    ])
    await page.keyboard.press('Escape')
    // The focus returns to the search while its list stays closed; moving on with Tab opens the
    // list again.
    await expect(page.getByRole('search').locator(':focus')).toHaveCount(1)
    await expect(hits(page)).toHaveCount(0)
    await page.keyboard.press('Tab')
    await expect(hits(page)).toHaveCount(1)
  })

  test("includes a preselected option's price from row to order", async ({ page, backend }) => {
    const { products } = backend.storeOf(STORES.espiga.id)
    // The first option is the preselected one. Both get a surcharge, so a price that ignored it or
    // took the wrong one would differ.
    const [small, large] = products.find(({ name }) => name === 'Café marrón')!.modifiers!
    Object.assign(small!, { name: 'Grande', price_adjustment_usdt: 0.4 })
    Object.assign(large!, { name: 'Gigante', price_adjustment_usdt: 0.8 })
    await signInAs(page, 'maria')
    await page.goto('/market')
    await field(page).fill('cafe marron')
    // $1,30 with the surcharge of 0.40, so 0.90 without it.
    await expect(hits(page).first()).toContainText(/Grande130 🔥≈ \$1,30 USD/)
    await button(page, 'Agregar Café marrón').click()
    await expect(hits(page).getByRole('textbox')).toHaveValue('1')
    await button(page, /^Café marrón/).click()
    await expect(page.getByRole('dialog')).toContainText('$1,30 USD')
    await button(page, 'Agregar al carrito').click()
    await button(page, 'Mi Bolso').press('Enter')
    // One from the row and one from the dialog: 2 × 1.30 = 2.60.
    await expect(page.getByRole('dialog')).toContainText(/Total Global\$2,60 USD/)
    // Empties the array in place, so that the poll below sees the new order alone.
    backend.world.orders.length = 0
    await button(page, 'PAGAR TODO GLOBAL').click()
    await expect.poll(() => backend.world.orders.map(({ total_usdt }) => total_usdt)).toEqual([2.6])
  })

  test('a visitor who wants to pay signs in and finds the same bag', async ({ page }) => {
    await page.goto('/market')
    // Two products of different stores, which is why paying creates two orders.
    for (const name of ['Pan canilla', 'Patilla entera']) {
      await field(page).fill(name)
      await button(page, `Agregar ${name}`).click()
    }
    await button(page, 'Mi Bolso').press('Enter')
    await button(page, 'PAGAR TODO GLOBAL').click()
    await signIn(page, 'maria')
    // The bag is open again after signing in, without another press, and still holds both
    // products.
    await expect(page.getByRole('dialog', { name: 'Mi Bolso' })).toContainText('Total Global$4,00')
    await button(page, 'PAGAR TODO GLOBAL').click()
    await expect(page.getByText('¡Gracias! Se han creado 2 órdenes.')).toBeVisible()
    expect(await visitorsCart(page)).toEqual([])
  })

  test('does not add an appointment without its time', async ({ page }) => {
    // Two ways to the same page: the button in the row, or the dialog and its button.
    for (const presses of [['Elegir horario: Manicure'], [/^Manicure/, 'Reservar en la tienda']]) {
      await page.goto('/market')
      await field(page).fill('manicure')
      for (const name of presses) await button(page, name).click()
      await expect(page).toHaveURL('/store/brisa-spa?product=brisa-manicure')
    }
    expect(await visitorsCart(page)).toEqual([])
  })

  test('shares a product, and leads to its store for an appointment', async ({ page, backend }) => {
    const { products } = backend.world.stores.find(({ slug }) => slug === 'brisa-spa')!
    const manicure = products.find(({ name }) => name === 'Manicure')!
    // A group that allows one choice and leaves the price alone. It goes before the other options,
    // and its second entry is picked later, so a page that fell back to the first would be
    // noticed.
    const kinds = ['Sencilla', 'Con diseño'].map((name) => ({
      id: name,
      name,
      group_name: 'Tipo',
      max_selection: 1,
      price_adjustment_usdt: 0,
    }))
    manicure.modifiers = [...kinds, ...manicure.modifiers!]
    await signInAs(page, 'maria')
    await page.goto('/market')
    await field(page).fill('manicure')
    // This link names the product as `product_id`, while the shared link and the booking use
    // `product`.
    await expect(page.getByTitle('Ir a la tienda')).toHaveAttribute(
      'href',
      '/store/brisa-spa?product_id=brisa-manicure',
    )
    await button(page, /^Manicure/).click()
    await button(page, 'Compartir link de este producto').click()
    await expect(page.getByText('Link copiado')).toBeVisible()
    // She is signed in, so the link carries her code.
    expect(await copied(page)).toMatch(/\/store\/brisa-spa\?product=brisa-manicure&ref=\w+$/)
    await button(page, 'Con diseño').click()
    // The row behind the dialog has a button of the same name, so the search is limited to the
    // dialog.
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /Elegir horario/ })
      .click()
    await expect(page).toHaveURL('/store/brisa-spa?product=brisa-manicure')
    await expect(page.getByRole('dialog', { name: 'Manicure' })).toBeVisible()
    // The address does not mention the option, yet the store's page has it selected.
    await expect(button(page, 'Con diseño')).toHaveAttribute('aria-pressed', 'true')
  })
})

test.describe('a trip', () => {
  const openCanaima = async (page: Page) => {
    await tab(page, 'Viajes').click()
    await button(page, 'Canaima y el Salto Ángel').click()
  }

  test('is sold up to its free seats, and the order takes them', async ({ page, backend }) => {
    await signInAs(page, 'maria')
    await page.goto('/market')
    await openCanaima(page)
    // 2 of 12 seats are free, so the number of travellers can be raised once, from 1 to 2.
    await expect(page.getByRole('dialog')).toContainText('Cupos2 / 12')
    await button(page, 'Más: Viajeros').click()
    await expect(button(page, 'Más: Viajeros')).toBeDisabled()
    // The second click of the pair must not add the trip again.
    await button(page, 'Reservar ahora').dblclick()
    await expect(page.getByText('Viaje agregado al carrito')).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)

    await button(page, 'Mi Bolso').click()
    // Two travellers at $420 each.
    await expect(page.getByRole('dialog')).toContainText('Total Global$840,00 USD')
    await button(page, 'PAGAR TODO GLOBAL').click()
    // `flatMap` copies the arrays but not the products, so `plan` shows the order's effect on the
    // back end's data.
    const products = backend.world.stores.flatMap((store) => store.products)
    const plan = products.find(({ id }) => id === 'rumbo-sur-canaima')!.travel_plan_details!
    // Ten seats were taken, and the order adds two.
    await expect.poll(() => plan.booked_count).toBe(12)
  })

  test('with options is sold with them, at one price here and in its store', async ({
    page,
    backend,
  }) => {
    const products = backend.world.stores.flatMap((store) => store.products)
    const trip = products.find(({ id }) => id === 'rumbo-sur-canaima')!
    const adult = { id: 'adulto', group_name: 'Pasaje', name: 'Adulto', price_adjustment_usdt: 10 }
    // A price of 15 plus 10 for the preselected 'Adulto' gives the 25 expected in the dialog and
    // in the cart.
    Object.assign(trip, { price_usdt: 15, modifiers: [adult, { ...adult, id: 'b', name: 'Niño' }] })
    await page.goto('/market')
    await openCanaima(page)
    await expect(page.getByRole('dialog')).toContainText('$25,00 USD')
    await button(page, 'Más: Viajeros').click()
    await button(page, 'Reservar ahora').click()
    // With options the trip is not added at once: there is a group for every passenger first.
    await expect(page.getByRole('group', { name: 'Pasajero 2' })).toBeVisible()
    await button(page, 'Agregar al carrito').click()
    await expect
      .poll(() => visitorsCart(page))
      .toMatchObject([{ quantity: 2, unitPrice: 25, modifiers: [{ name: 'Adulto' }] }])
  })

  test("that is full can't be booked, and says so", async ({ page, backend }) => {
    const products = backend.world.stores.flatMap((store) => store.products)
    // All 12 seats taken. The trip can still go into the bag; the refusal comes on paying.
    products.find(({ id }) => id === 'rumbo-sur-canaima')!.travel_plan_details!.booked_count = 12
    // There may be orders from the start, so the number is compared and not expected to be 0.
    const ordersBefore = backend.world.orders.length
    await signInAs(page, 'maria')
    await page.goto('/market')
    await openCanaima(page)
    await button(page, 'Reservar ahora').click()
    await button(page, 'Mi Bolso').press('Enter')
    await button(page, 'PAGAR TODO GLOBAL').click()
    await expect(page.getByText('Rumbo Sur Excursiones: Sin cupos: Canaima')).toBeVisible()
    expect(backend.world.orders).toHaveLength(ordersBefore)
  })

  test('shows its pictures in turn, and its link opens it in its store', async ({ page }) => {
    await page.clock.install()
    await page.goto('/market')
    await openCanaima(page)
    await passTimeUntil(page, page.getByRole('button', { name: 'Foto 2', pressed: true }))
    await button(page, 'Compartir viaje').click()
    await expect(page.getByText('Link del viaje copiado')).toBeVisible()
    await page.goto(await copied(page))
    await expect(page.getByRole('dialog', { name: 'Canaima y el Salto Ángel' })).toBeVisible()
  })
})

test.describe('a page of its own', () => {
  test('shows a place, and opens no unsafe address', async ({ page, backend }) => {
    // The blank and the accent test that the address is decoded. The odd type falls back to the
    // label 'Lugar', the map address is one that must not become a link, and a capacity of 0 is
    // not shown.
    Object.assign(backend.world.places[0]!, {
      slug: 'el samán',
      place_type: 'global',
      map_url: 'javascript:alert(1)',
      capacity: 0,
    })
    await page.goto('/market/lugar/el%20sam%C3%A1n')
    await expect(page.getByRole('main')).toContainText('LugarGalerías El Samán📍 Caracas')
    // The city is still there as text, as the line above has checked.
    await expect(page.getByRole('link', { name: 'Caracas' })).toHaveCount(0)
    await expect(page.getByText('Aforo')).toHaveCount(0)
    await expect(page.getByRole('link', { name: 'Sitio web' })).toHaveAttribute('rel', /noreferrer/)
    await card(page, 'El Conuco').click()
    await expect(page).toHaveURL('/store/el-conuco')
  })

  test('shows a franchise’s branches, even after a failed read', async ({ page, backend }) => {
    await page.clock.install()
    // Fails three times for this one franchise, so that the read after the button succeeds.
    backend.failNext({ call: 'GET /api/market/franchises/dona-petra', status: 500, times: 3 })
    await page.goto('/market')
    await button(page, /Arepera Doña Petra/).click()
    await passTimeUntil(page, page.getByText('No se pudo cargar este detalle.'))
    await button(page, 'Reintentar').click()
    await expect(page.getByRole('heading', { name: 'Sucursales' })).toBeVisible()
    await expect(card(page, 'Doña Petra')).toHaveCount(3)
  })
})

test('a request for a store keeps its text until it has arrived', async ({ page, backend }) => {
  await signInAs(page, 'maria')
  await page.goto('/market')
  const open = () => button(page, '¡QUIERO UNA TIENDA!!').click()
  // Sends the form and waits for the answer in words, whether that is a complaint about a field or
  // the result.
  const sendAndRead = async (text: string) => {
    await button(page, 'Enviar').click()
    await expect(page.getByText(text)).toBeVisible()
  }
  await open()
  // The complaints come one at a time, in the order of the fields: address, kind of shop, then
  // where they heard of it.
  await sendAndRead('Ingresa un correo válido')
  await page.getByLabel('Correo de contacto').fill('maria@correo.example')
  await sendAndRead('Cuéntanos de qué es tu tienda o servicio')
  await page.getByLabel('¿De qué es la tienda').fill(' Tortas ')
  // This choice opens a text field that has to be filled as well.
  await button(page, 'Otro (especifique)').click()
  await sendAndRead('Especifica cómo escuchaste de TarvoQOR')
  await page.getByPlaceholder('¿Dónde nos viste?').fill('En la radio')
  // The text typed for the other choice is kept and sent along, as the record at the end shows.
  await button(page, 'Telegram').click()
  // Cancelling and opening again must not lose what was typed, since nothing below fills it in
  // anew.
  await button(page, 'Cancelar').click()
  await open()
  // One failure: the same form, sent again unchanged, arrives.
  backend.failNext({ call: INTEREST, status: 500 })
  await sendAndRead('Error al enviar tu interés')
  await sendAndRead('¡Gracias! Hemos recibido tu interés en una tienda.')
  // The blanks around ' Tortas ' are gone, and the user's name is added though the form never
  // asked for it.
  expect(backend.world.storeLeads[0]).toMatchObject({
    email: 'maria@correo.example',
    store_concept: 'Tortas',
    interested_services: '',
    heard_from: 'telegram',
    heard_from_other: 'En la radio',
    user_username: 'maria',
  })
  await open()
  // Once the request has arrived, the form starts empty.
  await expect(page.getByLabel('Correo de contacto')).toHaveValue('')
})
