import { tellsOfMoves } from '@/ui/overlays/closeRequests'
import { hasUnsavedWork, leavesTheScreen, mayLeave } from '@/ui/overlays/unsavedWork'

function askBeforeNavigating(event: NavigateEvent): void {
  const { cancelable, destination, navigationType } = event
  const leaves = () =>
    leavesTheScreen(window.location.href, destination.url, navigationType === 'replace')
  if (cancelable && destination.sameDocument && leaves() && !mayLeave()) event.preventDefault()
}

function askBeforeUnloading(event: Event): void {
  if (hasUnsavedWork()) event.preventDefault()
}

/**
 * Asks before unsaved work is left, until what it returns is called. All of it shares the two
 * listeners, so that several forms ask once.
 */
export function guardThePage(): () => void {
  // Elsewhere `listenToHistory` asks.
  const navigation = tellsOfMoves() ? window.navigation : undefined
  navigation?.addEventListener('navigate', askBeforeNavigating)
  window.addEventListener('beforeunload', askBeforeUnloading)
  return () => {
    if (hasUnsavedWork()) return
    navigation?.removeEventListener('navigate', askBeforeNavigating)
    window.removeEventListener('beforeunload', askBeforeUnloading)
  }
}
