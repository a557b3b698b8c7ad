/*
 * Plays through what surrounds the pages in a real browser: the green button and its menu, the
 * navigation, the buttons back to a ride or bingo room, the push offer and the stored user record.
 * State comes from three places: `backend.world` is changed directly, answers are queued with
 * `failNext`, and init scripts prepare the browser's storage or styles. All of these have to be in
 * place before the load or click that reads them. The small helpers at the top return locators,
 * which look the element up again at each use and so survive navigation.
 */
import type { Page } from '@playwright/test'
import { PEOPLE, type PersonName, STORES } from '../backend/server/people.ts'
import { expect, signInAs, test } from './app.ts'

const greenButton = (page: Page) => page.getByTitle('Botón principal QOR y usuarios conectados')
const greenMenu = (page: Page) => page.getByRole('dialog', { name: 'Botón verde' })
const pushPrompt = (page: Page) => page.getByRole('dialog', { name: 'Activar notificaciones' })

/**
 * An init script runs before the page's own scripts, so the application finds the value on its
 * first read. It runs again at each full load and then overwrites what the application has saved
 * under that key. The pair is passed as an argument because the function runs in the browser and
 * can't see this scope.
 */
const store = (page: Page, key: string, value: string) =>
  page.addInitScript(([name, text]) => localStorage.setItem(name, text), [key, value] as const)

test('holding the green button offers a choice of what it does from then on', async ({ page }) => {
  await signInAs(page, 'sofia')
  await page.goto('/games')
  await greenButton(page).hover()
  await page.mouse.down()
  // The menu has to appear while the button is still down. Letting go afterwards must not count as
  // a click, which is why the address is still `/games` further down.
  await expect(greenMenu(page)).toBeVisible()
  await page.mouse.up()
  // An array demands exactly these five entries in this order. The plain strings must match the
  // whole text of an entry, the pattern only a part of it.
  await expect(greenMenu(page).getByRole('listitem')).toHaveText([
    /Sin acción especial.*Seleccionado/,
    '💵 Pagar (scanner QR)',
    '🏪 POS de mi tienda',
    '🚗 Transporte',
    '👥 Cambiar de cuenta',
  ])
  await expect(page).toHaveURL('/games')

  await greenMenu(page).getByRole('button', { name: 'POS de mi tienda' }).click()
  await expect(page).toHaveURL('/store/la-espiga/pos')
  await page.getByRole('link', { name: 'Juegos' }).click()
  // A short click now repeats the choice made in the menu instead of opening it.
  await greenButton(page).click()
  await expect(page).toHaveURL('/store/la-espiga/pos')

  // The arrow key is the keyboard's way to the same menu, where the mark has moved to the new
  // choice.
  await greenButton(page).press('ArrowDown')
  await expect(greenMenu(page).getByRole('button', { name: /POS.*Seleccionado/ })).toBeVisible()
})

// Each row gives a person, a saved choice, the sign on the button and where a click leads. A
// choice that the person can't use falls back to 🟢 and the profile: Sofía's `pos` works, but her
// `store_dashboard` does not, while Luis may open his.
for (const [name, saved, sign, target] of [
  ['maria', 'pos', '🟢', '/profile'],
  ['sofia', 'pos', '🏪', '/store/la-espiga/pos'],
  ['sofia', 'store_dashboard', '🟢', '/profile'],
  ['luis', 'store_dashboard', '📈', '/store/la-espiga/dashboard'],
  ['admin', 'pos', '🏪', '/store/la-espiga/pos'],
] satisfies [PersonName, string, string, string][]) {
  test(`a saved "${saved}" leads ${name} to ${target}`, async ({ page, backend }) => {
    // Only the last row needs this, but it does no harm to the others. It precedes the sign-in and
    // the page load, so that what they read about the admin already names a store.
    backend.world.users.find(({ username }) => username === 'admin')!.home_store_slug =
      STORES.espiga.slug
    await signInAs(page, name)
    // The key contains the person's id, so people who share a browser keep separate choices.
    await store(page, `green_button_action_${PEOPLE[name].id}`, saved)
    await page.goto('/games')
    await expect(greenButton(page)).toContainText(sign)
    await greenButton(page).click()
    await expect(page).toHaveURL(target)
  })
}

