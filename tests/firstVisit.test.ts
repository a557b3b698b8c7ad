/*
 * Checks what the page requests before the application's main script runs, and whether the
 * application then uses those answers correctly. Some tests hold that script back, look at the
 * early requests, and then release it to see that nothing is read twice or shown to the wrong
 * person. Others change the fake backend's data or answers before the page opens, since the early
 * requests leave at once.
 */
import type { Page } from '@playwright/test'
import { storedSession } from '../scripts/storedSession.ts'
import { expect, signInAs, test } from './app.ts'

/** Keeps the application from starting until the returned function is called. */
async function holdApplication(page: Page): Promise<() => void> {
  // A promise runs its function immediately, so `release` is set before it is returned; the `!`
  // tells TypeScript so. Requests made after the release pass without delay.
  let release!: () => void
  const released = new Promise<void>((resolve) => (release = resolve))
  await page.route('**/assets/index-*.js', (route) => released.then(() => route.continue()))
  return release
}

const STORE = { path: '/store/la-espiga', heading: 'Panadería La Espiga' }
const CATALOGUE = 'GET /api/store/by-slug/la-espiga'

for (const { path, heading, code, picture } of [
  { path: '/lobby', heading: 'Lobby', code: 'MainLobby', picture: 'offer-cachitos' },
  { ...STORE, code: 'StorefrontPage', picture: 'espigacover' },
]) {
  test(`${path} requests session, data, picture and code before the application runs, and none of them twice`, async ({
    page,
    backend,
  }) => {
    const events: string[] = []
    page.on('request', (request) => events.push(request.url()))
    page.on('console', (message) => events.push(message.text()))
    const start = await holdApplication(page)
    await signInAs(page, 'maria')
    // The held script keeps the page from finishing its load, so the default wait would not end;
    // `commit` returns once the response begins.
    await page.goto(path, { waitUntil: 'commit' })
    for (const name of ['/api/roles/me', '/api/profile/', picture]) {
      await expect.poll(() => events.join()).toContain(name)
    }
    // Copied before the release, so it lists only calls made without the application. Each must
    // still have been received exactly once at the end.
    const early = backend.received.map((call) => `GET ${call.path}`)

    start()
    await expect(page.getByRole('heading', { name: heading, exact: true })).toBeVisible()
    await expect(page.locator(`img[src*="${picture}"]`)).toBeVisible()
    // Gives a late second request time to show up before the calls are counted.
    await page.waitForLoadState('networkidle')
    for (const call of early) expect(backend.calls(call), call).toHaveLength(1)
    // The application's first line in the console marks its start.
    const running = events.findIndex((event) => event.startsWith('API:'))
    for (const name of [code, 'frame']) {
      const asked = events.findIndex((event) => event.includes(`/assets/${name}`))
      // A missing request has index -1 and would pass as "earlier", so its presence is checked
      // first.
      expect(asked, name).toBeGreaterThan(-1)
      expect(asked, name).toBeLessThan(running)
    }
  })
}

test('a till reads its catalogue once, even at the first visit', async ({ page, backend }) => {
  const { stores, staff, cashSessions } = backend.world
  const store_id = 'store-nueva'
  // Copies of existing records under new ids give the new store its own staff and till session, so
  // the till opens ready to sell.
  stores.push({ ...stores[0]!, id: store_id, slug: 'la-nueva' })
  staff.push({ ...staff[0]!, id: 'staff-nueva', store_id })
  cashSessions.unshift({ ...cashSessions[0]!, id: 'cash-nueva', store_id })
  const readings: string[] = []
  // On a slow connection the application starts before the answer arrives.
  await page.route('**/by-slug/la-nueva*', async (route) => {
    // Counted before the delay, so a second request sent while the first is still waiting is
    // caught too.
    readings.push(route.request().url())
    await new Promise((go) => setTimeout(go, 2000))
    await route.continue()
  })
  await signInAs(page, 'luis')
  await page.goto('/store/la-nueva/pos')
  await expect(page.getByRole('button', { name: 'Pagar' })).toBeVisible()
  expect(readings).toHaveLength(1)
})

test('an expired session leads to the login, and a store opens as for a visitor', async ({
  page,
  context,
  backend,
}) => {
  // The browser still holds the session, but the server no longer knows its token.
  backend.world.tokens.delete('token-maria')
  await signInAs(page, 'maria')
  await page.goto('/lobby')
  await expect(page).toHaveURL(/\/login/)
  await page.close()

  const shop = await context.newPage()
  backend.failNext({ call: CATALOGUE, status: 401, body: { error: 'Invalid token' } })
  await signInAs(shop, 'maria')
  await shop.goto(STORE.path)
  await expect(shop.getByRole('heading', { name: STORE.heading })).toBeVisible()
  // The first read is refused with 401, so the last one must be a repeat without the token, as a
  // visitor sends it.
  expect(backend.calls(CATALOGUE).at(-1)!.headers.authorization).toBeUndefined()
})

test('data read for one person is not shown to the next', async ({ page, backend }) => {
  const start = await holdApplication(page)
  await signInAs(page, 'admin')
  await page.goto('/lobby', { waitUntil: 'commit' })
  // The swap must come after the administrator's roles were requested; otherwise there would be no
  // foreign answer to discard.
  await expect.poll(() => backend.calls('GET /api/roles/me')).toHaveLength(1)
  // Another tab signs in as Maria after the first reads, but before the application starts.
  await page.evaluate(
    (stored) => Object.entries(stored).forEach(([key, value]) => localStorage.setItem(key, value)),
    storedSession('maria'),
  )
  start()
  await expect(page.getByRole('heading', { name: 'Lobby', exact: true })).toBeVisible()
  const user = await page.evaluate(() => JSON.parse(localStorage.getItem('user')!))
  // The roles show whose answer was used: the administrator's early one must not end up in María's
  // session.
  expect(user).toMatchObject({ username: 'maria', roles: ['user'] })
})
