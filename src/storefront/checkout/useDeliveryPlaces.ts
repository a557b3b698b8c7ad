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
    /** Where each store's order goes, as `Places` says it. */
    deliveryPlaces: own,
    /** Whoever goes on to pay has seen this place: none that is given elsewhere later changes it. */
    holdPlace,
    /** This order goes there, too, also once the one that named the place is ordered. */
    sharePlace: (storeId: WireId, place: Place) => keep(storeId, { ...place, isShared: true }),
    /** Gives one store's order another place; a fee accepted before goes with the old one. */
    deliverTo: (storeId: WireId, place: Place) => {
      holdPlace(storeId, place)
      const isOldFee = (line: CartLine) => line.is_delivery && isOfStore(storeId)(line)
      if (cart.some(isOldFee)) setCart((lines) => lines.filter((line) => !isOldFee(line)))
    },
    /** Its order is placed: the next one is only offered where that went. */
    forgetPlace: (storeId: WireId) => change((now) => withoutPlaceOf(now, storeId)),
  }
}
