import { queryOptions, useQuery } from '@tanstack/react-query'
import { HttpFailure } from './failures'
import { apiPath, http } from './http'

/** What every screen reads of a store; catalogue screens name the fuller records they need. */
export interface StoreIdentity {
  id: string
  slug?: string
  name: string
  logo_url?: string | null
  updated_at?: string
}

export interface StoreCatalogue<
  Store extends StoreIdentity = StoreIdentity,
  Category = unknown,
  Product = unknown,
> {
  store: Store
  categories: Category[]
  products: Product[]
}

/** The answer holds the store beside its catalogue, or is the bare store itself. */
export function readCatalogue<Catalogue extends StoreCatalogue>(
  answer: Partial<Catalogue> | Catalogue['store'],
): Catalogue {
  const { store, categories = [], products = [] } = answer as Partial<Catalogue>
  return { store: store ?? answer, categories, products } as Catalogue
}

interface CatalogueOptions {
  /** Asks for the catalogue as the point of sale sells it. */
  pos?: boolean
}

export const storeBySlugQuery = <Catalogue extends StoreCatalogue = StoreCatalogue>(
  slug: string,
  { pos = false }: CatalogueOptions = {},
) =>
  queryOptions({
    queryKey: ['store-catalogue', slug, { pos }],
    enabled: slug !== '',
    queryFn: async ({ signal }) =>
      readCatalogue<Catalogue>(
        await http.get(apiPath`/api/store/by-slug/${slug}`, {
          params: { pos: pos || undefined },
          signal,
        }),
      ),
    // A refusal is final, so that the page of a store that doesn't exist says so at once.
    retry: (failures, error) =>
      failures < 2 && !(error instanceof HttpFailure && error.status! < 500),
  })

/** A store with its categories and products; `error` is the `HttpFailure` of a failed read. */
export const useStoreBySlug = <Catalogue extends StoreCatalogue = StoreCatalogue>(
  slug: string,
  options?: CatalogueOptions,
) => useQuery(storeBySlugQuery<Catalogue>(slug, options))
