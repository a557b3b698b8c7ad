import { useEffect, useState } from 'react'

/** "1:05" for the time left, counting started seconds. */
export function formatCountdown(ms: number): string {
  const seconds = Math.max(0, Math.ceil(ms / 1000))
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
}

/** The time, looked at anew every so many ms. */
export function useNow(everyMs: number): number {
  const [now, setNow] = useState(Date.now)
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), everyMs)
    return () => clearInterval(timer)
  }, [everyMs])
  return now
}

/** When today began, also on a page that has been open since yesterday. */
export function useToday(): Date {
  const midnight = new Date(useNow(60_000)).setHours(0, 0, 0, 0)
  return new Date(midnight)
}

/** The ms left until a moment, looked at four times a second. */
export const useTimeLeft = (endsAt: number): number => Math.max(0, endsAt - useNow(250))
