/*
 * Works out a store's figures for a period from trade, which brings the store, its sales, expenses
 * and purchases. Profit is computed in steps, each taking off one more kind of cost, and most
 * results are then also given in bolívares. Sales and purchases are grouped into the same buckets
 * so that a chart can show them side by side. Debts, the wallet and the open cash session are read
 * from the world by store id.
 */
import { groupsOf } from '@/core/groups'
import { bcvRateOf } from '@/core/money/fiat'
import { toCents, toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import type { EconomySummary } from '@/store/money/reportRecords'
import { balanceOf, headOf, type StoredPurchase } from '../catalogue/purchases.ts'
import { breakdownOf, openSessionOf } from '../pos/cash.ts'
import { addUp, cents, sumOf } from '../server/money.ts'
import { bucketOf, startOf } from '../server/storeDays.ts'
import { soldProductIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { toListed, totalOf } from '../store/sales.ts'
import { accountOf } from '../store/storeMoney.ts'
import {
  boughtOn,
  largestFirst,
  payablesOf,
  productsOf,
  salesSumOf,
  sellersCommissionOf,
  sellersOf,
  seriesOf,
  spentIn,
  type Trade,
} from '../store/trade.ts'
import { bcvHistoryOf } from '../wallet/rates.ts'

const RECENT = 20

const costOf = (purchases: StoredPurchase[]) => sumOf(purchases, (one) => balanceOf(one).total)

/**
 * Methods that took nothing are left out, and the rest keep the order of PAYMENT_METHODS. An
 * amount goes into total_usdt or total_currency according to the method's currency, with 0 in the
 * other, so that different currencies are never added up.
 */
function paymentsOf({ sales }: Trade): EconomySummary['by_payment_method'] {
  const collected = breakdownOf(sales)
  return PAYMENT_METHODS.filter(({ id }) => toNumber(collected[id]) > 0).map(
    ({ id, label, currency }) => ({
      method: id,
      label,
      total_usdt: currency === 'usdt' ? collected[id] : 0,
      total_currency: currency === 'usdt' ? 0 : collected[id],
    }),
  )
}

/** A store's earnings, costs and debts in a period. */
export function summaryOf(world: World, trade: Trade, interval: string): EconomySummary {
  const { store, sales, cancelled, expenses, purchases } = trade
  const rate = bcvRateOf(world.fiat)
  // One rate serves all amounts, whatever the rate was on the day of a sale. Without a rate the
  // amounts in bolívares are 0, while fx passes the missing rate on.
  const inBs = (dollars: number) => toCents(dollars * (rate ?? 0)) / 100
  const { order_count, total_usdt, commission_usdt } = salesSumOf(sales)
  const products = productsOf(world, trade)
  const cogs = sumOf(products, ({ cost_usdt }) => cost_usdt)
  // Sales beyond the goods, as deliveries, get a row of their own, so that the categories add up to
  // all sales.
  const beyondGoods = cents(total_usdt - sumOf(products, ({ gross_usdt }) => gross_usdt))
  // What staff kept is divided by the fires rate of the order itself, which gives dollars at that
  // order's rate. An order without such amounts adds 0. This runs over trade.orders, not over
  // sales.
  const kept = sumOf(
    trade.orders,
    ({ kept_by_staff = {}, rates }) => addUp(Object.values(kept_by_staff)) / rates.fires,
  )
  const toSellers = cents(sellersCommissionOf(sales) + kept)
  // With sales of 100, goods of 60, a commission of 2 and 5 for sellers, gross profit is 40 and
  // net profit 33. Expenses of 10 then leave a real profit of 23.
  const net = cents(total_usdt - cogs - commission_usdt - toSellers)
  const real = cents(net - spentIn(expenses))
  const bought = new Map(groupsOf(purchases, (one) => bucketOf(boughtOn(one), interval)))
  // Gets the buckets of the purchases as well, because the purchases series below is built from
  // the buckets of this one. A bucket missing here would drop its purchases from the chart, while
  // one without purchases shows a cost of 0.
  const sold = seriesOf(trade, interval, [...bought.keys()])
  const payables = payablesOf(world, store.id, trade.period)
  const { balance, transactions } = accountOf(world, store.id)
  // If the history is empty, both dates in fx stay undefined.
  const [today] = bcvHistoryOf(world, 1)
  // Goods whose product or category can't be found get undefined and share one row, so their sales
  // still count towards the total.
  const categoryOf = ({ product_id }: { product_id: WireId }) => {
    const product = soldProductIn(store, product_id)
    return store.categories.find(({ id }) => id === product?.category_id)?.name
  }
  // The recent lists are the first RECENT items as they stand, so they depend on the order in
  // which trade and accountOf deliver them. The row for charges beyond the goods is added only
  // above 0, and before sorting, so it takes its place by size among the categories.
  return {
    interval,
    range: trade.period,
    fx: { ves_per_usd: rate, rate_date: today?.rate_date, captured_at: today?.captured_at },
    kpis: {
      total_sales_usdt: total_usdt,
      total_sales_ves: inBs(total_usdt),
      purchases_total_usdt: costOf(purchases),
      purchases_total_ves: inBs(costOf(purchases)),
      purchase_invoices_count: purchases.length,
      cogs_usdt: cogs,
      cogs_ves: inBs(cogs),
      gross_profit_usdt: cents(total_usdt - cogs),
      commission_usdt,
      seller_commission_usdt: toSellers,
      net_profit_usdt: net,
      net_profit_ves: inBs(net),
      expenses_usdt: spentIn(expenses),
      expenses_count: expenses.length,
      real_profit_usdt: real,
      real_profit_ves: inBs(real),
      payables_outstanding_usdt: payables.outstanding,
      payables_paid_usdt: payables.paid,
      order_count_completed: order_count,
      order_count_cancelled: cancelled.length,
      cancelled_total_usdt: totalOf(cancelled),
    },
    series: {
      sales: sold,
      purchases: sold.map(({ bucket }) => ({
        bucket,
        total_cost_usdt: costOf(bought.get(bucket) ?? []),
      })),
      // By day, as the sales that the chart shows beside them.
      expenses: groupsOf(expenses, ({ expense_date }) => startOf(expense_date)).map(
        ([bucket, own]) => ({ bucket, total_usdt: spentIn(own) }),
      ),
    },
    by_category: largestFirst([
      ...groupsOf(products, categoryOf).map(([category, own]) => ({
        category,
        total_usdt: sumOf(own, ({ gross_usdt }) => gross_usdt),
      })),
      ...(beyondGoods > 0 ? [{ category: 'Envíos y otros cargos', total_usdt: beyondGoods }] : []),
    ]),
    by_payment_method: paymentsOf(trade),
    by_staff: sellersOf(trade).map(
      ({ seller_display_name, order_count: count, total_usdt: sum }) => ({
        staff_name: seller_display_name,
        order_count: count,
        total_usdt: sum,
      }),
    ),
    recent: {
      orders: sales.slice(0, RECENT).map((order) => toListed(world, order)),
      purchases: purchases.slice(0, RECENT).map((one) => headOf(world, one)),
    },
    cash: { session: openSessionOf(world, store.id) ?? null },
    wallet: {
      store: { fires_wallet_balance: balance },
      transactions: transactions.slice(0, RECENT),
    },
  }
}
