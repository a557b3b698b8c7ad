import { keepPreviousData, queryOptions } from '@tanstack/react-query'
import { noneYet } from '@/core/net/noneYet'
import type { WireId } from '@/core/wire'
import { cashBox } from '@/store/money/cashQueries'
import { salesOf } from '@/store/orders/salesKey'

/** The latest weeks, for a store with two shifts a day. */
export const CLOSINGS_AT_ONCE = 100

export const closingQueries = {
  /** The last sessions, also one that is still open. */
  list: (storeId: WireId, limit: number) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'closings', 'latest', limit],
      // Always read anew: people come here right after closing the box.
      staleTime: 0,
      queryFn: ({ signal }) => cashBox.sessions(storeId, { limit, offset: 0 }, signal),
      placeholderData: keepPreviousData,
    }),
  /** Null for a closing that doesn't exist. */
  detail: (storeId: WireId, sessionId: string | undefined) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'closings', sessionId],
      enabled: sessionId !== undefined,
      queryFn: async ({ signal }) => {
        const detail = await cashBox.detail(storeId, sessionId!, signal).catch(noneYet)
        return detail?.session ? detail : null
      },
    }),
}
