import { useEffect, useId, useSyncExternalStore } from 'react'
import { addSpot, askingSpot, leaveExpiredSession, watchRenewal } from './session/expiry'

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
