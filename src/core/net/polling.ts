import type { Query } from '@tanstack/react-query'
import { statusOf } from './failures'

declare global {
  interface Window {
    /** Time in ms until which the back end asked us to hold back; shared by every chunk. */
    __RATE_LIMIT_UNTIL__?: number
  }
}

/** How long the back end still wants to be left alone, in ms. */
export function rateLimitLeft(): number {
  const until = typeof window === 'undefined' ? undefined : window.__RATE_LIMIT_UNTIL__
  return typeof until === 'number' ? Math.max(0, until - Date.now()) : 0
}

/** Whether a poll may run now: not while the page is hidden or the back end asked for quiet. */
export function canPollNow(): boolean {
  return document.visibilityState !== 'hidden' && rateLimitLeft() === 0
}

/**
 * The `refetchInterval` of a poll. The query cache itself skips the ticks of a hidden page; a rate
 * limit is waited out before the next turn, so the poll comes back by itself.
 */
export const pollEvery = (ms: number) => () => ms + rateLimitLeft()

/** Looks each minute and whenever the page comes into sight or leaves it, until what it returns is called. */
export function lookNowAndThen(look: () => void, everyMs = 60_000): () => void {
  const timer = setInterval(look, everyMs)
  document.addEventListener('visibilitychange', look)
  return () => {
    clearInterval(timer)
    document.removeEventListener('visibilitychange', look)
  }
}

const NO_ANSWER_MS = 4000
const FAILED_MS = 15_000

/**
 * The `refetchInterval` of a read that somebody waits for, and nobody repeats by hand: once it has failed, it
 * is sent again until it comes, or is refused. A line may be back at any moment; a back end that answers with a
 * failure may do so for days.
 */
export function untilItComes({
  state: { error },
}: {
  state: { error: Error | null }
}): number | false {
  const status = statusOf(error)
  if (error === null || [401, 403, 404].includes(status!)) return false
  return (status === undefined ? NO_ANSWER_MS : FAILED_MS) + rateLimitLeft()
}

/** How long ago a read was last answered, in ms. */
const ageOf = ({ state }: Query) => Date.now() - Math.max(state.dataUpdatedAt, state.errorUpdatedAt)

const OLD_MS = 3_600_000
/** A phone's tab lives for months: a shop would show the prices of then as today's. */
export const isOldRead = (query: Query): boolean => ageOf(query) > OLD_MS

/** Whether a read is polled and has missed its turn, as happens while the page is hidden. */
export function isPollOverdue(query: Query): boolean {
  const age = ageOf(query)
  return (
    canPollNow() &&
    query.observers.some(({ options: { refetchInterval } }) => {
      const ms = typeof refetchInterval === 'function' ? refetchInterval(query) : refetchInterval
      return typeof ms === 'number' && ms > 0 && age >= ms
    })
  )
}
