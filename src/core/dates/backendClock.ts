/** By so many ms the back end's clock is ahead of this device's; 0 for one that is right to the minute. */
let ahead = 0

const RIGHT_MS = 60_000
/** What took longer may have been answered before the phone slept. */
const PROMPT_MS = 30_000

/**
 * Many phones are minutes or a day off, or a whole hour where the clock was set by hand in another zone.
 * Each answer names its time.
 */
export function compareClocks({ headers }: Response, askedAt: number): void {
  const now = Date.now()
  const difference = Date.parse(headers.get('date') ?? '') - now
  if (Number.isNaN(difference) || now - askedAt > PROMPT_MS) return
  ahead = Math.abs(difference) < RIGHT_MS ? 0 : difference
}

/** A moment that the back end names, in ms by this device's clock, as `Date.now()` and `useNow` count. */
export const timeHere = (moment: string | null | undefined): number =>
  Date.parse(moment ?? '') - ahead

/** What the time is for the back end. */
export const backendNow = (): number => Date.now() + ahead
export const backendDate = (): Date => new Date(backendNow())
