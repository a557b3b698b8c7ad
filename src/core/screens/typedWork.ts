let typedInto: Element[] = []

/** Notes where people type, until the returned function is called. */
export function watchTypedWork(): () => void {
  const note = ({ target }: Event) => {
    if (!(target instanceof Element) || target.matches('[inputmode=search], [type=search]')) return
    // A dialog or form holds what was typed also in steps that no longer show the field.
    const place = target.closest('[role=dialog]') ?? target.closest('form') ?? target
    typedInto = [...typedInto.filter((one) => one.isConnected && one !== place), place]
  }
  window.addEventListener('input', note, true)
  return () => window.removeEventListener('input', note, true)
}

/** Whether loading the page anew would throw away something that was typed. */
export const hasTypedWork = (): boolean =>
  typedInto.some((place) => place.isConnected && !('value' in place && place.value === ''))

const DIALOG = '[role=dialog]:not([aria-label=Chat])'

/**
 * Whether a dialog would take something typed along, also before the phone dropped the page
 * (`data-restored`). The chat keeps what is written in it.
 */
export const isDialogTypedInto = (): boolean =>
  document.querySelector(`${DIALOG} [data-restored]`) !== null ||
  typedInto.some((place) => place.isConnected && place.matches(DIALOG))
