import { useQuery } from '@tanstack/react-query'
import type { WireId } from '@/core/wire'
import { inventoryQueries } from '@/store/inventoryQueries'
import type { Ingredient } from '@/store/inventoryRecords'
import { productQueries } from '@/store/productQueries'
import type { Product } from '@/store/records'
import type { Read } from '@/ui/Loaded'

export interface Stock {
  products: Product[]
  ingredients: Ingredient[]
}

export const STOCK_FAILURE = 'No pudimos cargar el inventario'

/** Products and ingredients as one read: half an inventory would pass for the whole. */
export function useStock(storeId: WireId): Read<Stock> {
  const productRead = useQuery(productQueries.light(storeId))
  const ingredientRead = useQuery(inventoryQueries.ingredients(storeId))
  const { data: products } = productRead
  const { data: ingredients } = ingredientRead
  const data = products && ingredients && { products, ingredients }
  const reads = [productRead, ingredientRead]
  return {
    data,
    isError: reads.some((read) => read.isError),
    isFetching: reads.some((read) => read.isFetching),
    isPaused: reads.some((read) => read.isPaused),
    refetch: () => Promise.all(reads.map((read) => read.refetch())),
  }
}
