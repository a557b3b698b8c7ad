import { askToStay, hasUnsavedWork } from '@/ui/overlays/unsavedWork'

function askBeforeUnloading(event: Event): void {
  if (hasUnsavedWork()) askToStay(event)
}

/**
 * Makes the browser ask before it closes a page with unsaved work, until the returned function is
 * called. All forms share one listener. `guardHistory` asks on the way to other screens.
 */
export function guardThePage(): () => void {
  window.addEventListener('beforeunload', askBeforeUnloading)
  return () => {
    if (!hasUnsavedWork()) window.removeEventListener('beforeunload', askBeforeUnloading)
  }
}
