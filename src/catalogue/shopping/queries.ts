/*
 * Reads and creates a store's shopping lists, and reads what past purchases of a product suggest.
 * The active list is the first draft that the back end returns; with no draft it is an empty list
 * without an id, and useAddLine then calls createList before it posts the line. Both queries pass
 * on their abort signal, so a read that is no longer wanted can be cancelled.
 */
import { queryOptions } from '@tanstack/react-query'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf, type WireId } from '@/core/wire'
import type {
  PurchaseSuggestion,
  ShoppingList,
  ShoppingListItem,
  ShoppingListStatus,
} from '../shoppingRecords'

const HISTORY_DAYS = 90

/** The list that is being filled. It has no id until its first line is added. */
export interface ActiveList {
  id: WireId | null
  status: ShoppingListStatus
  items: ShoppingListItem[]
}

const listsPath = (storeId: WireId) => apiPath`/api/store/${storeId}/shopping-lists`
export const listPath = (storeId: WireId, id: WireId) => listsPath(storeId) + apiPath`/${id}`

export async function createList(storeId: WireId) {
  const { id, status = 'draft' } = await http.post<ShoppingList>(listsPath(storeId), {
    name: 'Lista de compras',
    notes: null,
    price_range_days: HISTORY_DAYS,
    items: [],
  })
  return { id, status, items: [] } satisfies ActiveList
}

/**
 * The start of the key of each product's suggestion. Purchase writes name it among their
 * refreshes, so it must stay a prefix of the key below.
 */
export const suggestionsOf = (storeId: WireId) => sharedKey('store-purchase-history', storeId)

export const shoppingQueries = {
  active: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-shopping-list', storeId],
      staleTime: 0,
      queryFn: async ({ signal }): Promise<ActiveList> => {
        const drafts = await http.get<ShoppingList[] | undefined>(listsPath(storeId), {
          params: { status: 'draft', limit: 1, offset: 0 },
          signal,
        })
        const first = drafts?.[0]
        if (!first) return { id: null, status: 'draft', items: [] }
        // Rows of the overall read carry no items, so the draft is read again by its id. Id and
        // status still come from the first answer.
        const { items } = await http.get<ShoppingList>(listPath(storeId, first.id), { signal })
        const { id, status = 'draft' } = first
        return { id, status, items: listOf(items) }
      },
    }),

  /** Only a help: the line can be added without it. */
  suggestion: (storeId: WireId, productId: WireId) =>
    queryOptions({
      queryKey: [...suggestionsOf(storeId), productId],
      gcTime: 0,
      // A failure is logged instead of thrown, and an absent answer becomes an empty object, with
      // which proposedQuantity falls back to the deficit or to one.
      queryFn: ({ signal }): Promise<PurchaseSuggestion> =>
        http
          .get<PurchaseSuggestion | undefined>(
            apiPath`/api/store/${storeId}/product-purchase-history/${productId}`,
            { params: { days: HISTORY_DAYS }, signal },
          )
          .catch((error: unknown) => logFailure('No purchase history:', error))
          .then((answer) => answer ?? {}),
    }),
}
