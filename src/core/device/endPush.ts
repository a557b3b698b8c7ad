import { isNativeShell } from '@/core/environment'
import { logFailure } from '@/core/net/failures'
import { readStored, writeStored } from '@/core/storage'

/** Who gets this device's notifications, by id. */
const HOLDER_KEY = 'tq_push_holder'
/** Before an id: whether the back end has heard of it isn't sure, as the page may be left meanwhile. */
const UNSURE = '?'

export const notePushHolder = (id: string | null) => writeStored(HOLDER_KEY, id)
export const notePushAttempt = (id: string | null) => notePushHolder(UNSURE + (id ?? ''))

/** With a session that ended elsewhere the back end also forgot this device: the next one registers it anew. */
export function doubtPush(id: string): void {
  if (readStored(HOLDER_KEY) === id) notePushAttempt(id)
}

/** Firebase's notifications come through it too, and end with it. */
const readSubscription = async () =>
  (await navigator.serviceWorker?.getRegistration())?.pushManager?.getSubscription()

export async function getsPush(id: string): Promise<boolean> {
  if (readStored(HOLDER_KEY) !== id) return false
  // Whoever blocks notifications ends the browser's subscription, and allowing them brings none back.
  return isNativeShell || Boolean(await readSubscription().catch(() => null))
}

/** Whether this device may still get what is meant for somebody else. */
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

/** From here on nobody's notifications reach this device, until it is registered again. */
export const endPush = () => (ending ??= end().finally(() => (ending = undefined)))
