import { useEffect } from 'react'
import { useLocation, useNavigationType } from 'react-router'

/** Begins each newly opened screen at its top; the back button keeps the browser's own place. */
export function ScrollToTop() {
  const { pathname } = useLocation()
  const isReturn = useNavigationType() === 'POP'
  useEffect(() => {
    if (!isReturn) window.scrollTo(0, 0)
  }, [pathname, isReturn])
  return null
}
