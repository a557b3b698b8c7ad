/*
 * Turns a store's sales and expenses into the figures of its reports. Every route is registered
 * through `report`, which checks the right to see reports, settles the period, and hands the
 * store's `Trade` to a function that only shapes the answer. The state holds a starting cost for
 * each seeded product, derived from its price.
 */
import type { Request } from 'express'
import { groupsOf } from '@/core/groups'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type {
  CategoryTotal,
  ReportRange,
  SalesByHourRow,
  SalesKpi,
} from '@/store/money/reportRecords'
import { kindOf } from '@/store/orders/orderStatus'
import { hasReportsView } from '@/store/people/staffRights'
import type { Family } from '../server/backend.ts'
import { cents } from '../server/money.ts'
import { storeDayOf, storeHourOf } from '../server/storeDays.ts'
import { seededStores } from '../store/catalogue.ts'
import { bolivarsOf, totalOf } from '../store/sales.ts'
import {
  largestFirst,
  productsOf,
  salesSumOf,
  sellersOf,
  seriesOf,
  spentIn,
  type Trade,
  tradeOf,
} from '../store/trade.ts'

export interface ReportsState {
  /** The cost of a unit by product id, until there is a purchase of it. */
  unitCosts: Record<WireId, number>
}

declare module '../server/world.ts' {
  interface World extends ReportsState {}
}

/**
 * The cost is 35, 41, 47 or 53 % of the price, by the product's place in the list of all stores'
 * products: at index 5, 5 % 4 = 1, so a price of 10 gives a cost of 4.1. Inserting a product
 * shifts the share of those after it.
 */
export const reportsState = (): ReportsState => ({
  unitCosts: Object.fromEntries(
    seededStores()
      .flatMap(({ products }) => products)
      .map(({ id, price_usdt }, index) => [
        id,
        cents(toNumber(price_usdt) * (0.35 + (index % 4) * 0.06)),
      ]),
  ),
})

function kpiOf({ sales, cancelled }: Trade): SalesKpi {
  const { order_count, total_usdt, commission_usdt } = salesSumOf(sales)
  // `order_count &&` gives 0 when nothing was sold, where 0 / 0 would be NaN and reach the client
  // as null. With 8 sales that total 100 and 2 cancelled orders, the average ticket is 12.5 and
  // the completion rate 0.8.
  return {
    totals: {
      total_sales_usdt: total_usdt,
      total_sales_bsv: bolivarsOf(sales),
      avg_ticket_usdt: order_count && cents(total_usdt / order_count),
      order_count_completed: order_count,
      order_count_cancelled: cancelled.length,
      completion_rate: order_count && order_count / (order_count + cancelled.length),
      commission_usdt,
    },
    by_type: largestFirst(
      groupsOf(sales, ({ type }) => kindOf(type)).map(([type, own]) => ({
        type,
        total_usdt: totalOf(own),
      })),
    ),
  }
}

/** The sums of a store's trade, for its reports and for closing the day. */
export const reports: Family = {
  state: reportsState,
  routes(router, backend) {
    const { world } = backend
    // `usualPeriod` is a function so that "today" is worked out at each request; a value would
    // stay at the day on which the routes were registered.
    const report = (
      path: string,
      answer: (trade: Trade) => unknown,
      usualPeriod = (): ReportRange => ({}),
    ) =>
      router.get(`/store/:id/${path}`, (req: Request<{ id: string }>, res) => {
        backend.staffOf(req, req.params.id, hasReportsView)
        const { from, to } = req.query
        // The usual period applies only if the query has neither `from` nor `to`, so a query with
        // `to` alone isn't narrowed to start today. An empty `from` counts as missing, and the
        // period, spread last, replaces it.
        const period = from || to ? {} : usualPeriod()
        res.json(answer(tradeOf(world, req.params.id, { ...req.query, ...period })))
      })

    // The lobby asks without a period and links to today's sales, so today is the default.
    report('reports/kpi', kpiOf, () => ({ from: storeDayOf(Date.now()) }))
    // Always by day: `interval` is the period on the screen, and a week cut by weeks would show one
    // or two bars.
    report('reports/sales/overview', (trade) => ({ series: seriesOf(trade) }))
    report('reports/sales/by-seller', (trade) => ({ sellers: sellersOf(trade) }))
    report('reports/sales/by-product', (trade) => ({ products: productsOf(world, trade) }))
    // The groups come from the sales themselves, so an hour without sales has no row, and a chart
    // has to fill the gaps.
    report('reports/sales/by-hour', ({ sales }) => ({
      hours: groupsOf(sales, ({ created_at }) => storeHourOf(created_at)).map(
        ([hour_of_day, own]): SalesByHourRow => ({ hour_of_day, ...salesSumOf(own) }),
      ),
    }))
    report('reports/expenses/by-category', ({ expenses }) => ({
      categories: largestFirst(
        groupsOf(expenses, ({ category }) => category).map(([category, own]) => ({
          category,
          total_usdt: spentIn(own),
        })),
      ) satisfies CategoryTotal[],
    }))
  },
}
