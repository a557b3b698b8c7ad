import { queryOptions } from '@tanstack/react-query'
import { dayOf, instantsOf } from '@/core/dates/dayRange'
import { readAhead } from '@/core/net/readAhead'
import type { WireId } from '@/core/wire'
import { NO_HISTORY_FILTERS, orderQueries, readAllOrders } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { takingsOf } from '@/store/orders/salesKey'

/** All paid orders of a day: the very rows that the history lists under that filter. */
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

/** The customer has the goods, and the store still lacks the money. */
export const isOwed = ({ status, payment_status }: Order): boolean =>
  status === HANDED_OVER_UNPAID.status && payment_status === HANDED_OVER_UNPAID.payment_status

/** From whatever day: a debt doesn't lapse with it. */
export const owedOrdersQuery = (storeId: WireId) =>
  queryOptions({
    queryKey: [...takingsOf(storeId), 'owed'],
    queryFn: ({ signal }) => readAllOrders(storeId, HANDED_OVER_UNPAID, signal),
  })

export const HISTORY_PAGE_SIZE = 25

/** What the desk shows when it opens. */
export const readDesk = (storeId: WireId) =>
  Promise.all([
    readAhead(orderQueries.active(storeId)),
    readAhead(orderQueries.history(storeId, 0, HISTORY_PAGE_SIZE, NO_HISTORY_FILTERS)),
  ])
