import { useEffect, useId, useSyncExternalStore } from 'react'
import { addSpot, askingSpot, leaveExpiredSession, pendingRenewal, watchRenewal } from './expiry'
import { useAuth } from './session'
import { tabUserId } from './storedSession'

/** Whether the user is being asked to sign in again. No other question may cover that one. */
export const isRenewingSession = () => pendingRenewal() !== undefined

/** The id of this tab's user, even before the back end has confirmed it; null for a visitor. */
export const useTabOwner = () => useSyncExternalStore(watchRenewal, tabUserId)

/** The id of the user whose cart and unanswered writes show; null for a visitor. */
export function useKeeperId(): string | null {
  const { user } = useAuth()
  const tabOwner = useTabOwner()
  return user?.id ?? (tabOwner || null)
}

/**
 * While its component is mounted, an expired session leaves the page and its user as they are.
 * `isAsked` says that the user must sign in again; `goToLogin` gives the page up.
 */
export function useSessionRenewal() {
  const spot = useId()
  useEffect(() => addSpot(spot), [spot])
  const isAsked = useSyncExternalStore(watchRenewal, () => askingSpot() === spot)
  return { isAsked, goToLogin: () => leaveExpiredSession({ toLogin: true }) }
}
