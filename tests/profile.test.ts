/*
 * Drives the profile page in a real browser against a simulated back end, covering its sections,
 * role panels, lists, stores, settings, referrals and admin tools. Most tests first arrange state,
 * by changing backend.world, queuing a fault with failNext or intercepting a route, and then open
 * the page, because the page reads that state while loading. They act through accessible roles and
 * names, and check the visible result and, where it matters, the back end's own data or call log.
 * Locators are evaluated afresh on each use, so one can be kept across reloads, while reads of
 * storage or the clipboard happen once and need a waiting assertion before them.
 */
import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { PASSWORD, PEOPLE, type PersonName } from '../backend/server/people.ts'
import { tellBuyer } from '../backend/store/tellBuyer.ts'
import { expect, putAway, signInAs, test } from './app.ts'
import { orderBread } from './orders.ts'

/**
 * Without exact, Playwright matches names by substring, so "Rifas" would also find "Configuración
 * de Rifas" and a strict locator would fail on the two matches.
 */
const section = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
/**
 * The parameter asks just for getByRole, so a whole page, a section or a dialog can be passed. The
 * exact match keeps "Cerrar" apart from "Cerrar sala y reembolsar (Admin)".
 */
const button = (within: Pick<Page, 'getByRole'>, name: string) =>
  within.getByRole('button', { name, exact: true })
/**
 * Unlike the button helper this matches part of the name, so "Brisa" is enough to find a longer
 * link text. Callers who need the start of a name pass an anchored regular expression.
 */
const link = (within: Pick<Page, 'getByRole'>, name: string | RegExp) =>
  within.getByRole('link', { name })
/**
 * Reading the clipboard needs the permissions granted below. It reads once, without waiting, so
 * callers first wait for a sign that the copy has happened.
 */
const clipboard = (page: Page) => page.evaluate(() => navigator.clipboard.readText())
/**
 * The callback runs in the browser and can't see variables of the test, so the key is handed over
 * as an argument. A missing key gives null.
 */
const stored = (page: Page, key: string) => page.evaluate((name) => localStorage.getItem(name), key)

/**
 * The session has to exist before the address is opened, so signing in comes first. The query must
 * bring its own question mark.
 */
async function open(page: Page, name: PersonName, query = '') {
  await signInAs(page, name)
  await page.goto(`/profile${query}`)
}
/**
 * Returns a locator for whatever dialog is open at the time of use, not a fixed element. After one
 * list is closed and another opened, an older result points to the newer dialog too.
 */
async function seeAll(page: Page, name: string) {
  await button(section(page, name), 'Ver todo').click()
  return page.getByRole('dialog')
}

test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

