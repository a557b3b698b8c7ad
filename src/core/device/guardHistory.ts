import { telegramWebApp } from '@/core/session/telegram'
import { topLayer } from '@/ui/overlays/layers'
import { leavesTheScreen, mayLeave } from '@/ui/overlays/unsavedWork'

/** A move by the program itself takes less than this; a later one is a press of Back. */
const OWN_MOVE_MS = 1000
const DOUBLE_PRESS_MS = 500

const stay = () => undefined

/** The router numbers the steps of the history. */
const placeNow = (): number => window.history.state?.idx ?? 0

/**
 * Asks before Back closes a dialog or loses typed work. Browsers tell of Back only afterwards, or
 * let a page refuse it only once, so the page goes forward again before the router notices: this
 * has to listen first. Links and buttons that would lose work lead nowhere.
 */
export function guardHistory(): void {
  const { history } = window
  const go = history.go.bind(history)
  const where = () => ({ place: placeNow(), address: window.location.href })
  /** What the screen shows. The browser's own place may differ for a moment. */
  let shown = where()
  let onReturn: (() => void) | undefined
  let retry: ReturnType<typeof setTimeout>
  let movedItselfAt = -Infinity
  let returnedAt = -Infinity

  const comeBack = () => go(shown.place - placeNow())

  const onMove = (event: PopStateEvent) => {
    // A link to a part of the same page has no state.
    if (!history.state) return
    const isBack = placeNow() < shown.place
    const isPress = isBack && event.timeStamp - movedItselfAt > OWN_MOVE_MS
    const isOut = isBack && history.state.isDoorstep
    movedItselfAt = -Infinity
    if (onReturn) {
      event.stopImmediatePropagation()
      clearTimeout(retry)
      // Another Back came meanwhile, so the page isn't there yet.
      if (placeNow() !== shown.place) return void (retry = setTimeout(comeBack, 100))
      const act = onReturn
      onReturn = undefined
      returnedAt = event.timeStamp
      return act()
    }
    // The second of two quick presses may count from where the first had led for a moment.
    const isDouble = event.timeStamp - returnedAt < DOUBLE_PRESS_MS && placeNow() < shown.place - 1
    const answer = isPress ? (isDouble ? stay : topLayer()?.close) : undefined
    const leaves = isOut || leavesTheScreen(shown.address, window.location.href)
    if (answer || (leaves && !mayLeave())) {
      event.stopImmediatePropagation()
      onReturn = answer ?? stay
      return comeBack()
    }
    shown = where()
    if (!isOut) return
    event.stopImmediatePropagation()
    // The user has agreed to lose this work: the browser needn't ask again.
    for (const form of document.querySelectorAll('[data-unsaved]')) {
      form.removeAttribute('data-unsaved')
    }
    go(-1)
  }
  window.addEventListener('popstate', onMove, true)

  // The router moves by these methods, and doesn't ask before.
  history.go = (by) => {
    movedItselfAt = performance.now()
    go(by)
  }
  history.back = () => history.go(-1)
  for (const name of ['pushState', 'replaceState'] as const) {
    const write = history[name].bind(history)
    history[name] = (state, unused, url) => {
      const next = new URL(url ?? '', window.location.href).href
      const isRedirect = name === 'replaceState'
      if (leavesTheScreen(shown.address, next, isRedirect) && !mayLeave()) return
      // The place to return to is gone, and going on by 0 steps would load the page anew.
      onReturn = undefined
      clearTimeout(retry)
      write(state, unused, url)
      shown = where()
    }
  }

  // These need no extra step: browsers with a `CloseWatcher` ask by themselves before typed work is
  // lost, and Telegram's Back never leads to another site.
  const needsDoorstep = !('CloseWatcher' in window) && !telegramWebApp()
  if (needsDoorstep) import('./doorstep').catch(() => undefined)
}
