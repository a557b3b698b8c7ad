import { isInSight, SIGNS_OF_LIFE } from '@/core/device/inSight'

/**
 * Calls `act` once the user sees the page, for what counts as read from then on: a hidden phone may
 * close the page before anybody has read it. The returned function cancels this.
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
