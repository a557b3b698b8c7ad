/*
 * Starts the app with a session already stored and checks when that session survives and when it
 * is wiped. A test usually queues faults on the simulated back end, signs a person in and then
 * opens a page, because the first load reads the roles and meets the faults. The outcome is judged
 * by the address, the visible text, the number of calls that reached the back end, and the token
 * and user in localStorage. Tabs of one browser context share that storage, so a late answer in
 * one tab could undo a sign-out in another.
 */
import type { Page } from '@playwright/test'
import type { Fault } from '../backend/server/backend.ts'
import { PEOPLE, STORES } from '../backend/server/people.ts'
import { expect, passTimeUntil, signInAs, test } from './app.ts'
import { fillCart } from './shopping.ts'
import { signOut } from './signInSteps.ts'

/**
 * A missing user becomes the text 'null' and is parsed to null, so an empty storage equals
 * NOTHING. Text that isn't JSON would make the call throw.
 */
const stored = (page: Page) =>
  page.evaluate(() => ({
    token: localStorage.getItem('token'),
    user: JSON.parse(localStorage.getItem('user') ?? 'null') as Record<string, unknown> | null,
  }))
const NOTHING = { token: null, user: null }

const ROLES = 'GET /api/roles/me'
/**
 * The two 401 answers differ only in their body: 'Token EXPIRED' ends the session and 'Intenta
 * luego' keeps it, so the status alone must not decide. A fault without times hits one call. The
 * 500 comes twice because a single failed read can be made good by a second one.
 */
const STARTS: [what: string, fault: Fault | null, keepsSession: boolean][] = [
  ['the token is refused', { call: ROLES, status: 401, body: { error: 'Token EXPIRED' } }, false],
  ['the account is barred', { call: ROLES, status: 403, body: { error: 'Suspendida' } }, false],
  ['another 401 comes', { call: ROLES, status: 401, body: { error: 'Intenta luego' } }, true],
  ['the back end is down', { call: ROLES, status: 500, times: 2 }, true],
  [
    'the back end stays busy',
    { call: ROLES, status: 429, headers: { 'retry-after': '0.1' }, times: 3 },
    true,
  ],
]

for (const [what, fault, keepsSession] of STARTS) {
  test(`a start where ${what} ${keepsSession ? 'keeps' : 'ends'} the stored session`, async ({
    page,
    backend,
  }) => {
    // Queued before the page opens, since the start of the app is what uses the fault up.
    backend.failNext(fault!)
    await signInAs(page, 'maria')
    await page.goto('/games')
    // All five cases arrive at the login, so the address can't tell them apart. The stored token
    // does.
    await expect(page).toHaveURL(/\/login/)
    // A refused token also reloads the login, which may interrupt the look at the storage.
    await expect(async () => {
      expect((await stored(page)).token).toBe(keepsSession ? 'token-maria' : null)
    }).toPass()
    if (!keepsSession) return
    await expect(page.getByText('Tu sesión sigue abierta')).toBeVisible()
    // The queued failures are used up by now, so this attempt succeeds and leads back to the page
    // that was first asked for.
    await page.getByRole('button', { name: 'Reintentar' }).click()
    await expect(page).toHaveURL('/games')
  })
}

test('a signed-in user who starts without a network does not get the page for visitors', async ({
  page,
  backend,
}) => {
  // One failure would not be enough, as the repeated read could succeed before the notice appears.
  backend.failNext({ call: ROLES, status: 500, times: 2 })
  await signInAs(page, 'maria')
  await page.goto('/')
  await expect(page.getByText('Tu sesión sigue abierta')).toBeVisible()
  await page.getByRole('button', { name: 'Reintentar' }).click()
  await expect(page).toHaveURL('/lobby')
})

test('one lost answer at the start signs nobody out', async ({ page, backend }) => {
  backend.failNext({ call: ROLES, losesAnswer: true })
  await signInAs(page, 'maria')
  await page.goto('/games')
  await expect(page.getByRole('navigation', { name: 'Principal' })).toBeVisible()
  // The call whose answer was lost, and one repeat.
  expect(backend.calls(ROLES)).toHaveLength(2)
})

