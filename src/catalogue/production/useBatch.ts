import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { Product, Store } from '@/store/records'
import { inventoryPath, inventoryQueries } from '@/store/stock/inventoryQueries'
import type { BatchRequest, Recipe } from '@/store/stock/inventoryRecords'
import { storeQueries } from '@/store/storeQueries'
import { toast } from '@/ui/overlays/toast'
import { isCountedByVariants, withUnit } from '../inventory/quantities'
import { readsOfProducts } from '../productWrites'

export interface BatchOrder {
  recipe: Recipe
  quantity: number
  notes: string | null
}

export const describeBatch = ({ recipe, quantity }: BatchOrder) =>
  `El lote de ${withUnit(quantity, recipe.yields_unit)} de ${recipe.name ?? 'la receta'}.`

const REMINDER_MS = 10_000

/** A batch names no variant, and of a product that is counted by them only theirs can be sold. */
async function remindOfVariants({ recipe: { target_product_id: id } }: BatchOrder): Promise<void> {
  if (!id) return
  const product = await http.get<Product>(apiPath`/api/store/product/${id}`)
  if (!isCountedByVariants(product)) return
  const text = `${product.name} se cuenta por variantes. Para vender lo producido, súmalo a las suyas en «Productos».`
  toast(text, { duration: REMINDER_MS })
}

/** A batch made twice would use its ingredients twice: after a lost answer the history tells. */
export function useBatch(store: Store, onMade: () => void) {
  const batches = inventoryQueries.batches(store.id)
  return useCheckedWrite({
    name: `production-batch:${store.id}`,
    send: ({ recipe, quantity, notes }: BatchOrder) =>
      http.post<unknown>(`${inventoryPath(store.id)}/production/batches`, {
        recipe_id: recipe.id,
        planned_quantity: quantity,
        notes,
      } satisfies BatchRequest),
    ...byNewRow({
      read: () => readNow(batches),
      fits: ({ recipe_name, planned_quantity }, { recipe, quantity }: BatchOrder) =>
        recipe_name === recipe.name &&
        // The back end may keep fewer decimals than were sent.
        Math.abs(toNumber(planned_quantity) - quantity) < 0.01,
    }),
    refreshes: [
      batches.queryKey,
      inventoryQueries.ingredients(store.id).queryKey,
      inventoryQueries.snapshot(store.id).queryKey,
      storeQueries.owner(store.slug).queryKey,
      ...readsOfProducts(store),
    ],
    success: 'Lote de producción ejecutado',
    failure: 'Error al ejecutar lote de producción',
    onSuccess: (_, order) => {
      onMade()
      remindOfVariants(order).catch((error: unknown) => logFailure('Variantes:', error))
    },
  })
}
