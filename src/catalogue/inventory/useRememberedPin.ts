import { useEffect, useState } from 'react'

const REMEMBERED_MS = 60_000

/** The store's PIN for a minute after it was last accepted, in memory only. */
export function useRememberedPin() {
  const [held, setHeld] = useState<{ pin: string; until: number } | null>(null)
  useEffect(() => {
    if (!held) return
    const timer = setTimeout(() => setHeld(null), held.until - Date.now())
    return () => clearTimeout(timer)
  }, [held])
  return {
    isHeld: held !== null,
    // Also checks the time, as timers are late on a tablet that has slept.
    read: () => (held && Date.now() < held.until ? held.pin : null),
    remember: (pin: string) => setHeld({ pin, until: Date.now() + REMEMBERED_MS }),
    forget: () => setHeld(null),
  }
}
