import { isNativeShell } from '@/core/environment'
import { http } from '@/core/net/http'
import { loadCode } from '@/core/screens/loadCode'
import { PUSH_MESSAGING, PUSH_MESSAGING_VAPID_KEY } from '@/core/settings'
import { bytesOfBase64Url } from '../base64Url'
import { postSubscription, type PushRegistrationResult, refused } from './registration'

export const isWebPushAvailable =
  !isNativeShell &&
  typeof window !== 'undefined' &&
  'serviceWorker' in navigator &&
  'Notification' in window &&
  'PushManager' in window

const { apiKey, projectId, messagingSenderId, appId } = PUSH_MESSAGING
const firebaseSettings = [apiKey, projectId, messagingSenderId, appId, PUSH_MESSAGING_VAPID_KEY]
export const isFirebaseAvailable = !isNativeShell && firebaseSettings.every(Boolean)

/** The worker that shows what arrives while no page is open; registering it again changes nothing. */
export async function readyWorker(): Promise<ServiceWorkerRegistration> {
  await navigator.serviceWorker.register(
    isFirebaseAvailable ? '/firebase-messaging-sw.js' : '/sw.js',
  )
  return navigator.serviceWorker.ready
}

async function subscribe({ pushManager }: ServiceWorkerRegistration, publicKey: string) {
  const options = { userVisibleOnly: true, applicationServerKey: bytesOfBase64Url(publicKey) }
  try {
    return await pushManager.subscribe(options)
  } catch (error) {
    // One that was made with an older key of the back end stands in the way.
    const outdated = await pushManager.getSubscription()
    if (!outdated) throw error
    await outdated.unsubscribe()
    return pushManager.subscribe(options)
  }
}

async function registerWithWebPush(
  registration: ServiceWorkerRegistration,
): Promise<PushRegistrationResult> {
  const answer = await http
    .get<{ publicKey?: string } | undefined>('/api/webpush/vapid-public-key')
    .catch(() => undefined)
  if (!answer?.publicKey) return refused('missing_webpush_vapid')
  const reason = await postSubscription(await subscribe(registration, answer.publicKey))
  return reason ? refused(reason) : { ok: true, channel: 'webpush' }
}

async function register(): Promise<PushRegistrationResult> {
  try {
    const registration = await readyWorker()
    if (isFirebaseAvailable) {
      const { registerWithFirebase } = await loadCode(() => import('./firebase'))
      return await registerWithFirebase(registration)
    }
    if (firebaseSettings.some(Boolean)) {
      console.warn('Firebase está incompleto: se usa Web Push estándar.')
    }
    return await registerWithWebPush(registration)
  } catch {
    return refused('error')
  }
}

let registering: Promise<PushRegistrationResult> | undefined

/** Registers this browser on its best channel, once notifications are allowed. */
export const registerBrowser = () =>
  (registering ??= register().finally(() => (registering = undefined)))
