import { useRef } from 'react'
import { isOutcomeUnknown, logFailure } from '@/core/net/failures'
import { useReconnection } from '@/core/net/socket'
import { roomApi } from './roomApi'

/**
 * Renews reservations, and gives them back one by one; a refusal doesn't stop the rest. A release
 * without an answer is sent again once the connection is back, as the number stays blocked for
 * minutes otherwise.
 */
export function useReservations(code: string, refresh: () => void) {
  const owed = useRef(new Set<number>())
  const underWay = useRef<Promise<unknown>>(Promise.resolve())

  const sendOwed = async () => {
    for (const idx of owed.current) {
      const failure = await roomApi.releaseRaffleNumber(code, idx).then(
        () => undefined,
        (error: unknown) => error,
      )
      if (failure) logFailure(`Number ${idx} not released:`, failure)
      if (!failure || !isOutcomeUnknown(failure)) owed.current.delete(idx)
    }
    refresh()
  }
  const release = (numbers: number[]) => {
    for (const idx of numbers) owed.current.add(idx)
    underWay.current = underWay.current.then(sendOwed)
    return underWay.current
  }
  useReconnection(() => void (owed.current.size > 0 && release([])))

  /** Called before numbers are reserved anew: a late release would undo that. */
  const keep = (numbers: number[]) => {
    for (const idx of numbers) owed.current.delete(idx)
    return underWay.current
  }

  /** Resolves to whether each number got an answer. The board then shows which were refused. */
  const renew = (numbers: number[]): Promise<boolean> => {
    const renewEach = async () => {
      const failures: unknown[] = []
      for (const idx of numbers) {
        if (owed.current.has(idx)) continue
        await roomApi.reserveRaffleNumber(code, idx).catch((error) => failures.push(error))
      }
      if (failures.length > 0) refresh()
      return !failures.some(isOutcomeUnknown)
    }
    const renewal = underWay.current.then(renewEach)
    underWay.current = renewal
    return renewal
  }
  return { release, keep, renew }
}
