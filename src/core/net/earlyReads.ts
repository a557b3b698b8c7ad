import { baseOrigin } from '@/core/environment'

/** A read that the page shell has begun, before the application was there to do so. */
interface EarlyRead {
  authorization: string | null
  startedAt: number
  answer: Promise<Response>
  canceller: AbortController
}

declare global {
  interface Window {
    /**
     * The early reads by address; null once the application has asked for one: any later call needs
     * a new answer. The shell's script and the application share only the window.
     */
    __TQ_EARLY_READS__?: Map<string, EarlyRead | null>
  }
}

/** The time for which the query cache also calls an answer fresh. */
const FRESH_MS = 30_000

/** `_ts` only keeps caches from answering: the read is the same with any value. */
function addressOf({ url }: Request): string {
  const address = new URL(url)
  address.searchParams.delete('_ts')
  return address.href
}

/**
 * Sends a read as `http` would, and keeps its answer for the first call that asks the same.
 * Undefined when the application has asked already.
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
  // The call that takes the read over handles its failure.
  answer.catch(() => undefined)
  reads.set(addressOf(request), { authorization, startedAt: Date.now(), answer, canceller })
  return answer
}

/** The early answer to a call: only once, and only in the session that asked for it. */
export function takeEarlyRead(request: Request): Promise<Response> | undefined {
  // Only a page whose shell has begun some reads has this map.
  const reads = globalThis.window?.__TQ_EARLY_READS__
  if (!reads) return undefined
  if (request.method !== 'GET') {
    // A write may change what was read before.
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