test.describe('the page', () => {
  test("shows the user's name and balances before any section has loaded, and nothing moves", async ({
    page,
    backend,
  }) => {
    // The empty function satisfies the compiler until the promise below is built. A promise runs
    // its callback at once, so release already holds the real resolver when the next line starts.
    let release = () => {}
    const held = new Promise<void>((resolve) => (release = resolve))
    // Holds back the calls behind the slow sections, so that the name and balances have to appear
    // without them. Every matching request waits on the same promise, and one release lets all of
    // them go on to the back end.
    await page.route(/\/api\/(store\/order|referrals|raffles|cv-builder)/, async (route) => {
      await held
      await route.continue()
    })
    // Level 0 is what produces the "Sin verificar" button pressed at the end. It is set before the
    // page opens, so the first read already carries it.
    backend.world.users.find(({ username }) => username === 'maria')!.kyc_level = 0
    await page.setViewportSize({ width: 1280, height: 900 })
    await open(page, 'maria')
    await expect(page.getByRole('heading', { name: 'María Pérez' })).toBeVisible()
    await expect(link(page, /^Monedas/)).toContainText('2.500,00')
    await expect(link(page, /^Fuegos/)).toContainText('500,00')
    await expect(page.getByText('No tienes tiendas asociadas')).toBeVisible()
    await expect(section(page, 'Mis pedidos')).toContainText('Cargando...')
    // offsetTop is measured within the layout and ignores scrolling, so a changed number means
    // that content above has grown or shrunk.
    const place = () =>
      section(page, 'Mis documentos').evaluate((one: HTMLElement) => one.offsetTop)
    const before = await place()
    release()
    // Both rows must be there before the second measurement. Without this wait the position could
    // be compared with itself while the section still says "Cargando...".
    await expect(section(page, 'Mis pedidos').getByRole('listitem')).toHaveCount(2)
    expect(await place()).toBe(before)

    await button(page, 'Sin verificar').click()
    await expect(page.getByRole('dialog', { name: 'Mis Datos' })).toBeVisible()
  })

  test('a failed call affects only its own section, which can be read again', async ({
    page,
    backend,
  }) => {
    // A read is tried three times before it counts as failed, so three faults use up the automatic
    // tries. The press on "Reintentar" is then the fourth request and succeeds.
    backend.failNext({ call: 'GET /api/store/order/my', status: 500, times: 3 })
    backend.failNext({ call: 'GET /api/documents/my-generated', status: 500, times: 3 })
    await open(page, 'maria')
    await expect(section(page, 'Mis Reservas')).toContainText('Escapada a Los Roques')
    const orders = section(page, 'Mis pedidos')
    // The message appears after the last automatic try, pauses included, which is why it gets more
    // time than the usual assertion.
    await expect(orders).toContainText('Error al cargar pedidos', { timeout: 15_000 })
    await expect(section(page, 'Mis documentos')).toContainText(
      /Error al cargar documentos.*contadora/,
    )
    await button(orders, 'Reintentar').click()
    await expect(orders.getByRole('listitem').first()).toContainText('Brisa Spa')
  })

  test('an order for a later date comes first, even after twenty newer ones', async ({
    page,
    backend,
  }) => {
    // Setting the length empties the array in place, so code that holds a reference to it sees the
    // orders disappear as well.
    backend.world.orders.length = 0
    const party = orderBread(backend)
    party.scheduled_order = { enabled: true, scheduled_for: '2099-01-05T10:00' }
    const first = orderBread(backend)
    for (let bought = 0; bought < 20; bought++) orderBread(backend)
    // Gives the orders distinct ages: the last in the array is dated now and each one before it a
    // minute earlier. With 22 orders the ages run from 0 to 21 minutes, so the order of the list
    // doesn't hang on dates set within the same millisecond.
    for (const [age, order] of backend.world.orders.toReversed().entries()) {
      order.created_at = new Date(Date.now() - age * 60_000).toISOString()
    }
    await open(page, 'maria')
    const orders = section(page, 'Mis pedidos')
    await expect(orders.getByRole('listitem').first()).toContainText('Para el 05/01/2099, 10:00')
    const rows = (await seeAll(page, 'Mis pedidos')).getByRole('listitem')
    // The dialog starts with 20 of the 22 orders and one press brings the other two. After that
    // nothing older is left, so the button has to go.
    await expect(rows).toHaveCount(20)
    await button(page, 'Ver anteriores').click()
    await expect(rows).toHaveCount(22)
    // The scheduled order was lifted to the top, which leaves the second one bought as the oldest
    // of the rest, hence last. Six zeros and a one-digit number make up the seven digits of an
    // invoice.
    await expect(rows.last()).toContainText(`Factura #000000${first.invoice_number}`)
    await expect(button(page, 'Ver anteriores')).toBeHidden()
    await page.keyboard.press('Escape')

    // Puts the seller's acceptance straight into the back end, without a seller's browser. The
    // buyer then follows the message to the invoice of exactly this order.
    tellBuyer(backend, party, 'confirmed')
    await page.getByRole('button', { name: /^Mensajes/ }).click()
    await page.getByRole('dialog').getByText('aceptó tu pedido').first().click()
    await expect(page).toHaveURL(`/store/la-espiga/invoice/${party.invoice_number}?from=orders`)
  })

  const PANELS = [
    'Recursos compartidos',
    'Generador de links de regalo',
    '🔧 Salas de Bingo (Administración)',
    'Configuración de Rifas',
  ]
  // The numbers are indexes into PANELS: [0, 2] means that the shared resources and the bingo
  // rooms are shown and the other two are not. The cast is needed because the compiler would
  // otherwise not read the entries as pairs.
  for (const [name, shown] of [
    ['maria', []],
    ['rosa', [0]],
    ['admin', [0, 2]],
    ['mavo', [0, 1, 2, 3]],
  ] as [PersonName, number[]][]) {
    test(`${name} has only the panels of their role`, async ({ page }) => {
      await open(page, name)
      // An expected count of 0 is met at once by a page that is still empty. Waiting for a section
      // that every role gets makes the absent panels mean something.
      await expect(section(page, 'Referidos')).toBeVisible()
      for (const [index, panel] of PANELS.entries()) {
        await expect(section(page, panel)).toHaveCount(shown.includes(index) ? 1 : 0)
      }
    })
  }

  test('leads back to a payment, even after a reload, but never to another site', async ({
    page,
  }) => {
    // A value with two leading slashes looks like a local path, but a browser reads what follows
    // as a host name. Testing for a first slash would therefore not be enough to keep the user on
    // the site.
    await open(page, 'maria', '?returnTo=//evil.test')
    await expect(page.getByRole('heading', { name: 'María Pérez' })).toBeVisible()
    await expect(link(page, 'Volver al pago')).toBeHidden()

    await page.goto('/profile?returnTo=/store/la-espiga/qr/qr-espiga')
    // Opening this tab drops returnTo from the address, as the next assertion shows. The way back
    // must therefore be remembered outside the address to survive the reload.
    await link(page, /^Fuegos/).click()
    await expect(page).toHaveURL('/profile?tab=fires')
    await page.reload()
    await button(page.getByRole('dialog'), 'Cerrar').click()
    await link(page, 'Volver al pago').click()
    await expect(page).toHaveURL('/store/la-espiga/qr/qr-espiga')

    // The address can match before the view has changed, so this waits for the profile to leave
    // the screen. The visit after it shows that a way back, once used, is forgotten.
    await expect(page.getByRole('heading', { name: 'María Pérez' })).toBeHidden()
    await page.goto('/profile')
    await expect(page.getByRole('heading', { name: 'María Pérez' })).toBeVisible()
    await expect(link(page, 'Volver al pago')).toBeHidden()
  })

  test('a link to "Mis pedidos" keeps them in view while the stores above them load', async ({
    page,
  }) => {
    // On a phone-sized screen six stores take up enough height to push the orders out of view,
    // unless the page corrects its scroll position.
    await page.setViewportSize({ width: 360, height: 640 })
    await signInAs(page, 'maria')
    let release = () => {}
    const held = new Promise<void>((resolve) => (release = resolve))
    const stores = [1, 2, 3, 4, 5, 6].map((id) => ({
      id,
      store_slug: `tienda-${id}`,
      store_name: `Tienda ${id}`,
      role: 'owner',
    }))
    // Answers from the test itself once released, so the six stores arrive late and don't have to
    // exist in the back end.
    await page.route('**/api/admin/store-staff/user/*', async (route) => {
      await held
      await route.fulfill({ json: stores })
    })
    await page.goto('/store/la-espiga/invoice/1?from=orders')
    await link(page, 'Mis pedidos').first().click()
    const orders = section(page, 'Mis pedidos')
    await expect(orders.getByRole('listitem')).toHaveCount(2)
    // A ratio of 1 asks for the whole section to be in view, not just an edge. It is checked
    // before and after the stores arrive, because the second result would prove little without the
    // first.
    await expect(orders).toBeInViewport({ ratio: 1 })
    release()
    // Being attached is all that is asked here, since the new stores are expected above the
    // visible part. It marks the moment when the layout has grown.
    await expect(page.getByText('Tienda 6')).toBeAttached()
    await expect(orders).toBeInViewport({ ratio: 1 })
    await expect(page.getByRole('dialog')).toBeHidden()

    // Holding the orders in place must not trap the user: a scroll upwards by hand still has to
    // reach the balances at the top.
    await page.mouse.wheel(0, -2000)
    await expect(link(page, /^Monedas/)).toBeInViewport()
  })
})

