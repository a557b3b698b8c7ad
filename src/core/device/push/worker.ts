import { handlePushes, type PushNotice, showNotice } from './workerNotices'

/** The service worker of standard Web Push, served as /sw.js. */
handlePushes((notice: PushNotice) =>
  showNotice(notice, {
    requireInteraction: true,
    renotify: true,
    silent: false,
    actions: [
      { action: 'open', title: 'Abrir app' },
      { action: 'dismiss', title: 'Descartar' },
    ],
  }),
)
