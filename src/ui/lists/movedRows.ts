import { CONTROLS } from '@/ui/aimedPresses'
import { rest, REST_MS } from '@/ui/resting'
import { keepFocusInRows } from './focusInRows'

/** So soon after the user has pressed, typed or scrolled, a list changes because of that, as with a filter. */
const ANSWER_MS = 3000
const LISTS = 'ul, ol, tbody, [role=list]'

/**
 * Lets the controls of all rows rest that somebody else has moved: a press was aimed at the row that was
 * there before. The focus of a row that leaves moves to the next one.
 */
export function restMovedRows(signal: AbortSignal): void {
  keepFocusInRows(signal)
  let answeredUntil = 0
  const act = () => (answeredUntil = performance.now() + ANSWER_MS)
  for (const name of ['pointerdown', 'keydown', 'input', 'scroll'])
    addEventListener(name, act, { capture: true, passive: true, signal })

  const observer = new MutationObserver((changes) => {
    if (performance.now() < answeredUntil) return
    for (const { target, addedNodes, nextSibling } of changes) {
      // A change at the end moves no other row.
      if (!nextSibling || !(target as Element).matches(LISTS)) continue
      for (let row = addedNodes[0] ?? nextSibling; row; row = row.nextSibling!)
        if (row instanceof Element)
          row.querySelectorAll(CONTROLS).forEach((one) => rest(one, REST_MS))
    }
  })
  observer.observe(document.body, { childList: true, subtree: true })
  signal.addEventListener('abort', () => observer.disconnect())
}
