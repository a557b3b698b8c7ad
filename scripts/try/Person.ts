import type { BrowserContext, CDPSession, FileChooser, Locator, Page } from '@playwright/test'
import { scanCode } from '../scanCode.ts'
import {
  enterPlace,
  isPlaceNews,
  type Place,
  pressBack,
  showToScanner,
  startAnew,
  tellShell,
  vanish,
} from './apps.ts'
import { keepLongTimers, moveTimeOn } from './time.ts'

const CONTROLS = [
  'button',
  'link',
  'tab',
  'menuitem',
  'option',
  'radio',
  'checkbox',
  'switch',
  'combobox',
  'textbox',
  'searchbox',
  'spinbutton',
] as const
const FIELDS = 'input, textarea, select, [contenteditable], [role=combobox]'
const CHOSEN = ['date', 'time', 'datetime-local', 'month', 'color', 'range']
const LINE = { offline: false, downloadThroughput: 200_000, uploadThroughput: 90_000 }
const FAST = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: -1 }

interface Setting {
  name: string
  ahead: number
  /** What the back end has received from this person since the last call. */
  takeWrites: () => string[]
  dropConnections: () => void
  /** The application around the page, if it isn't a browser. */
  place?: Place
  telegramId: number
}

/** Runs in the page: reports what each press falls on, even if the page then ignores it. */
function tellPresses(): void {
  const tell = ({ target }: Event) => {
    const pressed =
      (target as Element).closest('button, a, label, input, [role]') ?? (target as Element)
    const label = (pressed as HTMLInputElement).labels?.[0] ?? pressed
    const name = pressed.getAttribute('aria-label') || label.textContent || pressed.tagName
    console.debug(`pressed "${name.trim().replace(/\s+/g, ' ').slice(0, 60)}"`)
  }
  addEventListener('click', tell, true)
}

/** Runs in the page: says whether another application covers it. */
function putAway(isAway: boolean): void {
  Object.defineProperties(document, {
    visibilityState: { value: isAway ? 'hidden' : 'visible', configurable: true },
    hidden: { value: isAway, configurable: true },
  })
  document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
}

/** The shell's event for a link in another application, or a pressed notification ("/path"). */
const arrivalBy = (url: string): [string, unknown] =>
  url.startsWith('/')
    ? [
        'pushNotificationActionPerformed',
        { notification: { id: String(Date.now()), data: { url } } },
      ]
    : ['appUrlOpen', { url }]

declare const CloseWatcher: new () => EventTarget & {
  destroy: () => void
  requestClose: () => void
}
declare const openLayers: Set<InstanceType<typeof CloseWatcher>>

/** Runs in the page: notes what a phone's Back would close. Browsers don't tell. */
function keepOpenLayers(): void {
  const layers: typeof openLayers = new Set()
  const Watcher = class extends CloseWatcher {
    constructor() {
      super()
      layers.add(this)
      this.addEventListener('close', () => layers.delete(this))
    }
    override destroy = () => {
      layers.delete(this)
      super.destroy()
    }
  }
  Object.assign(window, { openLayers: layers, CloseWatcher: Watcher })
}

/** Runs in the page: a phone's Back closes the topmost layer before it leaves the page. */
function closeTop(): boolean {
  const top = navigator.maxTouchPoints > 0 ? [...openLayers].at(-1) : undefined
  top?.requestClose()
  return top !== undefined
}

const exact = true
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

/** A person with their own browser, who does what the lines say. */
export class Person {
  private page!: Page
  private chooser?: FileChooser
  private isSlow = false
  private readonly devtools = new Map<Page, Promise<CDPSession>>()
  private saysNo = false
  /** The event that the phone repeats whenever it starts the Android application again. */
  private startedBy?: Record<string, unknown>
  /** What has happened since this person's last line. */
  private news: string[] = []
  private seen = new Set<string>()
  private pictures = 0

  private constructor(
    private readonly context: BrowserContext,
    private readonly setting: Setting,
  ) {}

