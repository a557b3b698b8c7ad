import { useEffectEvent, useLayoutEffect, useState } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import { useTimeout } from '@/ui/useTimeout'
import type { TransportQuote, TransportQuoteRequest } from '../records'
import { cachedQuote, cacheQuote, NO_QUOTE, quoteCacheKey, requestQuote } from './quotes'
import type { PlaceState } from './usePlace'

const QUOTE_REST_MS = 500

interface Pricing {
  /** The two places that all of this is about. */
  places: string
  quote?: TransportQuote | null
  /** It was just answered, not found on the device. */
  isNew?: boolean
  isAsking?: boolean
  error?: string
}

/** The price of the two places on screen, and never that of any others. */
export function useRideQuote(from: PlaceState, to: PlaceState, request: TransportQuoteRequest) {
  const isPending = from.isPending || to.isPending
  const points = isPending ? null : quoteCacheKey(from.point, to.point)
  // A late answer moves a point without a new choice. Its latitude is enough to tell.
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

  // Only what reached the screen: an answer after a sign-out would leave the places behind.
  const remember = useEffectEvent((answered: TransportQuote) => {
    if (points) cacheQuote(points, answered)
    for (const place of [from, to]) place.remember(place.text, place.point)
  })
  // With the screen itself: whoever reloads as soon as the price shows finds it there.
  useLayoutEffect(() => {
    if (isNew && quote) remember(quote)
  }, [isNew, quote])

  return { places, quote, isAsking, error, ask, show }
}
