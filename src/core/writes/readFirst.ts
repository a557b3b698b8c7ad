import { askToStay } from '@/ui/overlays/unsavedWork'

/**
 * Reads what a write needs before it can leave. With the page, the press would come to nothing and
 * nobody would hear of it, so the browser asks. A call that has left arrives without its page.
 */
export function readFirst<Data>(read: () => Promise<Data>): Promise<Data> {
  const reading = new AbortController()
  const ask = (event: Event) => askToStay(event)
  window.addEventListener('beforeunload', ask, { signal: reading.signal })
  return read().finally(() => reading.abort())
}
