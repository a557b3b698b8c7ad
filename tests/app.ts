import type { AddressInfo } from 'node:net'
import { test as base, type Browser, type Locator, type Page } from '@playwright/test'
import { families } from '../backend/families.ts'
import { Backend } from '../backend/server/backend.ts'
import type { PersonName } from '../backend/server/people.ts'
import { serveSite } from '../backend/server/siteFiles.ts'
import { storedSession } from '../scripts/storedSession.ts'

export { expect } from '@playwright/test'

/** Stores a person's session in the browser, as after an earlier sign-in. */
export async function signInAs(page: Page, name: PersonName): Promise<void> {
  await page.addInitScript((stored) => {
    if (sessionStorage.getItem('signed-in-once')) return
    sessionStorage.setItem('signed-in-once', '1')
    for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value)
  }, storedSession(name))
}

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true })

/** The line above the navigation with urgent messages. */
export const newsLine = (page: Page) => page.getByRole('region', { name: 'Noticia' })

/** Opens a browser for a second person. */
export async function another(browser: Browser, baseURL: string | undefined, name: PersonName) {
  const page = await (await browser.newContext({ baseURL })).newPage()
  await signInAs(page, name)
  return page
}

/**
 * Lets the page's clock run until something shows or holds, so that polls, retries and pauses come
 * early. Needs `page.clock.install()` before the page opens. It goes in small steps, as the network
 * takes real time.
 */
export const passTimeUntil = (page: Page, awaited: Locator | (() => boolean)) =>
  base.expect
    .poll(
      async () => {
        await page.clock.runFor(1000)
        return typeof awaited === 'function' ? awaited() : awaited.isVisible()
      },
      { intervals: [50], timeout: 60_000 },
    )
    .toBe(true)

/**
 * Makes the page count as hidden, as with the phone in a pocket or another application open. The
 * page gets no event of it.
 */
export const putAway = (page: Page, isAway = true) =>
  page.evaluate(
    (value) => Object.defineProperty(document, 'hidden', { value, configurable: true }),
    isAway,
  )

/** Tells the page that it shows again, as when the phone is unlocked. */
export const comeBackTo = (page: Page) =>
  page.evaluate(() => document.dispatchEvent(new Event('visibilitychange', { bubbles: true })))

interface Fixtures {
  /** The worker's own back end, reset for each test. */
  backend: Backend
  /** Errors that the page threw or its security headers reported. A test fails if any is left. */
  pageErrors: string[]
}

interface WorkerFixtures {
  site: { backend: Backend; origin: string }
}

export const test = base.extend<Fixtures, WorkerFixtures>({
  site: [
    // oxlint-disable-next-line no-empty-pattern -- Playwright reads the names from the pattern
    async ({}, provide) => {
      // The longer limit keeps a socket open although tests let the page's clock run ahead.
      const backend = new Backend(families, 41_000)
      backend.keepsCalls = true
      serveSite(backend.app, process.env.SITE_FOLDER)
      const server = await backend.listen(0)
      const { port } = server.address() as AddressInfo
      await provide({ backend, origin: `http://localhost:${port}` })
      await backend.close()
    },
    { scope: 'worker' },
  ],
  baseURL: ({ site }, provide) => provide(site.origin),
  backend: async ({ site }, provide) => {
    site.backend.reset()
    site.backend.tellsTime = false
    await provide(site.backend)
  },
  pageErrors: [
    // With `backend` here every test gets a new world, even if it does not use it itself.
    async ({ page, browser, backend: _backend }, provide) => {
      const errors: string[] = []
      page.on('pageerror', (error) => errors.push(String(error)))
      page.on('console', (message) => {
        const text = message.text()
        // Browsers also report inline handlers of foreign HTML, which are removed before it is
        // shown.
        if (text.includes('Content Security Policy') && !text.includes('inline event handler')) {
          errors.push(text)
        }
      })
      await provide(errors)
      // Otherwise a second person's browser connects again in the middle of a later test.
      for (const other of browser.contexts()) if (other !== page.context()) await other.close()
      base.expect(errors, 'errors thrown in the page').toEqual([])
    },
    { auto: true },
  ],
})
