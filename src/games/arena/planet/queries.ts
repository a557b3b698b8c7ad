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

/** An answer without `success` is none: what was shown stays. */
function succeeded<Answer extends { success?: boolean }>(answer: Answer): Answer {
  if (!answer.success) throw new Error('The answer has no success')
  return answer
}

export const planetQueries = {
  /** It shows balances, so whatever moves money has it read again. */
  state: queryOptions({
    queryKey: [...MONEY, 'planet'],
    queryFn: ({ signal }) => loadPlanetState(signal),
    // The hub keeps nothing between visits.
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
  /** Read again with each purchase, also one that was refused: somebody else may have bought the last one. */
  listings: queryOptions({
    queryKey: [...MONEY, 'planet-listings'],
    queryFn: async ({ signal }) => succeeded(await loadPlanetListings(signal)).listings ?? [],
    gcTime: 0,
  }),
}
