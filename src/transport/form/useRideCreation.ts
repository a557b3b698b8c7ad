import { HttpFailure } from '@/core/failures'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session'
import { readNow, useCheckedWrite } from '@/core/useCheckedWrite'
import { transportOperations } from '../operations'
import { READS_OF_FARES, transportQueries } from '../queries'
import type { TransportCreateRequest } from '../records'

/** How many Fires a refusal says are missing; null for any other failure. */
export const missingFiresOf = (error: unknown): number | null =>
  error instanceof HttpFailure && error.status === 402 && error.body?.code === 'INSUFFICIENT_FIRES'
    ? toNumber(error.body.missingFires)
    : null

/** Orders a ride, once: after a lost answer the list of rides tells whether it exists. */
export function useRideCreation(then: {
  onSuccess: (ride: TransportCreateRequest) => void
  onFailure: (error: unknown) => void
}) {
  const userId = useAuth().user?.id
  const readOwnIds = async () =>
    (await readNow(transportQueries.rides(userId)))
      .filter(({ requester_user_id }) => requester_user_id === userId)
      .map(({ id }) => id)

  return useCheckedWrite<TransportCreateRequest, unknown, string[]>({
    name: 'ride',
    send: transportOperations.create,
    before: readOwnIds,
    find: async (_, known) => (await readOwnIds()).find((id) => !known.includes(id)),
    refreshes: READS_OF_FARES,
    refreshesUser: true,
    failure: null,
    onSuccess: (_, ride) => then.onSuccess(ride),
    onFailure: then.onFailure,
  })
}
