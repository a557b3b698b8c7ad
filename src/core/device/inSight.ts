/** A computer that nobody has touched for this long shows its page to an empty room. */
const ALONE_MS = 3 * 60_000
export const SIGNS_OF_LIFE = [
  'pointermove',
  'pointerdown',
  'keydown',
  'wheel',
  'visibilitychange',
] as const

let lastSignAt = Date.now()
const noteSign = () => void (lastSignAt = Date.now())
for (const sign of SIGNS_OF_LIFE) {
  globalThis.document?.addEventListener(sign, noteSign, { capture: true, passive: true })
}

/** Whether somebody sees the page now, as far as it can tell. */
export const isInSight = (): boolean => !document.hidden && Date.now() - lastSignAt < ALONE_MS

/** A phone is different: untouched, it may be in a hand, or on a motorcycle's handlebar. */
const isComputer = () => matchMedia('(hover: hover) and (pointer: fine)').matches

/** Whether nobody notices what the page says. */
export const isUnheard = (): boolean => document.hidden || (!isInSight() && isComputer())
