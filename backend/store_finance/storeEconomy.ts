/*
 * Serves a store's money reports and takes in its operating expenses. Each route first has staffOf
 * check the caller for hasReportsView, then works out its figures from the shared world at the
 * time of the request. The summary, the report's orders and the expense list start from tradeOf
 * with the same query, while the balance puts stock, cash and payables together for one moment.
 * The one thing changed here is world.expenses, which starts with sample rows and grows at the
 * front.
 */
import { randomUUID } from 'node:crypto'
import { bcvRateOf } from '@/core/money/fiat'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type {
  FinancialBalance,
  NewStoreExpense,
  ReportOrder,
  StoreExpense,
} from '@/store/money/reportRecords'
import { isCancelled, isSale } from '@/store/orders/orderStatus'
import { hasReportsView } from '@/store/people/staffRights'
import { breakdownOf, openSessionOf } from '../pos/cash.ts'
import type { Family } from '../server/backend.ts'
import { cents, sumOf } from '../server/money.ts'
import { pageOf } from '../server/pages.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { DAY_MS, periodOf, storeDayOf } from '../server/storeDays.ts'
import { ofStore } from '../server/stores.ts'
import type { StoredStore, World } from '../server/world.ts'
import { collectedIn } from '../store/orderPayment.ts'
import { calledBy, ordersInShift, toListed } from '../store/sales.ts'
import { payablesOf, tradeOf, unitCostsOf } from '../store/trade.ts'
import { summaryOf } from './economySummary.ts'

/**
 * Expenses of all stores share one array, so store_id is what tells them apart.
 */
export interface StoreEconomyState {
  expenses: (StoreExpense & { store_id: WireId })[]
}

/**
 * This adds only the type to World. The array itself comes from storeEconomyState.
 */
declare module '../server/world.ts' {
  interface World extends StoreEconomyState {}
}

/**
 * Ages in days instead of dates keep the samples recent whenever the state is made. They run from
 * newest to oldest, the order that unshift keeps up for later expenses.
 */
const EXPENSES: [daysAgo: number, category: string, description: string, amount: number][] = [
  [0, 'Empaques', 'Bolsas y servilletas', 6.5],
  [2, 'Servicios', 'Bombona de gas', 18],
  [5, 'Ayudantes', 'Horneros por día', 70],
  [9, 'Mantenimiento', 'Correa de la amasadora', 32],
  [12, 'Ayudantes', 'Horneros por día', 70],
  [17, 'Servicios', 'Electricidad y agua', 41.2],
  [24, 'Alquiler', 'Local', 220],
]

export const storeEconomyState = (): StoreEconomyState => ({
  expenses: EXPENSES.map(([daysAgo, category, description, amount_usdt], index) => ({
    id: `espiga-expense-${index + 1}`,
    store_id: STORES.espiga.id,
    expense_date: storeDayOf(Date.now() - daysAgo * DAY_MS),
    category,
    description,
    amount_usdt,
  })),
})

/** Products and ingredients with their present stock, as no history of it is kept. */
function inventoryOf(world: World, store: StoredStore, asOf: string) {
  const costOf = unitCostsOf(world, store.id)
  // Negative stock is shown as it is but is worth nothing: a stock of -3 at a cost of 2 gives a
  // value of 0, so it can't reduce the total.
  const valued = (name: string, stock: unknown, cost: unknown) => ({
    name,
    stock: toNumber(stock),
    last_unit_cost_usdt: toNumber(cost),
    inventory_value_usdt: cents(Math.max(0, toNumber(stock)) * toNumber(cost)),
  })
  // Products take their unit cost as of the given moment, ingredients the cost on their record.
  const items = [
    ...store.products.map(({ id, name, stock }) => valued(name, stock, costOf(id, asOf))),
    ...ofStore(world.ingredients, store.id).map(({ name, current_stock, cost_per_unit_usdt }) =>
      valued(name, current_stock, cost_per_unit_usdt),
    ),
  ]
  return { total_value_usdt: sumOf(items, (item) => item.inventory_value_usdt), items }
}

