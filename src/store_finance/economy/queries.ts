/*
 * Defines how the economy page reads and caches its reports. Every key begins with
 * `economyOf(storeId)`, so `useEconomy` can refresh them all through that one prefix, and it holds
 * the arguments that change the answer. The CSV export uses the same top products query but reads
 * the expenses anew, without the page's limit.
 */
import { queryOptions } from '@tanstack/react-query'
import type { DayRange } from '@/core/dates/dayRange'
import { pollEvery } from '@/core/net/polling'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { salesReports } from '@/store/money/salesReports'
import { economyOf } from '@/store/orders/salesKey'
import { askedRangeOf, mostSold } from './figures'

const refetchInterval = pollEvery(1_200_000)
/**
 * Also the least that the export asks for: a count of 200 raises its limit to 200, while a missing
 * count leaves 80.
 */
const SHOWN_EXPENSES = 80

/** All expenses of a period, for a file; `count` comes from the summary. */
export const readEveryExpense = (storeId: WireId, range: DayRange, count: unknown) =>
  salesReports.expenseList(storeId, {
    limit: Math.max(SHOWN_EXPENSES, toNumber(count)),
    ...askedRangeOf(range),
  })

export const economyQueries = {
  summary: (storeId: WireId, interval: string, range: DayRange) =>
    queryOptions({
      queryKey: [...economyOf(storeId), 'summary', interval, range.from, range.to],
      queryFn: ({ signal }) =>
        salesReports.economy(storeId, { interval, ...askedRangeOf(range) }, { signal }),
      refetchInterval,
    }),

  // The interval is not in this key, so changing it does not read the expenses again.
  expenses: (storeId: WireId, range: DayRange) =>
    queryOptions({
      queryKey: [...economyOf(storeId), 'expenses', range.from, range.to],
      queryFn: ({ signal }) =>
        salesReports.expenseList(
          storeId,
          { limit: SHOWN_EXPENSES, ...askedRangeOf(range) },
          { signal },
        ),
      refetchInterval,
    }),

  topProducts: (storeId: WireId, range: DayRange) =>
    queryOptions({
      queryKey: [...economyOf(storeId), 'top-products', range.from, range.to],
      // The cut to ten comes before caching, so the card and the export share the same ranked
      // rows.
      queryFn: async ({ signal }) =>
        mostSold(await salesReports.byProduct(storeId, askedRangeOf(range), { signal })),
      refetchInterval,
    }),
}
