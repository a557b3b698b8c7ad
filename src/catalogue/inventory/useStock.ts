/*
 * Joins a store's products and ingredients into one read in the shape that Loaded takes, and holds
 * the failure text for the dialogs that use it. The two queries run side by side with their own
 * caching, and a failure, fetch or pause of either one counts for the pair.
 */
import { useQuery } from '@tanstack/react-query'
import type { WireId } from '@/core/wire'
import { productQueries } from '@/store/products/productQueries'
import type { Product } from '@/store/records'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import type { Read } from '@/ui/lists/Loaded'

export interface Stock {
  products: Product[]
  ingredients: Ingredient[]
}

export const STOCK_FAILURE = 'No pudimos cargar el inventario'

/** Products and ingredients as one read, so that half an inventory never passes for the whole. */
export function useStock(storeId: WireId): Read<Stock> {
  const productRead = useQuery(productQueries.light(storeId))
  const ingredientRead = useQuery(inventoryQueries.ingredients(storeId))
  const { data: products } = productRead
  const { data: ingredients } = ingredientRead
  // An empty list is truthy, so a store without ingredients still counts as loaded; data stays
  // undefined only until both lists have arrived.
  const data = products && ingredients && { products, ingredients }
  const reads = [productRead, ingredientRead]
  return {
    data,
    isError: reads.some((read) => read.isError),
    isFetching: reads.some((read) => read.isFetching),
    isPaused: reads.some((read) => read.isPaused),
    // Reads both lists again, including the one that did not fail.
    refetch: () => Promise.all(reads.map((read) => read.refetch())),
  }
}
