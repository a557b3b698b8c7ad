import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/http'
import type { WireId, WireNumber } from '@/core/wire'

/** What a store buys and uses up, but never sells as it is. */
export interface Ingredient {
  id: WireId
  store_id?: WireId
  name: string
  /** "unit", "kg", "g", "L" or "ml". */
  unit?: string | null
  current_stock?: WireNumber | null
  /** An emergency figure that stands for `current_stock` while above 0. */
  override_stock?: WireNumber | null
  min_stock_alert?: WireNumber | null
  cost_per_unit_usdt?: WireNumber | null
  /** Bolívars per dollar at the purchase that last set the cost. */
  purchase_rate_usdt?: WireNumber | null
}

export const ingredientsQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: ['store-ingredients', storeId],
    queryFn: ({ signal }) =>
      http
        .get<Ingredient[]>(apiPath`/api/store/inventory/${storeId}/ingredients`, { signal })
        .then((rows) => (Array.isArray(rows) ? rows : [])),
  })
