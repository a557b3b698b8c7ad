/*
 * Builds the site, serves it from a back end in this same process, and drives Chromium through it
 * with a slowed network and processor. The routes are measured one after another, so that they
 * don't compete for the machine, and their table is printed before the visit to the big store
 * begins. Figures travel by two ways: a script injected into the page keeps timings in
 * `window.figures`, while the weight of the scripts is counted outside through devtools events.
 * The statements at the end run in order as the module loads: the store has to be in the world
 * before the pages ask for it.
 */
import type { AddressInfo } from 'node:net'
import { type Browser, type CDPSession, chromium, type Locator, type Page } from '@playwright/test'
import { Backend } from '../backend/backend.ts'
import { PEOPLE, type PersonName } from '../backend/people.ts'
import { serveSite } from '../backend/siteFiles.ts'
import { bigStore } from './bigStore.ts'
import { findChromium } from './chromium.ts'
import { buildLocalSite } from './localBuild.ts'

/**
 * Measures the built application as a cheap phone on mobile data meets it, each figure beside its
 * aim: the first visit, the answer to a tap, and how soon the next visit shows its screen.
 */
interface Route {
  path: string
  /**
   * Whose token and user are put in `localStorage` before the visit; without it the page opens
   * with neither.
   */
  as?: PersonName
  /**
   * In kB of 1000 bytes. Without it the weight is printed with no aim or mark.
   */
  scriptAim?: number
  /** The tap that people make most here. */
  tap: (page: Page) => Locator
}

/**
 * The path is also the key of the printed row, so two entries with the same path would overwrite
 * each other.
 */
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
  {
    path: '/store/mil-cosas',
    as: 'maria',
    tap: (page) => page.getByRole('button', { name: /^Agregar/ }).first(),
  },
]
/**
 * In ms. A frame of 34 allows about two refreshes of a 60 Hz screen, 2 × 16.7.
 */
const AIMS = { paint: 2500, blocked: 300, tap: 100, again: 1000, frame: 34 }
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
  /** From the start of the visit until the screen's first heading is painted. */
  heading: number
}

/** A cheap phone that keeps the figures of what it shows. */
async function takePhone(browser: Browser, person: PersonName | undefined) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
  })
  const page = await context.newPage()
  // Has to be installed before the first `goto`. It runs again on a reload, which starts the
  // figures from zero for the next visit.
  await page.addInitScript(
    (stored) => {
      for (const [key, value] of Object.entries(stored)) localStorage.setItem(key, value)
      const figures = { paint: 0, blocked: 0, tap: 0, heading: 0 }
      Object.assign(window, { figures })
      new MutationObserver((_, observer) => {
        if (!document.querySelector('h1, h2')) return
        observer.disconnect()
        // The frame callback comes before painting; the timeout queued from it runs after, so the
        // time includes the paint.
        requestAnimationFrame(() => setTimeout(() => (figures.heading = performance.now())))
      }).observe(document, { childList: true, subtree: true })
      new PerformanceObserver((list) => {
        // The browser reports a new entry when a larger element is painted, so the last one is the
        // largest so far.
        figures.paint = list.getEntries().at(-1)!.startTime
      }).observe({ type: 'largest-contentful-paint', buffered: true })
      new PerformanceObserver((list) => {
        // Only the part of a task beyond 50 ms counts: one of 130 ms adds 80.
        for (const { duration } of list.getEntries()) figures.blocked += Math.max(0, duration - 50)
      }).observe({ type: 'longtask', buffered: true })
      // Without a lower threshold the browser leaves out events shorter than 104 ms, which would
      // hide answers near the aim of 100.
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
  return { page, devtools }
}

const readFigures = (page: Page) =>
  page.evaluate(() => (window as unknown as { figures: Omit<Figures, 'scripts'> }).figures)

async function measure(browser: Browser, origin: string, route: Route) {
  const { page, devtools } = await takePhone(browser, route.as)
  const scripts = new Set<string>()
  let bytes = 0
  // The type of a response and its final size come in separate events, joined by the request's id.
  // The size is what crossed the network, so compression lowers it.
  devtools.on('Network.responseReceived', ({ requestId, response }) => {
    if (response.mimeType.includes('javascript')) scripts.add(requestId)
  })
  devtools.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (scripts.has(requestId)) bytes += encodedDataLength
  })

  await page.goto(origin + route.path, { waitUntil: 'networkidle' })
  // Taken before the tap, so scripts that the tap loads are not counted.
  const weight = bytes / 1000
  const target = route.tap(page)
  await target.waitFor()
  await target.tap()
  await page.waitForTimeout(800)
  // Read before the reload, which replaces the window and its figures.
  const figures = await readFigures(page)
  // The same context keeps its cache and storage, which makes this a returning visit.
  await page.reload({ waitUntil: 'networkidle' })
  const { heading: again } = await readFigures(page)
  await page.context().close()
  return { scripts: weight, ...figures, again }
}

