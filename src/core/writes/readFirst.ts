import { askToStay } from '@/ui/overlays/unsavedWork'

/**
 * Runs a read that a write needs before it can be sent. Until it has ended, the browser asks before
 * closing the page: the write would get lost unnoticed.
 */
export function readFirst<Data>(read: () => Promise<Data>): Promise<Data> {
  const reading = new AbortController()
  const ask = (event: Event) => askToStay(event)
  window.addEventListener('beforeunload', ask, { signal: reading.signal })
  return read().finally(() => reading.abort())
}
