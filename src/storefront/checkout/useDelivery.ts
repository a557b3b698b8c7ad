import { useRef, useState } from 'react'
import { toNumber } from '@/core/numbers'
import type { DeliveryQuote } from '@/store/orders/cartRecords'
import type { Store } from '@/store/records'
import { useCart } from '../CartProvider'
import { type Basket, basketOf, type Goods, placeOf } from './basket'
import { newDeliveryLine, withMapLink } from './deliveryPlace'
import { locateDevice } from './deviceLocation'
import type { Place } from './keptPlaces'
import { PICKUP, placeAt } from './places'
import { useDeliveryPlaces } from './useDeliveryPlaces'
import { useDeliveryQuote } from './useDeliveryQuote'

/** Where an order goes, and the ways to change that. */
export interface Delivery extends Pick<Basket, 'place' | 'quote'> {
  /** What the field for the place starts with: this store's, else the last one given anywhere. */
  suggestion: string
  /** Ticks the wish, or goes back to an order that is picked up. */
  want: (isWanted: boolean) => void
  /** Takes another place, whose fee is then asked for. */
  change: (words: string) => void
  /**
   * Adds the device's place to what was typed, unless the buyer gives another one before it is found.
   */
  locate: (typed: string) => void
  /** Until then the order would go where it went before, or be picked up. */
  isLocating: boolean
  /** Takes a place together with its fee. */
  accept: (address: string, quote: DeliveryQuote) => void
}

/** A store's goods with their delivery. A place given in another store is only suggested here. */
export function useDelivery(store: Store, goods: Goods): { basket: Basket; delivery: Delivery } {
  const { setCart } = useCart()
  const { deliveryLocation, setDeliveryLocation, deliveryPlaces, deliverTo } = useDeliveryPlaces()
  // Also where the store delivers no more: its quote says so, while an order for pickup would not.
  const place = placeOf(goods, deliveryPlaces[store.id])
  const quote = useDeliveryQuote({
    store,
    subtotal: goods.subtotal,
    address: place.words,
    pause: 600,
    isWanted: goods.items.length > 0,
  })

  const lastChange = useRef(0)
  const [isLocating, setIsLocating] = useState(false)
  const goTo = (next: Place) => {
    lastChange.current += 1
    setIsLocating(false)
    deliverTo(store.id, next)
    // Other stores may deliver to the last place given: to give up this delivery takes none from them.
    if (next.wanted) setDeliveryLocation(next)
  }
  const change = (words: string) => goTo(placeAt(words))
  const want = () => {
    if (!place.wanted) deliverTo(store.id, placeAt(''))
  }
  return {
    basket: basketOf(goods, place, quote),
    delivery: {
      place,
      quote,
      suggestion: place.words || deliveryLocation.words,
      want: (isWanted) => (isWanted ? want() : goTo(PICKUP)),
      change,
      locate: (typed) => {
        // It holds even where the device doesn't tell.
        if (typed.trim() && typed !== place.words) change(typed)
        else want()
        const asked = (lastChange.current += 1)
        const isAwaited = () => lastChange.current === asked
        setIsLocating(true)
        void locateDevice(isAwaited, (link) => change(withMapLink(typed, link))).then(
          () => isAwaited() && setIsLocating(false),
        )
      },
      isLocating,
      accept: (text, accepted) => {
        goTo(placeAt(text, accepted.coords))
        const fee = toNumber(accepted.fee_usdt)
        if (fee > 0) setCart((lines) => [...lines, newDeliveryLine(store, text, fee, accepted)])
      },
    },
  }
}
