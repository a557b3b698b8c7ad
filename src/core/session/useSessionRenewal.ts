import { useEffect, useId, useSyncExternalStore } from 'react'
import { addSpot, askingSpot, leaveExpiredSession, pendingRenewal, watchRenewal } from './expiry'
import { useAuth } from './session'
import { tabUserId } from './storedSession'

/** Whether somebody is being asked to sign in again, which no other question may cover. */
export const isRenewingSession = () => pendingRenewal() !== undefined

/** In whose name this tab acts, also while the back end has yet to confirm it; null for a visitor. */
export const useTabOwner = () => useSyncExternalStore(watchRenewal, tabUserId)

/** Whose cart and unanswered writes are at hand, from the start on; null for a visitor. */
export function useKeeperId(): string | null {
  const { user } = useAuth()
  const tabOwner = useTabOwner()
  return user?.id ?? (tabOwner || null)
}

/**
 * While its component is mounted, an expired session takes neither the page nor its user away:
 * `isAsked` says that the person must sign in again. `goToLogin` gives the page up.
 */
export function useSessionRenewal() {
  const spot = useId()
  useEffect(() => addSpot(spot), [spot])
  const isAsked = useSyncExternalStore(watchRenewal, () => askingSpot() === spot)
  return { isAsked, goToLogin: () => leaveExpiredSession({ toLogin: true }) }
}