test('at 200 % a phone keeps the navigation in sight', async ({ page }) => {
  // A screen of 390 × 844 at 200 % leaves half of each side to the layout: 195 × 422.
  await page.setViewportSize({ width: 195, height: 422 })
  await signInAs(page, 'maria')
  await page.goto('/games')
  // A ratio of 1 asks for the whole element, so one that is cut off at the edge fails.
  await expect(page.getByTitle('Mi Bolso')).toBeInViewport({ ratio: 1 })
  await expect(page.getByRole('button', { name: 'Chat' })).toBeInViewport({ ratio: 1 })
  // `scrollWidth` is never below the width of the viewport, so equality means that nothing sticks
  // out sideways.
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(195)
})

test.describe('with an Android phone’s larger letters', () => {
  test.use({ isMobile: true, hasTouch: true, viewport: { width: 390, height: 844 } })

  // The style sheet is there before the application's own styles, and `!important` lets it win
  // over a normal declaration of the same property there.
  const enlarge = (page: Page, percent: number) =>
    page.addInitScript((size) => {
      const sheet = new CSSStyleSheet()
      sheet.replaceSync(`html { text-size-adjust: ${size}% !important }`)
      document.adoptedStyleSheets = [sheet]
    }, percent)
  const pageWidth = (page: Page) => page.evaluate(() => document.documentElement.scrollWidth)

  test('the Android application keeps cart and navigation in sight', async ({ page }) => {
    await enlarge(page, 200)
    await signInAs(page, 'maria')
    await page.goto('/games')
    await expect(page.getByTitle('Mi Bolso')).toBeInViewport({ ratio: 1 })
    await expect(page.getByRole('button', { name: 'Chat' })).toBeInViewport({ ratio: 1 })
    expect(await pageWidth(page)).toBe(390)
  })

  test('a till keeps its buttons in sight, whatever the total', async ({ page, backend }) => {
    // This is the back end's own object, so the new price is in force for the page that is opened
    // below.
    const malta = backend.world.stores[0]!.products.find(({ id }) => id === 'espiga-malta')!
    malta.price_usdt = 9000
    await enlarge(page, 130)
    await signInAs(page, 'luis')
    await page.goto('/store/la-espiga/pos')
    await page.getByRole('button', { name: /^Malta/ }).click()
    // At 9000 a piece, an amount between 2.000.000 and 2.999.999 bolívares needs a rate from about
    // 222 to 333. `\s` also accepts a no-break space after the currency.
    await expect(page.getByText(/^Bs\s2\.\d{3}\.\d{3},\d\d$/).last()).toBeInViewport({ ratio: 1 })
    const pay = page.getByRole('button', { name: 'Pagar' })
    await expect(pay).toBeInViewport({ ratio: 1 })
    expect(await pageWidth(page)).toBe(390)
    await pay.click()
    const confirm = page.getByRole('button', { name: 'Confirmar Pago' })
    await expect(confirm).toBeInViewport({ ratio: 1 })
  })
})

test('an address opens its dialog, even if it is visited again', async ({ page }) => {
  await signInAs(page, 'maria')
  await page.goto('/profile?tab=fires&open=experience')
  const experience = page.getByRole('dialog', { name: 'Experiencia' })
  await experience.getByRole('button', { name: 'Cerrar' }).click()
  // The wait matters: the next line looks for a dialog without a name, which fails as ambiguous
  // while two of them are open.
  await expect(experience).toBeHidden()
  // The history of Fires is open below it.
  await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()

  // This is what a link to the same address does.
  await page.evaluate(() => {
    // `pushState` keeps the address when given an empty one and fires no event itself, so the
    // event follows by hand. The new key makes this a separate visit to the same address.
    history.pushState({ key: 'again', idx: 1 }, '')
    dispatchEvent(new PopStateEvent('popstate', { state: history.state }))
  })
  await expect(experience).toBeVisible()
})

