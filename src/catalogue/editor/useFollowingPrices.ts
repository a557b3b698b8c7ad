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
  /** The product before its price changed. */
  before: Product
  price: number
  /** The product's new price in Fires, if that was typed too. */
  fires?: number
}

/** Every earlier price of each product: after a slip was corrected, portions may still have any of them. */
const earlier = new Map<string, Product[]>()

function sinceEarlier({ before, price }: PriceChange): PriceChange[] {
  const id = String(before.id)
  const all = [...(earlier.get(id) ?? []), before]
  earlier.set(id, all)
  return all.map((one) => ({ before: one, price }))
}

/** A product that still has an old price, and the change that corrects it. */
type Follower = Parameters<ReturnType<typeof useUpdateProducts>['run']>[0][number] & {
  name: string
}

/**
 * Prices in Fires that were left unchanged, though the till's QR asks for them. A price in Fires that was typed
 * together with the new one is kept.
 */
const leftInFires = (changes: readonly PriceChange[], rate: number | null): Follower[] =>
  changes.flatMap(({ before: { id, name, price_fires }, price, fires = price_fires }) => {
    const [old, worth] = [toCents(price_fires), toCents(price * (rate ?? 0))]
    const isLeft = old > 0 && worth > 0 && old !== worth && toCents(fires) === old
    return isLeft ? { name, productId: id, data: { price_fires: String(worth / 100) } } : []
  })

/**
 * After new prices, offers to correct what still follows the old ones: the products' own prices in Fires, and
 * products that sell them in portions, such as "750 g". Offers at a fixed price are only named.
 */
export function useFollowingPrices(store: Store) {
  // Two writes, as both offers may be accepted at once, and a running write takes no second press.
  const updates = { fires: useUpdateProducts(store), portions: useUpdateProducts(store) }
  const rate = useKnownRates().fires
  const tellOfOffers = useOffersAtOldPrice(store)
  const offer = (kind: keyof typeof updates, ids: string, followers: Follower[]): void => {
    const id = `new-price:${kind}:${ids}`
    // When a mistyped price is corrected, its offer has to go too.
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
    // Staff who may not read the offers couldn't end them either.
    tellOfOffers(changes).catch((error: unknown) => logFailure('Ofertas:', error))
    // A price list may change thousands, so each product looks up only those that it is linked to.
    const steps = new Map(changes.map((one) => [String(one.before.id), sinceEarlier(one)]))
    const priced = ({ modifiers }: Product) =>
      (modifiers ?? [])
        .flatMap(({ linked_product_id }) => steps.get(String(linked_product_id)) ?? [])
        .reduce<ModifierGroup[] | null>(
          (groups, { before, price }) =>
            atNewPrice(groups ?? groupsOf(modifiers), before, price) ?? groups,
          null,
        )
    // A product may be linked to several with a new price, such as a plate with two kinds of meat.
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
