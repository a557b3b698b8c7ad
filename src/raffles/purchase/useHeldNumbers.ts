import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useReconnection } from '@/core/net/socket'
import { RAFFLE_LIMITS } from '../constants'
import { LONGEST_HOLD_MS } from './openPurchase'

const RENEW_EVERY_MS = 2 * 60_000
/** A page that is hidden and shown again and again doesn't renew each time. */
const FRESH_MS = 30_000

/**
 * Keeps numbers reserved while their buyer is at the bank, which takes longer than a reservation
 * lasts. The phone may put a hidden page to sleep: it also renews as it goes, and as it is back.
 */
export function useHeldNumbers({
  isOpen,
  since,
  renew,
}: {
  isOpen: boolean
  since: number
  /** Resolves to whether every number got its answer. */
  renew: () => Promise<boolean>
}) {
  const [heldUntil] = useState(since + LONGEST_HOLD_MS)
  const [openedAt] = useState(Date.now)
  const renewedAt = useRef(openedAt)
  const renewal = useRef<Promise<void>>(null)

  const renewOlderThan = (ageMs: number): Promise<void> => {
    if (!renewal.current && Date.now() - renewedAt.current >= ageMs) {
      const begunAt = Date.now()
      renewal.current = renew().then((isAnswered) => {
        if (isAnswered) renewedAt.current = begunAt
        renewal.current = null
      })
    }
    return renewal.current ?? Promise.resolve()
  }
  const keepOn = () => {
    if (isOpen && Date.now() < heldUntil) void renewOlderThan(FRESH_MS)
  }
  useReconnection(keepOn)
  const keepNow = useEffectEvent(keepOn)
  useEffect(() => {
    const keep = () => keepNow()
    const timer = setInterval(keep, RENEW_EVERY_MS)
    document.addEventListener('visibilitychange', keep)
    return () => {
      clearInterval(timer)
      document.removeEventListener('visibilitychange', keep)
    }
  }, [])

  return {
    heldUntil,
    /** Before paying: what has lapsed meanwhile is reserved once more. */
    makeSure: () => renewOlderThan(RAFFLE_LIMITS.RESERVATION_TIMEOUT_MS - FRESH_MS),
  }
}