test("a public page keeps the user's cart, and recognises the user once the back end answers", async ({
  page,
  backend,
}) => {
  backend.failNext({ call: ROLES, status: 500, times: 2 })
  await signInAs(page, 'maria')
  // The cart is stored under Maria's id, not under 'anon', so the page must still know whose cart
  // to show while her roles are unread.
  await fillCart(page, backend, 'maria', [{ product: 'espiga-panjamon' }])
  await page.clock.install()
  await page.goto('/store/la-espiga')
  await expect(page.getByRole('button', { name: /Abrir carrito/ })).toBeVisible()
  // Both queued failures are spent here. The third read, which comes after some time on the page's
  // clock, is the first to succeed.
  expect(backend.calls(ROLES)).toHaveLength(2)
  await passTimeUntil(page, () => backend.calls(ROLES).length > 2)
  // Only signed-in users can buy here.
  await expect(async () => {
    await page.getByRole('button', { name: 'Agregar Pan canilla' }).click()
    // The short wait lets the block fail soon and press the button again while the user isn't
    // recognised yet.
    await expect(page.getByText('Agregado: Pan canilla')).toBeVisible({ timeout: 1000 })
  }).toPass()
})

test("a failed read of the staff's rights does not close the till", async ({ page, backend }) => {
  const LOOKUP = `GET /api/store/${STORES.espiga.id}/staff/me`
  backend.failNext({ call: LOOKUP, status: 503 })
  await signInAs(page, 'sofia')
  await page.clock.install()
  await page.goto('/store/la-espiga/pos')
  // One failed read and its repeat, which succeeds. From here on the page knows the rights.
  await passTimeUntil(page, () => backend.calls(LOOKUP).length === 2)
  await expect(page).toHaveURL('/store/la-espiga/pos')

  // Known rights stay valid while they can't be read again.
  backend.failNext({ call: LOOKUP, status: 503, times: 3 })
  await page.clock.fastForward(60_000)
  // The events are only dispatched; the connection itself stays up. They prompt the page to read
  // the rights again, and the three queued failures raise the count from 2 to 5.
  await page.evaluate(() => ['offline', 'online'].map((name) => dispatchEvent(new Event(name))))
  await passTimeUntil(page, () => backend.calls(LOOKUP).length === 5)
  await expect(page).toHaveURL('/store/la-espiga/pos')
})

test('a password that must be changed bars every page that needs an account', async ({
  page,
  backend,
}) => {
  // The first user of the simulated world is Maria, who is signed in next.
  backend.world.users[0]!.must_change_password = true
  await signInAs(page, 'maria')
  await page.goto('/profile?open=send')
  await expect(page).toHaveURL(/\/login\?next=/)
  await expect(page.getByRole('dialog')).toContainText('Debes cambiar tu contraseña')

  await page.goto('/store/la-espiga')
  await expect(page.getByRole('dialog')).toContainText('Debes cambiar tu contraseña')
  // Escape does more than close the question: it leaves the store for the login, so the dialog
  // can't be dismissed to go on with the old password.
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL(/\/login\?next=/)
})

test('a stored user without an id is not signed in', async ({ page }) => {
  await page.addInitScript(() => {
    localStorage.setItem('token', 'token-maria')
    // The id is the text "null" and not a null value, so a plain check for a missing id would let
    // it through.
    localStorage.setItem('user', '{"id":"null"}')
  })
  await page.goto('/market')
  await expect.poll(() => page.evaluate(() => localStorage.getItem('token'))).toBe(null)
})

test("a user whose profile can't be read gets the roles that were just read", async ({
  page,
  backend,
}) => {
  // 'VIP' is in upper case to show that roles are stored in lower case. As the profile read fails,
  // the new roles must come from the separate roles call.
  backend.world.users[0]!.roles = ['VIP', 'admin']
  backend.failNext({ call: 'GET /api/profile/', status: 500 })
  await signInAs(page, 'maria')
  await page.goto('/games')
  await expect(page.getByRole('link', { name: 'Admin' })).toBeVisible()
  expect((await stored(page)).user).toMatchObject({ username: 'maria', roles: ['vip', 'admin'] })
})

test('signing out ends the session here and at the back end, and keeps the saved accounts', async ({
  page,
  backend,
}) => {
  await page.addInitScript(() => localStorage.setItem('tq_accounts', '[{"id":"7"}]'))
  await signInAs(page, 'maria')
  await page.goto('/games')
  await signOut(page)
  await expect(page).toHaveURL('/login')
  expect(await stored(page)).toEqual(NOTHING)
  // Clearing the browser isn't enough: the back end must no longer know the token either.
  expect(backend.world.tokens.has('token-maria')).toBe(false)
  expect(await page.evaluate(() => localStorage.getItem('tq_accounts'))).toBe('[{"id":"7"}]')
})

test('a slow sign-out is complete even if the page is left before it ends', async ({ page }) => {
  await page.addInitScript(() => {
    // This promise never settles. A sign-out that waited for the service worker before clearing
    // the storage would leave the session behind.
    ServiceWorkerContainer.prototype.getRegistration = () => new Promise(() => undefined)
  })
  await signInAs(page, 'maria')
  await page.goto('/games')
  await signOut(page)
  // With 'commit' the test goes on as soon as the new document begins to load, without waiting for
  // the rest of the page.
  await page.goto('/faq', { waitUntil: 'commit' })
  expect(await stored(page)).toEqual(NOTHING)
})

