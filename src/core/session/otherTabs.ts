import { HttpFailure } from '@/core/net/failures'
import { expireSession, forgetExpiry, hasExpiredElsewhere, pendingRenewal } from './expiry'
import { isOwnSession, storedUserId, tabUserId } from './storedSession'

let isReloading = false

/**
 * Brings this tab in line with the stored session. False when that is no longer its own: the page
 * then loads anew, for all that it holds belongs to the one before.
 */
export function followStoredSession(): boolean {
  if (isOwnSession()) {
    // Somebody kept the page for what was typed there, and its account is back.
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

/** A tab that slept or came back from the history has missed the storage's events. */
export function watchOtherTabs(): () => void {
  const ending = new AbortController()
  for (const event of ['storage', 'pageshow', 'visibilitychange']) {
    window.addEventListener(event, followStoredSession, { signal: ending.signal })
  }
  return () => ending.abort()
}

/**
 * Lets a call leave only in the name of the person whom this tab shows. While they sign in again,
 * reads wait; a write never goes out later than it was asked for, nor as a visitor's.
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
