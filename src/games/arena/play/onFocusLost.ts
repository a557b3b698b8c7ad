/**
 * Calls `letGo` when the window loses the focus: keys and fingers that are released elsewhere give
 * no event.
 */
export function onFocusLost(letGo: () => void): () => void {
  const listening = new AbortController()
  const { signal } = listening
  window.addEventListener('blur', letGo, { signal })
  document.addEventListener('visibilitychange', () => document.hidden && letGo(), { signal })
  return () => listening.abort()
}
