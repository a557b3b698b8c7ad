/*
 * Answers a store's report requests, and builds the seed expenses and unit costs. For each request
 * the caller's right is checked first, then `tradeOf` gathers the store's orders, sales,
 * cancellations and expenses for the query, and one answer function turns that trade into JSON.
 * These functions only read the trade and the world. They share `salesSumOf`, `spentIn` and
 * `productsOf`, so the same figure is worked out the same way in each report.
 */
import type { Request } from 'express'
import { bcvRateOf } from '@/core/fiat'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { isCancelled, isSale, kindOf } from '@/store/orderStatus'
import { PAYMENT_METHODS } from '@/store/paymentMethods'
import type {
  CategoryTotal,
  EconomySummary,
  ReportOrder,
  SalesByHourRow,
  SalesKpi,
  StoreExpense,
} from '@/store/reportRecords'
import { hasReportsView } from '@/store/staffRights'
import type { Family } from './backend.ts'
import { breakdownOf, openSessionOf } from './cash.ts'
import { seededStores } from './catalogue.ts'
import { cents } from './money.ts'
import { STORES } from './people.ts'
import { toListed, totalOf } from './sales.ts'
import { DAY_MS, startOf, storeDayOf, storeHourOf } from './storeDays.ts'
import {
  groupsOf,
  largestFirst,
  productsOf,
  salesSumOf,
  sellersOf,
  seriesOf,
  sumOf,
  type Trade,
  tradeOf,
} from './trade.ts'
import type { World } from './world.ts'

export interface ReportsState {
  /**
   * One list holds the expenses of different stores, so each record carries its `store_id`. The
   * seeded ones all belong to `STORES.espiga`.
   */
  expenses: (StoreExpense & { store_id: WireId })[]
  /** What one unit costs its store, by the product's id. */
  unitCosts: Record<WireId, number>
}

/**
 * Ages in days instead of dates keep these expenses recent whenever the world is created: 0 is
 * today.
 */
const EXPENSES: [daysAgo: number, category: string, description: string, amount: number][] = [
  [0, 'Empaques', 'Bolsas y servilletas', 6.5],
  [2, 'Servicios', 'Bombona de gas', 18],
  [5, 'Nómina', 'Semana del hornero', 70],
  [9, 'Mantenimiento', 'Correa de la amasadora', 32],
  [12, 'Nómina', 'Semana del hornero', 70],
  [17, 'Servicios', 'Electricidad y agua', 41.2],
  [24, 'Alquiler', 'Local', 220],
]

/**
 * Builds new records at each call. Unit costs cycle through 35, 41, 47 and 53 % of the price, so
 * the fourth product, at a price of 10, costs 5.3. The index runs on across all stores: a product
 * inserted among the seeds shifts the share of those after it.
 */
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

const spentIn = (expenses: StoreExpense[]) => sumOf(expenses, ({ amount_usdt }) => amount_usdt)

/**
 * Without sales, `order_count &&` gives 0 for the average and the rate, where a division could
 * give NaN. The completion rate is a fraction: 3 sales and 1 cancelled order give 0.75.
 */
