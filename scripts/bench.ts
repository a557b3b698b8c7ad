import type { AddressInfo } from 'node:net'
import { type Browser, chromium, type Locator, type Page } from '@playwright/test'
import { Backend } from '../backend/backend.ts'
import { PEOPLE, type PersonName } from '../backend/people.ts'
import { serveSite } from '../backend/siteFiles.ts'
import { findChromium } from './chromium.ts'

/**
 * Measures the built application as a cheap phone on mobile data meets it, each figure beside its
 * aim. The last column is how long the page takes to answer a tap.
 */
interface Route {
  path: string
  as?: PersonName
  scriptAim?: number
  /** The tap that people make most here. */
  tap: (page: Page) => Locator
}

const ROUTES: Route[] = [
  { path: '/', scriptAim: 150, tap: (page) => page.getByRole('link').first() },
  { path: '/login', scriptAim: 150, tap: (page) => page.getByRole('textbox').first() },
  {
    path: '/lobby',
    as: 'maria',
    scriptAim: 230,
    tap: (page) => page.getByRole('button', { name: 'Mi Bolso' }),
  },
  {
    path: '/profile?open=send',
    as: 'maria',
    tap: (page) => page.getByRole('dialog').getByRole('textbox').first(),
  },
]
const AIMS = { paint: 2500, blocked: 300, tap: 100 }
/** Mobile data in the street: 1.6 Mbit/s down, 150 ms there and back. */
const NETWORK = {
  offline: false,
  latency: 150,
  downloadThroughput: 200_000,
  uploadThroughput: 90_000,
}
const SLOWER_PROCESSOR = 4

interface Figures {
  scripts: number
  paint: number
  blocked: number
  tap: number
}

async function measure(browser: Browser, origin: string, route: Route): Promise<Figures> {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
  })
  const page = await context.newPage()
  const person = route.as
  await page.addInitScript(
    (stored) => {
      for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value)
      const figures = { paint: 0, blocked: 0, tap: 0 }
      Object.assign(window, { figures })
      new PerformanceObserver((list) => {
        figures.paint = list.getEntries().at(-1)!.startTime
      }).observe({ type: 'largest-contentful-paint', buffered: true })
      new PerformanceObserver((list) => {
        for (const { duration } of list.getEntries()) figures.blocked += Math.max(0, duration - 50)
      }).observe({ type: 'longtask', buffered: true })
      new PerformanceObserver((list) => {
        for (const entry of list.getEntries()) figures.tap = Math.max(figures.tap, entry.duration)
      }).observe({
        type: 'event',
        buffered: true,
        durationThreshold: 16,
      } as PerformanceObserverInit)
    },
    {
      push_permission_modal_shown: 'true',
      ...(person && {
        token: `token-${person}`,
        user: JSON.stringify({ id: PEOPLE[person].id, username: person }),
      }),
    },
  )
  const devtools = await context.newCDPSession(page)
  await devtools.send('Network.enable')
  await devtools.send('Network.emulateNetworkConditions', NETWORK)
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER_PROCESSOR })

  const scripts = new Set<string>()
  let bytes = 0
  devtools.on('Network.responseReceived', ({ requestId, response }) => {
    if (response.mimeType.includes('javascript')) scripts.add(requestId)
  })
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (scripts.has(requestId)) bytes += encodedDataLength
  })

  await page.goto(origin + route.path, { waitUntil: 'networkidle' })
  const weight = bytes / 1000
  const target = route.tap(page)
  await target.waitFor()
  await target.tap()
  await page.waitForTimeout(800)
  const { paint, blocked, tap } = await page.evaluate(
    () => (window as unknown as { figures: Omit<Figures, 'scripts'> }).figures,
  )
  await context.close()
  return { scripts: weight, paint, blocked, tap }
}

const beside = (value: number, aim: number | undefined, unit: string) =>
  `${Math.round(value)} ${unit}${aim ? ` / ${aim}${value > aim ? ' ✗' : ' ✓'}` : ''}`

const backend = new Backend()
serveSite(backend.app)
const server = await backend.listen(0)
const origin = `http://localhost:${(server.address() as AddressInfo).port}`
const browser = await chromium.launch({ executablePath: findChromium() })
const rows: Record<string, Record<string, string>> = {}
for (const route of ROUTES) {
  const { scripts, paint, blocked, tap } = await measure(browser, origin, route)
  rows[route.path] = {
    'scripts / aim': beside(scripts, route.scriptAim, 'kB'),
    'largest paint / aim': beside(paint, AIMS.paint, 'ms'),
    'blocked / aim': beside(blocked, AIMS.blocked, 'ms'),
    'tap / aim': beside(tap, AIMS.tap, 'ms'),
  }
}
console.table(rows)
await browser.close()
await backend.close()
