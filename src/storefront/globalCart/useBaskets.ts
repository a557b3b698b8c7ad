import { useQueries } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { statusOf } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import type { CartStoreGroup } from '@/store/orders/cartRecords'
import { pollCatalogue } from '@/store/pollCatalogue'
import type { Store } from '@/store/records'
import { CATALOGUES, storeBySlugQuery } from '@/store/storeBySlug'
import { useCart } from '../CartProvider'
import { type Basket, basketOf, goodsOf, placeOf } from '../checkout/basket'
import { deliveryInfoOf } from '../checkout/deliveryPlace'
import { keptPayment } from '../checkout/keptPayment'
import { useOpenTransfers } from '../checkout/openTransfer'
import { isTransferring } from '../checkout/payment'
import { lacksAddress, sharedPlace } from '../checkout/places'
import { useDeliveryPlaces } from '../checkout/useDeliveryPlaces'
import { readQuote } from '../checkout/useDeliveryQuote'
import { useEndedOffers } from '../checkout/useEndedOffers'
import { deliveryQuoteQuery, QUOTES } from '../queries'

export interface StoreBasket extends Basket {
  group: CartStoreGroup
  /** Whether there is anything to deliver: services alone need no courier. */
  hasGoods: boolean
  /** Whether the store also delivers. */
  isDeliverable: boolean
  /** The store as it is today; undefined until it was read. */
  store?: Store
}

/** "Mi Bolso" orders everything for now. */
const SCHEDULED = 'Lo programaste para otra fecha: págalo en «Ir a tienda».'
/** "Mi Bolso" takes no reference, so a transfer that was begun must be finished in the store. */
const TRANSFERRED = 'Empezaste a pagarlo por transferencia: termínalo en «Ir a tienda».'
/** A store that no longer exists blocks the whole order, because all stores are ordered from in one call. */
const GONE = 'Esta tienda ya no existe: quita sus productos.'
/** Without an address the order becomes a pickup, and the buyer waits at home. */
const NO_ADDRESS = 'Pediste delivery: escribe la dirección en «Ir a tienda».'

/** The orders of all stores in the cart. A place given for this bag holds for all that have none. */
export function useBaskets(): {
  baskets: StoreBasket[]
  isReading: boolean
  /** Asks the stores again for prices and fees, and which holds and offers have ended. */
  lookAgain: () => void
} {
  const { cart, itemsByStore } = useCart()
  const { deliveryLocation, deliveryPlaces, sharePlace } = useDeliveryPlaces()
  const [askedAt, setAskedAt] = useState(Date.now)
  const catalogues = useQueries({
    queries: itemsByStore.map(({ store_slug }) => ({
      ...storeBySlugQuery(store_slug),
      refetchInterval: pollCatalogue,
    })),
  })
  const endedOffers = useEndedOffers(cart, askedAt)
  const storeIds = itemsByStore.map(({ store_id }) => store_id)
  const openTransfers = useOpenTransfers(storeIds, cart)
  const shared = sharedPlace({ last: deliveryLocation, own: deliveryPlaces }, storeIds)
  const stores = itemsByStore.map((group, index) => {
    const { data: catalogue, error } = catalogues[index]!
    const goods = goodsOf(group.store_id, group.items, catalogue, askedAt, endedOffers)
    const begun = keptPayment(group.store_id, cart)
    if (statusOf(error) === 404) goods.obstacles.push(GONE)
    if (begun?.details.scheduledFor) goods.obstacles.push(SCHEDULED)
    const isTransferredHere = begun?.isOpen && isTransferring(begun.data, catalogue?.store)
    if (isTransferredHere || openTransfers.includes(group.store_id)) {
      goods.obstacles.push(TRANSFERRED)
    }
    const hasGoods = goods.items.some(({ product }) => product.product_type !== 'service')
    // A garage sale, which says nothing about deliveries, makes none.
    const isDeliverable = hasGoods && (!catalogue || catalogue.store.can_do_delivery === true)
    const own = deliveryPlaces[group.store_id]
    const isSaid = own && !lacksAddress(own)
    const place = placeOf(goods, (!isSaid && isDeliverable && shared) || own)
    if (lacksAddress(place)) goods.obstacles.push(NO_ADDRESS)
    const info = deliveryInfoOf(place)
    return { group, goods, hasGoods, isDeliverable, store: catalogue?.store, place, info }
  })
  // A shared place is saved for each order: it stays a delivery, whichever store is paid first.
  const sharing = stores.filter(
    ({ goods, place, store }) => store && place.wanted && !deliveryPlaces[goods.storeId],
  )
  const keepShared = useEffectEvent(() => {
    for (const { goods, place } of sharing) sharePlace(goods.storeId, place)
  })
  useEffect(() => keepShared(), [sharing.length])
  const quotes = useQueries({
    queries: stores.map(({ goods, info }) => ({
      ...deliveryQuoteQuery(goods.storeId, goods.subtotal, info ?? { address: '' }),
      enabled: info !== null && goods.items.length > 0,
    })),
  })
  return {
    isReading: catalogues.some(({ isLoading }) => isLoading),
    lookAgain: () => {
      setAskedAt(Date.now())
      readAgain([CATALOGUES, QUOTES])
    },
    baskets: stores.map(({ goods, place, info, ...rest }, index) => ({
      ...basketOf(
        goods,
        place,
        readQuote(quotes[index]!, {
          hasPlace: info !== null,
          location: rest.store?.location,
        }),
      ),
      ...rest,
    })),
  }
}
