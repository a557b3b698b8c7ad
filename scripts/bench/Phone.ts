import type { BrowserContext, CDPSession, Page } from '@playwright/test'

/** Mobile data in the street: 1.6 Mbit/s down, 150 ms for the way there and back. */
const NETWORK = {
  offline: false,
  latency: 150,
  downloadThroughput: 200_000,
  uploadThroughput: 90_000,
}
const SLOWER_PROCESSOR = 4

/** An office's connection, for a computer as fast as this one. */
const OFFICE_NETWORK = {
  offline: false,
  latency: 40,
  downloadThroughput: 1_250_000,
  uploadThroughput: 1_250_000,
}

/** All in ms; `paint` and `content` count from the start of the visit. */
interface Timings {
  paint: number
  content: number
  /** Counts from when the content shows: before that there is nothing to tap. */
  blocked: number
  slowestAnswer: number
}

declare global {
  interface Window {
    timings: Timings
  }
}

/** Runs in the page, before its own scripts. */
function keepTimings(content: string): void {
  const timings = (window.timings = { paint: 0, content: 0, blocked: 0, slowestAnswer: 0 })
  new MutationObserver((_, observer) => {
    if (!document.querySelector(content)) return
    observer.disconnect()
    const painted = () => {
      timings.content = performance.now()
      console.debug('content painted')
    }
    requestAnimationFrame(() => setTimeout(painted))
  }).observe(document, { childList: true, subtree: true })
  new PerformanceObserver((list) => {
    for (const { entryType, startTime, duration } of list.getEntries()) {
      if (entryType !== 'longtask') timings.paint = startTime
      else if (timings.content && startTime >= timings.content) timings.blocked += duration - 50
    }
  }).observe({ entryTypes: ['largest-contentful-paint', 'longtask'] })
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) {
      timings.slowestAnswer = Math.max(timings.slowestAnswer, duration)
    }
  }).observe({ type: 'event', durationThreshold: 16 } as PerformanceObserverInit)
}

/** Runs in the page: a time from outside would include the test tool's search for the control. */
const watchFor = (content: string) => ({
  time: new Promise<number>((resolve) => {
    let start = 0
    for (const type of ['click', 'change']) {
      addEventListener(type, ({ timeStamp }) => (start ||= timeStamp), true)
    }
    new MutationObserver((_, observer) => {
      if (!document.querySelector(content)) return
      observer.disconnect()
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now() - start)))
    }).observe(document, { childList: true, subtree: true })
  }),
})

/** Runs in the page. */
async function pausesFor(ms: number): Promise<number[]> {
  const frames: number[] = []
  const end = performance.now() + ms
  while (performance.now() < end) frames.push(await new Promise(requestAnimationFrame))
  return frames.slice(1).map((frame, index) => frame - frames[index]!)
}

/** The pause that 95 of 100 pauses stay below. */
const slowest = (pauses: number[]) =>
  pauses.toSorted((a, b) => a - b)[Math.floor(pauses.length * 0.95)]!

/** Runs in the page: draws a game's frames in quick succession, which moves its clock ahead. */
async function playOn(ms: number): Promise<void> {
  const ask = window.requestAnimationFrame.bind(window)
  const waiting: FrameRequestCallback[] = []
  window.requestAnimationFrame = (callback) => waiting.push(callback)
  // The frame that was requested before comes by itself.
  let time = await new Promise(ask)
  const end = time + ms
  for (let count = 1; time < end; count++) {
    time += 16
    for (const callback of waiting.splice(0)) callback(time)
    if (count % 60 === 0) await new Promise((resolve) => setTimeout(resolve))
  }
  const ahead = time - performance.now()
  window.requestAnimationFrame = (callback) => ask((now) => callback(now + ahead))
  for (const callback of waiting) window.requestAnimationFrame(callback)
}

/**
 * A cheap phone on mobile data, or a desktop. Its cache is empty at first, and is kept between
 * visits.
 */
