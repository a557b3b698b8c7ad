import { sameId } from '@/core/wire'
import type { OrderItem } from '@/store/orderRecords'
import type { StoredStore } from './catalogue.ts'
import { refuse } from './refusal.ts'

/** What an order takes off the shelves: of products, and of options with a stock of their own. */
function takings({ products }: StoredStore, items: OrderItem[]) {
  return products.flatMap((product) => {
    const sold = items.filter(({ product_id }) => sameId(product_id, product.id))
    const unitsOf = (lines: OrderItem[]) => lines.reduce((sum, { quantity }) => sum + quantity, 0)
    const counted = (product.modifiers ?? []).filter(({ tracks_stock }) => tracks_stock)
    return [
      {
        name: product.name,
        units: unitsOf(sold),
        left: product.stock,
        leave: (left: number) => (product.stock = left),
      },
      ...counted.map((option) => ({
        name: `${product.name} (${option.name})`,
        units: unitsOf(
          sold.filter(({ modifiers }) => modifiers?.some((chosen) => chosen?.id === option.id)),
        ),
        left: option.modifier_stock,
        leave: (left: number) => (option.modifier_stock = left),
      })),
    ]
  })
}

/** Takes all that was sold, or refuses and takes nothing. */
export function takeStock(store: StoredStore, items: OrderItem[]): void {
  const counted = takings(store, items).filter(
    ({ left, units }) => typeof left === 'number' && units > 0,
  )
  const short = counted.find(({ left, units }) => Number(left) < units)
  if (short) return refuse(400, `Solo quedan ${short.left}: ${short.name}`)
  for (const { left, units, leave } of counted) leave(Number(left) - units)
}
