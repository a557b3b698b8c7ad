/*
 * Reads the reports of a store's sales side by side, one query each, and hands them back under
 * fixed names. The filter goes both into the query keys and into the requests, so a new period or
 * type gets its own cached answer.
 */
import { type QueryKey, useQuery } from '@tanstack/react-query'
import type { WireId } from '@/core/wire'
import type { ReportInterval } from '@/store/money/reportPeriod'
import type { ReportFilter } from '@/store/money/reportRecords'
import { salesReports } from '@/store/money/salesReports'
import { salesOf } from '@/store/orders/salesKey'

/** Shows known figures at once, and reads them again on every visit. */
const useReport = <Answer>(queryKey: QueryKey, read: (signal: AbortSignal) => Promise<Answer>) =>
  useQuery({ queryKey, queryFn: ({ signal }) => read(signal), staleTime: 0 })

/** The seven reports of a period. Expenses and profit can't be narrowed to a type of order. */
export function useReports(id: WireId, period: ReportInterval, filter: ReportFilter) {
  // `range` is the filter without its type, for the two reports that don't take one.
  const { type, ...range } = filter
  // A custom period isn't an interval that a series can be split by, so its series goes by day.
  const interval = period === 'custom' ? 'day' : period
  // The key begins with the store's sales key, so refreshing by that prefix reaches the reports
  // too.
  const report = (name: string) => [...salesOf(id), 'report', name, type, period, range]
  return {
    kpi: useReport(report('kpi'), (signal) => salesReports.kpi(id, filter, { signal })),
    overview: useReport(report('overview'), (signal) =>
      salesReports.overview(id, { interval, ...filter }, { signal }),
    ),
    sellers: useReport(report('sellers'), (signal) =>
      salesReports.bySeller(id, filter, { signal }),
    ),
    products: useReport(report('products'), (signal) =>
      salesReports.byProduct(id, filter, { signal }),
    ),
    hours: useReport(report('hours'), (signal) => salesReports.byHour(id, filter, { signal })),
    expenses: useReport(report('expenses'), (signal) =>
      salesReports.expenses(id, range, { signal }),
    ),
    economy: useReport(report('economy'), (signal) =>
      salesReports.economy(id, { interval, ...range }, { signal, __suppress403Toast: true }),
    ),
  }
}

/**
 * Taken from the hook itself, so the panels' props follow when a report is added or changed.
 */
export type Reports = ReturnType<typeof useReports>
