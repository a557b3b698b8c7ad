import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import type { Dashboard } from '@/store/dashboard'
import { productQueries } from '@/store/products/productQueries'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { toast } from '@/ui/overlays/toast'
import { readsOfProducts } from '../productWrites'

const HINT_MS = 8000

export const FIELD_LABELS = {
  min_stock_alert: 'Mínimo de alerta',
  override_stock: 'Stock override',
  unit: 'Unidad',
}

export interface StockCell {
  id: WireId
  field: keyof typeof FIELD_LABELS
}

const keyOf = ({ id, field }: StockCell) => `${id}:${field}`

/** Corrects a table's figures in place: one open cell at a time, and one field in each request. */
export function useCorrections({ store, access }: Dashboard, kind: 'ingredient' | 'product') {
  const queryClient = useQueryClient()
  const [edited, setEdited] = useState<string | null>(null)
  const isProduct = kind === 'product'
  const { queryKey } = (isProduct ? productQueries.light : inventoryQueries.ingredients)(store.id)

  const saving = useWrite({
    send: ({ id, field, value }: StockCell & { value: number | string }) =>
      orSentAgain(() =>
        http.patch(
          isProduct
            ? apiPath`/api/store/${store.id}/product/${id}`
            : apiPath`/api/store/inventory/${store.id}/ingredient/${id}`,
          { [field]: value },
        ),
      ),
    rowOf: keyOf,
    refreshes: isProduct ? readsOfProducts(store) : [queryKey],
    success: (_, { field }) => `${FIELD_LABELS[field]} actualizado`,
    failure: 'No se pudo actualizar',
    onSuccess: (_, cell) => {
      // Shows the new figure at once; the cell would otherwise show the old one until the list was read again.
      queryClient.setQueryData<Ingredient[]>([...queryKey], (rows) =>
        rows?.map((row) => (sameId(row.id, cell.id) ? { ...row, [cell.field]: cell.value } : row)),
      )
      setEdited((now) => (now === keyOf(cell) ? null : now))
      // This figure doesn't change what the shop can sell, so staff are told where to change that.
      if (isProduct && cell.field === 'override_stock') {
        toast('El stock real se cambia en «Productos».', { duration: HINT_MS })
      }
    },
  })

  return {
    isAllowed: access.canManageInventory,
    edit: (cell: StockCell) => setEdited(keyOf(cell)),
    isEdited: (cell: StockCell) => edited === keyOf(cell),
    save: (cell: StockCell, value: number | string) => void saving.run({ ...cell, value }),
    isSaving: (cell: StockCell) => saving.isRunningFor(keyOf(cell)),
  }
}

export type Corrections = ReturnType<typeof useCorrections>
