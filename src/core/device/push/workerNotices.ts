import { worker } from './workerScope'

export interface PushNotice {
  title?: string
  body?: string
  url?: string
}

/**
 * All notifications share this tag: a newer one replaces the one before, silently unless it has
 * `renotify`.
 */
export const NOTICE_TAG = 'tarvoqor-message'

/** Options that browsers know and the page's types don't. */
interface NoticeOptions extends NotificationOptions {
  renotify: boolean
  actions?: { action: string; title: string }[]
}

export const showNotice = (
  { title, body, url }: PushNotice,
  options: NoticeOptions,
): Promise<void> =>
  worker.registration.showNotification(title || 'TARVOQOR', {
    body: body || 'Tienes un nuevo mensaje',
    icon: '/logo.ico',
    badge: '/logo.ico',
    tag: NOTICE_TAG,
    data: { url: url || '/' },
    ...options,
  })

/** Shows the window that already has an address open, else a new one. */
async function openWindow(address: string): Promise<void> {
  // Windows tell their full address, notifications mostly a path.
  const { href } = new URL(address, worker.location.origin)
  const windows = await worker.clients.matchAll({ type: 'window', includeUncontrolled: true })
  const open = windows.find(({ url }) => url === href)
  await (open ? open.focus() : worker.clients.openWindow(href))
}

/** Shows each push message, and opens its address when the notification is pressed. */
export function handlePushes(show: (payload: never) => Promise<void>): void {
  worker.addEventListener('install', () => void worker.skipWaiting())
  worker.addEventListener('activate', (event) => event.waitUntil(worker.clients.claim()))
  worker.addEventListener('push', (event) => {
    try {
      const payload = event.data?.json()
      if (payload) event.waitUntil(show(payload as never))
    } catch {
      // The message can't be read, so it is none of ours.
    }
  })
  worker.addEventListener('notificationclick', (event) => {
    event.notification.close()
    if (event.action === 'dismiss') return
    event.waitUntil(openWindow(event.notification.data?.url || '/'))
  })
}
