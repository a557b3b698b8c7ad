import type { Request } from 'express'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type {
  CategoryTotal,
  ReportOrder,
  SalesByHourRow,
  SalesKpi,
  StoreExpense,
} from '@/store/money/reportRecords'
import { isCancelled, isSale, kindOf } from '@/store/orders/orderStatus'
import { hasReportsView } from '@/store/people/staffRights'
import type { Family } from '../server/backend.ts'
import { groupsOf } from '../server/groups.ts'
import { cents } from '../server/money.ts'
import { STORES } from '../server/people.ts'
import { DAY_MS, storeDayOf, storeHourOf } from '../server/storeDays.ts'
import { seededStores } from '../store/catalogue.ts'
import { collectedIn } from '../store/orderPayment.ts'
import { bolivarsOf, toListed, totalOf } from '../store/sales.ts'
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
import { summaryOf } from '../store_finance/economySummary.ts'

export interface ReportsState {
  expenses: (StoreExpense & { store_id: WireId })[]
  /** What one unit costs its store until a purchase says otherwise, by the product's id. */
  unitCosts: Record<WireId, number>
}

declare module '../server/world.ts' {
  interface World extends ReportsState {}
}

const EXPENSES: [daysAgo: number, category: string, description: string, amount: number][] = [
  [0, 'Empaques', 'Bolsas y servilletas', 6.5],
  [2, 'Servicios', 'Bombona de gas', 18],
  [5, 'Ayudantes', 'Horneros por día', 70],
  [9, 'Mantenimiento', 'Correa de la amasadora', 32],
  [12, 'Ayudantes', 'Horneros por día', 70],
  [17, 'Servicios', 'Electricidad y agua', 41.2],
  [24, 'Alquiler', 'Local', 220],
]

export const reportsState = (): ReportsState => ({
  expenses: EXPENSES.map(([daysAgo, category, description, amount_usdt], index) => ({
    id: `espiga-expense-${index + 1}`,
    store_id: STORES.espiga.id,
    expense_date: storeDayOf(Date.now() - daysAgo * DAY_MS),
    category,
    description,
    amount_usdt,
  })),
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

/** The sums of a store's trade, for its reports, its day close and its economy. */
export const reports: Family = {
  state: reportsState,
  routes(router, backend) {
    const { world } = backend
    const report = (path: string, answer: (trade: Trade, query: Request['query']) => unknown) =>
      router.get(`/store/:id/${path}`, (req: Request<{ id: string }>, res) => {
        backend.staffOf(req, req.params.id, hasReportsView)
        res.json(answer(tradeOf(world, req.params.id, req.query), req.query))
      })

    report('reports/kpi', kpiOf)
    // Its `interval` names the period on screen: cut by that, a week would be one or two bars.
    report('reports/sales/overview', (trade) => ({ series: seriesOf(trade) }))
    report('reports/sales/by-seller', (trade) => ({ sellers: sellersOf(trade) }))
    report('reports/sales/by-product', (trade) => ({ products: productsOf(world, trade) }))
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
    report('economy/summary', (trade, { interval }) =>
      summaryOf(world, trade, typeof interval === 'string' ? interval : 'day'),
    )
    report('economy/orders-for-report', ({ orders }) => ({
      orders: orders
        .filter((order) => isSale(order) || isCancelled(order.status))
        .toReversed()
        .map((order): ReportOrder => {
          const { seller, customer } = order.invoice
          return {
            ...toListed(world, order),
            payment_method: collectedIn(order),
            seller: seller && { display_name: seller.name, username: seller.username },
            customer: customer && { display_name: customer.name },
          }
        }),
    }))
  },
}
