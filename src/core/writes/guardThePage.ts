import { askToStay, hasUnsavedWork } from '@/ui/overlays/unsavedWork'

function askBeforeUnloading(event: Event): void {
  if (hasUnsavedWork()) askToStay(event)
}

/**
 * Asks before unsaved work is lost with the page, until what it returns is called. All of it shares
 * the listener, so that several forms ask once. Ways to another screen ask by `guardHistory`.
 */
export function guardThePage(): () => void {
  window.addEventListener('beforeunload', askBeforeUnloading)
  return () => {
    if (!hasUnsavedWork()) window.removeEventListener('beforeunload', askBeforeUnloading)
  }
}
