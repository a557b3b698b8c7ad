/** Whoever looks elsewhere lets go of everything, but no key or finger says so afterwards. */
export function onFocusLost(letGo: () => void): () => void {
  const listening = new AbortController()
  const { signal } = listening
  window.addEventListener('blur', letGo, { signal })
  document.addEventListener('visibilitychange', () => document.hidden && letGo(), { signal })
  return () => listening.abort()
}
