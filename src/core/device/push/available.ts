/*
 * Settles once, as the module loads, which push channels this page has, and readies the service
 * worker that goes with that choice.
 */
import { isNativeShell } from '@/core/environment'
import { PUSH_MESSAGING, PUSH_MESSAGING_VAPID_KEY } from '@/core/settings'

export const isWebPushAvailable =
  !isNativeShell &&
  typeof window !== 'undefined' &&
  'serviceWorker' in navigator &&
  'Notification' in window &&
  'PushManager' in window

const { apiKey, projectId, messagingSenderId, appId } = PUSH_MESSAGING
export const firebaseSettings = [
  apiKey,
  projectId,
  messagingSenderId,
  appId,
  PUSH_MESSAGING_VAPID_KEY,
]
/**
 * One empty setting rules Firebase out, and readyWorker then registers /sw.js instead.
 */
export const isFirebaseAvailable = !isNativeShell && firebaseSettings.every(Boolean)

/** The worker that shows what arrives while no page is open; registering it again changes nothing. */
export async function readyWorker(): Promise<ServiceWorkerRegistration> {
  await navigator.serviceWorker.register(
    isFirebaseAvailable ? '/firebase-messaging-sw.js' : '/sw.js',
  )
  // `ready` waits until a worker is active, which register() alone doesn't; a push subscription
  // needs an active one.
  return navigator.serviceWorker.ready
}