test('a player who left a bingo room gets a way back while there is time', async ({
  page,
  backend,
}) => {
  const [room] = backend.world.rooms
  room!.left_at[PEOPLE.maria.id] = Date.now() - 10_000
  const now = Date.now()
  // She also waits in another room, where she has more time.
  const rooms = ['111111', '482913'].map((code) => ({ code, status: 'waiting' }))
  // `failNext` also serves prepared successes. Nine repetitions cover a page that asks more than
  // once.
  backend.failNext({
    call: 'GET /api/bingo/v2/active-rooms',
    status: 200,
    body: { rooms },
    times: 9,
  })
  // Ten minutes remain here against 70 seconds in the other room, and the button has to show the
  // room that runs out first.
  backend.failNext({
    call: 'GET /api/bingo/v2/rooms/111111/grace',
    status: 200,
    body: { active: true, expiresAt: new Date(now + 600_000).toISOString() },
    times: 9,
  })
  // The first read of the remaining time fails.
  backend.failNext({ call: 'GET /api/bingo/v2/rooms/482913/grace', neverArrives: true })
  // The back end's clock runs ten seconds ahead of the phone's.
  backend.failNext({
    call: 'GET /api/bingo/v2/rooms/482913/grace',
    status: 200,
    body: {
      active: true,
      serverNow: new Date(now + 10_000).toISOString(),
      expiresAt: new Date(now + 80_000).toISOString(),
      status: 'playing',
    },
  })
  await signInAs(page, 'maria')
  await page.goto('/games')
  const back = page.getByTitle('Volver a la sala')
  // By the back end's clock 80 − 10 = 70 seconds remain, which is 1:10. Counting from the phone's
  // clock would give 1:20, which the pattern refuses. It accepts 1:10 down to 1:00, as time passes
  // while the page loads.
  await expect(back).toHaveText(/^Volver #482913 1:(10|0\d)$/)
  await page.getByRole('button', { name: /^Volver a la sala #482913/ }).click()
  await expect(page).toHaveURL('/bingo/v2/play/482913')
  await expect(page.getByText(/Volver.*#482913/)).toHaveCount(0)

  // Queued before the click, because the lobby asks for the time again. Eight seconds are short
  // enough to run out within the twelve that the last check waits.
  backend.failNext({
    call: 'GET /api/bingo/v2/rooms/482913/grace',
    status: 200,
    body: { active: true, expiresAt: new Date(Date.now() + 8000).toISOString() },
  })
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await expect(back).toHaveText(/^Volver #482913 0:0\d$/)
  // The first room's time is over, and the other room still waits.
  await expect(back).toHaveText(/^Volver #111111 \d:[0-5]\d$/, { timeout: 12_000 })
})

test("a screen reader or keyboard continues at the new page's title", async ({ page }) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await page.getByRole('link', { name: 'Mercado' }).press('Enter')
  await expect(page.getByRole('heading', { name: 'Mercado', level: 1 })).toBeFocused()
  await page.getByRole('link', { name: /^Mi Comunidad/ }).press('Enter')
  await expect(page.getByRole('heading', { name: 'Mi Comunidad', level: 1 })).toBeFocused()
  // Going back is a change of page too, and must move the focus in the same way.
  await page.goBack()
  await expect(page.getByRole('heading', { name: 'Mercado', level: 1 })).toBeFocused()
})

test("the user's current ride stays in reach", async ({ page, backend }) => {
  await signInAs(page, 'valeria')
  await page.goto('/games')
  const ride = page.getByRole('button', { name: 'Solicitud de transporte activa' })
  await ride.click()
  // The button gives way while its dialog is open, and returns once that is closed.
  await expect(ride).toHaveCount(0)
  await page.getByRole('dialog').getByRole('button', { name: 'Cerrar' }).first().click()
  await expect(ride).toBeVisible()

  backend.world.rides[0]!.status = 'completed'
  await page.reload()
  await expect(greenButton(page)).toBeVisible()
  // A missing button proves nothing before the page has asked for the rides, so the test first
  // waits for a further request.
  await expect.poll(() => backend.calls('GET /api/transport/requests').length).toBeGreaterThan(1)
  await expect(ride).toHaveCount(0)
})

test('push notifications are offered until the offer is answered', async ({ page }) => {
  await signInAs(page, 'maria')
  await page.addInitScript(() => {
    Object.defineProperty(Notification, 'permission', { get: () => 'default' })
    // This script runs at each load, but `sessionStorage` survives reloads in the same tab. The
    // mark is thus removed only once, and an answer given later stays saved.
    if (sessionStorage.getItem('offered')) return
    sessionStorage.setItem('offered', '1')
    localStorage.removeItem('push_permission_modal_shown')
  })
  await page.goto('/profile')
  await pushPrompt(page).getByRole('button', { name: 'Cerrar' }).click()
  await expect(pushPrompt(page)).toBeHidden()
  // This dialog reads the user's record again, and the offer still doesn't return.
  const record = page.waitForResponse(/\/api\/profile\/[^/]+$/)
  await page.getByRole('link', { name: /Monedas/ }).click()
  await (await record).finished()
  // Nothing marks the moment at which an offer would have returned, so the page gets a short while
  // to react to the record.
  await page.waitForTimeout(200)
  await page.getByRole('dialog', { name: 'Comprar Experiencia' }).getByTitle('Cerrar').click()
  await page.goto('/games')
  // Closing the offer lasts only until the next full load, where it appears again. "Ahora no" is
  // an answer, and outlasts the reload that follows.
  await pushPrompt(page).getByRole('button', { name: 'Ahora no' }).click()
  await page.reload()
  await expect(greenButton(page)).toBeVisible()
  await expect(pushPrompt(page)).toBeHidden()
})

test('a store shows its own logo, and other pages the application’s', async ({ page }) => {
  await signInAs(page, 'maria')
  await page.goto('/store/la-espiga')
  await expect(greenButton(page).getByAltText('Logo de Panadería La Espiga')).toHaveAttribute(
    'src',
    /espigalogo/,
  )
  // The link changes the page without naming a store any more, and the button has to drop the
  // store's logo.
  await page.getByRole('link', { name: 'Juegos' }).click()
  await expect(greenButton(page).getByAltText('QOR Logo')).toHaveAttribute('src', '/logo.ico')
})

test('the user record follows the balance, as the back end writes it', async ({
  page,
  backend,
}) => {
  backend.failNext({
    call: 'GET /api/economy/balance',
    status: 200,
    body: { fires_balance: '12.50', coins_balance: '7', success: true },
  })
  await signInAs(page, 'maria')
  await page.goto('/games')
  // The balance arrives after the page, so the record is read until it matches. The amounts stay
  // text: `12.50` must not become `12.5`. The name shows that the rest of the record was kept.
  await expect
    .poll(() => page.evaluate(() => JSON.parse(localStorage.getItem('user')!)))
    .toMatchObject({ username: 'maria', fires_balance: '12.50', coins_balance: '7' })
})

test('a visitor on a public page causes no reads that need an account', async ({
  page,
  backend,
}) => {
  await page.goto('/market')
  await expect(page.getByRole('navigation').getByRole('link')).toHaveText([
    'Perfil',
    'Lobby',
    'Juegos',
    'Mercado',
  ])
  // Even a press of 1.2 seconds brings a visitor to the login, with the profile as the encoded
  // page to continue at.
  await greenButton(page).click({ delay: 1200 })
  await expect(page).toHaveURL('/login?next=%2Fprofile')
  const asked = backend.received.map(({ path }) => path)
  // Finding one expected request first shows that requests are recorded at all, so that the empty
  // list below means something.
  expect(asked).toContain('/api/public/stats')
  expect(asked.filter((path) => /balance|transport|bingo|roles|staff/.test(path))).toEqual([])
})