test.describe("a person's lists", () => {
  // The page is already open when a test body starts, so a test that changes the world afterwards
  // has to reload.
  test.beforeEach(({ page }) => open(page, 'maria'))

  test('show orders, trips, appointments and games in full, with their links', async ({ page }) => {
    let dialog = await seeAll(page, 'Mis pedidos')
    // The section itself lists two orders and the dialog three, which shows that the dialog isn't
    // a copy of the short list.
    await expect(dialog.getByRole('listitem')).toHaveCount(3)
    await expect(dialog.getByRole('listitem').first()).toContainText('Factura #0000001')
    await expect(link(dialog, 'Brisa')).toHaveAttribute(
      'href',
      '/store/brisa-spa/invoice/1?from=orders',
    )
    await button(dialog, 'Cerrar').click()

    dialog = await seeAll(page, 'Mis Reservas')
    // A closing dialog may still be in the document when the next one opens. Taking the last
    // avoids a strict-mode error over two matches.
    await expect(dialog.last()).toContainText(/Cupos: 2.*Destino: Los Roques/)
    await button(dialog, 'Cerrar').click()

    dialog = await seeAll(page, 'Mis servicios')
    await expect(dialog.last()).toContainText(/Masaje relajante • Brisa.*Cliente/)
    await button(dialog, 'Cerrar').click()

    dialog = await seeAll(page, 'Mi actividad')
    await expect(dialog.last()).toContainText('Código: 482913 • Cartones: 2')
  })

  test('a CV is applied to invoices or deleted only after a question', async ({
    page,
    backend,
  }) => {
    const dialog = await seeAll(page, 'Mis documentos')
    // Every store that gets an invoice sees the CV on it, so a question comes first.
    page.once('dialog', (question) => question.dismiss())
    await button(dialog, 'Usar en factura').click()
    expect(backend.calls('POST /api/cv-builder/selected-for-invoice')).toHaveLength(0)
    page.once('dialog', (question) => question.accept())
    await button(dialog, 'Usar en factura').click()
    await expect(button(dialog, 'Aplicado')).toBeDisabled()
    // No listener is registered for this press, and Playwright then dismisses the question by
    // itself. The CV therefore has to be still there on the next line.
    await button(dialog, 'Eliminar').click()
    expect(backend.world.cvs).toHaveLength(1)
    page.once('dialog', (question) => question.accept())
    await button(dialog, 'Eliminar').click()
    await expect(dialog).toContainText('Cuando generes currículums desde una papelería')
  })

  test('a CV can be corrected from the list', async ({ page }) => {
    await link(await seeAll(page, 'Mis documentos'), 'Editar').click()
    await expect(page.getByRole('heading', { name: 'Mis Currículums' })).toBeVisible()
  })

  test('raffles are listed under their status, five at most', async ({ page, backend }) => {
    const { raffles } = backend.world
    // Makes one finished, one cancelled and six active raffles, with ids 0 to 7. Six active ones
    // exceed the limit of five even without those already in the world.
    const states = ['finished', 'cancelled', ...Array<'active'>(6).fill('active')] as const
    // The copies keep every other field of the second raffle. Arguments are evaluated before push
    // runs, so the index still points to the original.
    raffles.push(
      ...states.map((status, id) => ({ ...raffles[1]!, id, status, name: `Rifa ${status}` })),
    )
    await page.reload()
    const mine = section(page, 'Rifas')
    const cards = link(mine, /Pote/)
    await expect(cards).toHaveCount(5)
    await mine.getByText('Finalizadas').click()
    // An array in toHaveText also fixes the number of elements, so the cancelled raffle must not
    // appear among the finished ones.
    await expect(cards).toHaveText([/Rifa finished/])
    await mine.getByText('Participando').click()
    // A click on a locator with several matches is an error, so this also requires that exactly
    // one raffle is listed as joined.
    await cards.click()
    await expect(page).toHaveURL('/raffles/730114')
  })
})

