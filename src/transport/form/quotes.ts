import { like, readKept } from '@/core/kept'
import { toNumber } from '@/core/numbers'
import { writeStored } from '@/core/storage'
import { transportOperations } from '../operations'
import { formatPoint, type LoosePoint, toPoint } from '../points'
import type { TransportQuote, TransportQuoteRequest } from '../records'

export const NO_QUOTE = 'No se pudo cotizar'

/** Asks for a price. An answer without a fare counts as a failure. */
export async function requestQuote(request: TransportQuoteRequest): Promise<TransportQuote> {
  const answer = await transportOperations.quote(request)
  const quote = answer?.quote ?? answer ?? {}
  if (figuresOf(quote).fare === null) throw new Error(NO_QUOTE)
  return quote
}

/** The shortest route; of equally short ones the first. */
export function shortestRouteIndex(routes: TransportQuote['routes']): number {
  const lengths = (routes ?? []).map(({ distance_km }) => toNumber(distance_km, Infinity))
  return Math.max(0, lengths.indexOf(Math.min(...lengths)))
}

/** The figures of one of a quote's routes, or the quote's own if the route has none. */
export function figuresOf(quote: TransportQuote, routeIndex = shortestRouteIndex(quote.routes)) {
  const route = quote.routes?.[routeIndex] ?? quote.routes?.at(-1)
  return {
    route,
    distanceKm: toNumber(route?.distance_km ?? quote.distance_km),
    durationSeconds: toNumber(route?.duration_seconds ?? quote.duration_seconds),
    fare: toNumber(route?.gross_fare_fires ?? quote.gross_fare_fires ?? quote.fare_fires, null),
  }
}

export interface TransportQuoteCache {
  key: string
  ts: number
  quote: TransportQuote
  selectedRouteIndex: number
}

const CACHE_KEY = 'tq_transport_quote_cache_v1'
const QUOTE_HOLDS_MS = 600_000

export function quoteCacheKey(origin: LoosePoint, destination: LoosePoint): string | null {
  const [from, to] = [toPoint(origin), toPoint(destination)]
  return from && to && `${formatPoint(from, 6, ',')}|${formatPoint(to, 6, ',')}`
}

/** Keeps a quote on the device. Only the last one is kept. */
export function cacheQuote(key: string, quote: TransportQuote): void {
  const selectedRouteIndex = shortestRouteIndex(quote.routes)
  const kept: TransportQuoteCache = { key, ts: Date.now(), quote, selectedRouteIndex }
  writeStored(CACHE_KEY, kept)
}

export function cachedQuote(key: string): TransportQuote | null {
  const kept = readKept(CACHE_KEY, like<Partial<TransportQuoteCache>>({}))
  const isFresh = Date.now() - toNumber(kept?.ts, -Infinity) <= QUOTE_HOLDS_MS
  return (kept?.key === key && isFresh && kept.quote) || null
}
