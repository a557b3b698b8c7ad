import { queryOptions, useQuery } from '@tanstack/react-query'
import { HttpFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { pollEvery } from '@/core/net/polling'
import { sharedKey } from '@/core/net/queryClient'
import type { Product, ProductCategory, Store } from './records'
import { takesOrders } from './storeTraits'

export interface StoreCatalogue {
  store: Store
  categories: ProductCategory[]
  products: Product[]
}

/** The answer holds the store beside its catalogue, or is the bare store itself. */
export function readCatalogue(answer: Partial<StoreCatalogue> | Store): StoreCatalogue {
  const { store, categories, products } = answer as Partial<StoreCatalogue>
  return {
    store: store ?? (answer as Store),
    categories: categories ?? [],
    products: products ?? [],
  }
}

export const CATALOGUES = sharedKey('store-catalogue')
/** Begins the key of one store's catalogue, for customers and for the till. */
export const catalogueOf = (slug: string) => sharedKey(...CATALOGUES, slug)

/** `pos` reads the catalogue as the till sells it (`tillQueries.catalogue`). */
export const storeBySlugQuery = (slug: string, { pos = false } = {}) =>
  queryOptions({
    queryKey: [...catalogueOf(slug), { pos }],
    enabled: slug !== '',
    queryFn: async ({ signal }) =>
      readCatalogue(
        await http.get(apiPath`/api/store/by-slug/${slug}`, {
          params: { pos: pos || undefined },
          signal,
          isPolled: true,
          // The till shows a refusal in its own words.
          __suppress403Toast: pos,
        }),
      ),
    // A closed store is read again until it opens: on a kitchen's wall nobody reloads the page.
    refetchInterval: ({ state: { data } }) =>
      data !== undefined && !takesOrders(data.store) && pollEvery(60_000)(),
    // A refusal isn't tried again, so that the page of an unknown store says so at once.
    retry: (failures, error) =>
      failures < 2 && !(error instanceof HttpFailure && error.status! < 500),
  })

/** A store with its categories and products; `error` is the `HttpFailure` of a failed read. */
export const useStoreBySlug = (slug: string) => useQuery(storeBySlugQuery(slug))
