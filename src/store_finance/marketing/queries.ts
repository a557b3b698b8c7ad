import { http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { orFoundAsNewIn } from '@/core/writes/orFoundAsNew'
import { offersPathOf, offersQuery } from '@/store/orders/offers'
import type { NewOgtOffer } from '@/store/orders/orderRecords'

/** An offer can't be deleted, so one whose answer got lost is looked for rather than made twice. */
export function createOffer(storeId: WireId, offer: NewOgtOffer) {
  const creating = http.post<unknown>(offersPathOf(storeId), offer)
  return orFoundAsNewIn(creating, offer.title, offersQuery(storeId), ({ offers }) =>
    offers.map(({ id, title }) => ({ id, name: title })),
  )
}
