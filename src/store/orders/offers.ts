/*
 * Reads a store's offers and switches a single one on or off. The answer is reduced to a list and
 * a short link, which is undefined if the store has none.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { listOf, type WireId } from '@/core/wire'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import type { OgtOffer, StoreOffers } from './orderRecords'
import { OFFERS } from './salesKey'

export const offersPathOf = (storeId: WireId) => apiPath`/api/gran-tarvo-offers/store/${storeId}`

/**
 * The key begins with `OFFERS`, so invalidating that prefix reaches the offers of every store.
 */
export const offersQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: [...OFFERS, storeId],
    queryFn: async ({ signal }) => {
      const answer = await http.get<StoreOffers | undefined>(offersPathOf(storeId), {
        signal,
        // Staff who change a price read the offers, too, and may lack the right to them.
        __suppress403Toast: true,
      })
      return {
        offers: listOf(answer?.offers),
        shortUrl: answer?.short_link?.short_url,
      }
    },
  })

/**
 * The request names the wanted state instead of toggling it, so sending it twice ends the same.
 */
export const switchOffer = ({ id }: Pick<OgtOffer, 'id'>, is_active: boolean) =>
  orSentAgain(() => http.patch(apiPath`/api/gran-tarvo-offers/${id}`, { is_active }))
