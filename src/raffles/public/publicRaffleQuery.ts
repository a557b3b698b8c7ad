/*
 * Loads a raffle by its public code and turns a 404 into data, so that a page can tell an unknown
 * code from a failed request.
 */
import { queryOptions } from '@tanstack/react-query'
import { HttpFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { RAFFLE_TEXTS } from '../constants'
import type { PublicRaffleView } from '../records'

/** An unknown code is an answer, not a failure: it isn't tried again. */
function asMissing(error: unknown): { missing: string } {
  if (!(error instanceof HttpFailure) || error.status !== 404) throw error
  return { missing: error.body?.message || RAFFLE_TEXTS.ERRORS.NOT_FOUND }
}

export const publicRaffleQuery = (code: string) =>
  queryOptions({
    queryKey: ['raffles', 'public', code],
    queryFn: ({ signal }) =>
      http
        .get<PublicRaffleView>(apiPath`/api/raffles/v2/public/${code}`, { signal })
        .then((view) => {
          // Thrown inside the first handler, so asMissing, the second one of the same then,
          // doesn't catch it: it stays a failure.
          if (!view.success || !view.raffle) throw new Error('The raffle was not given')
          return view
        }, asMissing),
    // A missing raffle counts as data too, so a reconnect doesn't ask for it again.
    refetchOnReconnect: ({ state }) => state.data === undefined,
  })
