import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { lookNowAndThen } from '@/core/net/polling'
import { useReconnection } from '@/core/net/socket'
import { RAFFLE_LIMITS } from '../constants'
import { LONGEST_HOLD_MS } from './openPurchase'

export const RENEW_EVERY_MS = 2 * 60_000
/** A page that is hidden and shown again and again doesn't renew each time. */
const FRESH_MS = 30_000

/**
 * Keeps numbers reserved while their buyer is at the bank, which takes longer than a reservation
 * lasts. The phone may put a hidden page to sleep: it also renews as it goes, and as it is back.
 */
export function useHeldNumbers({
  isOpen,
  since,
  reservedAt,
  renew,
}: {
  isOpen: boolean
  since: number
  reservedAt: number
  /** Resolves to whether every number got its answer. */
  renew: () => Promise<boolean>
}) {
  const [renewsUntil] = useState(since + LONGEST_HOLD_MS)
  const [renewedAt, setRenewedAt] = useState(reservedAt)
  const renewal = useRef<Promise<void>>(null)

  const renewOlderThan = (ageMs: number): Promise<void> => {
    if (!renewal.current && Date.now() - renewedAt >= ageMs) {
      const begunAt = Date.now()
      renewal.current = renew().then((isAnswered) => {
        if (isAnswered) setRenewedAt(begunAt)
        renewal.current = null
      })
    }
    return renewal.current ?? Promise.resolve()
  }
  const keepOn = () => {
    if (isOpen && Date.now() < renewsUntil) void renewOlderThan(FRESH_MS)
  }
  useReconnection(keepOn)
  const keepNow = useEffectEvent(keepOn)
  useEffect(() => lookNowAndThen(() => keepNow(), RENEW_EVERY_MS), [])

  return {
    /** The back end keeps them until then, even if this page sleeps from now on. */
    heldUntil: renewedAt + RAFFLE_LIMITS.RESERVATION_TIMEOUT_MS,
    renewsUntil,
    /** Before paying: what has lapsed meanwhile is reserved once more. */
    makeSure: () => renewOlderThan(RAFFLE_LIMITS.RESERVATION_TIMEOUT_MS - FRESH_MS),
  }
}
