import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { orFoundAsNewIn } from '@/core/writes/orFoundAsNew'
import type { NewOgtOffer, StoreOffers } from '@/store/orders/orderRecords'
import { OFFERS } from '@/store/orders/salesKey'

const offersPathOf = (storeId: WireId) => apiPath`/api/gran-tarvo-offers/store/${storeId}`

export const offersQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: [...OFFERS, storeId],
    queryFn: async ({ signal }) => {
      const answer = await http.get<StoreOffers | undefined>(offersPathOf(storeId), { signal })
      return {
        offers: Array.isArray(answer?.offers) ? answer.offers : [],
        shortUrl: answer?.short_link?.short_url,
      }
    },
  })

/** An offer can't be deleted, so one whose answer got lost is looked for rather than made twice. */
export function createOffer(storeId: WireId, offer: NewOgtOffer) {
  const creating = http.post<unknown>(offersPathOf(storeId), offer)
  return orFoundAsNewIn(creating, offer.title, offersQuery(storeId), ({ offers }) =>
    offers.map(({ id, title }) => ({ id, name: title })),
  )
}
