/** How many ms the back end's clock is ahead; 0 if it differs by less than a minute. */
let ahead = 0

const RIGHT_MS = 60_000
/** A slower answer isn't compared: the phone may have slept since it was sent. */
const PROMPT_MS = 30_000

/**
 * Learns from an answer's `date` header how far off this device's clock is. Many phones are minutes
 * or a day off, or a whole hour where the clock was set by hand in another zone.
 */
export function compareClocks({ headers }: Response, askedAt: number): void {
  const now = Date.now()
  const difference = Date.parse(headers.get('date') ?? '') - now
  if (Number.isNaN(difference) || now - askedAt > PROMPT_MS) return
  ahead = Math.abs(difference) < RIGHT_MS ? 0 : difference
}

/** A moment that the back end names, by this device's clock: comparable with `Date.now()`. */
export const timeHere = (moment: string | null | undefined): number =>
  Date.parse(moment ?? '') - ahead

/** The time by the back end's clock. */
export const backendNow = (): number => Date.now() + ahead
export const backendDate = (): Date => new Date(backendNow())
