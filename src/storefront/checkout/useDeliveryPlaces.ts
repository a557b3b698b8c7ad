import type { WireId } from '@/core/wire'
import type { CartLine } from '@/store/orders/cartRecords'
import { useCart } from '../CartProvider'
import { isOfStore } from '../globalCart/cartLines'
import type { Place, Places } from './keptPlaces'
import { placesFrom, withLast, withoutPlaceOf } from './places'

/** Where the orders of this cart go. */
export function useDeliveryPlaces() {
  const { cart, setCart, places, setPlaces } = useCart()
  const { last, own } = placesFrom(places)
  const change = (apply: (now: Places) => Places) => setPlaces((now) => apply(placesFrom(now)))
  const keep = (storeId: WireId, place: Place) =>
    change((now) => ({ ...now, own: { ...now.own, [storeId]: { ...place, since: Date.now() } } }))
  const holdPlace = (storeId: WireId, place: Place) => keep(storeId, { ...place, isShared: false })
  return {
    /** The place that was given last, in any store. */
    deliveryLocation: last,
    setDeliveryLocation: (place: Place) =>
      change((now) => withLast(now, { ...place, since: Date.now() })),
    /** The place of each store's order; see `Places`. */
    deliveryPlaces: own,
    /** Fixes the place that a buyer has seen when paying: none given later elsewhere changes it. */
    holdPlace,
    /** Gives an order the place of another one. It stays when that one is ordered. */
    sharePlace: (storeId: WireId, place: Place) => keep(storeId, { ...place, isShared: true }),
    /** Gives one store's order another place, and removes the fee that was accepted for the old one. */
    deliverTo: (storeId: WireId, place: Place) => {
      holdPlace(storeId, place)
      const isOldFee = (line: CartLine) => line.is_delivery && isOfStore(storeId)(line)
      if (cart.some(isOldFee)) setCart((lines) => lines.filter((line) => !isOldFee(line)))
    },
    /** Called once the order is placed: the next one only gets its place suggested. */
    forgetPlace: (storeId: WireId) => change((now) => withoutPlaceOf(now, storeId)),
  }
}
