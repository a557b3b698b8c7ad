import { useEffectEvent, useLayoutEffect, useState } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import { useTimeout } from '@/ui/useTimeout'
import type { TransportQuote, TransportQuoteRequest } from '../records'
import { cachedQuote, cacheQuote, NO_QUOTE, quoteCacheKey, requestQuote } from './quotes'
import type { PlaceState } from './usePlace'

const QUOTE_REST_MS = 500

interface Pricing {
  /** Identifies the two places that this is about. */
  places: string
  quote?: TransportQuote | null
  /** Whether it was just answered, and not found on the device. */
  isNew?: boolean
  isAsking?: boolean
  error?: string
}

/** The price of the two places on the screen, never of any others. */
export function useRideQuote(from: PlaceState, to: PlaceState, request: TransportQuoteRequest) {
  const isPending = from.isPending || to.isPending
  const points = isPending ? null : quoteCacheKey(from.point, to.point)
  // A late answer changes a point without a new choice. The latitude is enough to notice.
  const places = [from.choice, to.choice, points ?? [from.point?.lat, to.point?.lat]].join()
  const atFirst = (): Pricing => ({ places, quote: points ? cachedQuote(points) : null })
  const [pricing, setPricing] = useState(atFirst)
  if (pricing.places !== places) setPricing(atFirst())

  const tell = (news: Omit<Pricing, 'places'>) =>
    setPricing((now) => (now.places === places ? { places, ...news } : now))

  const show = (quote: TransportQuote) => tell({ quote, isNew: true })

  const ask = () => {
    tell({ quote: pricing.quote, isAsking: true })
    requestQuote(request)
      .then(show)
      .catch((error: unknown) => tell({ error: getBackendErrorMessage(error, NO_QUOTE) }))
  }

  const { quote = null, isNew, isAsking = false, error } = pricing
  const isDue = points !== null && !quote && !isAsking && !error
  useTimeout(isDue ? QUOTE_REST_MS : null, ask, places)

  // Kept only once it is on the screen: an answer after a sign-out must not leave the places on the device.
  const remember = useEffectEvent((answered: TransportQuote) => {
    if (points) cacheQuote(points, answered)
    for (const place of [from, to]) place.remember(place.text, place.point)
  })
  // In a layout effect, so that the price is kept by the time it shows, and outlasts a reload right after.
  useLayoutEffect(() => {
    if (isNew && quote) remember(quote)
  }, [isNew, quote])

  return { places, quote, isAsking, error, ask, show }
}
