import { randomUUID } from 'node:crypto'
import { bcvRateOf } from '@/core/money/fiat'
import { toNumber } from '@/core/numbers'
import type { FinancialBalance, NewStoreExpense } from '@/store/money/reportRecords'
import { hasReportsView } from '@/store/people/staffRights'
import { breakdownOf, openSessionOf } from '../pos/cash.ts'
import type { Family } from '../server/backend.ts'
import { cents, sumOf } from '../server/money.ts'
import { pageOf } from '../server/pages.ts'
import { refuse } from '../server/refusal.ts'
import { periodOf, storeDayOf } from '../server/storeDays.ts'
import { ofStore } from '../server/stores.ts'
import type { StoredStore, World } from '../server/world.ts'
import { ordersInShift } from '../store/sales.ts'
import { payablesOf, tradeOf, unitCostsOf } from '../store/trade.ts'

/** Products and ingredients as they are counted now: no history of the stock is kept. */
function inventoryOf(world: World, store: StoredStore, asOf: string) {
  const costOf = unitCostsOf(world, store.id)
  const valued = (name: string, stock: unknown, cost: unknown) => ({
    name,
    stock: toNumber(stock),
    last_unit_cost_usdt: toNumber(cost),
    inventory_value_usdt: cents(Math.max(0, toNumber(stock)) * toNumber(cost)),
  })
  const items = [
    ...store.products.map(({ id, name, stock }) => valued(name, stock, costOf(id, asOf))),
    ...ofStore(world.ingredients, store.id).map(({ name, current_stock, cost_per_unit_usdt }) =>
      valued(name, current_stock, cost_per_unit_usdt),
    ),
  ]
  return { total_value_usdt: sumOf(items, (item) => item.inventory_value_usdt), items }
}

/** The notes in the open box, in dollars: what it began with and what it took. */
function cashOf(world: World, store: StoredStore, asOf: string): number | undefined {
  const session = openSessionOf(world, store.id)
  if (!session?.opened_at || session.opened_at > asOf) return undefined
  const shift = { from: session.opened_at, to: asOf }
  const { sales, returned, parts } = ordersInShift(world, store.id, shift)
  const { cash_usdt = 0, bs_cash = 0 } = breakdownOf(sales, returned, parts)
  const { usdt, bs } = session.opening_balance ?? {}
  const rate = bcvRateOf(world.fiat)
  return cents(toNumber(usdt) + cash_usdt + (rate ? (toNumber(bs) + bs_cash) / rate : 0))
}

/** A store's operating expenses, and its management balance. */
export const storeEconomy: Family = {
  routes(router, backend) {
    const { world } = backend

    router.get('/store/:id/economy/expenses', (req, res) => {
      backend.staffOf(req, req.params.id, hasReportsView)
      const newestFirst = tradeOf(world, req.params.id, req.query).expenses.toSorted((a, b) =>
        b.expense_date.localeCompare(a.expense_date),
      )
      res.json({ expenses: pageOf(newestFirst, req.query) })
    })

    router.post('/store/:id/economy/expenses', (req, res) => {
      backend.staffOf(req, req.params.id, hasReportsView)
      const { expense_date, category, description, amount_usdt } = req.body as NewStoreExpense
      const day = expense_date ?? storeDayOf(Date.now())
      if (!/^\d{4}-\d{2}-\d{2}$/.test(day) || !Date.parse(day)) return refuse(400, 'Fecha inválida')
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
      const asOf = periodOf({ to: req.query.as_of as string | undefined }).to
      const inventory = inventoryOf(world, store, asOf)
      const cash = cashOf(world, store, asOf)
      const owed = payablesOf(world, store.id, { from: asOf, to: asOf }).outstanding
      const assets = cents(inventory.total_value_usdt + (cash ?? 0))
      res.json({
        assets: { inventory, cash: { cash_usdt_estimated: cash } },
        liabilities: { payables: { outstanding_usdt: owed } },
        totals: { assets_usdt: assets, liabilities_usdt: owed, equity_usdt: cents(assets - owed) },
      } satisfies FinancialBalance)
    })
  },
}
