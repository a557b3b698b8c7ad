/*
 * Sends a production batch and settles what became of it, even if the answer is lost. Both the
 * quick form and a crafting dialog can describe a batch by the same order of recipe, quantity and
 * notes. Once it is made, the reads that depend on stock are refreshed and the caller's `onMade`
 * runs.
 */
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { Store } from '@/store/records'
import { inventoryPath, inventoryQueries } from '@/store/stock/inventoryQueries'
import type { BatchRequest, Recipe } from '@/store/stock/inventoryRecords'
import { storeQueries } from '@/store/storeQueries'
import { withUnit } from '../inventory/quantities'
import { remindOfVariants } from '../inventory/remindOfVariants'
import { readsOfProducts } from '../productWrites'

/**
 * `quantity` is the planned output in the recipe's `yields_unit`, not the number of runs.
 */
interface BatchOrder {
  recipe: Recipe
  quantity: number
  notes: string | null
}

export const describeBatch = ({ recipe, quantity }: BatchOrder) =>
  `El lote de ${withUnit(quantity, recipe.yields_unit)} de ${recipe.name ?? 'la receta'}.`

/** Makes a batch. After a lost answer the history is checked, as a second batch would use up stock again. */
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
      // Tells whether a row of the history is this batch. 16.6666 sent and 16.67 stored differ by
      // 0.0034 and still match, while a difference of 0.01 or more doesn't.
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
    // Only the main target product is looked at; a recipe without one gives no reminder. The
    // caller is told first.
    onSuccess: (_, { recipe: { target_product_id: product } }) => {
      onMade()
      if (product) {
        remindOfVariants(product, 'Para vender lo producido, súmalo a las suyas en «Productos».')
      }
    },
  })
}