  static async at(context: BrowserContext, setting: Setting): Promise<Person> {
    const person = new Person(context, setting)
    context.on('page', (page) => person.turnTo(page))
    // tsx wraps named functions in this helper, which the page needs too.
    await context.addInitScript('globalThis.__name = (named) => named')
    await context.addInitScript(tellPresses)
    await context.addInitScript(keepLongTimers)
    await context.addInitScript(keepOpenLayers)
    if (setting.place) await enterPlace(context, setting.place, setting.telegramId)
    if (setting.ahead) await context.addInitScript(moveTimeOn, setting.ahead)
    await context.newPage()
    return person
  }

  leave = () => this.context.close()

  async obey(verb: string, words: string[]): Promise<string> {
    const [first = '', ...rest] = words
    const does: Record<string, () => unknown> = {
      open: () => this.open(first),
      tab: () => this.openTab(first),
      close: () => this.page.close(),
      back: () => this.goBack(),
      tap: () => this.tap(first, rest),
      type: () => (rest.length > 0 ? this.type(first, rest) : this.keys(first)),
      press: () => this.page.keyboard.press(first),
      scan: () => this.scan(first),
      file: () => this.giveFile(first),
      says: () => void (this.saysNo = first === 'no'),
      at: () => this.goTo(first),
      see: () => this.see(first),
      slow: () => this.slowDown(true),
      offline: () => this.goOffline(),
      online: () => this.slowDown(false),
      'drops-the-page': () => this.loseThePage(),
      away: () => this.page.evaluate(putAway, true),
      returns: () => this.page.evaluate(putAway, false),
      'opened-by': () => this.openBy(first),
      'started-by': () => this.startBy(first),
    }
    if (!does[verb]) return `No "${verb}"; there are ${Object.keys(does).join(', ')}.`
    const answer = await does[verb]()
    if (verb !== 'see') await pause(300)
    const news = [...this.news.splice(0), ...this.setting.takeWrites()]
    return [...news, typeof answer === 'string' ? answer : 'ok'].join('\n')
  }

  async moveTimeOn(ahead: number): Promise<void> {
    await this.context.addInitScript(moveTimeOn, ahead)
    for (const page of this.context.pages()) await page.evaluate(moveTimeOn, ahead)
  }

  /** Wakes the pages, as when the phone is unlocked. */
  async wakeUp(): Promise<void> {
    for (const page of this.context.pages()) {
      await page.evaluate(() => {
        if (!document.hidden)
          document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
      })
    }
  }

  /** A new tab or window is on top until it is closed. */
  private turnTo(page: Page): void {
    const { news } = this
    this.page = page
    if (this.isSlow) void this.slowDown(true)
    page.on('close', () => (this.page = this.context.pages().at(-1) ?? page))
    page.on('pageerror', (error) => news.push(`The page threw: ${error.message}`))
    page.on('console', (message) => {
      const text = message.text()
      // The back end's own report names lost and refused calls.
      const isNews = message.type() === 'error' && !/^(Failed to load|WebSocket)/.test(text)
      if (isNews || text.startsWith('pressed "') || isPlaceNews(text)) news.push(text)
    })
    page.on('dialog', (question) => {
      news.push(`Asked: "${question.message()}", said ${this.saysNo ? 'no' : 'yes'}`)
      void (this.saysNo ? question.dismiss() : question.accept())
    })
    page.on('filechooser', (chooser) => {
      this.chooser = chooser
      news.push('A file is asked for.')
    })
    page.on('download', (file) => {
      const name = file.suggestedFilename()
      if (this.setting.place) return void news.push(`nothing happens: ${name} isn't saved`)
      void file.saveAs(`.look/${name}`).then(() => news.push(`Saved .look/${name}`))
    })
    page.on('requestfailed', (call) => {
      if (call.method() !== 'GET') news.push(`${call.method()} ${call.url()}: no answer`)
    })
    page.on('response', (response) => {
      const { pathname } = new URL(response.url())
      if (response.status() >= 400)
        news.push(`${response.request().method()} ${pathname}: ${response.status()}`)
    })
  }

