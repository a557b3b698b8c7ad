let typedInto: Element[] = []

/** Notes where the user types, until the returned function is called. */
export function watchTypedWork(): () => void {
  const note = ({ target }: Event) => {
    if (!(target instanceof Element) || target.matches('[inputmode=search], [type=search]')) return
    // The whole dialog or form counts: later steps may no longer show the field.
    const place = target.closest('[role=dialog]') ?? target.closest('form') ?? target
    typedInto = [...typedInto.filter((one) => one.isConnected && one !== place), place]
  }
  window.addEventListener('input', note, true)
  return () => window.removeEventListener('input', note, true)
}

/** Whether a reload would lose typed text. */
export const hasTypedWork = (): boolean =>
  typedInto.some((place) => place.isConnected && !('value' in place && place.value === ''))

const DIALOG = '[role=dialog]:not([aria-label=Chat])'

/**
 * Whether closing a dialog would lose typed text, also text that was restored after the phone had
 * closed the page (`data-restored`). The chat keeps its own.
 */
export const isDialogTypedInto = (): boolean =>
  document.querySelector(`${DIALOG} [data-restored]`) !== null ||
  typedInto.some((place) => place.isConnected && place.matches(DIALOG))
