/*
 * Defines the one read of these offers, which the list, the refreshes and the checks after a write
 * share through its key.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { listOf } from '@/core/wire'
import type { OgtOffer } from '@/store/orders/orderRecords'

/** The platform's own offers, active or not. */
export const mavoOffersQuery = queryOptions({
  queryKey: ['ogt-mavo-offers'],
  queryFn: async ({ signal }) => {
    const answer = await http.get<{ offers?: OgtOffer[] } | undefined>(
      '/api/gran-tarvo-offers/mavo',
      { signal },
    )
    return listOf(answer?.offers)
  },
})