test.describe('stores', () => {
  test('a seller has the till but no dashboard, and shares the link with her code', async ({
    page,
  }) => {
    await open(page, 'sofia')
    const stores = section(page, 'Mis tiendas')
    // The array demands exactly these links in this order, so a dashboard link would make it fail
    // without being named.
    await expect(stores.getByRole('link')).toHaveText(['Ver tienda', 'Ir al POS'])
    // The first press also loads the menu's code.
    for (let press = 0; press < 2; press++) {
      await button(stores, 'Compartir').click()
      await page.getByRole('menuitem', { name: 'Copiar enlace' }).click()
      await expect(page.getByRole('menu')).toBeHidden()
    }
    expect(await clipboard(page)).toMatch(/\/store\/la-espiga\?ref=sofia$/)
  })

  test('the green button opens the till at once if there is only one store', async ({ page }) => {
    // With a single store there is nothing to choose, so the query alone leads to the till without
    // a further press.
    await open(page, 'sofia', '?greenTarget=pos')
    await expect(page).toHaveURL('/store/la-espiga/pos')
  })
})

test.describe('settings and account', () => {
  test('theme, green button and push notifications change at once, and are stored', async ({
    page,
  }) => {
    await open(page, 'maria')
    await button(page, 'Configuración de perfil').click()
    await page.getByLabel('Apariencia de la app:').selectOption('white-sky')
    // This assertion waits until the theme is applied. The read from storage below doesn't wait,
    // so it has to come after.
    await expect(page.locator('html')).toHaveAttribute('data-theme', 'white-sky')
    expect(await stored(page, 'app_theme')).toBe('white-sky')
    await page.getByLabel('Comportamiento del botón verde').selectOption('transport')
    await expect(page.getByTitle('Botón principal QOR')).toContainText('🚗')

    const push = page.getByRole('group', { name: 'Notificaciones push:' })
    // The button is found by its pressed state, so after the click the first locator would no
    // longer match. The text then joins the label and the switch, "Desactivadas" and "OFF",
    // without a space.
    await push.getByRole('button', { pressed: true }).click()
    await expect(push.getByRole('button', { pressed: false })).toHaveText('DesactivadasOFF')
    expect(await stored(page, 'tq_push_opt_out_v1')).toBe('1')
  })

  test('a pasted payment link opens only if it is a web address', async ({ page }) => {
    await open(page, 'maria', '?greenTarget=pay')
    const field = page.getByLabel('Pega aquí el link')
    await field.fill('javascript:alert(1)')
    await field.press('Enter')
    await expect(page.getByText('Link de pago QR inválido')).toBeVisible()
    // The spaces around the path imitate a careless paste and have to be trimmed. A path within
    // the site is accepted, while the script address above is refused with a message.
    await field.fill(' /store/la-espiga/qr/qr-espiga ')
    await button(page, 'Abrir pago QR').click()
    await expect(page).toHaveURL('/store/la-espiga/qr/qr-espiga')
  })

  test('a finished tour can be repeated', async ({ page }) => {
    // An init script runs before the page's own scripts, so the application finds the tour
    // finished on its first read. Set after opening, the value could come too late.
    await page.addInitScript(() =>
      localStorage.setItem('tq_tutorials_completed', '["onboarding-v1"]'),
    )
    await open(page, 'maria')
    await button(page, 'Repetir').click()
    expect(JSON.parse((await stored(page, 'tq_tutorial_state'))!)).toMatchObject({ mode: 'replay' })
  })

  test("a Telegram user's first password is followed by the security answer", async ({
    page,
    backend,
  }) => {
    const maria = backend.world.users.find(({ id }) => id === PEOPLE.maria.id)!
    // A null password makes this the first one the account gets. Without a security question and
    // answer there is still something to fill in, and the dialog should lead on to it.
    Object.assign(maria, { password: null, security_answer: null, security_question: null })
    await open(page, 'maria')
    await button(page, 'Cambiar Contraseña').click()
    // Password inputs have no ARIA role, so they are found by their type. First and last are the
    // new password and its repetition.
    const fields = page.getByRole('dialog').locator('input[type=password]')
    await fields.first().fill(PASSWORD)
    await fields.last().fill(PASSWORD)
    await fields.last().press('Enter')
    // The tab may be kept out of the accessibility tree, for example behind an open dialog, so
    // hidden elements are included.
    await expect(page.getByRole('tab', { name: /Seguridad/, includeHidden: true })).toHaveAttribute(
      'aria-selected',
      'true',
    )
  })
})

