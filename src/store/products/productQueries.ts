import { queryOptions } from '@tanstack/react-query'
import { apiPath, http, type RequestOptions } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf, type WireId } from '@/core/wire'
import type { Product } from '@/store/records'

async function readProducts(
  storeId: WireId,
  params: RequestOptions['params'],
  signal: AbortSignal,
): Promise<Product[]> {
  const answer = await http.get<Product[] | { products?: Product[] } | undefined>(
    apiPath`/api/store/${storeId}/products`,
    { params, signal, __suppress403Toast: true, isPolled: true },
  )
  const products = Array.isArray(answer) ? answer : answer?.products
  return listOf(products)
}

/** Begins the key of every list of a store's products that its staff read. */
export const productsOf = (storeId: WireId) => sharedKey('store-products', storeId)

const productsUnder = (name: string, include?: string) => (storeId: WireId) =>
  queryOptions({
    queryKey: [...productsOf(storeId), name],
    queryFn: ({ signal }) => readProducts(storeId, { include }, signal),
  })

/** A store's products, as its staff read them. */
export const productQueries = {
  light: productsUnder('light'),
  full: productsUnder('full', 'modifiers,description'),

  /**
   * How many products there are. It has a key of its own, as no sale changes it: otherwise each step of an
   * order would read the whole catalogue again on a screen that only counts it.
   */
  count: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-product-count', storeId],
      queryFn: async ({ signal }) => (await readProducts(storeId, {}, signal)).length,
      refetchOnMount: 'always',
    }),
}
