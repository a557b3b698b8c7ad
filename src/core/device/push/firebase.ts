/*
 * Gets a Firebase token for this browser, posts it to the back end, and from then on shows
 * messages that arrive while the page is open. An empty token or a refused post ends the
 * registration before that last step.
 */
import { initializeApp } from '@firebase/app'
import { getMessaging, getToken, type Messaging, onMessage } from '@firebase/messaging'
import { PUSH_MESSAGING, PUSH_MESSAGING_VAPID_KEY } from '@/core/settings'
import { postToken, showForegroundNotice } from './registration'
import { type PushRegistrationResult, refused } from './result'

let messaging: Messaging | undefined

/** Registers this browser with Firebase Cloud Messaging. Its code loads only on demand. */
export async function registerWithFirebase(
  registration: ServiceWorkerRegistration,
): Promise<PushRegistrationResult> {
  // Kept across calls, so that registering again doesn't initialise a second app.
  messaging ??= getMessaging(initializeApp(PUSH_MESSAGING))
  // The worker starts Firebase's library only on this message, which carries the settings it
  // needs.
  registration.active?.postMessage({ type: 'INIT_FIREBASE', config: PUSH_MESSAGING })
  const token = await getToken(messaging, {
    vapidKey: PUSH_MESSAGING_VAPID_KEY,
    serviceWorkerRegistration: registration,
  })
  if (!token) return refused('no_token')
  const reason = await postToken(token, 'web')
  if (reason) return refused(reason)
  onMessage(messaging, ({ notification, data }) =>
    showForegroundNotice(notification?.title || data?.title, notification?.body || data?.body),
  )
  return { ok: true, channel: 'fcm' }
}