function kpiOf({ store, sales, cancelled }: Trade): SalesKpi {
  const { order_count, total_usdt, commission_usdt } = salesSumOf(store, sales)
  return {
    totals: {
      total_sales_usdt: total_usdt,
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

/**
 * Keeps the order of `PAYMENT_METHODS` and leaves out methods that collected nothing. A sum stands
 * in `total_usdt` or in `total_currency`, depending on the method's currency, and the other field
 * is 0. Sums in `total_currency` aren't converted, so they can't be added across currencies.
 */
function paymentsOf({ sales }: Trade): EconomySummary['by_payment_method'] {
  const collected = breakdownOf(sales)
  return PAYMENT_METHODS.filter(({ id }) => collected[id]).map(({ id, label, currency }) => ({
    method: id,
    label,
    total_usdt: currency === 'usdt' ? collected[id] : 0,
    total_currency: currency === 'usdt' ? 0 : collected[id],
  }))
}

/**
 * Takes the costs off step by step: sales of 100 with goods of 40, commission of 5 and expenses of
 * 20 give a gross profit of 60, a net of 55 and a real profit of 35. The whole period is converted
 * at the one rate that `world.fiat` holds now, not at each sale's own. Without a rate the amounts
 * in bolívares are 0.
 */
function summaryOf(world: World, trade: Trade, interval: string): EconomySummary {
  const { store, sales, cancelled, expenses } = trade
  const rate = bcvRateOf(world.fiat)
  const inBs = (dollars: number) => cents(dollars * (rate ?? 0))
  const { order_count, total_usdt, commission_usdt } = salesSumOf(store, sales)
  const products = productsOf(world, trade)
  const cogs = sumOf(products, ({ cost_usdt }) => cost_usdt)
  const net = cents(total_usdt - cogs - commission_usdt)
  const real = cents(net - spentIn(expenses))
  const categoryOf = ({ product_id }: { product_id: WireId }) => {
    const product = store.products.find(({ id }) => id === product_id)
    return store.categories.find(({ id }) => id === product?.category_id)?.name
  }
  // The total of cancelled orders is only shown beside the profits; none of them subtracts it.
  // `session` falls back to null because JSON would drop an undefined field.
  return {
    interval,
    range: trade.period,
    fx: { ves_per_usd: rate, rate_date: storeDayOf(Date.now()) },
    kpis: {
      total_sales_usdt: total_usdt,
      total_sales_ves: inBs(total_usdt),
      cogs_usdt: cogs,
      cogs_ves: inBs(cogs),
      gross_profit_usdt: cents(total_usdt - cogs),
      commission_usdt,
      net_profit_usdt: net,
      net_profit_ves: inBs(net),
      expenses_usdt: spentIn(expenses),
      expenses_count: expenses.length,
      real_profit_usdt: real,
      real_profit_ves: inBs(real),
      order_count_completed: order_count,
      order_count_cancelled: cancelled.length,
      cancelled_total_usdt: totalOf(cancelled),
    },
    series: {
      sales: seriesOf(trade, interval),
      // Day by day, like the sales overview over which they are drawn.
      expenses: groupsOf(expenses, ({ expense_date }) => startOf(expense_date)).map(
        ([bucket, own]) => ({ bucket, total_usdt: spentIn(own) }),
      ),
    },
    by_category: largestFirst(
      groupsOf(products, categoryOf).map(([category, own]) => ({
        category,
        total_usdt: sumOf(own, ({ gross_usdt }) => gross_usdt),
      })),
    ),
    by_payment_method: paymentsOf(trade),
    by_staff: sellersOf(trade).map(
      ({ seller_display_name, order_count: count, total_usdt: sum }) => ({
        staff_name: seller_display_name,
        order_count: count,
        total_usdt: sum,
      }),
    ),
    recent: { orders: sales.slice(0, 20).map((order) => toListed(world, order)) },
    cash: { session: openSessionOf(world, store.id) ?? null },
  }
}

/** The sums of a store's trade, for its reports, its day close and its economy. */
export const reports: Family = {
  routes(router, backend) {
    const { world } = backend
    const report = (path: string, answer: (trade: Trade, query: Request['query']) => unknown) =>
      router.get(`/store/:id/${path}`, (req: Request<{ id: string }>, res) => {
        // Refuses by throwing, so it must stay ahead of `tradeOf` and the answer. A report added
        // through `report` gets this check too.
        backend.staffOf(req, req.params.id, hasReportsView)
        res.json(answer(tradeOf(world, req.params.id, req.query), req.query))
      })

    report('reports/kpi', kpiOf)
    // Its `interval` names the period on screen: cut by that, a week would be one or two bars.
    report('reports/sales/overview', (trade) => ({ series: seriesOf(trade) }))
    report('reports/sales/by-seller', (trade) => ({ sellers: sellersOf(trade) }))
    report('reports/sales/by-product', (trade) => ({ products: productsOf(world, trade) }))
    // Rows come from the sales themselves, so an hour without any has no row.
    report('reports/sales/by-hour', ({ store, sales }) => ({
      hours: groupsOf(sales, ({ created_at }) => storeHourOf(created_at)).map(
        ([hour_of_day, own]): SalesByHourRow => ({ hour_of_day, ...salesSumOf(store, own) }),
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
    // A repeated `interval` in the address arrives as an array; whatever isn't a string counts as
    // 'day'.
    report('economy/summary', (trade, { interval }) =>
      summaryOf(world, trade, typeof interval === 'string' ? interval : 'day'),
    )
    // Starts from all orders of the trade, since `sales` lacks the cancelled ones, and drops those
    // that are neither. The list is then turned round, last order first.
    report('economy/orders-for-report', ({ orders }) => ({
      orders: orders
        .filter((order) => isSale(order) || isCancelled(order.status))
        .toReversed()
        .map((order): ReportOrder => {
          // Either may be missing, and `&&` passes the empty value on. Both fields follow the
          // spread, so they win over fields of the same name from `toListed`, and only the names
          // leave the invoice here.
          const { seller, customer } = order.invoice
          return {
            ...toListed(world, order),
            seller: seller && { display_name: seller.name, username: seller.username },
            customer: customer && { display_name: customer.name },
          }
        }),
    }))
  },
}
