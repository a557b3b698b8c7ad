/*
 * Checks how a browser gets, moves and loses its push registration, and how the service workers
 * show and open what is pushed. The web registration tests run on a fake push service that keeps
 * its state in localStorage, so addresses and the permission outlive reloads although the fake is
 * installed anew in each document. They compare that state with the devices in the test back end
 * and with the texts on the page. The worker tests use the browser's own notifications instead,
 * with pushes delivered through DevTools. Fakes must be installed before the page is opened, since
 * an init script affects later loads alone.
 */
import type { Locator, Page, Worker } from '@playwright/test'
import type { Fault } from '../backend/server/backend.ts'
import { PEOPLE } from '../backend/server/people.ts'
import { storedSession } from '../scripts/storedSession.ts'
import { button, expect, signInAs, test } from './app.ts'
import { signIn, signOut } from './signInSteps.ts'

const PROMPT = 'Activar notificaciones'

interface PushService {
  /** What the user answers to the browser's question. */
  answer?: NotificationPermission
  /** Whether a subscription with an older key of the back end is in the way. */
  hasOutdated?: boolean
}

/** Replaces the browser's question and its push service, which needs the internet. */
async function withPushService(page: Page, service: PushService = {}): Promise<void> {
  // The function runs inside the page, so it can use nothing from this module: `service` is
  // serialised and handed over as its argument. Without an `answer` the user agrees.
  await page.addInitScript(({ answer = 'granted', hasOutdated }) => {
    const kept = (key: string) => localStorage.getItem(`push-service:${key}`)
    const keep = (key: string, value: string) => localStorage.setItem(`push-service:${key}`, value)
    // An outdated subscription blocks as long as no address has been stored. After a successful
    // `subscribe` and a reload this is false, so the old key does not come back.
    let isBlocked = hasOutdated && !kept('subscription')
    // `Notification.permission` is a read-only accessor in the browser, so a plain assignment
    // would not change it. It gives 'default' until a question has been answered.
    Object.defineProperty(Notification, 'permission', {
      get: () => kept('permission') ?? 'default',
    })
    Notification.requestPermission = () => {
      keep('permission', answer)
      return Promise.resolve(answer)
    }
    // `options` come from `subscribe` alone. A subscription found by `getSubscription` has none,
    // so it serves to be ended, while `toJSON` needs one that was just made.
    const subscription = (options?: PushSubscriptionOptionsInit) => ({
      unsubscribe: () => {
        isBlocked = false
        keep('subscription', '')
        return Promise.resolve(true)
      },
      // `JSON.stringify` calls this when the page sends the subscription, which is how the length
      // of the key gets into the request body that the first test reads.
      toJSON: () => ({
        endpoint: kept('subscription'),
        keyBytes: (options!.applicationServerKey as Uint8Array).length,
      }),
    })
    Object.assign(PushManager.prototype, {
      // This takes a second, as on a slow phone.
      getSubscription: () =>
        new Promise((resolve) => setTimeout(resolve, 1000)).then(() =>
          isBlocked || kept('subscription') ? subscription() : null,
        ),
      subscribe: (options?: PushSubscriptionOptionsInit) => {
        // Browsers refuse a second subscription under a different key with this same error, so the
        // page has to call `unsubscribe` before it can succeed here.
        if (isBlocked) return Promise.reject(new DOMException('another key', 'InvalidStateError'))
        // An ended subscription never returns: the next one gets a new address.
        const made = Number(kept('made')) + (kept('subscription') ? 0 : 1)
        // The counter is kept apart from the address and so survives `unsubscribe`. The first
        // subscription is number 1, subscribing again while it lasts gives 1 again, and after it
        // has ended the next one is number 2.
        keep('made', String(made))
        keep('subscription', `https://push.example/${made}`)
        return Promise.resolve(subscription(options))
      },
    })
  }, service)
}

/** Opens a page as a user who was never asked, and accepts the offer. */
async function activate(page: Page): Promise<void> {
  await signInAs(page, 'maria')
  await page.addInitScript(() => {
    // An init script runs at every load, but sessionStorage lasts as long as the tab. So the mark
    // is removed at the first load alone, and a later reload keeps whatever the page has stored
    // about its offer.
    if (sessionStorage.getItem('was-asked')) return
    sessionStorage.setItem('was-asked', '1')
    localStorage.removeItem('push_permission_modal_shown')
  })
  await page.goto('/games')
  await page.getByRole('dialog', { name: PROMPT }).getByRole('button', { name: 'Activar' }).click()
}

