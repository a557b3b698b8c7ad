import { useEffect, useEffectEvent, useInsertionEffect } from 'react'

/**
 * Calls `keep` when the page or its screen goes, as phones close hidden pages without notice, and
 * with each new `held`: a hidden page still gets answers, as the text read from a photo.
 */
export function useKeepOnLeaving(keep: () => void, held?: unknown): void {
  const keepNow = useEffectEvent(keep)
  // An insertion effect, as the others end in a hidden `Activity`, which still holds typed text.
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
