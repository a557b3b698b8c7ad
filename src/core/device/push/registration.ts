import { HttpFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { tabUserId } from '@/core/session/storedSession'
import { toast } from '@/ui/overlays/toast'
import { notePushAttempt, notePushHolder } from '../endPush'
import type { Reason } from './result'

/** Registers this device at the back end; returns what went wrong, or nothing. */
async function post(
  path: string,
  body: unknown,
  reasons: Record<number, Reason>,
): Promise<Reason | undefined> {
  const holder = tabUserId()
  notePushAttempt(holder)
  try {
    await http.post(path, body, { __suppress403Toast: true })
    notePushHolder(holder)
  } catch (error) {
    const status = error instanceof HttpFailure ? error.status : undefined
    return reasons[status ?? 0] ?? 'backend_error'
  }
}

export const postToken = (token: string, device_type: 'android' | 'web') =>
  post(
    '/api/push/register-token',
    { token, device_type },
    { 401: 'not_authenticated', 404: 'backend_push_disabled' },
  )

export const postSubscription = (subscription: PushSubscription) =>
  post('/api/webpush/subscribe', { subscription }, { 401: 'not_authenticated' })

/** Shows a notification that arrives while the page is open. */
export function showForegroundNotice(title: string | undefined, body: string | undefined): void {
  const text = `${title || 'TARVOQOR'}: ${body || 'Tienes una nueva notificación'}`
  // Several screens may get the same one: the id shows it once.
  toast.success(text, { id: text, duration: 5000, icon: '🔔' })
}
