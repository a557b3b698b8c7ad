import type { Product, Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { useUpdateProduct } from '../productWrites'
import { atNewPrice, groupsOf, type ModifierGroup, savedGroups } from './modifierGroups'

interface PriceChange {
  /** As it was until now. */
  before: Product
  price: number
}

/**
 * Offers to take the new prices of products over to those that sell them in portions: "750 g" would go on
 * at yesterday's.
 */
export function useOptionsAtNewPrice(store: Store) {
  const update = useUpdateProduct(store)
  return (changes: readonly PriceChange[], others: readonly Product[]): void => {
    const priced = ({ modifiers }: Product) =>
      changes.reduce<ModifierGroup[] | null>(
        (groups, { before, price }) =>
          atNewPrice(groups ?? groupsOf(modifiers), before, price) ?? groups,
        null,
      )
    const left = others.filter(priced)
    if (left.length === 0) return
    const save = ({ id }: Product) =>
      update.run({
        productId: id,
        data: (today) => ({
          modifierGroups: savedGroups(priced(today) ?? groupsOf(today.modifiers)),
        }),
      })
    toast(`Opciones con el precio de antes: ${left.map(({ name }) => name).join(', ')}`, {
      // A grill plate may hold two kinds of meat, each with a price of its own.
      id: `new-price:${changes.map(({ before }) => before.id).join()}`,
      duration: 30_000,
      action: { label: 'Actualizar', onClick: () => left.forEach((one) => void save(one)) },
    })
  }
}
