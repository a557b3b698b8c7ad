import { useEffect, useEffectEvent, useInsertionEffect } from 'react'

/**
 * Keeps what was typed as the page or its screen goes: a phone drops hidden pages without a word. Each new
 * `held` is kept at once, since answers still reach such a page, as what a photo says.
 */
export function useKeepOnLeaving(keep: () => void, held?: unknown): void {
  const keepNow = useEffectEvent(keep)
  // An `Activity` that is hidden ends all other effects, and still holds what was typed.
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
