/*
 * Checks that the application recovers when something around it breaks: the file with a screen's
 * code, the network, or data stored in the browser. The faults are made in the browser, through
 * intercepted requests, the offline switch and a script that runs before the page. Each test then
 * follows what the user is offered and whether the screen returns. Tests that provoke uncaught
 * errors empty `pageErrors` at the end.
 */
import { PEOPLE } from '../backend/server/people.ts'
import { button, expect, signInAs, test } from './app.ts'

/**
 * The star stands for the part of the file name that changes with a build.
 */
const LOBBY_CODE = '**/assets/MainLobby-*.js'

test('a screen whose code is gone after a release comes back with one reload', async ({ page }) => {
  let refusals = 0
  await page.route(LOBBY_CODE, (route) => {
    // Counts each request, also the one let through. A final count of 2 therefore means one
    // refusal and one successful load after a single reload.
    refusals += 1
    return refusals === 1 ? route.fulfill({ status: 404 }) : route.continue()
  })
  await signInAs(page, 'maria')
  await page.goto('/games')
  // This tab has reloaded for an earlier release already.
  await page.evaluate(() => {
    sessionStorage.setItem('chunk_reload_done', '1')
    // The recorded release is not the one running, so that earlier reload must not use up the one
    // allowed now.
    sessionStorage.setItem('chunk_reload_release', '/assets/index-earlier.js')
  })
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await expect(page.getByRole('heading', { name: 'Lobby', exact: true })).toBeVisible()
  expect(refusals).toBe(2)
})

test('a screen whose code stays missing offers to reload', async ({ page, pageErrors }) => {
  await page.route(LOBBY_CODE, (route) => route.fulfill({ status: 404 }))
  await signInAs(page, 'maria')
  await page.goto('/lobby')
  await expect(page.getByRole('heading', { name: '❌ Error en la Aplicación' })).toBeVisible()
  // A draft can't be the cause, so there is no offer to go on without them.
  await expect(page.getByText('Lugar:')).toBeHidden()
  // Only this screen is broken: the navigation still works.
  await page.getByRole('link', { name: 'Juegos' }).click()
  await expect(page.getByText('Error en la Aplicación')).toBeHidden()
  await page.goBack()
  // Going back requests the code once more. That has to fail before the code is available again.
  const again = page.getByRole('button', { name: 'Recargar Página' })
  await expect(again).toBeVisible()
  await page.unroute(LOBBY_CODE)
  await again.click()
  await expect(page.getByRole('heading', { name: 'Lobby', exact: true })).toBeVisible()
  // Emptied in place, because the fixture holds the same array.
  pageErrors.length = 0
})

test('without a network the application waits, and goes on when it is back', async ({
  page,
  context,
}) => {
  await signInAs(page, 'maria')
  await page.goto('/games')
  await expect(page.getByRole('heading').first()).toBeVisible()
  await context.setOffline(true)
  await page.getByRole('link', { name: 'Lobby', exact: true }).click()
  await expect(page.getByText('Sin conexión')).toBeVisible()
  // Nothing is clicked after this: the screen has to continue by itself.
  await context.setOffline(false)
  await expect(page.getByRole('main').getByRole('heading').first()).toBeVisible()
})

test('after a repeated crash one can go on without drafts, which return if that does not help', async ({
  page,
  pageErrors,
}) => {
  const { id } = PEOPLE.maria
  // `cart` goes to the local storage and `typed` to the session storage. These two are what going
  // on "without" puts aside.
  const cart = { [`tq_global_store_cart_v1:${id}`]: '[]' }
  const typed = { [`tq_draft_v1:${id}:work:gift-link`]: '{"typed":{"amount":"5"}}' }
  // These entries must stay throughout. Some share the prefix `tq_draft_v1:` with the typed draft,
  // so the prefix alone can't decide what is put aside.
  const owed = {
    [`tq_draft_v1:${id}:kept:unanswered:7`]: '{"total":12}',
    [`tq_draft_v1:${id}:kept:game-results:tower`]: '[]',
    'tq_draft_v1:shop:tables:7': '{}',
    pos_drafts_espiga: '[]',
  }
  await signInAs(page, 'maria')
  // Formatting an amount fails while there is a cart, or the key `otherwise-broken`.
  await page.addInitScript((carts) => {
    const figures = Intl.NumberFormat.prototype
    // `format` is a getter on the prototype. The original has to be called with the formatter as
    // `this` to return its working function.
    const real = Object.getOwnPropertyDescriptor(figures, 'format')!
    Object.defineProperty(figures, 'format', {
      get() {
        if (['otherwise-broken', ...carts].some((key) => localStorage.getItem(key)))
          throw new TypeError('No amount')
        return real.get!.call(this)
      },
    })
  }, Object.keys(cart))
  // Merges both storages into one object, so a check need not know which of them holds a key.
  const stored = () =>
    page.evaluate(() => Object.fromEntries([localStorage, sessionStorage].flatMap(Object.entries)))
  const heading = (name: string) => page.getByRole('heading', { name, exact: true })
  const goOnWithout = button(page, 'Seguir sin carrito ni borradores')

  // The lobby is opened once while it still works. The entries are added afterwards, so the first
  // crash comes with the reload.
  await page.goto('/lobby')
  await expect(heading('Lobby')).toBeVisible()
  await page.evaluate(
    ([local, session]) => {
      Object.assign(localStorage, local)
      Object.assign(sessionStorage, session)
    },
    [{ ...cart, ...owed }, typed],
  )
  await page.reload()
  await expect(heading('❌ Error en la Aplicación')).toBeVisible()
  // The offer depends on an earlier crash being on record, so the test waits for the entry before
  // it reloads.
  await expect.poll(stored).toHaveProperty('tq_crashed_at')
  await expect(goOnWithout).toBeHidden()
  await button(page, 'Recargar Página').click()
  await expect(goOnWithout).toBeVisible()
  await goOnWithout.click()
  await expect(heading('Lobby')).toBeVisible()
  expect(await stored()).toMatchObject(owed)
  for (const key of Object.keys({ ...cart, ...typed })) {
    // The key is wrapped in an array to be taken literally, not as a path.
    expect(await stored()).not.toHaveProperty([key])
  }

  // Now the amounts fail without a cart too. Dropping the data has not helped, so it must come
  // back and not be offered for removal again.
  await page.evaluate(() => localStorage.setItem('otherwise-broken', 'yes'))
  await page.reload()
  await expect(heading('❌ Error en la Aplicación')).toBeVisible()
  await expect.poll(stored).toMatchObject({ ...cart, ...typed, ...owed })
  await expect(goOnWithout).toBeHidden()
  pageErrors.length = 0
})