/** The button that turns notifications off and on, in the profile's settings. */
async function openSwitch(page: Page): Promise<Locator> {
  await button(page, 'Configuración de perfil').click()
  // A locator is looked up anew at each use, so the result still works after a reload once the
  // settings are open again.
  return page.getByRole('group', { name: 'Notificaciones push:' }).getByRole('button')
}

test('registers the browser with its user, once the user agrees', async ({ page, backend }) => {
  await withPushService(page, { hasOutdated: true })
  await activate(page)
  await expect(page.getByText('Notificaciones activadas')).toBeVisible()
  expect(backend.world.pushDevices).toMatchObject([
    { id: 'https://push.example/1', user_id: PEOPLE.maria.id, kind: 'webpush' },
  ])
  const [call] = backend.calls('POST /api/webpush/subscribe')
  // The key must reach `subscribe` as 65 decoded bytes. The same key as base64 text would be
  // longer.
  expect(call?.body).toMatchObject({ subscription: { keyBytes: 65 } })

  await page.reload()
  // Waits for the loaded page first. On a page that is still empty the next check would pass at
  // once and prove nothing.
  await expect(page.getByRole('button', { name: 'Mi Bolso' })).toBeVisible()
  await expect(page.getByRole('dialog', { name: PROMPT })).toBeHidden()
})

test('notifications follow the user: the last one gets none, and the next one gets them without a question', async ({
  page,
  backend,
}) => {
  const subscription = () => page.evaluate(() => localStorage['push-service:subscription'])
  const holders = () => backend.world.pushDevices.map(({ id, user_id }) => [id, user_id])
  await withPushService(page)
  await activate(page)
  const marias = ['https://push.example/1', PEOPLE.maria.id]
  await expect.poll(holders).toEqual([marias])

  await signOut(page)
  await expect(page).toHaveURL('/login')
  // Signing out ends the address at the push service, while Maria's entry stays in the back end,
  // as the next list shows. Rosa therefore gets address 2.
  expect(await subscription()).toBe('')
  await signIn(page, 'rosa')
  const rosas = ['https://push.example/2', PEOPLE.rosa.id]
  await expect.poll(holders).toEqual([marias, rosas])
  // The page has to hear the answer, too.
  await page.waitForFunction((id) => localStorage.tq_push_holder === id, PEOPLE.rosa.id)
  await page.reload()
  await expect(button(page, 'Mi Bolso')).toBeVisible()
  // One call for each of the two users: the reload must not register Rosa again.
  expect(backend.calls('POST /api/webpush/subscribe')).toHaveLength(2)

  // The same holds without a sign-out. The page may notice the change and reload first, which
  // breaks off a `page.reload()`, so it reloads itself here.
  const changeTo = (name: 'sofia' | 'luis') =>
    page.evaluate((stored) => {
      // Overwrites just the entries of the session. Those of the fake push service stay, as they
      // would when two people share one browser.
      Object.assign(localStorage, stored)
      window.location.reload()
    }, storedSession(name))
  await changeTo('sofia')
  const sofias = ['https://push.example/3', PEOPLE.sofia.id]
  await expect.poll(holders).toEqual([marias, rosas, sofias])

  // After Sofía has turned them off, notifications still arrive for Luis, and only while he is
  // signed in.
  await page.goto('/profile')
  const off = await openSwitch(page)
  await off.click()
  await expect.poll(subscription).toBe('')
  await changeTo('luis')
  await page.waitForFunction((id) => localStorage.tq_push_holder === id, PEOPLE.luis.id)
  // Sofía's choice does not bind Luis: he gets the fourth address, unasked.
  expect(holders().at(-1)).toEqual(['https://push.example/4', PEOPLE.luis.id])
  // Sofía's choice has to outlast Luis's turn, so Luis's address ends when she is back and no new
  // one is made for her.
  await changeTo('sofia')
  await page.waitForFunction(() => localStorage['push-service:subscription'] === '')
})

