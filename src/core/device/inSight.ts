/** A computer goes on showing its page to an empty room, while its owner is on the way with the phone. */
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

/** A phone that shows it untouched is in a hand, or on a motorcycle's handlebar. */
const isComputer = () => matchMedia('(hover: hover) and (pointer: fine)').matches

/** Whether what the page says goes unheard. */
export const isUnheard = (): boolean => document.hidden || (!isInSight() && isComputer())
