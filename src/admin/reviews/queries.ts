import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import { FIRE_REQUESTS } from '@/wallet/queries'
import type { FireRequestList, RedemptionList } from '../reviewRecords'

/** Asks for requests in every state. */
export const ALL = 'all'

/** How many requests for Fires are read. There is no next page. */
export const FIRST = 50

export const fireRequestsIn = (state: string) =>
  queryOptions({
    queryKey: [...FIRE_REQUESTS, state],
    queryFn: async ({ signal }) => {
      const params = { status: state, limit: FIRST }
      const path = '/api/economy/fire-requests'
      return (await http.get<FireRequestList | undefined>(path, { params, signal }))?.requests ?? []
    },
    // Read again at each look, as nothing polls and a buyer may be on the phone.
    staleTime: 0,
    refetchOnWindowFocus: true,
  })

export const REDEMPTIONS = sharedKey('admin-redemptions')

export const redemptionsIn = (state: string) =>
  queryOptions({
    queryKey: [...REDEMPTIONS, state],
    queryFn: async ({ signal }) => {
      const params = state === ALL ? undefined : { status: state }
      const path = '/api/market/redeems/list'
      return (
        (await http.get<RedemptionList | undefined>(path, { params, signal, isPolled: true }))
          ?.redemptions ?? []
      )
    },
    refetchInterval: pollEvery(15_000),
  })
