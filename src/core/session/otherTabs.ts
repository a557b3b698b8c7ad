import { HttpFailure } from '@/core/net/failures'
import { expireSession, forgetExpiry, hasExpiredElsewhere, pendingRenewal } from './expiry'
import { isOwnSession, storedUserId, tabUserId } from './storedSession'

let isReloading = false

/**
 * Brings this tab in line with the stored session. False if that is another user's: the page then
 * reloads, because all that it holds belongs to the former one.
 */
export function followStoredSession(): boolean {
  if (isOwnSession()) {
    // The user chose to keep the page for its typed text, and is now signed in again.
    isReloading = false
    if (pendingRenewal()) forgetExpiry()
  } else if (isReloading) {
    return false
  } else if (storedUserId() === null && (pendingRenewal() || hasExpiredElsewhere())) {
    expireSession()
  } else {
    isReloading = true
    window.location.reload()
  }
  return !isReloading
}

/** A tab that slept or comes back from the history has missed the storage's events. */
export function watchOtherTabs(): () => void {
  const ending = new AbortController()
  for (const event of ['storage', 'pageshow', 'visibilitychange']) {
    window.addEventListener(event, followStoredSession, { signal: ending.signal })
  }
  return () => ending.abort()
}

/**
 * Lets a call leave only for the user that this tab shows. While that user signs in again, reads
 * wait and writes are refused: no write leaves later than it was meant to, or as a visitor's.
 */
export async function admitCall(method: string, path: string): Promise<void> {
  const refusal = (error: string) => new HttpFailure(method, path, 401, { error })
  const caller = tabUserId()
  if (!followStoredSession()) throw refusal('La cuenta cambió en otra pestaña. Recarga la página.')
  if (tabUserId() !== caller) throw refusal('Tu sesión venció')
  const renewal = pendingRenewal()
  if (!renewal || path.startsWith('/api/auth/')) return
  if (method !== 'GET') throw refusal('Tu sesión venció')
  await renewal
  return admitCall(method, path)
}
