import { useState } from 'react'
import { toNumber } from '@/core/numbers'
import type { Store } from '@/store/records'
import { useCart } from '../CartProvider'
import { isOfStore } from '../cartLines'
import type { Coordinates } from '@/core/coordinates'
import type { CartLine, DeliveryLocation, DeliveryQuote } from '@/store/cartRecords'
import type { Basket } from './basket'
import { addressOf, extractCoordsFromText, newDeliveryLine } from './deliveryPlace'
import { useDeliveryQuote } from './useDeliveryQuote'

/** Where an order goes and what that costs. */
export interface Delivery {
  /** Also true for a buyer who hasn't said yet where to. */
  isWanted: boolean
  /** Empty for an order that its buyer picks up. */
  address: string
  coords: Coordinates | null
  quote: ReturnType<typeof useDeliveryQuote>
  /** What the delivery adds to the order, in dollars. */
  fee: number
  /** Whether the fee was accepted and is a line of the cart. */
  isInCart: boolean
  /** Ticks the wish, or goes back to an order that is picked up. */
  want: (isWanted: boolean) => void
  /** Takes another place, whose fee is then asked for. */
  change: (location: DeliveryLocation) => void
  /** Takes a place together with its fee. */
  accept: (address: string, quote: DeliveryQuote) => void
}

/**
 * The delivery of one store's order. The place is shared by all stores, but one whose fee was
 * accepted keeps its own in the delivery line, which also survives a reload.
 */
export function useDelivery(store: Store, { deliveryLine, subtotal }: Basket): Delivery {
  const { deliveryLocation, setDeliveryLocation, setCart } = useCart()
  const [isAskedFor, setIsAskedFor] = useState(false)
  const location: DeliveryLocation | null = deliveryLine
    ? {
        address: deliveryLine.delivery_address ?? '',
        coords: deliveryLine.delivery_quote?.coords ?? null,
      }
    : store.can_do_delivery
      ? deliveryLocation
      : null
  const address = addressOf(location)
  const quote = useDeliveryQuote({
    storeId: store.id,
    subtotal,
    address,
    pause: 600,
    isWanted: subtotal > 0,
  })

  const isOldDelivery = (line: CartLine) => line.is_delivery && isOfStore(store.id)(line)
  const change = (next: DeliveryLocation | null) => {
    if (deliveryLine) setCart((lines) => lines.filter((line) => !isOldDelivery(line)))
    setDeliveryLocation(next)
    setIsAskedFor(next !== null)
  }
  return {
    isWanted: isAskedFor || address.trim() !== '',
    address,
    coords:
      (typeof location === 'object' ? location?.coords : null) ?? extractCoordsFromText(address),
    quote,
    // Products may have come or gone since the fee was accepted: the latest quote counts.
    fee: quote.fee ?? toNumber(deliveryLine?.product.price_usdt),
    isInCart: deliveryLine !== undefined,
    want: (isWanted) => (isWanted ? setIsAskedFor(true) : change(null)),
    change,
    accept: (place, accepted) => {
      change({ address: place, coords: accepted.coords ?? extractCoordsFromText(place) })
      const fee = toNumber(accepted.fee_usdt)
      if (fee > 0) setCart((lines) => [...lines, newDeliveryLine(store, place, fee, accepted)])
    },
  }
}
