import { formatDate } from '@/core/format'
import { groupsOf } from '@/core/groups'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type {
  ReportFilter,
  ReportRange,
  SalesByProductRow,
  SalesBySellerRow,
  SalesSeriesPoint,
  StoreExpense,
} from '@/store/money/reportRecords'
import { isCancelled, isSale, kindOf } from '@/store/orders/orderStatus'
import type { PurchasePayment } from '@/store/stock/purchaseRecords'
import { balanceOf, purchasesOf, type StoredPurchase } from '../catalogue/purchases.ts'
import { cents, sumOf } from '../server/money.ts'
import { bucketOf, periodOf, startOf, storeDayOf } from '../server/storeDays.ts'
import { ofStore, soldProductIn, storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { deliveryOf } from '../transport/state.ts'
import { ratesFor } from '../wallet/rates.ts'
import { commissionOn, ordersOf, totalOf } from './sales.ts'
import { staffShareIn } from './staffShares.ts'
import { linkedTo } from './stock.ts'
import type { StoredOrder } from './storedOrder.ts'
import { accountOf } from './storeMoney.ts'

export const largestFirst = <Row extends { total_usdt: number }>(rows: Row[]) =>
  rows.toSorted((a, b) => b.total_usdt - a.total_usdt)

/** The start of the day for which a purchase counts: the invoice's date. */
export const boughtOn = ({ invoice_date, created_at }: StoredPurchase) =>
  bucketOf(startOf(invoice_date || created_at))

/**
 * A store's debts to its suppliers at the end of a period, and its payments to them within it.
 * Older debts are included until they are paid.
 */
export function payablesOf(world: World, storeId: WireId, { from, to }: Required<ReportRange>) {
  const paidOn = (purchase: StoredPurchase, { paid_at }: PurchasePayment) =>
    startOf(paid_at || boughtOn(purchase))
  const purchases = purchasesOf(world, storeId).map((purchase) => ({
    ...purchase,
    payments: purchase.payments.filter((payment) => paidOn(purchase, payment) <= to),
  }))
  const bought = purchases.filter((purchase) => boughtOn(purchase) <= to)
  // Some purchases are paid before their goods come.
  const paid = purchases.flatMap((purchase) =>
    purchase.payments.filter((payment) => paidOn(purchase, payment) >= bucketOf(from)),
  )
  return {
    outstanding: sumOf(bought, (purchase) => balanceOf(purchase).outstanding),
    paid: sumOf(paid, ({ amount_usdt }) => toNumber(amount_usdt)),
  }
}

/**
 * What a unit of a product cost the store at a given moment, bought or made. Later costs don't
 * change past profits; goods sold before any cost was known take the first one.
 */
export function unitCostsOf(world: World, storeId: WireId) {
  // One invoice may list a product twice at different costs: its average counts, as no sale says
  // which box it came from.
  const bought = purchasesOf(world, storeId).flatMap(({ created_at, items }) =>
    groupsOf(items, ({ product_id }) => String(product_id)).map(([, boxes]) => {
      const units = sumOf(boxes, ({ quantity }) => toNumber(quantity))
      const spent = sumOf(boxes, (box) => toNumber(box.quantity) * toNumber(box.unit_cost_usdt))
      const isMixed = boxes.length > 1 && units > 0
      return { ...boxes[0]!, created_at, ...(isMixed && { unit_cost_usdt: spent / units }) }
    }),
  )
  const newestFirst = [...bought, ...ofStore(world.batches, storeId)].toSorted((a, b) =>
    b.created_at.localeCompare(a.created_at),
  )
  const byProduct = new Map(groupsOf(newestFirst, ({ product_id }) => String(product_id)))
  return (productId: WireId, at: string) => {
    const costs = byProduct.get(String(productId)) ?? []
    const last = costs.find(({ created_at }) => created_at <= at)
    return toNumber(
      last?.unit_cost_usdt ?? world.unitCosts[productId] ?? costs.at(-1)?.unit_cost_usdt,
    )
  }
}

/**
 * What a store's deliveries cost it, as one expense for each day. A fare that was paid back is left
 * out: its delivery was cancelled, or the customer paid the driver.
 */
function deliveryExpensesOf(world: World, storeId: WireId): StoreExpense[] {
  const fares = accountOf(world, storeId).transactions.filter(
    ({ type }) => type === 'delivery_fare',
  )
  const paid = groupsOf(fares, ({ order_id }) => order_id).flatMap(([orderId, own]) => {
    const fires = -sumOf(own, ({ amount_fires }) => toNumber(amount_fires))
    const ride = deliveryOf(world, String(orderId))
    const rate = ride?.pricing_snapshot.fires_per_usdt ?? ratesFor(world).fires
    return fires > 0 ? [{ day: storeDayOf(own[0]!.created_at!), usdt: fires / rate }] : []
  })
  return groupsOf(paid, ({ day }) => day).map(([day, own]) => ({
    id: `delivery-${day}`,
    expense_date: day,
    category: 'Delivery',
    description: `Pagado a transportistas (${own.length})`,
    amount_usdt: sumOf(own, ({ usdt }) => usdt),
  }))
}

/**
 * Closed payrolls, before deductions, on the day of their journal entry. Payrolls with a reversed
 * entry don't count.
 */
function wagesOf(world: World, storeId: WireId): StoreExpense[] {
  const posted = ofStore(world.journal, storeId).filter(({ status }) => status === 'posted')
  return ofStore(world.payrollPeriods, storeId).flatMap((period) => {
    const entry = posted.find(({ id }) => id === period.booked_as)
    if (!entry) return []
    const days = [period.period_start, period.period_end].map(formatDate)
    return {
      id: `payroll-${period.id}`,
      expense_date: entry.entry_date,
      category: 'Nómina',
      description: days.join(' a '),
      amount_usdt: sumOf(period.entries, ({ gross_salary_usdt }) => gross_salary_usdt),
    }
  })
}

const subscriptionsOf = (world: World, storeId: WireId): StoreExpense[] =>
  accountOf(world, storeId)
    .transactions.filter(({ type }) => type === 'subscription')
    .map(({ id, created_at, amount_fires }) => ({
      id: `subscription-${id}`,
      expense_date: storeDayOf(created_at!),
      category: 'Suscripción',
      description: 'Pagada con Fuegos de la tienda',
      amount_usdt: cents(-toNumber(amount_fires) / ratesFor(world).fires),
    }))

/** A store's sales, losses and expenses in a period: every report adds up these. */
export function tradeOf(world: World, storeId: WireId, filter: ReportFilter) {
  const store = storeIn(world, storeId)
  const period = periodOf(filter)
  const orders = ordersOf(world, storeId, period).filter(
    ({ type }) => !filter.type || kindOf(type) === filter.type,
  )
  const isInPeriod = (day: string) => day >= bucketOf(period.from) && day <= period.to
  const expenses = [
    ...ofStore(world.expenses, store.id),
    ...deliveryExpensesOf(world, store.id),
    ...wagesOf(world, store.id),
    ...subscriptionsOf(world, store.id),
  ].filter(({ expense_date }) => isInPeriod(startOf(expense_date)))
  const purchases = purchasesOf(world, store.id).filter((one) => isInPeriod(boughtOn(one)))
  const cancelled = orders.filter(({ status }) => isCancelled(status))
  return { store, period, orders, sales: orders.filter(isSale), cancelled, expenses, purchases }
}

export type Trade = ReturnType<typeof tradeOf>

export const salesSumOf = (sales: StoredOrder[]) => ({
  order_count: sales.length,
  total_usdt: totalOf(sales),
  commission_usdt: commissionOn(sales),
})

/**
 * Sums by day or another interval, oldest first. Intervals with expenses alone are included, and so
 * is each of `more`.
 */
export function seriesOf({ sales, expenses }: Trade, interval?: string, more: string[] = []) {
  const sold = new Map(groupsOf(sales, ({ created_at }) => bucketOf(created_at, interval)))
  const spent = expenses.map(({ expense_date }) => bucketOf(startOf(expense_date), interval))
  return [...new Set([...sold.keys(), ...spent, ...more])].toSorted().map((bucket) => ({
    bucket,
    ...salesSumOf(sold.get(bucket) ?? []),
  })) satisfies SalesSeriesPoint[]
}

/** Sales by seller. Those without one have a row of their own, so that the rows add up to all sales. */
export const sellersOf = ({ sales }: Trade) =>
  largestFirst(
    groupsOf(sales, ({ seller_id }) => seller_id ?? null).map(([seller_id, own]) => ({
      seller_id,
      seller_display_name: own[0]!.invoice.seller?.name ?? 'Tienda en línea',
      seller_username: own[0]!.invoice.seller?.username,
      ...salesSumOf(own),
    })),
  ) satisfies SalesBySellerRow[]

export const sellersCommissionOf = (sales: StoredOrder[]) => sumOf(sales, staffShareIn)

/** An order's lines at the price actually paid: the discount is spread over them, to the cent. */
function soldLinesOf({ items, invoice, created_at }: StoredOrder) {
  let goods = sumOf(items, ({ quantity, price_usdt }) => quantity * price_usdt)
  let discount = Math.min(goods, toNumber(invoice.discount_usdt))
  return items.map((item) => {
    const price = item.quantity * item.price_usdt
    const share = price > 0 ? cents((discount * price) / goods) : 0
    goods -= price
    discount -= share
    return { ...item, created_at, brought_usdt: price - share }
  })
}

export function productsOf(world: World, { store, sales }: Trade) {
  const costOf = unitCostsOf(world, store.id)
  const goodsOf = (line: ReturnType<typeof soldLinesOf>[number]) =>
    [line, ...linkedTo(store, line)].map((goods) => ({ ...goods, at: line.created_at }))
  return groupsOf(sales.flatMap(soldLinesOf), ({ product_id }) => product_id)
    .map(([product_id, lines]) => {
      const units_sold = sumOf(lines, ({ quantity }) => quantity)
      const gross_usdt = sumOf(lines, ({ brought_usdt }) => brought_usdt)
      const cost_usdt = sumOf(
        lines.flatMap(goodsOf),
        (goods) => goods.quantity * costOf(goods.product_id, goods.at),
      )
      const profit_usdt = cents(gross_usdt - cost_usdt)
      return {
        product_id,
        product_name: lines[0]!.product_name,
        product_sku: soldProductIn(store, product_id)?.sku,
        units_sold,
        gross_usdt,
        cost_usdt,
        profit_usdt,
        profit_margin: gross_usdt > 0 ? profit_usdt / gross_usdt : 0,
      } satisfies SalesByProductRow
    })
    .toSorted((a, b) => b.gross_usdt - a.gross_usdt)
}

export const spentIn = (expenses: StoreExpense[]) =>
  sumOf(expenses, ({ amount_usdt }) => amount_usdt)
