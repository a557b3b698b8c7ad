import { useEffect, useEffectEvent } from 'react'

/** Keeps what was typed as the page or its screen goes: a phone drops hidden pages without a word. */
export function useKeepOnLeaving(keep: () => void): void {
  const keepNow = useEffectEvent(keep)
  useEffect(() => {
    const leave = () => keepNow()
    const events = new AbortController()
    document.addEventListener('visibilitychange', leave, { signal: events.signal })
    window.addEventListener('pagehide', leave, { signal: events.signal })
    return () => {
      events.abort()
      leave()
    }
  }, [])
}
