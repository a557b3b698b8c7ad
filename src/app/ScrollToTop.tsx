import { useEffect, useEffectEvent } from 'react'
import { useLocation, useNavigationType } from 'react-router'

/** Begins each newly opened screen at its top; the back button keeps the browser's own place. */
export function ScrollToTop() {
  const { pathname } = useLocation()
  const isReturn = useNavigationType() === 'POP'
  // Only another path counts: a filter that changes the query leaves the reader where they are.
  const begin = useEffectEvent(() => {
    if (!isReturn) window.scrollTo(0, 0)
  })
  useEffect(() => begin(), [pathname])
  return null
}
