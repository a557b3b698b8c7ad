import type { Query } from '@tanstack/react-query'
import { statusOf } from './failures'

declare global {
  interface Window {
    /** Until when the back end has asked for fewer calls, in ms; shared by all bundles. */
    __RATE_LIMIT_UNTIL__?: number
  }
}

/** How many ms are left until the back end takes polls again. */
export function rateLimitLeft(): number {
  const until = typeof window === 'undefined' ? undefined : window.__RATE_LIMIT_UNTIL__
  return typeof until === 'number' ? Math.max(0, until - Date.now()) : 0
}

/**
 * Whether a poll may run now: the page is visible, and the back end hasn't asked for fewer calls.
 */
export function canPollNow(): boolean {
  return document.visibilityState !== 'hidden' && rateLimitLeft() === 0
}

/**
 * The `refetchInterval` of a poll. The query cache skips the turns of a hidden page; a rate limit
 * only delays the next turn, so the poll goes on by itself.
 */
export const pollEvery = (ms: number) => () => ms + rateLimitLeft()

/** Calls `look` each minute, and when the page is shown or hidden; returns how to stop it. */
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
 * The `refetchInterval` of a read that somebody waits for and can't repeat. After a failure it is
 * sent again until it succeeds or is refused: soon without an answer, as the connection may be back
 * at any moment, and later when the back end itself fails.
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
/** Whether an answer is over an hour old: a tab stays open for months, with the prices of then. */
export const isOldRead = (query: Query): boolean => ageOf(query) > OLD_MS

/** Whether a poll has missed its turn, mostly because the page was hidden. */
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
