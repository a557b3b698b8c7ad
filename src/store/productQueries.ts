/*
 * Builds the query options for reading a store's products, with or without the extra data that
 * include asks for, and turns either shape of answer into an array.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/http'
import type { WireId } from '@/core/wire'
import type { Product } from './records'

/**
 * The key holds the name but not include, so each include needs a name of its own to stay apart in
 * the cache.
 */
const productsUnder = (name: string, include?: string) => (storeId: WireId) =>
  queryOptions({
    queryKey: [name, storeId],
    queryFn: async ({ signal }) => {
      const answer = await http.get<Product[] | { products?: Product[] } | undefined>(
        apiPath`/api/store/${storeId}/products`,
        { params: { include }, signal, __suppress403Toast: true },
      )
      const products = Array.isArray(answer) ? answer : answer?.products
      return Array.isArray(products) ? products : []
    },
  })

/** A store's products as its own people read them. */
export const productQueries = {
  light: productsUnder('store-products-light'),
  full: productsUnder('store-products-full', 'modifiers,description'),
}
