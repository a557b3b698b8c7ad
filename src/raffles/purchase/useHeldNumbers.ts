import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { lookNowAndThen } from '@/core/net/polling'
import { useReconnection } from '@/core/net/socket'
import { RAFFLE_LIMITS } from '../constants'
import { LONGEST_HOLD_MS } from './openPurchase'

export const RENEW_EVERY_MS = 2 * 60_000
/** Reservations younger than this aren't renewed, however often the page is hidden and shown. */
const FRESH_MS = 30_000

/**
 * Keeps numbers reserved while their buyer is at the bank, which takes longer than a reservation
 * lasts. The phone may put a hidden page to sleep, so it also renews when the page is hidden and
 * when it is back.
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
  /** Resolves to whether every number got an answer. */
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
    /** The back end holds the numbers until then, even if this page sleeps from now on. */
    heldUntil: renewedAt + RAFFLE_LIMITS.RESERVATION_TIMEOUT_MS,
    renewsUntil,
    /** Before paying: reserves lapsed numbers once more. */
    makeSure: () => renewOlderThan(RAFFLE_LIMITS.RESERVATION_TIMEOUT_MS - FRESH_MS),
  }
}