test.describe('referrals', () => {
  test('one tap a day: a refused one says when the next is possible, and does not pause other reads', async ({
    page,
    backend,
  }) => {
    // At 15:00 UTC it is still 4 March everywhere from UTC-12 to UTC+8, so the expected date
    // doesn't depend on the machine's zone within that range.
    const body = { next_available_at: '2031-03-04T15:00:00Z' }
    // Just the first tap is refused, with a Retry-After of 86400 seconds, which is 24 hours. Taken
    // as a general limit, that header would stop the application's reads for a day.
    backend.failNext({
      call: 'POST /api/referrals/tap',
      status: 429,
      body,
      headers: { 'retry-after': '86400' },
    })
    await open(page, 'maria')
    await button(page, 'Enviar Tap').click()
    await expect(page.getByText(/cada 24 horas \(próximo tap: 04\/03\/2031/)).toBeVisible()
    // This marker would be set if the refusal had been treated as a pause for all calls. The
    // second tap below then goes through and uses up the day.
    expect(await page.evaluate(() => window.__RATE_LIMIT_UNTIL__)).toBeUndefined()
    await button(page, 'Enviar Tap').click()
    await expect(section(page, 'Referidos')).toContainText('Enviados 1')
    await expect(button(page, 'Tap en 24h')).toBeDisabled()
  })

  test("the card becomes a PDF of an identity card's size, even if the avatar can't be read", async ({
    page,
    backend,
  }) => {
    await page.route('https://elsewhere.test/**', (route) => route.abort())
    backend.world.users.find(({ id }) => id === PEOPLE.rosa.id)!.avatar_url =
      'https://elsewhere.test/rosa.png'
    await open(page, 'rosa')
    await button(page, 'Carnet QR').click()
    await expect(page.getByRole('dialog')).toContainText('👤')
    // The wait for the download starts before the click. In the other order a fast download could
    // be over before anyone listens for it.
    const [file] = await Promise.all([
      page.waitForEvent('download'),
      button(page, 'Descargar Carnet').click(),
    ])
    expect(file.suggestedFilename()).toBe('carnet-rosa.pdf')
    // Latin-1 maps each byte to one character, so the binary file can be searched as text. At 72
    // points to the inch, 153.01 by 242.64 points are 53.98 by 85.6 millimetres, a standard
    // identity card held upright.
    expect(await readFile(await file.path(), 'latin1')).toMatch(
      /MediaBox \[0 0 153\.01\d* 242\.64\d*\]/,
    )
  })
})

test.describe('panels', () => {
  test('a gift link whose answer got lost is found in the list, not made again', async ({
    page,
    backend,
  }) => {
    await open(page, 'mavo')
    const create = button(page, 'Crear link de regalo')
    await page.getByLabel('Mensaje para el buzón').fill('Gracias')
    await create.click()
    await expect(page.getByText('Ingresa valores válidos')).toBeVisible()
    // The phone drops the page while its owner looks up the number of people in a chat.
    await putAway(page)
    await page.reload()
    // The decimal comma has to reach the back end as the number 12.5, which the check of the
    // stored links confirms.
    await page.getByLabel('Fuegos por persona').fill('12,5')
    await page.getByLabel('Cantidad de personas').fill('4')
    await page.getByLabel('Expira en').fill('')
    // The back end makes the link, but its answer doesn't arrive. The page can't tell this from a
    // failed request, so it has to look in the list before it makes another.
    backend.failNext({ call: 'POST /api/gifts/links', losesAnswer: true })
    await create.click()
    await expect(page.getByText('Link de regalo creado')).toBeVisible()
    const { giftLinks } = backend.world
    // toMatchObject also compares the length of an array. Two entries are the new link and the one
    // that was there before; a repeated creation would give three.
    expect(giftLinks).toMatchObject([{ fires_amount: 12.5, max_claims: 4 }, {}])
    await expect(page.getByLabel('Link generado')).toHaveValue(
      new RegExp(`/gift-link/${giftLinks[0]!.link_token}$`),
    )
    await expect(page.getByLabel('Fuegos por persona')).toHaveValue('')
    await expect(page.getByLabel('Expira en')).toHaveValue('72')
    // The message was typed before the reload, so it has survived both the interruption and the
    // reset of the other fields after success.
    await expect(page.getByLabel('Mensaje para el buzón')).toHaveValue('Gracias')
  })

  test("raffles' prices can't be saved before they were read, and typed ones stay", async ({
    page,
    backend,
  }) => {
    backend.failNext({ call: 'GET /api/raffles/v2/settings', status: 403 })
    await open(page, 'mavo')
    const costs = section(page, 'Configuración de Rifas')
    const save = button(costs, 'Guardar Configuración')
    // Typed while the stored prices are unknown. Saving has to stay blocked, as there is no value
    // yet for the other price.
    await costs.getByLabel('modo Premio').fill('350')
    await expect(save).toBeDisabled()
    await button(costs, 'Reintentar').click()
    // Playwright waits for the button to be enabled before it clicks, so no separate wait for the
    // repeated read is needed. The result joins the typed 350 with the 800 that was read.
    await save.click()
    await expect(page.getByText('Configuración de rifas actualizada')).toBeVisible()
    expect(backend.world.raffleSettings).toEqual({
      prizeModeCostFires: 350,
      companyModeCostFires: 800,
    })
  })

  test('closing a bingo room names the refund, and pays it once despite a lost answer', async ({
    page,
    backend,
  }) => {
    // With one room left the closing button is unambiguous, and the finished rooms later count
    // exactly one.
    backend.world.rooms = backend.world.rooms.filter(({ code }) => code === '482913')
    await open(page, 'admin')
    // The room is closed and the money paid back, but the page doesn't hear of it. Asking again
    // must not pay again.
    backend.failNext({ call: 'DELETE /api/bingo/v2/rooms/', losesAnswer: true })
    let asked = ''
    page.once('dialog', (question) => {
      asked = question.message()
      return question.accept()
    })
    await button(page, 'Cerrar sala y reembolsar (Admin)').click()
    await expect(page.getByText('Sala cerrada exitosamente')).toBeVisible()
    expect(asked).toContain('Jugadores con cartones: 3\nTotal a reembolsar: 120 fires')
    // The player started with 500 fires and gets 20 of the 120 back, which makes 520. A second
    // refund would show here as 540.
    expect(backend.world.users.find(({ id }) => id === PEOPLE.maria.id)!.fires_balance).toBe(520)
    await expect(page.getByText('No hay salas activas')).toBeVisible()
    await page.getByText('Terminadas (1)').click()
    await page.getByLabel('Buscar por código de sala').fill('77')
    await expect(page.getByText('No se encontraron salas con código "77"')).toBeVisible()
  })

  test('a shared resource can be copied and made private, and a refusal is reported', async ({
    page,
    backend,
  }) => {
    // The resource points to a script address, so the row must not offer "Abrir". Copying still
    // works, because it gives the share address and not this path.
    backend.world.sharedResources[0]!.resource_path = 'javascript:alert(1)'
    backend.failNext({ call: 'PATCH /api/sharing/resource/', status: 500, body: {} })
    await open(page, 'rosa')
    const row = section(page, 'Recursos compartidos').getByRole('listitem').first()
    await button(row, 'Copiar enlace').click()
    expect(await clipboard(page)).toMatch(/\/share\/rosa-1$/)
    await expect(link(row, 'Abrir')).toBeHidden()
    await button(row, 'Visible para todos').click()
    await expect(page.getByText('No se pudo cambiar la privacidad')).toBeVisible()
    // The label is unchanged after the refusal, so the same button can be pressed again. The
    // queued fault is used up and this change goes through.
    await button(row, 'Visible para todos').click()
    await expect(row).toContainText('Privado')
  })
})
