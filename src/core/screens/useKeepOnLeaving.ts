import { useEffect, useEffectEvent, useInsertionEffect } from 'react'

/**
 * Calls `keep` when the page is hidden or its screen closes: phones end hidden pages without
 * notice. It also calls it with each new `held`, since a hidden page still gets answers, such as
 * the text read from a photo.
 */
export function useKeepOnLeaving(keep: () => void, held?: unknown): void {
  const keepNow = useEffectEvent(keep)
  // All other effects end when an `Activity` is hidden, though it still holds typed text.
  useInsertionEffect(() => {
    const events = new AbortController()
    const leave = () => keepNow()
    document.addEventListener('visibilitychange', leave, { signal: events.signal })
    window.addEventListener('pagehide', leave, { signal: events.signal })
    return () => events.abort()
  }, [])
  useEffect(() => {
    if (held !== undefined) keepNow()
  }, [held])
  useEffect(() => () => keepNow(), [])
}
