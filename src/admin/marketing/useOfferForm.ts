import { http } from '@/core/net/http'
import { sameId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { OFFERS } from '@/store/orders/salesKey'
import type { NewMavoOffer } from '../offerRecords'
import { useAction } from '../shared/useAction'
import { EMPTY_OFFER, EMPTY_TEXTS, newOfferOf } from './offerValues'
import { mavoOffersQuery } from './queries'

/** The form for a new offer, and its sending. */
export function useOfferForm() {
  const create = useAction({
    on: 'mavo-offers:new',
    does: 'create',
    send: (offer: NewMavoOffer) => http.post<unknown>('/api/gran-tarvo-offers/mavo', offer),
    refreshes: [mavoOffersQuery.queryKey, OFFERS],
    ...byNewRow({
      read: () => readNow(mavoOffersQuery),
      fits: (row, { title, product_id }: NewMavoOffer) =>
        row.title === title && sameId(row.product_id, product_id),
    }),
    success: 'Oferta Gran Tarvo (mavo) creada',
    failure: 'Error al crear oferta',
    onSuccess: () => form.set(EMPTY_TEXTS),
  })
  const form = useKeptForm({
    // Kept while the product's id is copied from another page.
    keptAs: 'mavo-offer',
    // After an hour the last offer's product, which stays in the form, is no longer meant.
    lastsMs: AN_HOUR_MS,
    initial: EMPTY_OFFER,
    dropsWork: true,
    send: (values) => create.run(newOfferOf(values)),
  })
  return { form, create }
}
