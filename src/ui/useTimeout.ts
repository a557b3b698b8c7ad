import { useEffect, useEffectEvent } from 'react'

/**
 * Does something once after `ms`; null waits for nothing. A new `state` starts the time anew, and
 * a screen that closes takes its timers with it.
 */
export function useTimeout(ms: number | null, action: () => void, state?: unknown): void {
  const act = useEffectEvent(action)
  useEffect(() => {
    if (ms === null) return
    const timer = setTimeout(() => act(), ms)
    return () => clearTimeout(timer)
  }, [ms, state])
}
