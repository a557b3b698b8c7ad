/*
 * Binds the unfiltered order history to the shared paging hook, with the page size that readDesk
 * also uses, so its first page can be the one read ahead.
 */
import { usePagedList } from '@/core/links/usePagedList'
import type { WireId } from '@/core/wire'
import { NO_HISTORY_FILTERS, orderQueries } from '@/store/orders/orderQueries'
import { HISTORY_PAGE_SIZE } from './queries'

/** Every order of the store, newest first. */
export const useSalesHistory = (storeId: WireId) =>
  usePagedList('orders', {
    filters: NO_HISTORY_FILTERS,
    limit: HISTORY_PAGE_SIZE,
    // The hook counts pages from 1 and the query from 0, so page 1 asks for index 0.
    query: ({ filters, page }) =>
      orderQueries.history(storeId, page - 1, HISTORY_PAGE_SIZE, filters),
    // The answer already has the shape that the hook expects.
    pageOf: (history) => history,
  })

export type SalesHistoryList = ReturnType<typeof useSalesHistory>
