import { useQueryClient } from '@tanstack/react-query'
import { apiPath, http } from '@/core/http'
import { useWrite } from '@/core/useWrite'
import { sameId, type WireId } from '@/core/wire'
import { productQueries } from '@/store/productQueries'
import type { Product, Store } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { toast } from '@/ui/toast'
import type {
  BulkDeleteAnswer,
  DuplicateAnswer,
  ImportAnswer,
  ProductImport,
  ProductSavePayload,
} from './records'

const IMPORT_TOAST_MS = 5000

const listsOf = ({ id }: Store) =>
  [productQueries.light(id).queryKey, productQueries.full(id).queryKey] as const

/** Wherever a store's products show: its own two lists, its page and its till. */
export const readsOfProducts = (store: Store) =>
  [...listsOf(store), ['store-catalogue', store.slug]] as const

/** Shows a change in both lists at once, while they are being read again. */
export function useProductLists(store: Store) {
  const queryClient = useQueryClient()
  const change = (step: (products: Product[]) => Product[]) => {
    for (const key of listsOf(store)) queryClient.setQueryData(key, (held) => held && step(held))
  }
  return {
    add: (product?: Product) => product && change((held) => [product, ...held]),
    merge: (product?: Product) =>
      change((held) =>
        held.map((one) => (sameId(one.id, product?.id) ? { ...one, ...product } : one)),
      ),
    remove: (ids: WireId[]) => {
      const gone = new Set(ids.map(String))
      change((held) => held.filter(({ id }) => !gone.has(String(id))))
    },
  }
}

/** The bare call, for a write of several steps that needs the new product. */
export const createProduct = (storeId: WireId, body: Partial<ProductSavePayload>) =>
  http.post<Product>(apiPath`/api/store/${storeId}/product`, body)

export const useCreateProduct = (store: Store) =>
  useWrite({
    send: (body: Partial<ProductSavePayload>) => createProduct(store.id, body),
    refreshes: readsOfProducts(store),
    success: 'Producto creado',
    failure: 'Error al crear producto',
    onSuccess: useProductLists(store).add,
  })

export const useUpdateProduct = (store: Store) =>
  useWrite({
    send: ({ productId, data }: { productId: WireId; data: Partial<ProductSavePayload> }) =>
      http.patch<Product>(apiPath`/api/store/product/${productId}`, data),
    rowOf: ({ productId }) => productId,
    refreshes: readsOfProducts(store),
    success: 'Producto actualizado',
    failure: 'Error al actualizar producto',
    onSuccess: useProductLists(store).merge,
  })

export function useDuplicateProduct(store: Store) {
  const lists = useProductLists(store)
  return useWrite({
    send: (id: WireId) =>
      http.post<DuplicateAnswer | undefined>(apiPath`/api/store/product/${id}/duplicate`),
    refreshes: readsOfProducts(store),
    success: 'Producto duplicado',
    failure: 'Error al duplicar producto',
    onSuccess: (answer) => lists.add(answer?.product),
  })
}

function deletionText(deleted: number, archived: number): string {
  if (deleted > 0 && archived > 0) return `Eliminados: ${deleted} • Archivados: ${archived}`
  if (deleted > 0) return `Productos eliminados: ${deleted}`
  return archived > 0 ? `Productos archivados: ${archived}` : 'No se eliminaron productos'
}

export function useBulkDeleteProducts(store: Store) {
  const lists = useProductLists(store)
  return useWrite({
    send: async (product_ids: string[]) => {
      const answer = await http.post<BulkDeleteAnswer | undefined>(
        apiPath`/api/store/${store.id}/products/bulk-delete`,
        { product_ids },
      )
      return { deleted: answer?.deleted_ids ?? [], archived: answer?.archived_ids ?? [] }
    },
    refreshes: readsOfProducts(store),
    success: ({ deleted, archived }) => deletionText(deleted.length, archived.length),
    failure: 'Error al borrar productos',
    onSuccess: ({ deleted, archived }) => lists.remove([...deleted, ...archived]),
  })
}

export const useImportProducts = (store: Store) =>
  useWrite({
    send: (body: ProductImport) =>
      http.post<ImportAnswer | undefined>(apiPath`/api/store/${store.id}/products/bulk`, body),
    // An import creates the categories that it names.
    refreshes: [storeQueries.owner(store.slug).queryKey, ...readsOfProducts(store)],
    failure: 'Error en la importación masiva',
    onSuccess: (answer) => {
      const { created = 0, updated = 0, ignored = 0 } = answer?.stats ?? {}
      toast.success(
        `Importación completada: ${created} creados, ${updated} actualizados, ${ignored} ignorados.`,
        { duration: IMPORT_TOAST_MS },
      )
    },
  })
