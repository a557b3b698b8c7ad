import { type BrowserContext, devices, type Page } from '@playwright/test'

/** The applications besides a browser in which people use the site. Much fails there silently. */
export const PLACES = ['telegram', 'android', 'instagram'] as const
export type Place = (typeof PLACES)[number]

/** The beginnings of console messages: what opened outside the page, and what had no effect. */
const OUTSIDE = 'outside: '
const NOTHING = 'nothing happens: '
const KEYBOARD = 'keyboard: '
export const isPlaceNews = (text: string) => text.startsWith(OUTSIDE) || text.startsWith(NOTHING)

const WITHOUT_KEYBOARD = { width: 390, height: 780 }
const WITH_KEYBOARD = { width: 390, height: 490 }

export const placeOptions = (place: Place) => ({
  viewport: WITHOUT_KEYBOARD,
  acceptDownloads: false,
  // A page recognises Instagram only by this.
  ...(place === 'instagram' && { userAgent: `${devices['Pixel 7'].userAgent} Instagram 361.0` }),
})

/** Runs in the page. */
function mute(): void {
  const lose = (what: string) => console.debug(`nothing happens: ${what}`)
  window.open = (address) => {
    lose(`window.open ${address ?? ''}`)
    return null
  }
  window.print = () => lose('print')
  for (const name of ['share', 'canShare', 'clipboard']) {
    Reflect.deleteProperty(Navigator.prototype, name)
  }
  Reflect.deleteProperty(window, 'Notification')
  // Listens last, so that the page can handle the press itself.
  window.addEventListener('click', (event) => {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[target=_blank]')
    if (!link || event.defaultPrevented) return
    event.preventDefault()
    lose(link.href)
  })
  const isTyped =
    '[contenteditable], textarea, input:not([type=checkbox], [type=radio], [type=file])'
  for (const type of ['focusin', 'focusout']) {
    window.addEventListener(type, ({ target }) => {
      const isUp = type === 'focusin' && target instanceof Element && target.matches(isTyped)
      console.debug(`keyboard: ${isUp ? 'up' : 'down'}`)
    })
  }
}

/** Runs in the page: stands in for Telegram's own script. */
function beTelegram(initData: string): void {
  const onBack = new Set<() => void>()
  const BackButton = {
    isVisible: false,
    show: () => void (BackButton.isVisible = true),
    hide: () => void (BackButton.isVisible = false),
    onClick: (run: () => void) => void onBack.add(run),
    offClick: (run: () => void) => void onBack.delete(run),
  }
  const ignore = () => undefined
  const WebApp = {
    platform: 'android',
    version: '8.0',
    initData,
    colorScheme: 'dark',
    themeParams: { bg_color: '#17212b', text_color: '#f5f5f5' },
    BackButton,
    openLink(url: string, options = {}) {
      if (!/^https?:/.test(url)) throw new Error('WebAppTgUrlInvalid')
      console.debug(`outside: ${url} ${JSON.stringify(options)}`)
    },
    openTelegramLink(url: string) {
      if (!url.startsWith('https://t.me/')) throw new Error('WebAppTgUrlInvalid')
      console.debug(`outside: ${url} in Telegram`)
    },
    expand: ignore,
    ready: ignore,
    enableClosingConfirmation: ignore,
    isVerticalSwipesEnabled: true,
    disableVerticalSwipes: () => void (WebApp.isVerticalSwipesEnabled = false),
    setHeaderColor: ignore,
    setBackgroundColor: ignore,
  }
  const answerBack = () => {
    if (BackButton.isVisible) for (const run of onBack) run()
    else console.debug('nothing happens: Telegram asks whether to close everything')
    return true
  }
  Object.assign(window, { Telegram: { WebApp }, pressBack: answerBack })
}

