/*
 * Pins down how a quote's route and figures are chosen, and how long and for which points a stored
 * quote is found again.
 */
import { expect, test, vi } from 'vitest'
import { cachedQuote, cacheQuote, figuresOf, quoteCacheKey, shortestRouteIndex } from './quotes'

// Numeric text counts as a number and a missing length as infinitely long; with no usable length
// the index is 0.
test.each([
  [[5, 3, 3], 1],
  [[null, 7, '2'], 2],
  [[null, null], 0],
  [[], 0],
])('the shortest of %j', (lengths, index) => {
  expect(shortestRouteIndex(lengths.map((distance_km) => ({ distance_km })))).toBe(index)
})

test("a route's figures come before the quote's own", () => {
  const quote = { distance_km: 4, fare_fires: '200' }
  expect(figuresOf(quote)).toMatchObject({ distanceKm: 4, fare: 200 })
  const routes = [{ gross_fare_fires: 1 }, { gross_fare_fires: 180 }]
  // Index 9 is past the end, so the last route supplies the fare, and the quote its missing
  // distance.
  expect(figuresOf({ ...quote, routes }, 9)).toMatchObject({ distanceKm: 4, fare: 180 })
})

test('a quote is kept for ten minutes, and for its own two points', () => {
  const stored = new Map<string, string>()
  vi.stubGlobal('localStorage', {
    getItem: stored.get.bind(stored),
    setItem: stored.set.bind(stored),
  })
  // Also fakes Date.now, which dates the stored quote.
  vi.useFakeTimers()
  const key = quoteCacheKey({ lat: 10.5, lng: -66.9 }, { lat: 10.49, lng: -66.85 })!
  expect(key).toBe('10.500000,-66.900000|10.490000,-66.850000')
  cacheQuote(key, { fare_fires: 180 })
  vi.advanceTimersByTime(600_000)
  expect([cachedQuote(key), cachedQuote('other')]).toEqual([{ fare_fires: 180 }, null])
  vi.advanceTimersByTime(1)
  expect(cachedQuote(key)).toBeNull()
})
