/*
 * Builds the local site, serves it from a backend in this process and visits one path four times:
 * two themes at two widths. Each visit has a fresh page, which gets its theme and session before
 * it opens the path. Errors of the page are printed among the file names and don't stop the run.
 */
import type { AddressInfo } from 'node:net'
import { chromium } from '@playwright/test'
import { families } from '../backend/families.ts'
import { Backend } from '../backend/server/backend.ts'
import type { PersonName } from '../backend/server/people.ts'
import { serveSite } from '../backend/server/siteFiles.ts'
import { findLightChromium } from './chromium.ts'
import { buildLocalSite } from './localBuild.ts'
import { storedSession } from './storedSession.ts'

/**
 * Takes pictures of a path on a phone and a desktop, in both themes: `npm run look --
 * /profile?open=send maria`. They are saved in `.look`.
 */
const [path = '/', person] = process.argv.slice(2)

const backend = new Backend(families)
serveSite(backend.app, await buildLocalSite())
/**
 * Port 0 lets the system choose a free one, so the real number is read from the server afterwards.
 */
const server = await backend.listen(0)
const origin = `http://localhost:${(server.address() as AddressInfo).port}`
const browser = await chromium.launch({ executablePath: findLightChromium() })

for (const theme of ['blue-cristal', 'white-sky']) {
  for (const width of [390, 1280]) {
    const page = await browser.newPage({
      viewport: { width, height: 844 },
      locale: 'es-VE',
      timezoneId: 'America/Caracas',
      reducedMotion: 'reduce',
    })
    // Both listeners are added before `goto`, or errors during loading would be missed.
    page.on('console', (message) => {
      if (message.type() === 'error') console.log('console:', message.text())
    })
    page.on('pageerror', (error) => console.log('thrown:', error.message))
    // The function runs in the browser, before the page's own scripts, and can't see variables of
    // this module: the values must be passed as its argument.
    await page.addInitScript(
      (stored) => {
        for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value)
      },
      { app_theme: theme, ...storedSession(person as PersonName | undefined) },
    )
    await page.goto(origin + path)
    // Waits for code and data that load late, but not forever.
    await page.waitForLoadState('networkidle', { timeout: 20_000 }).catch(() => undefined)
    await page.waitForTimeout(800)
    // Each run of other characters becomes one dash: `/profile?open=send` gives
    // `-profile-open-send`. The person is not part of the name, so a run for somebody else
    // replaces the pictures.
    const file = `.look/${path.replace(/\W+/g, '-')}-${theme}-${width}.png`
    await page.screenshot({ path: file })
    console.log(file)
  }
}
// An open browser or server would keep the process alive, and the folder of the build is removed
// only when the process exits.
await browser.close()
await backend.close()
