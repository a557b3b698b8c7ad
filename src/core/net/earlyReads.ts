import { baseOrigin } from '@/core/environment'

/** A read that the page shell began before the application was there to ask for it. */
interface EarlyRead {
  authorization: string | null
  startedAt: number
  answer: Promise<Response>
  canceller: AbortController
}

declare global {
  interface Window {
    /**
     * By address; null once the application has asked for it, since later only news will do. The
     * shell's script and the application share nothing but the window.
     */
    __TQ_EARLY_READS__?: Map<string, EarlyRead | null>
  }
}

/** As long as the cache itself would call the answer fresh. */
const FRESH_MS = 30_000

/** `_ts` only gets a read past caches; it is the same read with any value. */
function addressOf({ url }: Request): string {
  const address = new URL(url)
  address.searchParams.delete('_ts')
  return address.href
}

/**
 * Sends a read as `http` would, and keeps its answer for the first call that asks the same. Gives
 * nothing when the application was faster.
 */
export function startEarlyRead(path: string, token: string | null): Promise<Response> | undefined {
  const canceller = new AbortController()
  const authorization = token ? `Bearer ${token}` : null
  const request = new Request(baseOrigin + path, {
    credentials: 'include',
    headers: {
      'Cache-Control': 'no-cache',
      Pragma: 'no-cache',
      ...(authorization && { authorization }),
    },
    signal: canceller.signal,
  })
  const reads = (window.__TQ_EARLY_READS__ ??= new Map<string, EarlyRead | null>())
  if (reads.has(addressOf(request))) return undefined
  const answer = fetch(request)
  // A failure belongs to the call that takes the read over.
  answer.catch(() => undefined)
  reads.set(addressOf(request), { authorization, startedAt: Date.now(), answer, canceller })
  return answer
}

/** The answer that is under way for this very call: once, and never in another session's name. */
export function takeEarlyRead(request: Request): Promise<Response> | undefined {
  // Only a page whose shell began some can have any.
  const reads = globalThis.window?.__TQ_EARLY_READS__
  if (!reads) return undefined
  if (request.method !== 'GET') {
    // A write may change what was read before it.
    for (const address of reads.keys()) reads.set(address, null)
    return undefined
  }
  const read = reads.get(addressOf(request))
  reads.set(addressOf(request), null)
  if (!read) return undefined
  const isOwn = read.authorization === request.headers.get('authorization')
  if (!isOwn || Date.now() - read.startedAt > FRESH_MS) {
    read.canceller.abort()
    return undefined
  }
  request.signal.addEventListener('abort', () => read.canceller.abort(request.signal.reason))
  return read.answer
}