  /** Sets the device's position, and allows the page to read it. */
  private async goTo(place: string): Promise<void> {
    const [latitude = NaN, longitude = NaN] = place.split(',').map(Number)
    await this.context.grantPermissions(['geolocation'])
    await this.context.setGeolocation({ latitude, longitude })
  }

  private async goBack(): Promise<void> {
    if (this.setting.place) await pressBack(this.page)
    else if (!(await this.page.evaluate(closeTop))) await this.page.goBack()
  }

  private async loseThePage(): Promise<void> {
    if (this.setting.place) return startAnew(this.page, this.startedBy)
    await this.page.evaluate(vanish)
    await this.page.reload()
  }

  /** Opens a link from another application while this one is running. */
  private async openBy(url: string): Promise<void> {
    if (this.setting.place !== 'android') throw new Error('only the Android application is.')
    await this.page.evaluate(putAway, false)
    await tellShell(this.page, ...arrivalBy(url))
  }

  /** Opens a link after the phone has ended the application, and again at each later start. */
  private async startBy(url: string): Promise<void> {
    this.startedBy = Object.fromEntries([arrivalBy(url)])
    await this.loseThePage()
  }

  private async scan(code: string): Promise<void> {
    if (!(await showToScanner(this.page, code))) await scanCode(this.page, code)
  }

  /** Opens a new tab, or returns to one by its number. */
  private async openTab(path: string): Promise<void> {
    const known = this.context.pages()[Number(path) - 1]
    if (known) return (this.page = known).bringToFront()
    await this.context.newPage()
    await this.open(path)
  }

  private async open(path: string): Promise<void> {
    await this.page.goto(path)
    // Waits for code and data that load late, but not forever.
    await this.page.waitForLoadState('networkidle', { timeout: 20_000 }).catch(() => undefined)
  }

  private async tap(name: string, how: string[]): Promise<void> {
    const place = Number(how.find((word) => word.startsWith('#'))?.slice(1) ?? 1)
    const target = await this.find(name, place, (text) => [
      CONTROLS.map((role) => this.page.getByRole(role, { name: text, exact })).reduce((a, b) =>
        a.or(b),
      ),
      this.page.getByText(text, { exact }),
    ])
    const twice = how.indexOf('twice')
    return this.press(target, twice >= 0 ? Number(how[twice + 1] ?? 600) : undefined)
  }

  /** Presses as a finger or a mouse does: at a point, whatever is there by then. */
  private async press(target: Locator, againAfter?: number): Promise<void> {
    const placeOf = async () => JSON.stringify(await target.boundingBox())
    const before = await placeOf()
    await target.scrollIntoViewIfNeeded({ timeout: 10_000 })
    // The page ignores a press on what has just come under the finger.
    if ((await placeOf()) !== before) await pause(1_100)
    if (await target.isDisabled()) this.news.push('It is greyed.')
    // A drawn checkbox lies beside its real field, which has no size.
    const drawn = await target.evaluateHandle((element: HTMLInputElement) =>
      element.offsetWidth > 1 ? element : (element.labels?.[0] ?? element),
    )
    const box = (await drawn.boundingBox())!
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
    const hasTouch = await this.page.evaluate(() => navigator.maxTouchPoints > 0)
    const press = () => (hasTouch ? this.page.touchscreen.tap(x, y) : this.page.mouse.click(x, y))
    const first = press()
    // On a slow page, the second press doesn't wait for the answer to the first.
    if (againAfter !== undefined) await pause(againAfter).then(press)
    await first
  }

