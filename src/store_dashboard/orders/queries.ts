import { queryOptions } from '@tanstack/react-query'
import { dayOf, instantsOf } from '@/core/dates/dayRange'
import { readAhead } from '@/core/net/readAhead'
import type { WireId } from '@/core/wire'
import { NO_HISTORY_FILTERS, orderQueries, readAllOrders } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { takingsOf } from '@/store/orders/salesKey'

/** All paid orders of a day, the same as in the history with that filter. */
export function salesOfDayQuery(storeId: WireId, date: Date) {
  const day = dayOf(date)
  return queryOptions({
    queryKey: [...takingsOf(storeId), 'sales-of-day', day],
    queryFn: ({ signal }) => {
      const wholeDay = instantsOf({ from: day, to: day })
      return readAllOrders(storeId, { ...wholeDay, payment_status: 'paid' }, signal)
    },
  })
}

const HANDED_OVER_UNPAID = { status: 'completed', payment_status: 'unpaid' } as const

/** Whether the goods were handed over unpaid. */
export const isOwed = ({ status, payment_status }: Order): boolean =>
  status === HANDED_OVER_UNPAID.status && payment_status === HANDED_OVER_UNPAID.payment_status

/** Orders of any day that were handed over unpaid. */
export const owedOrdersQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: [...takingsOf(storeId), 'owed'],
    queryFn: ({ signal }) => readAllOrders(storeId, HANDED_OVER_UNPAID, signal),
  })

export const HISTORY_PAGE_SIZE = 25

/** Reads ahead what the desk shows first. */
export const readDesk = (storeId: WireId) =>
  Promise.all([
    readAhead(orderQueries.active(storeId)),
    readAhead(orderQueries.history(storeId, 0, HISTORY_PAGE_SIZE, NO_HISTORY_FILTERS)),
  ])
