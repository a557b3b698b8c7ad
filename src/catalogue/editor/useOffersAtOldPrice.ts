import { formatUsd } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import { readNow } from '@/core/writes/useCheckedWrite'
import { useWrite } from '@/core/writes/useWrite'
import { offersQuery, switchOffer } from '@/store/orders/offers'
import type { OgtOffer } from '@/store/orders/orderRecords'
import { OFFERS } from '@/store/orders/salesKey'
import type { Product, Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'

/** More would cover a phone's screen. */
const MOST_NAMED = 3

/**
 * An offer at a fixed price goes on at it, by its link or printed code, whatever its product costs by now.
 * It can't be given another one, so that only ending it helps.
 */
export function useOffersAtOldPrice({ id: storeId }: Store) {
  const ending = useWrite({
    send: (offers: OgtOffer[]) => Promise.all(offers.map((offer) => switchOffer(offer, false))),
    refreshes: [OFFERS],
    success: (ended) => (ended.length === 1 ? 'Oferta desactivada' : 'Ofertas desactivadas'),
    failure: 'No se pudo actualizar la oferta',
  })
  const tell = (id: string, offers: OgtOffer[]): void => {
    const names = offers
      .slice(0, MOST_NAMED)
      .map(({ title, price_override_usdt }) => `${title} (${formatUsd(price_override_usdt)})`)
    const unnamed = offers.length - names.length
    const more = unnamed > 0 ? ` y ${unnamed} más` : ''
    toast(`Ofertas con el precio de antes: ${names.join(', ')}${more}`, {
      id,
      duration: 30_000,
      action: {
        label: 'Desactivar',
        onClick: () => void ending.run(offers).then((isDone) => isDone || tell(id, offers)),
      },
    })
  }
  return async (changes: readonly { before: Product; price: number }[]): Promise<void> => {
    const id = `new-price:offers:${changes.map(({ before }) => before.id).join()}`
    const dearer = changes.filter(
      ({ before, price }) => toCents(price) > toCents(before.price_usdt),
    )
    // That of a mistyped price goes with it.
    if (dearer.length === 0) return toast.dismiss(id)
    const { offers } = await readNow(offersQuery(storeId))
    const left = offers.filter(
      ({ is_active, product_id, price_override_usdt }) =>
        is_active &&
        toNumber(price_override_usdt, null) !== null &&
        dearer.some(({ before }) => sameId(before.id, product_id)),
    )
    if (left.length > 0) tell(id, left)
  }
}
