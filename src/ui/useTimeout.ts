import { useEffect, useEffectEvent } from 'react'

/** Calls `action` once after `ms`; null stops it. A new `state` starts the time again. */
export function useTimeout(ms: number | null, action: () => void, state?: unknown): void {
  const act = useEffectEvent(action)
  useEffect(() => {
    if (ms === null) return
    const timer = setTimeout(() => act(), ms)
    return () => clearTimeout(timer)
  }, [ms, state])
}
