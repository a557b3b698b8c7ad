/*
 * Serves a local build from a backend in this process and photographs the entries of `SCREENS` one
 * after another. Each entry gets its own page with a stored session, is loaded and arranged, and
 * is captured after a pause. The visits share one backend. An error in any step ends the run, but
 * the pictures written before it remain.
 */
import { writeFile } from 'node:fs/promises'
import type { AddressInfo } from 'node:net'
import { chromium, type Page } from '@playwright/test'
import { families } from '../backend/families.ts'
import { Backend } from '../backend/server/backend.ts'
import type { PersonName } from '../backend/server/people.ts'
import { serveSite } from '../backend/server/siteFiles.ts'
import { findLightChromium } from './chromium.ts'
import { buildLocalSite } from './localBuild.ts'
import { storedSession } from './storedSession.ts'

/** Takes the pictures of screens for the landing page's tour and the README: `npm run pictures`. */

interface Screen {
  path: string
  as: PersonName
  size?: { width: number; height: number }
  /**
   * Brings the loaded page into the state to show. The promise must last until that is done, since
   * the pause before the picture starts when it resolves.
   */
  arrange?: (page: Page) => Promise<unknown>
}

const TOUR = 'public/pictures'
/**
 * The keys are the paths of the pictures without `.webp`, relative to the folder where the command
 * runs.
 */
const SCREENS: Record<string, Screen> = {
  'docs/phone': { path: '/market', as: 'maria', size: { width: 390, height: 800 } },
  'docs/till': {
    path: '/store/la-espiga/pos',
    as: 'sofia',
    size: { width: 1280, height: 800 },
    // The colon keeps `Mesa 20:` from matching, and the open end allows whatever text follows.
    arrange: (page) => page.getByRole('button', { name: /^Mesa 2:/ }).click(),
  },
  [`${TOUR}/tiendas`]: {
    path: '/store/la-espiga',
    as: 'maria',
    arrange: (page) => page.evaluate(() => scrollTo(0, 280)),
  },
  [`${TOUR}/logistica`]: {
    path: '/transport',
    as: 'carlos',
    async arrange(page) {
      // Without `exact` this would also match "Tiendas (delivery)", and Playwright refuses to
      // click when several elements match.
      await page.getByText('Tiendas', { exact: true }).click()
      // Leaves the title 76 pixels below the top of the window: a title at 500 scrolls the page by
      // 424.
      await page
        .getByText('Tiendas (delivery)')
        .evaluate((title) => scrollBy(0, title.getBoundingClientRect().top - 76))
    },
  },
  [`${TOUR}/bexo`]: {
    path: '/lobby',
    as: 'maria',
    async arrange(page) {
      await page.getByRole('button', { name: 'Chat', exact: true }).click()
      await page.getByRole('button', { name: 'Chat con Bexo (IA)' }).click()
      await page.getByPlaceholder('Pregúntale a Bexo...').fill('¿Cuántos fuegos tengo?')
      await page.keyboard.press('Enter')
      // Gives the answer time to appear, in addition to the pause that follows each `arrange`.
      await page.waitForTimeout(2000)
    },
  },
  [`${TOUR}/juegos`]: { path: '/games', as: 'maria' },
  [`${TOUR}/referidos`]: { path: '/ruvo', as: 'rosa' },
}
const TOUR_SIZE = { width: 390, height: 560 }
const CARACAS = { latitude: 10.4961, longitude: -66.8531 }

const backend = new Backend(families)
serveSite(backend.app, await buildLocalSite())
const { port } = (await backend.listen(0)).address() as AddressInfo
const browser = await chromium.launch({ executablePath: findLightChromium() })

for (const [file, { path, as, size = TOUR_SIZE, arrange }] of Object.entries(SCREENS)) {
  // The position needs the permission too: without it the page's request for a location would be
  // refused.
  const page = await browser.newPage({
    viewport: size,
    locale: 'es-VE',
    reducedMotion: 'reduce',
    permissions: ['geolocation'],
    geolocation: CARACAS,
  })
  // Runs before the page's own scripts, so they find the session at their first read.
  await page.addInitScript((stored) => Object.assign(localStorage, stored), storedSession(as))
  await page.goto(`http://localhost:${port}${path}`, { waitUntil: 'networkidle' })
  await arrange?.(page)
  // Waits until the toasts have gone.
  await page.waitForTimeout(5000)
  const devtools = await page.context().newCDPSession(page)
  // The clip counts from the top of the document, so `y` must be the scroll position, or a
  // scrolled page would show the wrong part. The scale enlarges the picture: 390 by 560 becomes
  // 546 by 784.
  const { data } = await devtools.send('Page.captureScreenshot', {
    format: 'webp',
    quality: 80,
    clip: { x: 0, y: await page.evaluate(() => scrollY), ...size, scale: 1.4 },
  })
  // The browser sends the picture as base64 text, which this encoding turns back into bytes.
  await writeFile(`${file}.webp`, data, 'base64')
  await page.close()
}
await browser.close()
await backend.close()