/** Runs in the page: stands in for the plugins of the Android shell. */
function beShell(): void {
  // A new window begins with an empty page, which has no shell.
  if (window.origin === 'null') return
  type Listener = (event: unknown) => void
  const listeners: Record<string, Listener[]> = {}
  const cancel = () => Promise.reject(Object.assign(new Error(), { code: 'OS-PLUG-TRY-0006' }))
  /** Takes a chosen file for the photo. */
  const takePhoto = () =>
    new Promise((resolve, reject) => {
      const field = Object.assign(document.createElement('input'), { type: 'file' })
      const take = () => resolve({ webPath: URL.createObjectURL(field.files![0]!) })
      field.addEventListener('change', take)
      field.addEventListener('cancel', () => void cancel().catch(reject))
      field.click()
    })
  let endScan: ((code: string) => void) | undefined
  const scanBarcode = () => {
    console.debug('outside: the scanner, until it is shown a code')
    return new Promise((resolve) => (endScan = (ScanResult) => resolve({ ScanResult })))
  }
  const showToScanner = (code: string) => {
    const end = endScan
    endScan = undefined
    end?.(code)
    return end !== undefined
  }
  const answers: Record<string, Record<string, (options: any) => unknown>> = {
    App: {
      getInfo: () => ({ version: '99.0.0' }),
      minimizeApp: () => console.debug("outside: the phone's other applications"),
    },
    Browser: { open: ({ url }) => console.debug(`outside: ${url}`) },
    Camera: { requestPermissions: () => ({ camera: 'granted' }), takePhoto },
    CapacitorBarcodeScanner: { scanBarcode },
    PushNotifications: {
      checkPermissions: () => ({ receive: 'denied' }),
      requestPermissions: () => ({ receive: 'denied' }),
      register: () => undefined,
      unregister: () => undefined,
    },
  }
  const promised = (name: string) => ({ name, rtype: 'promise' })
  // The event that opened the application waits until the page listens.
  const waiting: Record<string, unknown> = JSON.parse(sessionStorage.getItem('shell') ?? '{}')
  sessionStorage.removeItem('shell')
  const tellShell = (name: string, event: unknown) => {
    if (!listeners[name]?.length) waiting[name] = event
    for (const listener of listeners[name] ?? []) listener(event)
    return Boolean(listeners[name]?.length)
  }
  Object.assign(window, {
    androidBridge: {},
    Capacitor: {
      isNativePlatform: () => true,
      PluginHeaders: Object.entries(answers).map(([name, methods]) => ({
        name,
        methods: [
          ...[...Object.keys(methods), 'removeListener'].map(promised),
          { name: 'addListener', rtype: 'callback' },
        ],
      })),
      async nativePromise(plugin: string, method: string, options: any) {
        if (method === 'removeListener') delete listeners[options.eventName]
        return answers[plugin]![method]?.(options)
      },
      nativeCallback(_plugin: string, _method: string, options: any, listener: Listener) {
        const { eventName } = options
        ;(listeners[eventName] ??= []).push(listener)
        if (eventName in waiting) {
          const event = waiting[eventName]
          delete waiting[eventName]
          setTimeout(() => listener(event))
        }
        return eventName
      },
    },
    tellShell,
    showToScanner,
    pressBack: () =>
      showToScanner('') ||
      tellShell('backButton', { canGoBack: (window as any).navigation.canGoBack }),
  })
}

/**
 * Runs in the page: Instagram's small browser goes back without asking the page, and then closes.
 */
function beSmallBrowser(): void {
  // It has a `CloseWatcher`, but never reports Back.
  Object.assign(window, {
    CloseWatcher: class extends EventTarget {
      destroy = () => undefined
    },
  })
  const goBack = () => {
    if ((window as any).navigation.canGoBack) return false
    console.debug('outside: Instagram, and the page is closed')
    return true
  }
  ;(window as any).navigation.addEventListener('navigate', (event: any) => {
    const { url } = event.destination
    if (url.startsWith(location.origin)) return
    event.preventDefault()
    console.debug(`outside: ${url}`)
  })
  Object.assign(window, { pressBack: goBack })
}

/** Makes a browser behave like this application; `initData` names the user of Telegram. */
export async function enterPlace(context: BrowserContext, place: Place, telegramId: number) {
  const initData = `user={"id":${telegramId}}`
  await context.addInitScript(mute)
  if (place === 'telegram') await context.addInitScript(beTelegram, initData)
  else await context.addInitScript(place === 'android' ? beShell : beSmallBrowser)
  context.on('page', (page) => {
    page.on('console', (message) => {
      const text = message.text()
      if (!text.startsWith(KEYBOARD)) return
      const size = text.endsWith('up') ? WITH_KEYBOARD : WITHOUT_KEYBOARD
      // The page may be closed by then.
      void page.setViewportSize(size).catch(() => undefined)
    })
  })
}

/** Presses the phone's own Back, which a page may handle. */
export async function pressBack(page: Page): Promise<void> {
  if (!(await page.evaluate('pressBack()'))) await page.goBack()
}

/** Reports a link or a pressed notification to the application, which is running already. */
export const tellShell = (page: Page, name: string, event: unknown) =>
  page.evaluate(`tellShell(${JSON.stringify(name)}, ${JSON.stringify(event)})`)

/** Opens this application, which is running already, by a link in another one. */
export const openBy = (page: Page, url: string) => tellShell(page, 'appUrlOpen', { url })

/** Shows a code to the scanner; false if none is open. */
export const showToScanner = (page: Page, code: string): Promise<boolean> =>
  page.evaluate(`globalThis.showToScanner?.(${JSON.stringify(code)}) ?? false`)

/** Runs in the page: hides it as the phone does before ending it. Nothing is stored after that. */
export async function vanish(): Promise<void> {
  // Another application may cover the page already: it is told only once.
  const wasHidden = document.hidden
  Object.defineProperties(document, {
    visibilityState: { value: 'hidden', configurable: true },
    hidden: { value: true, configurable: true },
  })
  if (!wasHidden) document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))
  await new Promise((resolve) => setTimeout(resolve, 500))
  Object.assign(Storage.prototype, { setItem: () => undefined, removeItem: () => undefined })
  for (const type of ['pagehide', 'beforeunload', 'unload'])
    addEventListener(type, (event) => event.stopImmediatePropagation(), true)
}

/**
 * Opens the application again after the phone has ended it: at "/", and without the tab's own
 * storage. `by` is the shell's event that opened it, such as a link's `appUrlOpen`.
 */
export async function startAnew(page: Page, by: Record<string, unknown> = {}): Promise<void> {
  await page.evaluate(vanish)
  await page.evaluate((events) => {
    sessionStorage.clear()
    // `setItem` stores nothing any more.
    sessionStorage.shell = JSON.stringify(events)
  }, by)
  await page.goto('/')
}
