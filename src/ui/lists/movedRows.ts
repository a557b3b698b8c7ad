import { keepFocusInRows } from './focusInRows'

const REST_MS = 500
/**
 * Rows that change within this time after a press or key elsewhere are its answer, for example to a
 * filter.
 */
const ANSWER_MS = 3000
/**
 * The same for a press in the list itself: only what follows at once, such as a row that unfolds.
 */
const AT_ONCE_MS = 100
const LISTS = 'ul, ol, tbody'
/**
 * Long lists add and remove rows while one scrolls, so they count only when nothing has scrolled.
 */
const RESTING_LISTS = `${LISTS}, [role=list]`

/**
 * Rows that a colleague or a live event has moved take no press for a moment: the finger was aimed
 * at what lay there before. If the row with the focus leaves, the next one gets it.
 */
export function restMovedRows(signal: AbortSignal): void {
  let act = { at: -Infinity, on: null as Node | null }
  let aimedAt = 0
  let scrolledAt = -Infinity
  /** The rows from `from` on have moved. */
  let moves: { from: Node; at: number }[] = []

  const note = ({ timeStamp, target }: Event) => {
    aimedAt = timeStamp
    act = { at: timeStamp, on: target instanceof Node ? target : null }
  }
  const isMoved = (target: Node, { from, at }: (typeof moves)[number]) =>
    aimedAt < at + REST_MS &&
    from.parentNode?.contains(target) &&
    (from.contains(target) ||
      from.compareDocumentPosition(target) & Node.DOCUMENT_POSITION_FOLLOWING)
  const onClick = (event: MouseEvent) => {
    if (!event.isTrusted || event.detail === 0) return
    if (!moves.some((move) => isMoved(event.target as Node, move))) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  const keepFocus = keepFocusInRows(signal)
  const observer = new MutationObserver((changes) => {
    keepFocus()
    const at = new Event('').timeStamp
    const lists = at - scrolledAt < REST_MS ? LISTS : RESTING_LISTS
    moves = moves.filter((move) => at - move.at < REST_MS)
    // The pressed row itself leaves the list, or moves within it: that surprises nobody.
    const isOwn = changes.some(({ addedNodes }) =>
      [...addedNodes].some((row) => row.contains(act.on)),
    )
    for (const { target, addedNodes, nextSibling } of changes) {
      if (!nextSibling || !(target as Element).matches(lists)) continue
      const isAmong = !isOwn && target.contains(act.on)
      if (at - act.at > (isAmong ? AT_ONCE_MS : ANSWER_MS))
        moves.push({ from: addedNodes[0] ?? nextSibling, at })
    }
  })

  observer.observe(document.body, { childList: true, subtree: true })
  signal.addEventListener('abort', () => observer.disconnect())
  for (const name of ['pointerdown', 'keydown', 'wheel'] as const)
    window.addEventListener(name, note, { capture: true, passive: true, signal })
  const onScroll = ({ timeStamp }: Event) => void (scrolledAt = timeStamp)
  window.addEventListener('scroll', onScroll, { capture: true, passive: true, signal })
  window.addEventListener('click', onClick, { capture: true, signal })
}