/** The cash in the open cash box, in dollars: its opening balance and what came in since. */
function cashOf(world: World, store: StoredStore, asOf: string): number | undefined {
  const session = openSessionOf(world, store.id)
  // Undefined means that no cash can be stated: no box is open, or it was opened after the moment
  // asked for.
  if (!session?.opened_at || session.opened_at > asOf) return undefined
  const shift = { from: session.opened_at, to: asOf }
  const { sales, returned, parts } = ordersInShift(world, store.id, shift)
  const { cash_usdt = 0, bs_cash = 0 } = breakdownOf(sales, returned, parts)
  const { usdt, bs } = session.opening_balance ?? {}
  const rate = bcvRateOf(world.fiat)
  // Bolivars are divided by the rate. An opening balance of 20 dollars and 400 bolivars, with 15
  // dollars and 100 bolivars taken in at a rate of 50, gives 20 + 15 + 500 / 50 = 45. Without a
  // rate the bolivars count as 0, which avoids a division by zero.
  return cents(toNumber(usdt) + cash_usdt + (rate ? (toNumber(bs) + bs_cash) / rate : 0))
}

/** A store's earnings in a period, its operating expenses, and its balance sheet. */
export const storeEconomy: Family = {
  state: storeEconomyState,
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/economy/summary', (req, res) => {
      backend.staffOf(req, req.params.id, hasReportsView)
      const { interval } = req.query
      const trade = tradeOf(world, req.params.id, req.query)
      // A query value can also be missing or an array, and then the summary goes by day.
      res.json(summaryOf(world, trade, typeof interval === 'string' ? interval : 'day'))
    })

    router.get('/store/:id/economy/orders-for-report', (req, res) => {
      backend.staffOf(req, req.params.id, hasReportsView)
      const orders = tradeOf(world, req.params.id, req.query)
        .orders.filter((order) => isSale(order) || isCancelled(order.status))
        .toReversed()
        .map((order): ReportOrder => {
          // The fields after the spread replace those of the same name from toListed. The
          // customer's name comes from calledBy, not from the invoice.
          const { seller, customer } = order.invoice
          return {
            ...toListed(world, order),
            payment_method: collectedIn(order),
            seller: seller && { display_name: seller.name, username: seller.username },
            customer: customer && { display_name: calledBy(order) },
          }
        })
      res.json({ orders })
    })

    router.get('/store/:id/economy/expenses', (req, res) => {
      backend.staffOf(req, req.params.id, hasReportsView)
      // Dates as YYYY-MM-DD sort correctly as text. Sorting comes before paging, or each page
      // would be sorted only within itself.
      const newestFirst = tradeOf(world, req.params.id, req.query).expenses.toSorted((a, b) =>
        b.expense_date.localeCompare(a.expense_date),
      )
      res.json({ expenses: pageOf(newestFirst, req.query) })
    })

    router.post('/store/:id/economy/expenses', (req, res) => {
      backend.staffOf(req, req.params.id, hasReportsView)
      const { expense_date, category, description, amount_usdt } = req.body as NewStoreExpense
      const day = expense_date ?? storeDayOf(Date.now())
      // The pattern keeps dates in the form that the sorting needs, and Date.parse then rejects
      // impossible ones such as 2024-13-01.
      if (!/^\d{4}-\d{2}-\d{2}$/.test(day) || !Date.parse(day)) return refuse(400, 'Fecha inválida')
      // The fallback of -1 has an unreadable amount refused like a negative one. Zero is accepted.
      if (toNumber(amount_usdt, -1) < 0) return refuse(400, 'Monto inválido')
      const expense = {
        id: randomUUID(),
        store_id: backend.storeOf(req.params.id).id,
        expense_date: day,
        category,
        description,
        amount_usdt: cents(amount_usdt),
      }
      world.expenses.unshift(expense)
      res.json(expense)
    })

    router.get('/store/:id/financial/balance', (req, res) => {
      backend.staffOf(req, req.params.id, hasReportsView)
      const store = backend.storeOf(req.params.id)
      // One moment serves inventory, cash and payables, so that the totals belong together.
      const asOf = periodOf({ to: req.query.as_of as string | undefined }).to
      const inventory = inventoryOf(world, store, asOf)
      const cash = cashOf(world, store, asOf)
      const owed = payablesOf(world, store.id, { from: asOf, to: asOf }).outstanding
      const assets = cents(inventory.total_value_usdt + (cash ?? 0))
      // With an inventory of 300, cash of 45 and 120 owed, assets are 345 and equity is 225.
      // Undefined cash adds 0 to the assets and is left out of the JSON, so a reader can tell it
      // from an empty box.
      res.json({
        assets: { inventory, cash: { cash_usdt_estimated: cash } },
        liabilities: { payables: { outstanding_usdt: owed } },
        totals: { assets_usdt: assets, liabilities_usdt: owed, equity_usdt: cents(assets - owed) },
      } satisfies FinancialBalance)
    })
  },
}
