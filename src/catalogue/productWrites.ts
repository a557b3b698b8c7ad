import { useQueryClient } from '@tanstack/react-query'
import { formatCount } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { appQueryClient } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { sameId, type WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { isSame } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { productQueries, productsOf } from '@/store/products/productQueries'
import type { Product, Store } from '@/store/records'
import { catalogueOf } from '@/store/storeBySlug'
import type { BulkDeleteAnswer, DuplicateAnswer, ProductSavePayload } from './records'

const listsOf = ({ id }: Store) =>
  [productQueries.light(id).queryKey, productQueries.full(id).queryKey] as const

/** All reads that show a store's products: its own lists, its page and its till. */
export const readsOfProducts = (store: Store) =>
  [productsOf(store.id), catalogueOf(store.slug)] as const

/** Shows a change in both lists at once, before they are read again. */
export function useProductLists(store: Store) {
  const queryClient = useQueryClient()
  const change = (step: (products: Product[]) => Product[]) => {
    for (const key of listsOf(store)) queryClient.setQueryData(key, (held) => held && step(held))
  }
  return {
    add: (product?: Product) =>
      product && change((held) => [product, ...held.filter(({ id }) => !sameId(id, product.id))]),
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

/** Finds out whether a creation has arrived, by the new products in the list. */
export function byNewProducts<Input, Answer>(
  { id }: Store,
  filterFor: (input: Input) => (product: Product) => boolean,
  answerOf: (made: [Product, ...Product[]]) => Answer,
) {
  const list = productQueries.full(id)
  const among = (read: () => Promise<Product[]>) =>
    byNewRow({ read: async (input: Input) => (await read()).filter(filterFor(input)), answerOf })
  return {
    // The list at hand is enough here: reading thousands of products again would delay the sending.
    before: among(async () => appQueryClient.getQueryData(list.queryKey) ?? readNow(list)).before,
    find: among(() => readNow(list)).find,
  }
}

export function useCreateProduct(store: Store, onCreated: (sent: ProductSavePayload) => void) {
  const lists = useProductLists(store)
  return useCheckedWrite({
    name: `new-product:${store.id}`,
    send: (body: ProductSavePayload) =>
      http.post<Product>(apiPath`/api/store/${store.id}/product`, body),
    ...byNewProducts(
      store,
      (body: ProductSavePayload) => (product) => product.name === body.name,
      ([product]) => product,
    ),
    refreshes: readsOfProducts(store),
    success: 'Producto creado',
    failure: 'Error al crear producto',
    onSuccess: (product, sent) => {
      lists.add(product)
      onCreated(sent)
    },
  })
}

type ProductUpdate = Partial<ProductSavePayload>

interface ProductChange {
  productId: WireId
  /** For a whole product, a function of the stored one, so that no colleague's change is undone. */
  data: ProductUpdate | ((today: Product) => ProductUpdate)
  /** Whether the stored product matches what was sent; only for a product that was sent whole. */
  isStored?: (now: Product, sent: ProductUpdate) => boolean
}

const hasEach = (now: Product, sent: ProductUpdate): boolean =>
  Object.entries(sent).every(([field, value]) => {
    const stored = now[field as keyof Product]
    return isSame(stored, value) || toNumber(stored, null) === toNumber(value)
  })

const lastUpdates = new Map<string, Promise<unknown>>()

/** Updates a product after its earlier updates have ended: otherwise one would undo the other. */
export function updateProduct({
  productId,
  data,
  isStored = hasEach,
}: ProductChange): Promise<Product> {
  const path = apiPath`/api/store/product/${productId}`
  const key = String(productId)
  const send = async () => {
    const read = () => http.get<Product>(path)
    const body = typeof data === 'function' ? data(await read()) : data
    return orFoundInPlace(http.patch<Product>(path, body), async () => {
      const now = await read()
      return isStored(now, body) && now
    })
  }
  const sending = lastUpdates.has(key) ? lastUpdates.get(key)!.then(send) : send()
  const ended = sending.then(
    () => {},
    () => {},
  )
  lastUpdates.set(key, ended)
  void ended.then(() => lastUpdates.get(key) === ended && lastUpdates.delete(key))
  return sending
}

export const useUpdateProduct = (store: Store) =>
  useWrite({
    send: updateProduct,
    rowOf: ({ productId }) => productId,
    refreshes: readsOfProducts(store),
    success: 'Producto actualizado',
    failure: 'Error al actualizar producto',
    onSuccess: useProductLists(store).merge,
  })

/** Updates products and takes each off the list once it is done. After a failure the rest can be sent again. */
export const useUpdateProducts = (store: Store) =>
  useWrite({
    // A price list changes hundreds: they go one after the other, and the lists are read once at the end.
    send: async (changes: ProductChange[]) => {
      const count = changes.length
      while (changes.length > 0) {
        const change = changes.shift()!
        await updateProduct(change).catch((error: unknown) => {
          // A refused change moves to the end, so that the next try begins with the others.
          changes.push(change)
          throw error
        })
      }
      return count
    },
    refreshes: readsOfProducts(store),
    success: (count) =>
      count === 1 ? 'Producto actualizado' : `Productos actualizados: ${formatCount(count)}`,
    failure: 'Error al actualizar producto',
  })

export function useDuplicateProduct(store: Store) {
  const lists = useProductLists(store)
  return useCheckedWrite({
    name: `product-copy:${store.id}`,
    send: ({ id }: Pick<Product, 'id' | 'name'>) =>
      http.post<DuplicateAnswer | undefined>(apiPath`/api/store/product/${id}/duplicate`),
    ...byNewProducts(
      store,
      // The back end names the copy, but keeps the model's name in it.
      (model: Pick<Product, 'id' | 'name'>) => (product) => product.name?.includes(model.name),
      ([product]): DuplicateAnswer => ({ product }),
    ),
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
      const answer = await orFoundInPlace(
        http.post<BulkDeleteAnswer | undefined>(
          apiPath`/api/store/${store.id}/products/bulk-delete`,
          { product_ids },
        ),
        async () => {
          const left = await readNow(productQueries.light(store.id))
          const areGone = !left.some(({ id }) => product_ids.includes(String(id)))
          return areGone && { deleted_ids: product_ids }
        },
      )
      return { deleted: answer?.deleted_ids ?? [], archived: answer?.archived_ids ?? [] }
    },
    refreshes: readsOfProducts(store),
    success: ({ deleted, archived }) => deletionText(deleted.length, archived.length),
    failure: 'Error al borrar productos',
    onSuccess: ({ deleted, archived }) => lists.remove([...deleted, ...archived]),
  })
}
