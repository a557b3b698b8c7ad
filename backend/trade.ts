/*
 * Turns the stored orders and expenses of one store into the rows of its sales reports. tradeOf
 * selects what falls into a period, and the report functions take its result, so that they agree
 * on the same sales. They group those sales by time bucket, seller or product, then add up each
 * group. sellersOf and seriesOf share salesSumOf for their figures, while productsOf works on
 * order lines and needs the unit costs too.
 */
import { isCancelled, isSale, kindOf } from '@/store/orderStatus'
import type { WireId } from '@/core/wire'
import type {
  ReportFilter,
  SalesByProductRow,
  SalesBySellerRow,
  SalesSeriesPoint,
} from '@/store/reportRecords'
import type { StoredStore } from './catalogue.ts'
import { cents } from './money.ts'
import type { StoredOrder } from './orders.ts'
import { commissionOn, ordersOf, totalOf } from './sales.ts'
import { bucketOf, periodOf, startOf } from './storeDays.ts'
import { storeIn } from './stores.ts'
import type { World } from './world.ts'

/**
 * The amounts are added as they are, and `cents` is applied once to the finished sum.
 */
export const sumOf = <Row>(rows: readonly Row[], amountOf: (row: Row) => number) =>
  cents(rows.reduce((sum, row) => sum + amountOf(row), 0))

/**
 * Groups keep the order in which their keys first appear. A group is created together with its
 * first row, so it is never empty: callers rely on that when they read `own[0]!` or `lines[0]!`.
 */
export function groupsOf<Row, Key>(rows: readonly Row[], keyOf: (row: Row) => Key): [Key, Row[]][] {
  const groups = new Map<Key, Row[]>()
  for (const row of rows) {
    const key = keyOf(row)
    if (!groups.has(key)) groups.set(key, [])
    groups.get(key)!.push(row)
  }
  return [...groups]
}

export const largestFirst = <Row extends { total_usdt: number }>(rows: Row[]) =>
  rows.toSorted((a, b) => b.total_usdt - a.total_usdt)

/** What a store sold, lost and spent in a period. Every report is a sum over this. */
export function tradeOf(world: World, storeId: WireId, filter: ReportFilter) {
  const store = storeIn(world, storeId)
  const period = periodOf(filter)
  const orders = ordersOf(world, storeId, period).filter(
    ({ type }) => !filter.type || kindOf(type) === filter.type,
  )
  // An expense counts from the start of its day. If a period begins in the middle of a day, an
  // expense of that day lies before `period.from`, so the lower bound is moved back to the bucket.
  const expenses = world.expenses.filter(({ store_id, expense_date }) => {
    const day = startOf(expense_date)
    return store_id === store.id && day >= bucketOf(period.from) && day <= period.to
  })
  const cancelled = orders.filter(({ status }) => isCancelled(status))
  return { store, period, orders, sales: orders.filter(isSale), cancelled, expenses }
}

export type Trade = ReturnType<typeof tradeOf>

export const salesSumOf = (store: StoredStore, sales: StoredOrder[]) => ({
  order_count: sales.length,
  total_usdt: totalOf(sales),
  commission_usdt: commissionOn(store, sales),
})

/** Oldest first. A bucket with expenses alone is in it too, so that no chart loses them. */
export function seriesOf({ store, sales, expenses }: Trade, interval?: string) {
  const sold = new Map(groupsOf(sales, ({ created_at }) => bucketOf(created_at, interval)))
  const spent = expenses.map(({ expense_date }) => bucketOf(startOf(expense_date), interval))
  // Without a comparator, toSorted compares as text, so the order holds while the text of buckets
  // sorts by time.
  return [...new Set([...sold.keys(), ...spent])].toSorted().map((bucket) => ({
    bucket,
    ...salesSumOf(store, sold.get(bucket) ?? []),
  })) satisfies SalesSeriesPoint[]
}

/** What customers ordered by themselves has a row too, so that the rows add up to the sales. */
export const sellersOf = ({ store, sales }: Trade) =>
  largestFirst(
    groupsOf(sales, ({ seller_id }) => seller_id ?? null).map(([seller_id, own]) => ({
      seller_id,
      seller_display_name: own[0]!.invoice.seller?.name ?? 'Tienda en línea',
      seller_username: own[0]!.invoice.seller?.username,
      ...salesSumOf(store, own),
    })),
  ) satisfies SalesBySellerRow[]

export const productsOf = ({ unitCosts }: World, { sales }: Trade) =>
  groupsOf(
    sales.flatMap(({ items }) => items),
    ({ product_id }) => product_id,
  )
    .map(([product_id, lines]) => {
      const units_sold = sumOf(lines, ({ quantity }) => quantity)
      const gross_usdt = sumOf(lines, ({ quantity, price_usdt }) => quantity * price_usdt)
      // A product without a known cost counts as free. Ten units at 0.80 with a cost of 0.50 give
      // 8 gross, 5 cost, 3 profit and a margin of 0.375.
      const cost_usdt = cents(units_sold * (unitCosts[product_id] ?? 0))
      const profit_usdt = cents(gross_usdt - cost_usdt)
      return {
        product_id,
        product_name: lines[0]!.product_name,
        units_sold,
        gross_usdt,
        cost_usdt,
        profit_usdt,
        profit_margin: gross_usdt > 0 ? profit_usdt / gross_usdt : 0,
      } satisfies SalesByProductRow
    })
    .toSorted((a, b) => b.gross_usdt - a.gross_usdt)
