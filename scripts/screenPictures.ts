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

/** Takes the screens that the landing's tour shows, from the seeded world: `npm run pictures`. */

interface Screen {
  path: string
  as: PersonName
  arrange?: (page: Page) => Promise<unknown>
}

const SCREENS: Record<string, Screen> = {
  tiendas: {
    path: '/store/la-espiga',
    as: 'maria',
    arrange: (page) => page.evaluate(() => scrollTo(0, 280)),
  },
  logistica: {
    path: '/transport',
    as: 'carlos',
    async arrange(page) {
      await page.getByText('Tiendas', { exact: true }).click()
      await page
        .getByText('Tiendas (delivery)')
        .evaluate((title) => scrollBy(0, title.getBoundingClientRect().top - 76))
    },
  },
  bexo: {
    path: '/lobby',
    as: 'maria',
    async arrange(page) {
      await page.getByRole('button', { name: 'Chat', exact: true }).click()
      await page.getByRole('button', { name: 'Chat con Bexo (IA)' }).click()
      await page.getByPlaceholder('Pregúntale a Bexo...').fill('¿Cuántos fuegos tengo?')
      await page.keyboard.press('Enter')
      await page.waitForTimeout(2000)
    },
  },
  juegos: { path: '/games', as: 'maria' },
  referidos: { path: '/ruvo', as: 'rosa' },
}
const PHONE = { width: 390, height: 560 }
const CARACAS = { latitude: 10.4961, longitude: -66.8531 }

const backend = new Backend(families)
serveSite(backend.app, await buildLocalSite())
const { port } = (await backend.listen(0)).address() as AddressInfo
const browser = await chromium.launch({ executablePath: findLightChromium() })

for (const [name, { path, as, arrange }] of Object.entries(SCREENS)) {
  const page = await browser.newPage({
    viewport: PHONE,
    locale: 'es-VE',
    reducedMotion: 'reduce',
    permissions: ['geolocation'],
    geolocation: CARACAS,
  })
  await page.addInitScript((stored) => Object.assign(localStorage, stored), storedSession(as))
  await page.goto(`http://localhost:${port}${path}`, { waitUntil: 'networkidle' })
  await arrange?.(page)
  // Until the toasts have gone.
  await page.waitForTimeout(5000)
  const devtools = await page.context().newCDPSession(page)
  const { data } = await devtools.send('Page.captureScreenshot', {
    format: 'webp',
    quality: 80,
    clip: { x: 0, y: await page.evaluate(() => scrollY), ...PHONE, scale: 1.4 },
  })
  await writeFile(`public/pictures/${name}.webp`, data, 'base64')
  await page.close()
}
await browser.close()
await backend.close()
