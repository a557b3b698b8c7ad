import { usePagedList } from '@/core/links/usePagedList'
import type { WireId } from '@/core/wire'
import { NO_HISTORY_FILTERS, orderQueries } from '@/store/orders/orderQueries'

const PAGE_SIZE = 25

/** Every order of the store, newest first. */
export const useSalesHistory = (storeId: WireId) =>
  usePagedList('orders', {
    filters: NO_HISTORY_FILTERS,
    limit: PAGE_SIZE,
    query: ({ filters, page }) => orderQueries.history(storeId, page - 1, PAGE_SIZE, filters),
    pageOf: (history) => history,
  })

export type SalesHistoryList = ReturnType<typeof useSalesHistory>
