import { askToStay } from '@/ui/overlays/unsavedWork'

/**
 * Does a read that a write needs before it can be sent. Until then the browser asks before it
 * closes the page: the write would never be sent, and nobody would know.
 */
export function readFirst<Data>(read: () => Promise<Data>): Promise<Data> {
  const reading = new AbortController()
  const ask = (event: Event) => askToStay(event)
  window.addEventListener('beforeunload', ask, { signal: reading.signal })
  return read().finally(() => reading.abort())
}
