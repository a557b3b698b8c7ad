import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/http'
import type { WireId } from '@/core/wire'
import type { StoreOffers } from '@/store/orderRecords'

export const offersPathOf = (storeId: WireId) => apiPath`/api/gran-tarvo-offers/store/${storeId}`

export const offersQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: ['store-ogt-offers', storeId],
    queryFn: async ({ signal }) => {
      const answer = await http.get<StoreOffers | undefined>(offersPathOf(storeId), { signal })
      return {
        offers: Array.isArray(answer?.offers) ? answer.offers : [],
        shortUrl: answer?.short_link?.short_url,
      }
    },
  })

/** The lobby shows a store's offers too. */
export const readsOfOffers = (storeId: WireId) =>
  [offersQuery(storeId).queryKey, ['ogt-lobby-carousel']] as const
