import { useQuery } from '@tanstack/react-query'
import type { WireId } from '@/core/wire'
import type { ReportInterval } from '@/store/money/reportPeriod'
import type { ReportFilter } from '@/store/money/reportRecords'
import { salesReports } from '@/store/money/salesReports'

/** Figures at hand show at once, and are read again on every visit. */
const useReport = <Answer>(queryKey: unknown[], read: (signal: AbortSignal) => Promise<Answer>) =>
  useQuery({ queryKey, queryFn: ({ signal }) => read(signal), staleTime: 0 })

/** The seven reports of a period. Expenses and profit know no type of order. */
export function useReports(id: WireId, period: ReportInterval, filter: ReportFilter) {
  const { type, ...range } = filter
  const interval = period === 'custom' ? 'day' : period
  const of = [id, type, period, range]
  return {
    kpi: useReport(['store-reports-kpi', ...of], (signal) =>
      salesReports.kpi(id, filter, { signal }),
    ),
    overview: useReport(['store-reports-overview', id, period, type, range], (signal) =>
      salesReports.overview(id, { interval, ...filter }, { signal }),
    ),
    sellers: useReport(['store-reports-by-seller', ...of], (signal) =>
      salesReports.bySeller(id, filter, { signal }),
    ),
    products: useReport(['store-reports-by-product', ...of], (signal) =>
      salesReports.byProduct(id, filter, { signal }),
    ),
    hours: useReport(['store-reports-by-hour', ...of], (signal) =>
      salesReports.byHour(id, filter, { signal }),
    ),
    expenses: useReport(['store-reports-expenses-by-category', id, range], (signal) =>
      salesReports.expenses(id, range, { signal }),
    ),
    economy: useReport(['store-reports-economy-summary', id, period, range], (signal) =>
      salesReports.economy(id, { interval, ...range }, { signal, __suppress403Toast: true }),
    ),
  }
}

export type Reports = ReturnType<typeof useReports>
