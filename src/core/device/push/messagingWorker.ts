import type { FirebaseOptions } from '@firebase/app'
import type { MessagePayload } from '@firebase/messaging/sw'
import { handlePushes, NOTICE_TAG, showNotice } from './workerNotices'
import { worker } from './workerScope'

/** The service worker of Firebase Cloud Messaging, served as /firebase-messaging-sw.js. */

/** A message as the browser or Firebase's library hands it over: they name its id differently. */
type Push = Partial<MessagePayload> & { fcmMessageId?: string }

/** The id of the message shown last. Each comes both ways, and sounds only once. */
let lastId: string | undefined

function show({ notification, data, fcmOptions, ...push }: Push): Promise<void> {
  const title = notification?.title || data?.title
  const body = notification?.body || data?.body
  // Different messages often have the same text.
  const id = push.fcmMessageId ?? push.messageId ?? `${title}: ${body}`
  const renotify = id !== lastId
  lastId = id
  return showNotice({ title, body, url: data?.url || fcmOptions?.link }, { renotify })
}

// Shows messages before the library is ready, and without it.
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
