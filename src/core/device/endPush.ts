import { isNativeShell } from '@/core/environment'
import { logFailure } from '@/core/net/failures'
import { readStored, writeStored } from '@/core/storage'

/** Who gets this device's notifications, by id. */
const HOLDER_KEY = 'tq_push_holder'

export const pushHolder = () => readStored(HOLDER_KEY)
export const notePushHolder = (id: string | null) => writeStored(HOLDER_KEY, id)

/** From here on nobody's notifications reach this device, until it is registered again. */
export async function endPush(): Promise<void> {
  notePushHolder(null)
  try {
    if (isNativeShell) return await (await import('./push/native')).endNative()
    // Firebase's notifications come through the same subscription, and end with it.
    const registration = await navigator.serviceWorker?.getRegistration()
    const subscription = await registration?.pushManager?.getSubscription()
    await subscription?.unsubscribe()
  } catch (error) {
    logFailure('Notificaciones:', error)
  }
}
