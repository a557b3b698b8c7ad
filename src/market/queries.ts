import { type InfiniteData, infiniteQueryOptions, queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf } from '@/core/wire'
import { readPublicStores } from '@/store/publicStores'
import { isGarageSale } from '@/store/storeTraits'
import type {
  Franchise,
  FranchiseDetail,
  Place,
  PlaceDetail,
  PlaceKind,
  ProductSearchHit,
  PublicTrip,
} from './records'

const PAGE_SIZE = 200

/** A list that is read page by page and shown as one. */
const pagedQuery = <Row extends { slug: string }>(
  queryKey: string[],
  readPage: (page: { limit: number; offset: number }, signal: AbortSignal) => Promise<Row[]>,
  isShown: (row: Row) => boolean = () => true,
) =>
  infiniteQueryOptions({
    queryKey,
    queryFn: ({ pageParam: offset, signal }) => readPage({ limit: PAGE_SIZE, offset }, signal),
    initialPageParam: 0,
    getNextPageParam: (page, _, offset) => (page.length < PAGE_SIZE ? null : offset + page.length),
    // Doubles are removed: a store added between two reads pushes the last row of one page into the
    // next.
    select: ({ pages }: InfiniteData<Row[]>) =>
      [...new Map(pages.flat().map((row) => [row.slug, row])).values()].filter(isShown),
  })

/**
 * The first parts of the keys under which visitors read places and franchises. The console reads
 * them again after a change.
 */
export const SHOWN_GROUPS = {
  places: sharedKey('market-places'),
  franchises: sharedKey('market-franchises'),
  details: sharedKey('market-detail'),
}

export const marketQueries = {
  stores: pagedQuery(['public-stores', 'market'], readPublicStores, (one) => !isGarageSale(one)),

  globalStores: pagedQuery(
    ['public-stores-global'],
    (page, signal) => readPublicStores({ global_only: true, ...page }, signal),
    (one) => !isGarageSale(one),
  ),

  places: (type: PlaceKind) =>
    pagedQuery([...SHOWN_GROUPS.places, type], async (page, signal) => {
      const answer = await http.get<{ places?: Place[] } | undefined>('/api/market/places', {
        params: { type, ...page },
        signal,
      })
      return listOf(answer?.places)
    }),

  franchises: {
    ...pagedQuery([...SHOWN_GROUPS.franchises], async (params, signal) => {
      const answer = await http.get<{ franchises?: Franchise[] } | undefined>(
        '/api/market/franchises',
        { params, signal },
      )
      return listOf(answer?.franchises)
    }),
    staleTime: 60_000,
  },

  trips: queryOptions({
    queryKey: ['public-trips'],
    queryFn: async ({ signal }) =>
      listOf(await http.get<PublicTrip[]>('/api/store/trips/public', { signal })),
  }),

  search: (q: string) =>
    queryOptions({
      queryKey: ['market-search', q],
      queryFn: async ({ signal }) =>
        listOf(
          await http.get<ProductSearchHit[]>('/api/store/public/search-products', {
            params: { q },
            signal,
          }),
        ),
      // Not tried again: the next letter searches anyway.
      retry: false,
    }),

  /** A place or a franchise with its stores, as one type. */
  detail: (kind: 'lugar' | 'franquicia', slug: string) =>
    queryOptions({
      queryKey: [...SHOWN_GROUPS.details, kind, slug],
      queryFn: async ({ signal }) => {
        if (kind === 'lugar') {
          const answer = await http.get<PlaceDetail | undefined>(
            apiPath`/api/market/places/${slug}`,
            { signal },
          )
          return { group: answer?.place, place: answer?.place, stores: listOf(answer?.stores) }
        }
        const answer = await http.get<FranchiseDetail | undefined>(
          apiPath`/api/market/franchises/${slug}`,
          { signal },
        )
        return { group: answer, place: null, stores: listOf(answer?.stores) }
      },
    }),
}