export class Phone {
  page!: Page
  private devtools!: CDPSession

  constructor(
    private readonly context: BrowserContext,
    private readonly isDesktop = false,
  ) {}

  /** Opens a path in a new page and waits until it rests. `content` selects what users come for. */
  async visit(path: string, content: string) {
    await this.page?.close()
    const page = (this.page = await this.context.newPage())
    await page.addInitScript(keepTimings, content)
    this.devtools = await this.context.newCDPSession(page)
    // Without buffers for a copy of each answer: copying megabytes takes longer than reading them.
    await this.devtools.send('Network.enable', { maxTotalBufferSize: 0, maxResourceBufferSize: 0 })
    const network = this.isDesktop ? OFFICE_NETWORK : NETWORK
    await this.devtools.send('Network.emulateNetworkConditions', network)
    if (!this.isDesktop) {
      await this.devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER_PROCESSOR })
    }

    // The page reports by the console: a question to it would load Playwright's own script.
    await Promise.all([
      page.waitForEvent('console', (message) => message.text() === 'content painted'),
      page.goto(path),
    ])
    await page.waitForLoadState('networkidle')
    await page.waitForTimeout(1000)
    const seen = await page.evaluate(() => ({
      ...window.timings,
      requests: (performance.getEntriesByType('resource') as PerformanceResourceTiming[]).map(
        ({ name, startTime, responseEnd, encodedBodySize }) => ({
          path: new URL(name).pathname,
          start: Math.round(startTime),
          end: Math.round(responseEnd),
          kB: encodedBodySize / 1000,
        }),
      ),
    }))
    if (process.env.WATERFALL) console.table(seen.requests)
    return seen
  }

  /** The longest time that the page takes to react to one of these taps or keys. */
  async answerTo(act: (page: Page) => Promise<unknown>): Promise<number> {
    await this.page.evaluate(() => (window.timings.slowestAnswer = 0))
    await act(this.page)
    await this.page.waitForTimeout(800)
    return this.page.evaluate(() => window.timings.slowestAnswer)
  }

  /** The time from a tap, or a chosen file, until `content` is painted, by the page's own clock. */
  async timeUntil(content: string, act: (page: Page) => Promise<unknown>): Promise<number> {
    const watch = await this.page.evaluateHandle(watchFor, content)
    await act(this.page)
    return watch.evaluate(({ time }) => time)
  }

  /**
   * How smoothly a game runs: the main thread's work for each frame, and the pause that 95 of 100
   * frames stay below.
   */
  async frames(ms = 5000): Promise<{ work: number; pause: number }> {
    const workDone = async () => {
      const { metrics } = await this.devtools.send('Performance.getMetrics')
      return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value
    }
    await this.devtools.send('Performance.enable')
    const before = await workDone()
    const pauses = await this.page.evaluate(pausesFor, ms)
    return { work: ((await workDone()) - before) / pauses.length, pause: slowest(pauses) }
  }

  /** Plays a game forward in a moment, frame by frame, to reach a scene far into it. */
  async skipAhead(ms: number): Promise<void> {
    await this.devtools.send('Emulation.setCPUThrottlingRate', { rate: 1 })
    await this.page.evaluate(playOn, ms)
    await this.devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWER_PROCESSOR })
  }

  /** The pause between frames that 95 of 100 stay below during a long, fast scroll. */
  async fling(): Promise<number> {
    const pauses = this.page.evaluate(pausesFor, 3000)
    await this.drag({ y: -9000, speed: 3000 })
    return slowest(await pauses)
  }

  /** Drags one finger by `x` and `y` pixels, at `speed` pixels a second. */
  async drag({ x = 0, y = 0, speed }: { x?: number; y?: number; speed: number }): Promise<void> {
    await this.devtools.send('Input.synthesizeScrollGesture', {
      x: 150,
      y: 600,
      xDistance: x,
      yDistance: y,
      speed,
      gestureSourceType: 'touch',
    })
  }
}
