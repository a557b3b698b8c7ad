/** A computer goes on showing its page to an empty room, while its owner is on the way with the phone. */
const ALONE_MS = 3 * 60_000
const SIGNS_OF_LIFE = ['pointermove', 'pointerdown', 'keydown', 'wheel', 'visibilitychange']

let lastSignAt = Date.now()
for (const sign of SIGNS_OF_LIFE) {
  document.addEventListener(sign, () => (lastSignAt = Date.now()), { capture: true, passive: true })
}

/**
 * Does what counts as seen, once somebody sees the page: a phone in a pocket may drop it, and with it what
 * nobody has read yet. Gives the way to call it off.
 */
export function onceShown(act: () => void): () => void {
  const wait = new AbortController()
  const look = () => {
    if (document.hidden) return
    wait.abort()
    act()
  }
  if (!document.hidden && Date.now() - lastSignAt < ALONE_MS) act()
  else {
    for (const sign of SIGNS_OF_LIFE) {
      document.addEventListener(sign, look, { signal: wait.signal, passive: true })
    }
  }
  return () => wait.abort()
}
