/*
 * Describes how the public pages read their data, as query options for TanStack Query. Each entry
 * pairs a cache key with a request and unwraps the answer, so components get the list or the
 * figures and not the envelope. The query's `signal` goes along with each request, which lets the
 * library cancel a read that is no longer needed.
 */
import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { listOf } from '@/core/wire'
import { type PublicStoreSummary, readStoresUntil } from '@/store/publicStores'
import { isGarageSale } from '@/store/storeTraits'
import type {
  ChangelogEntry,
  PublicBingoRoom,
  PublicProductSummary,
  PublicRaffle,
  PublicStats,
} from './records'

/** Read when a page opens, and unchanged while it is open. */
const ONCE_PER_OPENING = { refetchOnMount: 'always', staleTime: Infinity } as const

/**
 * These two bound the reading, not the result: the list isn't cut, so it can be longer than 200.
 */
const MOST_SHOWN = 200
const MOST_READ = 2000

/**
 * The stores without garage sales, which aren't verified businesses. Hundreds of those may come
 * before the first store.
 */
async function readBusinesses(signal: AbortSignal): Promise<PublicStoreSummary[]> {
  // Used both to decide when to stop and to filter the result, so the two can't disagree. If 2000
  // stores hold 50 businesses, reading stops there and those 50 are returned.
  const among = (stores: PublicStoreSummary[]) => stores.filter((store) => !isGarageSale(store))
  const stores = await readStoresUntil(
    (read) => read.length >= MOST_READ || among(read).length >= MOST_SHOWN,
    signal,
  )
  return among(stores)
}

export const publicQueries = {
  stats: queryOptions({
    queryKey: ['public-stats'],
    // A query function must not resolve to `undefined`, so missing figures become `null`.
    queryFn: async ({ signal }) =>
      (await http.get<{ data?: PublicStats }>('/api/public/stats', { signal })).data ?? null,
    ...ONCE_PER_OPENING,
  }),

  randomProducts: queryOptions({
    queryKey: ['public-random-products'],
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ products?: PublicProductSummary[] }>(
        '/api/public/random-products',
        { params: { limit: 12 }, signal },
      )
      return listOf(answer.products)
    },
    ...ONCE_PER_OPENING,
    // Not cached: the last selection would show first, and then change under the finger.
    gcTime: 0,
  }),

  stores: queryOptions({
    queryKey: ['public-stores', 'directory'],
    queryFn: ({ signal }) => readBusinesses(signal),
    ...ONCE_PER_OPENING,
  }),

  bingoRooms: queryOptions({
    queryKey: ['public-bingo-rooms'],
    queryFn: async ({ signal }) =>
      listOf((await http.get<{ rooms?: PublicBingoRoom[] }>('/api/bingo/rooms', { signal })).rooms),
    ...ONCE_PER_OPENING,
  }),

  raffles: queryOptions({
    queryKey: ['public-raffles'],
    queryFn: async ({ signal }) => {
      type Listing = { raffles?: PublicRaffle[] }
      const answer = await http.get<Listing & { data?: Listing }>('/api/raffles', {
        params: { status: 'active', limit: 50 },
        signal,
      })
      // The list may lie under `data` or at the top level. An empty list under `data` still wins,
      // because `??` passes over only `null` and `undefined`.
      return listOf(answer.data?.raffles ?? answer.raffles)
    },
    ...ONCE_PER_OPENING,
  }),

  changelog: queryOptions({
    queryKey: ['public-changelog'],
    // Without `ONCE_PER_OPENING`, so the query client's defaults decide when this is read again.
    queryFn: async ({ signal }) => {
      const answer = await http.get<{ entries?: ChangelogEntry[] }>('/api/public/changelog', {
        signal,
      })
      return listOf(answer.entries)
    },
  }),
}
