export const REST_MS = 500
/** What sends, pays or deletes has to be read first. */
const WEIGHTY_REST_MS = 1000

/** The resting controls, each with the function that ends its rest. */
const ends = new Map<Element, () => void>()

/**
 * Lets a control take no press for a moment. It is dimmed and `aria-disabled` meanwhile. Controls for quick
 * presses are `data-quick` and never rest.
 */
export function rest(
  control: Element,
  ms = control.matches('[data-weighty]') ? WEIGHTY_REST_MS : REST_MS,
): void {
  if (control.closest('[data-quick]')) return
  ends.get(control)?.()
  let own = control.getAttribute('aria-disabled')
  const disable = () => {
    control.setAttribute('aria-disabled', 'true')
    changes.takeRecords()
  }
  // A value that React sets during the rest applies after it.
  const keep = ({ length }: MutationRecord[]) => {
    if (length > 0) own = control.getAttribute('aria-disabled')
  }
  const changes = new MutationObserver((records) => {
    keep(records)
    disable()
  })
  const end = () => {
    keep(changes.takeRecords())
    changes.disconnect()
    clearTimeout(timer)
    ends.delete(control)
    control.removeAttribute('data-resting')
    if (own === null) control.removeAttribute('aria-disabled')
    else control.setAttribute('aria-disabled', own)
  }
  const timer = setTimeout(end, ms)
  ends.set(control, end)
  control.setAttribute('data-resting', '')
  changes.observe(control, { attributeFilter: ['aria-disabled'] })
  disable()
}

export const endRests = () => ends.forEach((end) => end())

export function refuseWhileResting(event: Event): void {
  if (!event.isTrusted || !(event.target as Element).closest('[data-resting]')) return
  event.preventDefault()
  event.stopImmediatePropagation()
}
