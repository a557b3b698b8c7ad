/*
 * Breaks the connection in various ways and checks that the page recovers without a reload. The
 * handlers read a flag at each request, so a test can end the trouble midway and the next attempt
 * gets through. The browser's clock is faked before the page opens, and the tests move it to bring
 * on retries and polls without real waiting.
 */
import type { Page } from '@playwright/test'
import { PEOPLE } from '../backend/server/people.ts'
import { deliver } from '../backend/shell/inbox.ts'
import { rideIn } from '../backend/transport/state.ts'
import { expect, passTimeUntil, signInAs, test } from './app.ts'

/**
 * The browser's own property cannot be assigned, so one on the document hides it. It has to be
 * configurable, or the second call would throw. The event is sent by hand because the page is
 * never really hidden.
 */
const setVisibility = (page: Page, state: DocumentVisibilityState) =>
  page.evaluate((value) => {
    Object.defineProperty(document, 'visibilityState', { value, configurable: true })
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
  }, state)

/** Cuts the live connection while `isCut` is set, and counts the refused attempts. */
async function liveLine(page: Page) {
  const line = { isCut: false, refusals: 0 }
  // Refuses the plain HTTP requests of Socket.IO, which leaves the WebSocket as the only way in.
  // Otherwise the page could stay connected by polling while the line is cut.
  await page.route('**/socket.io/**', (route) => route.abort())
  await page.routeWebSocket(/socket\.io/, (socket) => {
    // The flag is read only when a socket opens, so a connection that already exists survives it.
    if (!line.isCut) return void socket.connectToServer()
    line.refusals += 1
    return socket.close()
  })
  return line
}

for (const wakesBy of ['time', 'coming back'] as const) {
  test(`a live connection that has given up is restored by ${wakesBy}, and missed messages are counted`, async ({
    page,
    backend,
  }) => {
    await page.clock.install()
    const line = await liveLine(page)
    await signInAs(page, 'luis')
    await page.goto('/games')
    await expect.poll(() => backend.onlineNow()).toBe(1)

    // Has to come before the drop, or the first new attempt would succeed.
    line.isCut = true
    backend.dropConnections(PEOPLE.luis.id)
    await passTimeUntil(page, () => line.refusals === 5)
    await expect(page.getByText('Reconectando…')).toBeVisible()
    deliver(backend, PEOPLE.luis.id, { title: 'Nuevo aviso', content: 'Mira esto' })

    line.isCut = false
    if (wakesBy === 'time') {
      await passTimeUntil(page, () => backend.onlineNow() === 1)
    } else {
      await setVisibility(page, 'hidden')
      // A minute passes with the line working again, yet a hidden page stays offline. Only the
      // return to it may reconnect.
      await page.clock.runFor(60_000)
      expect(backend.onlineNow()).toBe(0)
      await setVisibility(page, 'visible')
    }
    await expect(page.getByRole('button', { name: 'Mensajes (1)' })).toBeVisible()
    await expect(page.getByText('Reconectando…')).toBeHidden()
  })
}

test('parts of a page that a bad connection has lost load later, without a reload', async ({
  page,
  backend,
}) => {
  await page.clock.install()
  let isBad = true
  // Both kinds of file are matched by the start of their name, as the rest of it may change with
  // each build.
  await page.route(/assets\/(esm|UnifiedChat)-/, (route) =>
    isBad ? route.abort() : route.continue(),
  )
  let refusals = 0
  await page.route('**/transport/requests?*', (route) => {
    if (!isBad) return route.continue()
    refusals += 1
    return route.abort()
  })
  // Gives an existing ride to the user who signs in, so that the page has a reason to show its
  // button.
  rideIn(backend.world, 'ride-patricia').requester_user_id = PEOPLE.luis.id
  await signInAs(page, 'luis')
  await page.goto('/store/la-espiga/dashboard')
  await passTimeUntil(page, () => refusals >= 6)
  expect(backend.onlineNow()).toBe(0)
  isBad = false
  await passTimeUntil(page, () => backend.onlineNow() === 1)
  await passTimeUntil(page, page.getByTitle('Chat', { exact: true }))
  // The button of the user's ride has to load too, as it brings the driver's messages.
  await passTimeUntil(page, page.getByRole('button', { name: 'Solicitud de transporte activa' }))
})

test('back on the page, overdue polls run at once, and no others', async ({ page, backend }) => {
  await page.clock.install()
  await signInAs(page, 'maria')
  await page.goto('/lobby')
  const every30s = () => backend.calls('GET /api/games/active').length
  const every60s = () => backend.calls('GET /api/gran-tarvo-offers/lobby').length
  await expect.poll(() => [every30s(), every60s()]).toEqual([1, 1])
  await page.waitForLoadState('networkidle')

  await setVisibility(page, 'hidden')
  // After 31 seconds the 30-second poll is overdue and the 60-second one is not. Neither may run
  // while the page is hidden.
  await page.clock.runFor(31_000)
  expect(every30s()).toBe(1)
  await setVisibility(page, 'visible')
  await expect.poll(every30s).toBe(2)
  expect(every60s()).toBe(1)
})
