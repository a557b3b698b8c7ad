/*
 * Builds the read calls for a store's reports from two factories, each fixing a path and returning
 * a function of store, parameters and request options. `recordAt` makes the request and yields one
 * object; `rowsAt` goes through it and takes the rows out of a single named field. A failed
 * request rejects through both, so it can't pass for an empty report.
 */
import { apiPath, http, type RequestOptions } from '@/core/net/http'
import { listOf, type WireId } from '@/core/wire'
import type {
  CategoryTotal,
  EconomySummary,
  FinancialBalance,
  ReportFilter,
  ReportOrder,
  ReportRange,
  SalesByHourRow,
  SalesByProductRow,
  SalesBySellerRow,
  SalesKpi,
  SalesSeriesPoint,
  StoreExpense,
} from './reportRecords'

type Options = Omit<RequestOptions, 'params'>

/**
 * An answer of null or undefined becomes `{}`, hence the `Partial`: callers must cope with any
 * missing field.
 */
const recordAt =
  <Answer, Params extends object = ReportFilter>(path: string) =>
  async (storeId: WireId, params: Params, options?: Options): Promise<Partial<Answer>> =>
    (await http.get<Answer | undefined>(apiPath`/api/store/${storeId}/` + path, {
      ...options,
      params: params as RequestOptions['params'],
    })) ?? {}

const rowsAt =
  <Row, Params extends object = ReportFilter>(path: string, field: string) =>
  async (storeId: WireId, params: Params, options?: Options): Promise<Row[]> => {
    const answer = await recordAt<Record<string, Row[]>, Params>(path)(storeId, params, options)
    // With an empty answer this is undefined, so `listOf` gets it instead of the rows being
    // returned directly.
    const rows = answer[field]
    return listOf(rows)
  }

/**
 * Makes `interval` required on top of the report's own filter.
 */
type Bucketed<Params> = Params & { interval: string }

/** The sums of a store's trade. Screens and files ask through the same calls, so they agree. */
export const salesReports = {
  kpi: recordAt<SalesKpi>('reports/kpi'),
  overview: rowsAt<SalesSeriesPoint, Bucketed<ReportFilter>>('reports/sales/overview', 'series'),
  bySeller: rowsAt<SalesBySellerRow>('reports/sales/by-seller', 'sellers'),
  byProduct: rowsAt<SalesByProductRow>('reports/sales/by-product', 'products'),
  byHour: rowsAt<SalesByHourRow>('reports/sales/by-hour', 'hours'),
  expenses: rowsAt<CategoryTotal, ReportRange>('reports/expenses/by-category', 'categories'),
  economy: recordAt<EconomySummary, Bucketed<ReportRange>>('economy/summary'),
  expenseList: rowsAt<StoreExpense, ReportRange & { limit: number }>(
    'economy/expenses',
    'expenses',
  ),
  balance: recordAt<FinancialBalance, { as_of: string }>('financial/balance'),
  orders: rowsAt<ReportOrder, ReportRange & { status: 'all' }>(
    'economy/orders-for-report',
    'orders',
  ),
}
