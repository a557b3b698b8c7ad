import { toCents } from '@/core/numbers'
import type { Product, Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { useUpdateProducts } from '../productWrites'
import { atNewPrice, groupsOf, type ModifierGroup, savedGroups } from './modifierGroups'

/** More names would cover a phone's screen. */
const MOST_NAMED = 5

interface PriceChange {
  /** As it was until now. */
  before: Product
  price: number
}

/** Each product as it cost before: a price may be mistyped and corrected, with portions left at any. */
const earlier = new Map<string, Product[]>()

function sinceEarlier({ before, price }: PriceChange): PriceChange[] {
  const id = String(before.id)
  const all = [...(earlier.get(id) ?? []), before]
  earlier.set(id, all)
  return all.map((one) => ({ before: one, price }))
}

/**
 * Offers to take the new prices of products over to those that sell them in portions: "750 g" would go on
 * at yesterday's.
 */
export function useOptionsAtNewPrice(store: Store) {
  const update = useUpdateProducts(store)
  return (saved: readonly PriceChange[], others: readonly Product[]): void => {
    const changes = saved.filter(
      ({ before, price }) => toCents(price) !== toCents(before.price_usdt),
    )
    if (changes.length === 0) return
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
    const left = others.filter(priced)
    // A grill plate may hold two kinds of meat, each with a price of its own.
    const id = `new-price:${changes.map(({ before }) => before.id).join()}`
    // The offer of a mistyped price goes with it.
    if (left.length === 0) return toast.dismiss(id)
    const updates = left.map(({ id: productId, name }) => ({
      name,
      productId,
      data: (today: Product) => ({
        modifierGroups: savedGroups(priced(today) ?? groupsOf(today.modifiers)),
      }),
    }))
    const offer = () => {
      const names = updates.slice(0, MOST_NAMED).map(({ name }) => name)
      const unnamed = updates.length - names.length
      const more = unnamed > 0 ? ` y ${unnamed} más` : ''
      toast(`Opciones con el precio de antes: ${names.join(', ')}${more}`, {
        id,
        duration: 30_000,
        action: {
          label: 'Actualizar',
          onClick: () => void update.run(updates).then((isDone) => isDone || offer()),
        },
      })
    }
    offer()
  }
}
