const ROW = 'li, tr, [role=listitem]'
/** Nothing in it takes the row's place: another page came, or the dialog around the row has closed. */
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

/** Never to a button: a second Enter would press what nobody has heard yet. */
function goTo(element: Element | undefined): boolean {
  if (!(element instanceof HTMLElement) || element.matches(CONTROL)) return false
  if (!element.hasAttribute('tabindex')) element.tabIndex = -1
  element.focus({ preventScroll: true })
  return document.activeElement === element
}

/**
 * A row that leaves takes the focus with it, and a keyboard or a screen reader would begin again at the
 * top of the page. It goes on where the row stood: at the next one, or at what an empty list says.
 * Call what this gives after each change of the page.
 */
export function keepFocusInRows(signal: AbortSignal): () => void {
  let row: Element | null = null
  let places: Place[] = []
  let address = ''
  /** What has the focus, and the row or the dialog in which it lies. */
  let held: Element | null = null
  let around: Element | null = null

  const onFocus = ({ target }: FocusEvent) => {
    const focused = target as Element
    // A finger or a mouse aims anew anyway.
    const own = focused.matches(':focus-visible') ? focused.closest(ROW) : null
    const dialog = focused.closest('[role$=dialog]')
    held = focused
    around = own ?? dialog
    // What is asked about a row is asked in a dialog, and its answer takes the row away.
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
    // It fell to the page, or to the dialog around it; else a question about the row is still open.
    if (!isGone && !document.activeElement?.contains(nearest.parent)) return
    row = null
    if (isGone) return
    const { children } = nearest.parent
    const follower = children[Math.min(nearest.index, children.length - 1)]
    if (!goTo(follower)) left.some(({ parent }) => goTo(parent))
  }
  window.addEventListener('focusin', onFocus, { signal })
  return () => {
    if (row?.isConnected) places = placesOf(row)
    // A dialog that closes returns the focus by itself, if there is still somewhere to return it to.
    else if (row) return void setTimeout(goOn)
    // A button that rested while it sent gives no sign when it goes with its step.
    const isLost = !held?.isConnected && document.activeElement === document.body
    if (isLost && around?.matches(':not([data-closed])')) goTo(around)
  }
}
