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

/** Where an order is delivered, and the ways to change that. */
export interface Delivery extends Pick<Basket, 'place' | 'quote'> {
  /** The first text of the field: this order's place, or the last one given in any store. */
  suggestion: string
  /** Chooses a delivery, or a pickup. */
  want: (isWanted: boolean) => void
  /** Sets another place. Its fee is then asked for. */
  change: (words: string) => void
  /** Adds the device's place to what was typed, unless the buyer gives another one first. */
  locate: (typed: string) => void
  /**
   * Whether the device's place is being looked up. The order waits for that: it still has its old
   * place, or is a pickup.
   */
  isLocating: boolean
  /** Sets a place together with its accepted fee. */
  accept: (address: string, quote: DeliveryQuote) => void
}

/** A store's goods with their delivery. A place that was given in another store is only suggested here. */
export function useDelivery(store: Store, goods: Goods): { basket: Basket; delivery: Delivery } {
  const { setCart } = useCart()
  const { deliveryLocation, setDeliveryLocation, deliveryPlaces, deliverTo } = useDeliveryPlaces()
  // The place stays even if the store no longer delivers: its quote says so, and the order
  // doesn't silently become a pickup.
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
    // Giving up this delivery doesn't change the last place, which other stores may use.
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
        // What was typed counts even if the device isn't found.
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
