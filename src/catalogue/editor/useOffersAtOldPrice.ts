import { formatUsd } from '@/core/format'
import { appQueryClient, untilAnswered } from '@/core/net/queryClient'
import { toCents, toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { offersQuery, switchOffer } from '@/store/orders/offers'
import type { OgtOffer } from '@/store/orders/orderRecords'
import { OFFERS } from '@/store/orders/salesKey'
import type { Product, Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { offerForOldPrices } from './offerForOldPrices'

/**
 * After a higher price, names the offers that still sell the product at a fixed one, by link or printed code.
 * An offer's price can't be changed, so it can only be ended.
 */
export function useOffersAtOldPrice({ id: storeId }: Store) {
  const ending = useWrite({
    send: (offers: OgtOffer[]) => Promise.all(offers.map((offer) => switchOffer(offer, false))),
    refreshes: [OFFERS],
    success: (ended) => (ended.length === 1 ? 'Oferta desactivada' : 'Ofertas desactivadas'),
    failure: 'No se pudo actualizar la oferta',
  })
  return async (changes: readonly { before: Product; price: number }[]): Promise<void> => {
    const id = `new-price:offers:${changes.map(({ before }) => before.id).join()}`
    const dearer = changes.filter(
      ({ before, price }) => toCents(price) > toCents(before.price_usdt),
    )
    // When a mistyped price is corrected, its warning has to go too.
    if (dearer.length === 0) return toast.dismiss(id)
    // No other screen warns of these offers, which may sell at a loss.
    const { offers } = await appQueryClient.fetchQuery({
      ...offersQuery(storeId),
      staleTime: 0,
      retry: untilAnswered,
    })
    const left = offers.filter(
      ({ is_active, product_id, price_override_usdt }) =>
        is_active &&
        toNumber(price_override_usdt, null) !== null &&
        dearer.some(({ before }) => sameId(before.id, product_id)),
    )
    if (left.length === 0) return
    offerForOldPrices({
      id,
      title: 'Ofertas con el precio de antes',
      names: () =>
        left.map(
          ({ title, price_override_usdt }) => `${title} (${formatUsd(price_override_usdt)})`,
        ),
      mostNamed: 3,
      label: 'Desactivar',
      mend: () => ending.run(left),
    })
  }
}
