import { http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { offersPathOf, offersQuery } from '@/store/orders/offers'
import type { NewOgtOffer } from '@/store/orders/orderRecords'
import { OFFERS } from '@/store/orders/salesKey'

/** Creates an offer. It can't be deleted, and a repeated one would go on selling after the first has ended. */
export const useCreateOffer = (storeId: WireId, onSuccess: () => void) =>
  useCheckedWrite({
    name: `offer:${storeId}`,
    send: (offer: NewOgtOffer) => http.post<unknown>(offersPathOf(storeId), offer),
    ...byNewRow({
      read: async () => (await readNow(offersQuery(storeId))).offers,
      fits: ({ title }, offer: NewOgtOffer) => title === offer.title,
    }),
    refreshes: [OFFERS],
    success: 'Oferta creada',
    failure: 'No se pudo crear la oferta',
    onSuccess,
  })
