import { useEffect, useEffectEvent, useRef } from 'react'
import { useLocation, useNavigationType } from 'react-router'

/**
 * Moves the focus to the new screen's title, for screen readers and keyboards: the pressed link has
 * gone with the last screen, or is part of the frame.
 */
function goToTitle(): () => void {
  const look = () => {
    const isElsewhere = document.activeElement?.closest('main, [role$=dialog]')
    const title = document.querySelector('h1')
    if (!isElsewhere && !title) return
    observer.disconnect()
    if (isElsewhere || !title) return
    title.tabIndex = -1
    title.focus({ preventScroll: true })
  }
  // The screen's code may still be loading.
  const observer = new MutationObserver(look)
  observer.observe(document.body, { childList: true, subtree: true })
  look()
  return () => observer.disconnect()
}

/** Begins each new screen at its top. After Back, the browser restores its own place. */
export function ScrollToTop() {
  const { pathname } = useLocation()
  const isReturn = useNavigationType() === 'POP'
  // Only a new path counts: a filter that changes the query leaves the page where it is.
  const begin = useEffectEvent(() => {
    if (!isReturn) window.scrollTo(0, 0)
  })
  useEffect(() => begin(), [pathname])
  // On the first screen, the browser itself sets the focus.
  const shown = useRef(pathname)
  useEffect(() => {
    if (shown.current === pathname) return
    shown.current = pathname
    return goToTitle()
  }, [pathname])
  return null
}
