import { logFailure } from '@/core/net/failures'
import { toCents } from '@/core/numbers'
import { useKnownRates } from '@/store/money/useRates'
import type { Product, Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { useUpdateProducts } from '../productWrites'
import { atNewPrice, groupsOf, type ModifierGroup, savedGroups } from './modifierGroups'
import { offerForOldPrices } from './offerForOldPrices'
import { useOffersAtOldPrice } from './useOffersAtOldPrice'

const TITLES = {
  fires: 'Precio en Fuegos de antes',
  portions: 'Opciones con el precio de antes',
}

interface PriceChange {
  /** As it was until now. */
  before: Product
  price: number
  /** Its price in Fires, if that was written too. */
  fires?: number
}

/** Each product as it cost before: a price may be mistyped and corrected, with portions left at any. */
const earlier = new Map<string, Product[]>()

function sinceEarlier({ before, price }: PriceChange): PriceChange[] {
  const id = String(before.id)
  const all = [...(earlier.get(id) ?? []), before]
  earlier.set(id, all)
  return all.map((one) => ({ before: one, price }))
}

/** What still asks for the old price, by name, and the change that ends it. */
type Follower = Parameters<ReturnType<typeof useUpdateProducts>['run']>[0][number] & {
  name: string
}

/**
 * Prices in Fires that stayed behind: the till's QR asks for them. One that was written together with the
 * price is meant.
 */
const leftInFires = (changes: readonly PriceChange[], rate: number | null): Follower[] =>
  changes.flatMap(({ before: { id, name, price_fires }, price, fires = price_fires }) => {
    const [old, worth] = [toCents(price_fires), toCents(price * (rate ?? 0))]
    const isLeft = old > 0 && worth > 0 && old !== worth && toCents(fires) === old
    return isLeft ? { name, productId: id, data: { price_fires: String(worth / 100) } } : []
  })

/**
 * Offers to take the new prices of products over to where the old ones still stand: a price of its own in
 * Fires, and the products that sell them in portions, as "750 g". Offers at a fixed price are named.
 */
export function useFollowingPrices(store: Store) {
  // One each: both offers may be taken at once, and a write that is under way hears no second press.
  const updates = { fires: useUpdateProducts(store), portions: useUpdateProducts(store) }
  const rate = useKnownRates().fires
  const tellOfOffers = useOffersAtOldPrice(store)
  const offer = (kind: keyof typeof updates, ids: string, followers: Follower[]): void => {
    const id = `new-price:${kind}:${ids}`
    // The offer of a mistyped price goes with it.
    if (followers.length === 0) return toast.dismiss(id)
    offerForOldPrices({
      id,
      title: TITLES[kind],
      names: () => followers.map(({ name }) => name),
      mostNamed: 5,
      label: 'Actualizar',
      mend: () => updates[kind].run(followers),
    })
  }
  return (saved: readonly PriceChange[], others: readonly Product[]): void => {
    const changes = saved.filter(
      ({ before, price }) => toCents(price) !== toCents(before.price_usdt),
    )
    if (changes.length === 0) return
    const ids = changes.map(({ before }) => before.id).join()
    offer('fires', ids, leftInFires(changes, rate))
    // Who may not read the offers can't end one either.
    tellOfOffers(changes).catch((error: unknown) => logFailure('Ofertas:', error))
    // A price list changes thousands: each product looks up only those that it is linked to.
    const steps = new Map(changes.map((one) => [String(one.before.id), sinceEarlier(one)]))
    const priced = ({ modifiers }: Product) =>
      (modifiers ?? [])
        .flatMap(({ linked_product_id }) => steps.get(String(linked_product_id)) ?? [])
        .reduce<ModifierGroup[] | null>(
          (groups, { before, price }) =>
            atNewPrice(groups ?? groupsOf(modifiers), before, price) ?? groups,
          null,
        )
    // A grill plate may hold two kinds of meat, each with a price of its own.
    const portions = others.filter(priced).map(({ id: productId, name }) => ({
      name,
      productId,
      data: (today: Product) => ({
        modifierGroups: savedGroups(priced(today) ?? groupsOf(today.modifiers)),
      }),
    }))
    offer('portions', ids, portions)
  }
}