test('a user who blocks and then allows notifications in the browser gets them again', async ({
  page,
  backend,
}) => {
  await withPushService(page)
  await activate(page)
  await expect(page.getByText('Notificaciones activadas')).toBeVisible()
  // Leaves the state after blocking and allowing again: the permission is granted, but the
  // subscription is gone. The counter still stands at 1, so address 2 proves that the page
  // subscribed anew by itself.
  await page.evaluate(() => localStorage.removeItem('push-service:subscription'))
  await page.reload()
  await expect.poll(() => backend.world.pushDevices.at(-1)?.id).toBe('https://push.example/2')
})

test('a user who turns notifications off and on again on a slow connection gets them', async ({
  page,
  backend,
}) => {
  await withPushService(page)
  await activate(page)
  await expect(page.getByText('Notificaciones activadas')).toBeVisible()
  await page.goto('/profile')
  const onOff = await openSwitch(page)
  const call = 'POST /api/webpush/subscribe'
  // The delay is meant for the switch's own registration, as `activate` has already made the first
  // call. Together with the second that `getSubscription` takes, it lets clicks overlap with work
  // under way.
  backend.failNext({ call, delay: 1500 })
  await onOff.click()
  await onOff.click()
  // Two calls are the one from `activate` and the one from the switch. Waiting for the second puts
  // the next pair of clicks after its start.
  await expect.poll(() => backend.calls(call).length).toBe(2)
  await onOff.click()
  await onOff.click()
  await expect(page.getByText('Notificaciones activadas')).toBeVisible()
  // The last click turned notifications on, so an address must be left, whichever of the
  // overlapping steps finished last.
  expect(await page.evaluate(() => localStorage['push-service:subscription'])).not.toBe('')
})

test('a user who had turned notifications off gets them after accepting the offer', async ({
  page,
}) => {
  await withPushService(page)
  await signInAs(page, 'maria')
  // Unlike in `activate`, the mark is removed at every load, so the offer returns after the reload
  // although it was closed once.
  await page.addInitScript(() => localStorage.removeItem('push_permission_modal_shown'))
  await page.goto('/profile')
  await button(page, 'Cerrar').click()
  const onOff = await openSwitch(page)
  await onOff.click()
  // The label and the state are neighbouring elements, so their texts join without a space.
  await expect(onOff).toHaveText('DesactivadasOFF')
  await page.reload()
  await page.getByRole('dialog', { name: PROMPT }).getByRole('button', { name: 'Activar' }).click()
  await expect(page.getByText('Notificaciones activadas')).toBeVisible()
  await page.reload()
  await button(page, 'Configuración de perfil').click()
  // Read after one more reload, this shows that accepting the offer also replaced the stored
  // choice to have notifications off.
  await expect(onOff).toHaveText('ActivarON')
})

/**
 * Each row gives the expected text, the user's answer and, if needed, a failing call. The last two
 * rows fail the same call with different statuses, which must lead to different texts.
 */
const REFUSALS: [text: string, service: PushService, fault?: Fault][] = [
  ['Para activar notificaciones, ve a la configuración de tu navegador', { answer: 'denied' }],
  [
    'Notificaciones no disponibles en este momento (configuración pendiente)',
    {},
    { call: 'GET /api/webpush/vapid-public-key', status: 503 },
  ],
  ['Error al registrar en el servidor', {}, { call: 'POST /api/webpush/subscribe', status: 404 }],
  ['No se pudo activar notificaciones', {}, { call: 'POST /api/webpush/subscribe', status: 401 }],
]
for (const [text, service, fault] of REFUSALS) {
  test(`says "${text}"`, async ({ page, backend }) => {
    // Set up before the page opens, so that it is in place however early the page makes the call.
    if (fault) backend.failNext(fault)
    await withPushService(page, service)
    await activate(page)
    await expect(page.getByText(text)).toBeVisible()
    expect(backend.world.pushDevices).toEqual([])
  })
}

