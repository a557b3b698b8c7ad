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

export function holdBackFor(seconds: number): void {
  const until = Date.now() + seconds * 1000
  const current = window.__RATE_LIMIT_UNTIL__
  window.__RATE_LIMIT_UNTIL__ = Number.isFinite(current) ? Math.max(current!, until) : until
}

/** Whether a poll may run now: not while the page is hidden or the back end asked for quiet. */
export function canPollNow(): boolean {
  return document.visibilityState !== 'hidden' && rateLimitLeft() === 0
}

/**
 * The `refetchInterval` of a poll. The query cache itself skips the ticks of a hidden page;
 * during a rate limit the next tick waits for its end, so the poll comes back by itself.
 */
export const pollEvery = (ms: number) => () => Math.max(ms, rateLimitLeft())
