import { isInSight, SIGNS_OF_LIFE } from '@/core/device/inSight'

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
  if (isInSight()) act()
  else {
    for (const sign of SIGNS_OF_LIFE) {
      document.addEventListener(sign, look, { signal: wait.signal, passive: true })
    }
  }
  return () => wait.abort()
}
