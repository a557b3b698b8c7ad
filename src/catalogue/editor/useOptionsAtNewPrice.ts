import { decimalOf } from '@/core/typedNumbers'
import type { Product, Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { useUpdateProduct } from '../productWrites'
import { atNewPrice, groupsOf, savedGroups } from './modifierGroups'

/**
 * Offers to take a product's new price over to those that sell it in portions: "750 g" would go on
 * at yesterday's.
 */
export function useOptionsAtNewPrice(store: Store) {
  const update = useUpdateProduct(store)
  return (before: Product, typedPrice: string, others: readonly Product[]): void => {
    const priced = ({ modifiers }: Product) =>
      atNewPrice(groupsOf(modifiers), before, decimalOf(typedPrice))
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
      id: `new-price:${before.id}`,
      duration: 30_000,
      action: { label: 'Actualizar', onClick: () => left.forEach((one) => void save(one)) },
    })
  }
}
