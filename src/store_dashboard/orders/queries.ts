import { queryOptions } from '@tanstack/react-query'
import { instantsOf, rangeOf } from '@/core/dayRange'
import type { WireId } from '@/core/wire'
import { readOrderHistory } from '@/store/orderQueries'
import type { Order } from '@/store/orderRecords'

const ROWS_AT_ONCE = 100

/** All of today's completed orders: the very rows that the history lists under that filter. */
export const salesOfTodayQuery = (storeId: WireId) =>
  queryOptions({
    // Under the history's key, so that whatever refreshes the one refreshes the other.
    queryKey: ['store-orders-history', storeId, 'sales-of-today'],
    queryFn: async ({ signal }) => {
      const filter = { ...instantsOf(rangeOf('today')), status: 'completed', limit: ROWS_AT_ONCE }
      // By id: a sale made between two pages pushes a row from the one into the other.
      const sales = new Map<string, Order>()
      for (let offset = 0; ;) {
        const { rows, total } = await readOrderHistory(storeId, { ...filter, offset }, signal)
        for (const row of rows) sales.set(row.id, row)
        offset += rows.length
        if (rows.length === 0 || offset >= total) return [...sales.values()]
      }
    },
  })
