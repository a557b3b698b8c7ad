import { useQueryClient } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { NewShoppingListItem } from '../shoppingRecords'
import { createList, listPath, shoppingQueries } from './queries'

/** Adds a line to the list that is being filled. After a lost answer, the list tells whether it has arrived. */
export function useAddLine(storeId: WireId, itemId: WireId, onAdded: () => void) {
  const queryClient = useQueryClient()
  const active = shoppingQueries.active(storeId)
  return useCheckedWrite({
    name: `shopping-line:${storeId}:${itemId}`,
    ...byNewRow({
      // Reading it first also shows whether a colleague has begun or put away a list.
      read: async () => (await readNow(active)).items,
      fits: ({ item_name }, line: NewShoppingListItem) => item_name === line.item_name,
    }),
    send: async (line: NewShoppingListItem) => {
      const listId = queryClient.getQueryData(active.queryKey)?.id ?? (await createList(storeId)).id
      return http.post(`${listPath(storeId, listId)}/items`, line)
    },
    refreshes: [active.queryKey],
    success: 'Agregado a la lista de compras',
    failure: 'No se pudo agregar a la lista de compras',
    onSuccess: onAdded,
  })
}
