import { useEffect, useEffectEvent, useRef } from 'react'
import { useLocation, useNavigationType } from 'react-router'

/**
 * Whoever hears the page, or has only keys, goes on at the new screen's title: the link that they pressed
 * went with the last one, or stands in the frame and says nothing new.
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
  // Its code may still be on its way.
  const observer = new MutationObserver(look)
  observer.observe(document.body, { childList: true, subtree: true })
  look()
  return () => observer.disconnect()
}

/** Begins each newly opened screen at its top; the back button keeps the browser's own place. */
export function ScrollToTop() {
  const { pathname } = useLocation()
  const isReturn = useNavigationType() === 'POP'
  // Only another path counts: a filter that changes the query leaves the reader where they are.
  const begin = useEffectEvent(() => {
    if (!isReturn) window.scrollTo(0, 0)
  })
  useEffect(() => begin(), [pathname])
  // The browser itself begins the first one.
  const shown = useRef(pathname)
  useEffect(() => {
    if (shown.current === pathname) return
    shown.current = pathname
    return goToTitle()
  }, [pathname])
  return null
}
