/*
 * Builds the React Query options for reading a store's ingredients, recipes, batches and stock.
 * The three lists come from one factory that appends a path to the store's inventory path, while
 * the two single reads make their own requests. Each key holds the store id, which keeps the
 * cached data of different stores apart.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { listOf, type WireId } from '@/core/wire'
import type {
  Ingredient,
  InventorySnapshot,
  ProductionBatch,
  Recipe,
  RecipeDetail,
} from './inventoryRecords'

export const inventoryPath = (storeId: WireId) => apiPath`/api/store/inventory/${storeId}`
export const recipePath = (storeId: WireId, recipeId: WireId) =>
  apiPath`/api/store/inventory/${storeId}/production/recipes/${recipeId}`

/**
 * Takes the name and path first and the store later: `ingredients(7)` has the key
 * ['store-ingredients', 7] and reads store 7's inventory path plus '/ingredients'.
 */
const listQuery =
  <Row>(name: string, path: string) =>
  (storeId: WireId) =>
    queryOptions({
      queryKey: [name, storeId],
      queryFn: async ({ signal }) => {
        const rows = await http.get<Row[] | undefined>(inventoryPath(storeId) + path, {
          signal,
          isPolled: true,
        })
        return listOf(rows)
      },
    })

export const inventoryQueries = {
  ingredients: listQuery<Ingredient>('store-ingredients', '/ingredients'),
  recipes: listQuery<Recipe>('store-production-recipes', '/production/recipes'),
  batches: listQuery<ProductionBatch>('store-production-batches', '/production/batches'),

  /** Not cached: an editor never starts from an older copy. */
  recipe: (storeId: WireId, recipeId: WireId) =>
    queryOptions({
      queryKey: ['store-production-recipe', storeId, recipeId],
      // A query function may not resolve to undefined, hence the {}. The data never turns stale by
      // age, so by default returning to the window doesn't refetch it under an open editor.
      queryFn: async ({ signal }) =>
        (await http.get<RecipeDetail | undefined>(recipePath(storeId, recipeId), { signal })) ?? {},
      staleTime: Infinity,
      gcTime: 0,
    }),

  /** The stock at this moment, to decide how much to make. */
  snapshot: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-inventory-snapshot', storeId],
      queryFn: async ({ signal }) =>
        (await http.get<InventorySnapshot | undefined>(inventoryPath(storeId), { signal })) ?? {},
      gcTime: 0,
    }),
}
