import { queryOptions } from '@tanstack/react-query'
import { MONEY } from '@/core/money/balance'
import { pollEvery } from '@/core/net/polling'
import {
  loadPlanetEvents,
  loadPlanetListings,
  loadPlanetMap,
  loadPlanetState,
  loadUniverse,
} from './calls'

/** Throws for an answer without `success`, so that the last one stays on screen. */
function succeeded<Answer extends { success?: boolean }>(answer: Answer): Answer {
  if (!answer.success) throw new Error('The answer has no success')
  return answer
}

export const planetQueries = {
  /** Part of `MONEY`, as it holds balances: everything that moves money reads it again. */
  state: queryOptions({
    queryKey: [...MONEY, 'planet'],
    queryFn: ({ signal }) => loadPlanetState(signal),
    // Not cached between visits.
    gcTime: 0,
  }),
  events: queryOptions({
    queryKey: ['planet-events'],
    queryFn: async ({ signal }) => succeeded(await loadPlanetEvents(signal)).events,
    gcTime: 0,
    refetchInterval: pollEvery(30_000),
  }),
  map: queryOptions({
    queryKey: ['planet-map'],
    queryFn: ({ signal }) => loadPlanetMap(signal),
    gcTime: 0,
  }),
  universe: queryOptions({
    queryKey: ['planet-universe'],
    queryFn: async ({ signal }) => succeeded(await loadUniverse(signal)).planets,
    gcTime: 0,
  }),
  /**
   * Part of `MONEY`, so it is read again after each purchase, also a refused one: the last unit may
   * be sold.
   */
  listings: queryOptions({
    queryKey: [...MONEY, 'planet-listings'],
    queryFn: async ({ signal }) => succeeded(await loadPlanetListings(signal)).listings ?? [],
    gcTime: 0,
  }),
}