  private async type(name: string, words: string[]): Promise<unknown> {
    const [, place] = /^#(\d+)$/.exec(words[0]!) ?? []
    const text = words.slice(place ? 1 : 0).join(' ')
    const field = await this.find(name, Number(place ?? 1), (label) => [
      this.page
        .getByLabel(label, { exact })
        .or(this.page.getByPlaceholder(label, { exact }))
        .and(this.page.locator(FIELDS)),
    ])
    const [tag, type, { length }] = await field.evaluate((element: HTMLInputElement) => [
      element.tagName,
      element.type,
      element.value ?? element.textContent,
    ])
    if (tag === 'SELECT') return field.selectOption(text)
    if (CHOSEN.includes(type)) return field.fill(text)
    await this.press(field)
    await this.page.keyboard.press('End')
    for (let left = length; left > 0; left--) await this.page.keyboard.press('Backspace')
    return this.keys(text)
  }

  private keys = (text: string, delay = 70) => this.page.keyboard.type(text, { delay })

  /** Finds a control by its whole name, else by words in it. It waits for one that comes late. */
  private async find(
    name: string,
    place: number,
    ways: (text: string | RegExp) => Locator[],
  ): Promise<Locator> {
    const within = new RegExp(`(?<!\\p{L})${name.replace(/[$()*+.?[\\\]^{|}/]/g, '\\$&')}`, 'iu')
    const target = await this.waitFor(async () => {
      for (const way of [...ways(name), ...ways(within)]) {
        const found = way.filter({ visible: true })
        if ((await found.count()) >= place) return found.nth(place - 1)
      }
    })
    if (target) return target
    const control = new RegExp(`- '?((?:${CONTROLS.join('|')}) ".+?")`)
    const there = (await this.read()).flatMap((line) => control.exec(line)?.[1] ?? [])
    throw new Error(`nothing is called "${name}". There is: ${[...new Set(there)].join(', ')}`)
  }

  private async waitFor<Found>(look: () => Promise<Found>): Promise<Found | undefined> {
    const end = performance.now() + (this.isSlow ? 30_000 : 5000)
    while (performance.now() < end) {
      const found = await look()
      if (found) return found
      await pause(100)
    }
  }

  private async giveFile(path: string): Promise<void> {
    if (!this.chooser) throw new Error('no file is asked for; tap the button that does.')
    await this.chooser.setFiles(path)
    this.chooser = undefined
  }

  private read = async () => (await this.page.locator('body').ariaSnapshot()).split('\n')

  private async see(what: string): Promise<string> {
    const isThere = async () => (await this.read()).some((line) => line.includes(what))
    const hasCome = what === 'new' || (await this.waitFor(isThere))
    const path = `.look/${this.setting.name}-${++this.pictures}.png`
    await this.page.screenshot({ path })
    const lines = await this.read()
    const shown = what === 'new' ? lines.filter((line) => !this.seen.has(line)) : lines
    this.seen = new Set(lines)
    const absence = hasCome ? [] : [`"${what}" hasn't come.`]
    return [...absence, `${path}  ${this.page.url()}`, ...shown].join('\n')
  }

  private async slowDown(isSlow: boolean): Promise<void> {
    this.isSlow = isSlow
    if (!isSlow) await this.context.setOffline(false)
    await this.setLine(isSlow ? { ...LINE, latency: 2000 } : FAST, isSlow ? 4 : 1)
  }

  /** Always by the same session of a page: no other can change what the first has set. */
  private async setLine(line: typeof FAST, timesSlower: number): Promise<void> {
    for (const page of this.context.pages()) {
      const opening = this.devtools.get(page) ?? this.context.newCDPSession(page)
      this.devtools.set(page, opening)
      const devtools = await opening
      await devtools.send('Emulation.setCPUThrottlingRate', { rate: timesSlower })
      await devtools.send('Network.enable')
      await devtools.send('Network.emulateNetworkConditions', line)
    }
  }

  private async goOffline(): Promise<void> {
    await this.context.setOffline(true)
    // The conditions of a slow connection would otherwise keep it open.
    await this.setLine({ ...FAST, offline: true }, this.isSlow ? 4 : 1)
    this.setting.dropConnections()
  }
}
