import { isNativeShell } from '@/core/environment'
import { logFailure } from '@/core/net/failures'
import { readStored, writeStored } from '@/core/storage'

/** The id of the user whose notifications this device gets. */
const HOLDER_KEY = 'tq_push_holder'
/** Stands before an id while the back end may not have registered it yet. */
const UNSURE = '?'

export const notePushHolder = (id: string | null) => writeStored(HOLDER_KEY, id)
export const notePushAttempt = (id: string | null) => notePushHolder(UNSURE + (id ?? ''))

/** A session that ends elsewhere also ends its notifications: the next one registers anew. */
export function doubtPush(id: string): void {
  if (readStored(HOLDER_KEY) === id) notePushAttempt(id)
}

/** Firebase's notifications use this subscription too, and end with it. */
const readSubscription = async () =>
  (await navigator.serviceWorker?.getRegistration())?.pushManager?.getSubscription()

export async function getsPush(id: string): Promise<boolean> {
  if (readStored(HOLDER_KEY) !== id) return false
  // Blocking notifications ends the subscription, and allowing them again doesn't restore it.
  return isNativeShell || Boolean(await readSubscription().catch(() => null))
}

/** Whether this device may still get another user's notifications. */
export function mayGetOthersPush(id: string): boolean {
  const holder = readStored(HOLDER_KEY)
  return holder !== null && holder !== id && holder !== UNSURE + id
}

async function end(): Promise<void> {
  notePushAttempt(null)
  try {
    if (isNativeShell) await (await import('./push/native')).endNative()
    else await (await readSubscription())?.unsubscribe()
    if (readStored(HOLDER_KEY) === UNSURE) notePushHolder(null)
  } catch (error) {
    logFailure('Notificaciones:', error)
  }
}

let ending: Promise<void> | undefined

/** Ends all notifications on this device, until it is registered again. */
export const endPush = () => (ending ??= end().finally(() => (ending = undefined)))
