const ROW = 'li, tr, [role=listitem]'
/** The search for a next row ends here: beyond lies another page or dialog. */
const SCREEN = 'main, [role$=dialog], body'
const CONTROL = 'a, button, input, select, textarea, summary'

interface Place {
  parent: Element
  index: number
}

function placesOf(row: Element): Place[] {
  const places: Place[] = []
  let at = row
  for (
    let parent = at.parentElement;
    parent && !parent.matches(SCREEN);
    parent = at.parentElement
  ) {
    places.push({ parent, index: [...parent.children].indexOf(at) })
    at = parent
  }
  return places
}

/** Moves the focus, but never to a button: a second Enter would press it unheard. */
function goTo(element: Element | undefined): boolean {
  if (!(element instanceof HTMLElement) || element.matches(CONTROL)) return false
  if (!element.hasAttribute('tabindex')) element.tabIndex = -1
  element.focus({ preventScroll: true })
  return document.activeElement === element
}

/**
 * When a focused row leaves, moves the focus to the next one, or to the text of an empty list.
 * Otherwise a keyboard would begin again at the top.
 */
export function keepFocusInRows(signal: AbortSignal): void {
  let row: Element | null = null
  let places: Place[] = []
  let address = ''
  /** The focused element, and the row or dialog around it. */
  let held: Element | null = null
  let around: Element | null = null

  const onFocus = ({ target }: FocusEvent) => {
    const focused = target as Element
    // Only for the keyboard: a finger or a mouse aims anew anyway.
    const own = focused.matches(':focus-visible') ? focused.closest(ROW) : null
    const dialog = focused.closest('[role$=dialog]')
    held = focused
    around = own ?? dialog
    // A dialog may ask about a row, and its answer removes that row: so the row is remembered.
    if (dialog && !focused.closest(ROW)) return
    row = own
    if (row) places = placesOf(row)
    address = window.location.href
  }
  const goOn = () => {
    if (!row || row.isConnected) return
    const left = places.filter(({ parent }) => parent.isConnected)
    const [nearest] = left
    const isGone = !nearest || address !== window.location.href
    // The focus fell to the page or the dialog around. If not, a question about the row is open.
    if (!isGone && !document.activeElement?.contains(nearest.parent)) return
    row = null
    if (isGone) return
    const { children } = nearest.parent
    const follower = children[Math.min(nearest.index, children.length - 1)]
    if (!goTo(follower)) left.some(({ parent }) => goTo(parent))
  }
  const onChange = () => {
    if (row?.isConnected) places = placesOf(row)
    // A dialog that closes returns the focus by itself, if its target still exists.
    else if (row) return void setTimeout(goOn)
    // A disabled button sends no event when it disappears, for example with a finished step.
    const isLost = !held?.isConnected && document.activeElement === document.body
    if (isLost && around?.matches(':not([data-closed])')) goTo(around)
  }
  window.addEventListener('focusin', onFocus, { signal })
  const observer = new MutationObserver(onChange)
  observer.observe(document.body, { childList: true, subtree: true })
  signal.addEventListener('abort', () => observer.disconnect())
}
