import type { FirebaseOptions } from '@firebase/app'
import type { MessagePayload } from '@firebase/messaging/sw'
import { handlePushes, NOTICE_TAG, showNotice } from './workerNotices'
import { worker } from './workerScope'

/** The service worker of Firebase Cloud Messaging, served as /firebase-messaging-sw.js. */
const show = ({ notification, data, fcmOptions }: Partial<MessagePayload>): Promise<void> =>
  showNotice({
    title: notification?.title || data?.title,
    body: notification?.body || data?.body,
    url: data?.url || fcmOptions?.link,
  })

// Shows what arrives before the library is ready, and without it.
handlePushes(show)

const library = Promise.all([import('@firebase/app'), import('@firebase/messaging/sw')])
library.catch(() => undefined)

let config: FirebaseOptions
let isReady = false

async function initialise(): Promise<void> {
  const [{ deleteApp, initializeApp }, { getMessaging, onBackgroundMessage }] = await library
  if (isReady) return
  const app = initializeApp(config)
  try {
    onBackgroundMessage(getMessaging(app), async (payload) => {
      await show(payload)
      // The library shows some messages by itself as well; one notification is enough.
      const notices = await worker.registration.getNotifications()
      for (const notice of notices) if (notice.tag !== NOTICE_TAG) notice.close()
    })
    isReady = true
  } catch {
    // The next message tries again, perhaps with better settings.
    await deleteApp(app)
  }
}

worker.addEventListener('message', ({ data }) => {
  if (data?.type !== 'INIT_FIREBASE') return
  config = data.config
  initialise().catch(() => undefined)
})
