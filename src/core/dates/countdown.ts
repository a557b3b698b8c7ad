import { useEffect, useState } from 'react'
import { backendNow } from './backendClock'

/** The time left as "1:05"; a second that has begun counts whole. */
export function formatCountdown(ms: number): string {
  const seconds = Math.max(0, Math.ceil(ms / 1000))
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
}

const deviceNow = () => Date.now()

/**
 * The current time, updated every `everyMs`; by this device's clock, unless another one is given.
 */
export function useNow(everyMs: number, clock = deviceNow): number {
  const [now, setNow] = useState(clock)
  useEffect(() => {
    const timer = setInterval(() => setNow(clock()), everyMs)
    return () => clearInterval(timer)
  }, [everyMs, clock])
  return now
}

/** Today's midnight. It moves on by itself on a page that stays open over night. */
export function useToday(): Date {
  const midnight = new Date(useNow(60_000, backendNow)).setHours(0, 0, 0, 0)
  return new Date(midnight)
}

/** The ms left until a moment, updated four times a second. */
export const useTimeLeft = (endsAt: number): number => Math.max(0, endsAt - useNow(250))