test('an answer that arrives after the sign-out does not sign the user in again', async ({
  page,
  context,
  backend,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await expect(page.getByRole('navigation', { name: 'Principal' })).toBeVisible()
  const slow = await context.newPage()
  // Queued after the first tab shows its frame, so that the delay meets the profile read of the
  // slow tab.
  backend.failNext({ call: 'GET /api/profile/', delay: 1500 })
  await slow.goto('/market')
  // The first read belongs to the first tab, the second to the slow one. Its request must be under
  // way before the sign-out begins.
  await expect.poll(() => backend.calls('GET /api/profile/').length).toBe(2)
  await signOut(page)
  await expect(page).toHaveURL('/login')
  await expect(slow.getByRole('navigation', { name: 'Principal' })).toBeVisible()
  expect(await stored(slow)).toEqual(NOTHING)
})

test('a busy back end is asked again after the time that it names', async ({ page, backend }) => {
  // Retry-After counts in seconds. Two calls in the end mean that the page didn't ask again too
  // early and get counted a third time.
  backend.failNext({ call: ROLES, status: 429, headers: { 'retry-after': '1' } })
  await signInAs(page, 'maria')
  await page.goto('/games')
  await expect(page.getByRole('navigation', { name: 'Principal' })).toBeVisible()
  expect(backend.calls(ROLES)).toHaveLength(2)
})

test('a refused right is explained in its own words', async ({ page, backend }) => {
  // The "2" in the expected notice comes from store_level. The error text of the answer is
  // replaced by the app's own sentence.
  backend.failNext({
    call: 'GET /api/economy/balance',
    status: 403,
    body: { error: 'Acceso a juegos no permitido para tu nivel de tienda', store_level: 2 },
  })
  await signInAs(page, 'maria')
  // The notice may disappear before the page has loaded completely.
  await page.goto('/games', { waitUntil: 'commit' })
  await expect(
    page.getByText('Tu tienda no tiene acceso a juegos. (nivel actual: 2. Se requiere nivel 3)'),
  ).toBeVisible()
})

test('the return from Google leaves no session in the address', async ({ page }) => {
  // The frame reads the user again, which replaces the record under test.
  await page.route('**/api/profile/*', () => undefined)
  const user = { id: PEOPLE.rosa.id, username: 'rosa', display_name: 'Rosa Ñáñez' }
  // base64url contains no + or /, so the record fits into a query as it is. The accented name
  // fails the last check if the bytes aren't decoded as UTF-8.
  const record = Buffer.from(JSON.stringify(user)).toString('base64url')
  // The question for a new password must not appear even for a moment.
  await page.addInitScript(() =>
    new MutationObserver(() => {
      // The observer starts before the document has a body, hence the optional access and the
      // watch on the whole document.
      const isAsked = document.body?.textContent.includes('Debes cambiar tu contraseña')
      if (isAsked) throw new Error('asks for a new password')
    }).observe(document, { childList: true, subtree: true }),
  )

  // Without google_user nobody is signed in: the Google values leave the address, and next stays.
  await page.goto('/login?google_callback=1&google_token=token-rosa&next=/games')
  await expect(page).toHaveURL('/login?next=%2Fgames')
  // %25 arrives as a single %, which can't be decoded to a user. The token beside it must not be
  // stored.
  await page.goto('/login?google_callback=1&google_token=token-rosa&google_user=%25')
  await expect(page.getByText('Error en el login con Google')).toBeVisible()
  await expect(page).toHaveURL('/login')
  expect(await stored(page)).toEqual(NOTHING)

  await page.goto(
    `/login?google_callback=1&google_token=token-rosa&google_user=${record}&next=/games`,
  )
  await expect(page).toHaveURL('/games')
  await expect(page.getByText('Entraste como @rosa')).toBeVisible()
  expect((await stored(page)).user).toMatchObject(user)
})

test("a link can't lead a signed-in user into another account", async ({ page }) => {
  await signInAs(page, 'maria')
  const record = Buffer.from(JSON.stringify({ id: PEOPLE.rosa.id })).toString('base64url')
  // Neither Rosa's token nor next is followed: Maria keeps her own token and lands in the lobby.
  await page.goto(
    `/login?google_callback=1&google_token=token-rosa&google_user=${record}&next=/profile?open=buy`,
  )
  await expect(page.getByText('Ese enlace abre otra cuenta')).toBeVisible()
  await expect(page).toHaveURL('/lobby')
  expect((await stored(page)).token).toBe('token-maria')
})
