/*
 * Registers a browser for push. The worker is readied first; then Firebase takes over if its
 * settings are complete, else a standard Web Push subscription is made with the back end's key and
 * posted there. What goes wrong on the way comes back as a refused result, not as a rejection.
 */
import { http } from '@/core/net/http'
import { loadCode } from '@/core/screens/loadCode'
import { bytesOfBase64Url } from '../base64Url'
import { firebaseSettings, isFirebaseAvailable, readyWorker } from './available'
import { postSubscription } from './registration'
import { type PushRegistrationResult, refused } from './result'

async function subscribe({ pushManager }: ServiceWorkerRegistration, publicKey: string) {
  const options = { userVisibleOnly: true, applicationServerKey: bytesOfBase64Url(publicKey) }
  try {
    return await pushManager.subscribe(options)
  } catch (error) {
    // A subscription that was made with an older key of the back end stands in the way.
    const outdated = await pushManager.getSubscription()
    // With no subscription in the way, the cause lies elsewhere and trying again wouldn't help:
    // the first error stands.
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
  // A failed request and an answer without a key end alike here.
  if (!answer?.publicKey) return refused('missing_webpush_vapid')
  const reason = await postSubscription(await subscribe(registration, answer.publicKey))
  return reason ? refused(reason) : { ok: true, channel: 'webpush' }
}

async function register(): Promise<PushRegistrationResult> {
  try {
    const registration = await readyWorker()
    if (isFirebaseAvailable) {
      const { registerWithFirebase } = await loadCode(() => import('./firebase'))
      // The `await` keeps a rejection inside this try; a bare return would let it slip past the
      // catch.
      return await registerWithFirebase(registration)
    }
    // With three of the five settings filled in this warns; with none, Web Push is the plain
    // choice and nothing is said.
    if (firebaseSettings.some(Boolean)) {
      console.warn('Firebase está incompleto: se usa Web Push estándar.')
    }
    return await registerWithWebPush(registration)
  } catch {
    return refused('error')
  }
}

/**
 * Calls that overlap share this promise. It is cleared once settled, so a later call registers
 * afresh, also after a refusal.
 */
let registering: Promise<PushRegistrationResult> | undefined

/** Registers this browser on the best channel that it has, once notifications are allowed. */
export const registerBrowser = () =>
  (registering ??= register().finally(() => (registering = undefined)))
