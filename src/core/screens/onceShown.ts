/**
 * Does what counts as seen, once the page is: a phone in a pocket may drop it, and with it what nobody has
 * read yet. Gives the way to call it off.
 */
export function onceShown(act: () => void): () => void {
  const wait = new AbortController()
  if (document.hidden) {
    document.addEventListener('visibilitychange', act, { once: true, signal: wait.signal })
  } else act()
  return () => wait.abort()
}