test('the Android shell registers through its own push service', async ({ page, backend }) => {
  await page.addInitScript(() => {
    const listeners: Record<string, (event: unknown) => void> = {}
    const answers: Record<string, () => unknown> = {
      // The permission is kept in localStorage, so that it holds across page loads like that of an
      // installed application.
      checkPermissions: () => ({ receive: localStorage.getItem('shell:allows') ?? 'prompt' }),
      requestPermissions: () => {
        localStorage.setItem('shell:allows', 'granted')
        return { receive: 'granted' }
      },
      // The token arrives through the 'registration' listener and not as the result, so the page
      // has to add that listener before it calls `register`.
      register: () => listeners.registration!({ value: 'android-token' }),
      unregister: () => localStorage.setItem('shell:unregistered', 'yes'),
      removeListener: () => undefined,
    }
    Object.assign(window, {
      // The Android application adds this to its page.
      androidBridge: {},
      Capacitor: {
        isNativePlatform: () => true,
        PluginHeaders: [
          {
            name: 'PushNotifications',
            methods: [
              ...Object.keys(answers).map((name) => ({ name, rtype: 'promise' })),
              { name: 'addListener', rtype: 'callback' },
            ],
          },
        ],
        // Capacitor looks a method up in `PluginHeaders` and takes this way for the type
        // 'promise', and `nativeCallback` for 'callback'. That is why `addListener` is missing
        // from `answers`.
        nativePromise: (_plugin: string, name: string) => Promise.resolve(answers[name]!()),
        nativeCallback: (
          _plugin: string,
          _name: string,
          { eventName }: { eventName: string },
          listener: (event: unknown) => void,
        ) => {
          listeners[eventName] = listener
          return eventName
        },
      },
      receive: (notice: unknown) => listeners.pushNotificationReceived!(notice),
    })
  })
  await activate(page)
  await expect(page.getByText('Notificaciones activadas')).toBeVisible()
  const devices = () => backend.world.pushDevices
  const device = { id: 'android-token', kind: 'android' }
  await expect.poll(devices).toMatchObject([{ ...device, user_id: PEOPLE.maria.id }])

  await page.evaluate('receive({ title: "Luis" })')
  await expect(page.getByText('Luis: Tienes una nueva notificación')).toBeVisible()

  await signOut(page)
  await expect(page).toHaveURL('/login')
  expect(await page.evaluate(() => localStorage.getItem('shell:unregistered'))).toBe('yes')
  await signIn(page, 'rosa')
  // The token is the same for both users, so the entry changes hands. A second entry would fail,
  // because the lengths of the arrays must match.
  await expect.poll(devices).toMatchObject([{ ...device, user_id: PEOPLE.rosa.id }])
})

/** Starts one of the service workers for an open page. */
async function startWorker(page: Page, script: string): Promise<Worker> {
  const context = page.context()
  await context.grantPermissions(['notifications'])
  // Starts to listen before the registration, as the event could otherwise pass unnoticed. It is
  // awaited at the end, when the worker is ready.
  const started = context.waitForEvent('serviceworker')
  await page.goto('/faq')
  await page.evaluate(async (url) => {
    await navigator.serviceWorker.register(url)
    await navigator.serviceWorker.ready
  }, script)
  return started
}

/** Delivers a push to the browser, as its push service does. */
async function deliver(page: Page, data: string): Promise<void> {
  const devtools = await page.context().newCDPSession(page)
  const registrationId = new Promise<string>((resolve) => {
    // Must be attached before `ServiceWorker.enable`, which reports the existing registrations. A
    // report can be empty, so the promise waits for one with an entry.
    devtools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: [registration] }) => {
      if (registration) resolve(registration.registrationId)
    })
  })
  await devtools.send('ServiceWorker.enable')
  await devtools.send('ServiceWorker.deliverPushMessage', {
    origin: new URL(page.url()).origin,
    registrationId: await registrationId,
    data,
  })
}

const notices = (page: Page) =>
  page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready
    const shown = await registration.getNotifications()
    // Notification objects cannot leave the page, so plain copies of the compared fields are
    // returned.
    return shown.map(({ title, body, data }) => ({ title, body, url: data?.url }))
  })