/** The pause between two frames that all but the slowest twentieth stay below, in a long fling. */
async function flingThrough(page: Page, devtools: CDPSession): Promise<number> {
  // Not awaited yet: the page has to record frames while the gesture runs. Both last about 3 s, as
  // 9000 pixels at 3000 a second.
  const pauses = page.evaluate(async () => {
    const frames: number[] = []
    const end = performance.now() + 3000
    while (performance.now() < end) frames.push(await new Promise(requestAnimationFrame))
    // Pairs each frame with the one before it: times 0, 16, 50 give pauses 16, 34.
    return frames.slice(1).map((frame, index) => frame - frames[index]!)
  })
  await devtools.send('Input.synthesizeScrollGesture', {
    x: 150,
    y: 600,
    yDistance: -9000,
    speed: 3000,
    gestureSourceType: 'touch',
  })
  const sorted = (await pauses).toSorted((a, b) => a - b)
  // With 180 pauses this takes index 171, which leaves the 8 longest above it.
  return sorted[Math.floor(sorted.length * 0.95)]!
}

/** What a buyer's hand meets in a store of thousands of products. */
async function browseBigStore(browser: Browser, origin: string) {
  const { page, devtools } = await takePhone(browser, 'maria')
  await page.goto(`${origin}/store/mil-cosas`)
  await page.getByRole('listitem').first().waitFor()
  await page.waitForTimeout(2000)
  const answerTo = async (act: () => Promise<void>) => {
    // Changes the existing object, because the page's observer holds on to that one; a new object
    // would never receive its updates.
    await page.evaluate(() => Object.assign((window as any).figures, { tap: 0 }))
    await act()
    await page.waitForTimeout(800)
    return (await readFigures(page)).tap
  }
  const scroll = await flingThrough(page, devtools)
  const category = await answerTo(() => page.getByText('Pasillo 2', { exact: true }).tap())
  // Focuses the field outside `answerTo`, so that the figure is meant for typing alone: the
  // slowest event among four letters.
  await page.getByLabel('Buscar en esta tienda').tap()
  const search = await answerTo(() => page.keyboard.type('cafe', { delay: 300 }))
  await page.context().close()
  return { scroll, category, search }
}

/**
 * Compares the unrounded value, so 100.4 against an aim of 100 prints "100 ms / 100 ✗".
 */
const beside = (value: number, aim: number | undefined, unit: string) =>
  `${Math.round(value)} ${unit}${aim ? ` / ${aim}${value > aim ? ' ✗' : ' ✓'}` : ''}`

const backend = new Backend()
serveSite(backend.app, await buildLocalSite({ isCompressed: true }))
backend.world.stores.push(bigStore(backend.world.stores[0]!))
const server = await backend.listen(0)
/**
 * Port 0 lets the system choose a free port, so the real one is read from the server.
 */
const origin = `http://localhost:${(server.address() as AddressInfo).port}`
const browser = await chromium.launch({ executablePath: findChromium() })
const rows: Record<string, Record<string, string>> = {}
for (const route of ROUTES) {
  const { scripts, paint, blocked, tap, again } = await measure(browser, origin, route)
  rows[route.path] = {
    'scripts / aim': beside(scripts, route.scriptAim, 'kB'),
    'largest paint / aim': beside(paint, AIMS.paint, 'ms'),
    'blocked / aim': beside(blocked, AIMS.blocked, 'ms'),
    'tap / aim': beside(tap, AIMS.tap, 'ms'),
    'next visit / aim': beside(again, AIMS.again, 'ms'),
  }
}
console.table(rows)
const { scroll, category, search } = await browseBigStore(browser, origin)
console.table({
  'A store of 2.000 products': {
    'scrolling: a frame / aim': beside(scroll, AIMS.frame, 'ms'),
    'another category / aim': beside(category, AIMS.tap, 'ms'),
    'a letter of a search / aim': beside(search, AIMS.tap, 'ms'),
  },
})
await browser.close()
await backend.close()
