import { queryOptions } from '@tanstack/react-query'
import { instantsOf, rangeOf } from '@/core/dates/dayRange'
import type { WireId } from '@/core/wire'
import { readAllOrders } from '@/store/orders/orderQueries'
import { salesOf } from '@/store/orders/salesKey'

/** All of today's paid orders: the very rows that the history lists under that filter. */
export const salesOfTodayQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: [...salesOf(storeId), 'sales-of-today'],
    queryFn: ({ signal }) =>
      readAllOrders(storeId, { ...instantsOf(rangeOf('today')), payment_status: 'paid' }, signal),
  })