/** Presses the shown notification, and gives the addresses that it focused or opened. */
const press = (worker: Worker, action: string): Promise<string[]> =>
  worker.evaluate(async (pressed) => {
    const scope = self as any
    const led: string[] = []
    // Only a real press may move windows, so this notes the address instead.
    scope.WindowClient.prototype.focus = async function focus() {
      led.push(`focus ${this.url}`)
    }
    scope.clients.openWindow = async (url: string) => void led.push(`open ${url}`)
    // Takes the first notification, so the caller has to wait until one is shown.
    const [notification] = await scope.registration.getNotifications()
    const event = new scope.NotificationEvent('notificationclick', {
      notification,
      action: pressed,
    })
    const work: Promise<unknown>[] = []
    // The browser refuses `waitUntil` on an event made by a script. The replacement collects the
    // promises, so that `led` is returned after the handler has finished.
    event.waitUntil = (promise: Promise<unknown>) => work.push(promise)
    scope.dispatchEvent(event)
    await Promise.all(work)
    return led
  }, action)

for (const [script, push] of [
  ['/sw.js', { title: 'Luis', url: '/faq' }],
  ['/firebase-messaging-sw.js', { notification: { title: 'Luis' }, data: { url: '/faq' } }],
] as const) {
  test(`${script} shows a push and leads to its page`, async ({ page, baseURL }) => {
    const worker = await startWorker(page, script)
    // A payload that cannot be parsed goes first. Afterwards exactly one notification may stand
    // there, the one from the second push.
    await deliver(page, 'no JSON')
    await deliver(page, JSON.stringify(push))
    const notice = { title: 'Luis', body: 'Tienes un nuevo mensaje', url: '/faq' }
    await expect.poll(() => notices(page)).toEqual([notice])
    // `startWorker` left the page at /faq, so the worker finds it open and focuses it. Further
    // down the address is /, which no page shows, so a window is opened.
    expect(await press(worker, '')).toEqual([`focus ${baseURL}/faq`])
    await expect.poll(() => notices(page)).toEqual([])

    await deliver(page, '{}')
    await expect.poll(() => notices(page)).toMatchObject([{ title: 'TARVOQOR', url: '/' }])
    expect(await press(worker, 'open')).toEqual([`open ${baseURL}/`])

    await deliver(page, '{}')
    await expect.poll(() => notices(page)).toHaveLength(1)
    expect(await press(worker, 'dismiss')).toEqual([])
    await expect.poll(() => notices(page)).toEqual([])
  })
}

test('a push shows once, even with the messaging library active', async ({ page }) => {
  const worker = await startWorker(page, '/firebase-messaging-sw.js')
  await worker.evaluate(() => {
    const scope = self as any
    // The library shows nothing itself while a page is visible.
    Object.defineProperty(scope.WindowClient.prototype, 'visibilityState', { value: 'hidden' })
    scope.heard = []
    // Records the names and still registers each listener through the prototype's method. It must
    // be in place before the library starts, or its 'push' listener would be missed.
    scope.addEventListener = (name: string, listener: unknown) => {
      scope.heard.push(name)
      EventTarget.prototype.addEventListener.call(scope, name, listener as EventListener)
    }
    scope.shown = []
    const { registration } = scope
    const show = registration.showNotification.bind(registration)
    // Notes a call after the browser has shown the notification, so the count covers finished
    // calls.
    registration.showNotification = async (title: string, options: { renotify?: boolean }) => {
      await show(title, options)
      scope.shown.push(options.renotify)
    }
  })
  await page.evaluate(async () => {
    const { active } = await navigator.serviceWorker.ready
    const good = { apiKey: 'key', projectId: 'tarvo', messagingSenderId: '1', appId: '1:1:web:1' }
    // The empty configuration comes first: it must not keep the usable one after it from starting
    // the library.
    for (const config of [{}, good]) active!.postMessage({ type: 'INIT_FIREBASE', config }, [])
  })
  await expect.poll(() => worker.evaluate('heard')).toContain('push')
  // The two messages have the same text. Each is shown by us, by the library and by us again.
  for (const count of [1, 2]) {
    const push = { fcmMessageId: `message-${count}`, notification: { title: 'Luis' } }
    await deliver(page, JSON.stringify(push))
    await expect.poll(() => worker.evaluate('shown.length')).toBe(3 * count)
    // Of the three calls for each message exactly one may set `renotify`: 1 of 3 after the first
    // message, 2 of 6 after the second. The others replace the notification silently.
    expect(await worker.evaluate('shown.filter(Boolean).length'), 'calls').toBe(count)
    await expect.poll(() => notices(page)).toMatchObject([{ title: 'Luis', url: '/' }])
  }
})
