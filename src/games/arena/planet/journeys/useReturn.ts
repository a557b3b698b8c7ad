import { useEffect, useEffectEvent } from 'react'
import { useNow } from '@/core/dates/countdown'
import type { PlanetState } from '@/games/arena/planetRecords'
import { countdownText, nextEnd } from './fleet'

/** The time until the next expedition is back. Then the planet's state is read again. */
export function useReturn(state: PlanetState, readAt: number, onReturn: () => void) {
  const now = useNow(1000)
  const end = nextEnd(state, readAt)
  const tell = useEffectEvent(onReturn)
  useEffect(() => {
    if (end === undefined) return
    const timer = setTimeout(() => tell(), Math.max(0, end - Date.now()))
    return () => clearTimeout(timer)
  }, [end])
  return end !== undefined && end > now ? countdownText(end - now) : undefined
}
