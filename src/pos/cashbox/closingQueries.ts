import { queryOptions } from '@tanstack/react-query'
import { noneYet } from '@/core/net/noneYet'
import type { WireId } from '@/core/wire'
import { cashBox } from '@/store/money/cashQueries'
import { salesOf } from '@/store/orders/salesKey'

export const closingQueries = {
  list: (storeId: WireId) =>
    queryOptions({
      queryKey: [...salesOf(storeId), 'closings'],
      // People come here right after closing the box.
      staleTime: 0,
      queryFn: async ({ signal }) => {
        const sessions = await cashBox.sessions(storeId, { limit: 100, offset: 0 }, signal)
        return sessions.filter(({ status }) => status === 'closed')
      },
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
