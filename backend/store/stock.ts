import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { OrderItem } from '@/store/orders/orderRecords'
import type { Product, ProductModifier } from '@/store/records'
import { type Demand, demandsOf, shortages, usedByOptions } from '@/store/stock/stock'
import { tidyQuantity } from '@/store/stock/stockUnits'
import { refuse } from '../server/refusal.ts'
import type { StoredStore } from '../server/world.ts'

/** What the options of a line use up of other products, including deleted ones. */
export const linkedTo = (
  { products, archived = [] }: StoredStore,
  line: Pick<OrderItem, 'quantity' | 'modifiers'>,
) => usedByOptions([...products, ...archived], line)

/** The fields of a line that its use of the stock depends on. */
export type Taken = Pick<OrderItem, 'product_id' | 'quantity' | 'modifiers' | 'travel_booking'>

/**
 * Whether a line's seat is on the trip that is now on sale. A seat on an earlier departure neither
 * fills this one nor returns to it.
 */
const isOfThisTrip = ({ products }: StoredStore, { product_id, travel_booking }: Taken) => {
  const plan = products.find(({ id }) => sameId(id, product_id))?.travel_plan_details
  return !travel_booking || travel_booking.metadata.plan_id === plan?.id
}

/** Products that were sold out when they were deleted: their owner only tidied up, and they may come back. */
export const tidiedAway = ({ archived = [] }: Pick<StoredStore, 'archived'>): Product[] =>
  archived.filter(
    ({ product_type, stock }) => product_type !== 'service' && toNumber(stock, 1) <= 0,
  )

/** The deleted, sold-out products that these items sold, directly or as part of an option. */
function soldOutBy(store: StoredStore, items: readonly Taken[]): Product[] {
  const sold = [...items, ...items.flatMap((item) => linkedTo(store, item))]
  return tidiedAway(store).filter(({ id }) => sold.some((one) => sameId(one.product_id, id)))
}

/** What items take from the stock or give back. Corrections and tables also count products deleted since. */
const takenBy = (store: StoredStore, items: readonly Taken[]): Demand[] =>
  demandsOf(
    [...store.products, ...soldOutBy(store, items)],
    items,
    items.filter((item) => isOfThisTrip(store, item)),
  )

/**
 * Whether a table takes stock when it orders, and not only when it pays: seats and counted options,
 * as rooms.
 */
const isKept = ({ kind, product }: Demand) =>
  kind !== 'product' || Boolean(product.modifiers?.some(({ tracks_stock }) => tracks_stock))

/** Takes stock for a table even below zero: the store has promised it, and sells no more. */
export function keepStock(store: StoredStore, items: readonly Taken[]): void {
  for (const demand of takenBy(store, items).filter(isKept)) count(demand, -demand.units)
}

export const letGoOfStock = (store: StoredStore, items: readonly Taken[]): void =>
  returnStock(store, items, isKept)

/**
 * Takes all that was sold from the stock, or refuses and takes nothing. Dishes already eaten are
 * never refused, nor are the goods of a `corrected` order, which count twice until that is voided.
 */
export function takeStock(
  store: StoredStore,
  items: OrderItem[],
  { eaten, corrected }: Record<'eaten' | 'corrected', OrderItem[]>,
): void {
  const soldAgain = takenBy(store, corrected)
  const demands = takenBy(store, items)
  const [shortage] = shortages(
    demands.map((demand) => {
      const { product, variant, left } = demand
      const same = soldAgain.find((one) => one.product === product && one.variant === variant)
      // A guest keeps a room even if it was promised to a table too.
      return { ...demand, left: Math.max(0, left) + (same?.units ?? 0) }
    }),
  )
  if (shortage) return refuse(400, shortage)
  for (const demand of demands) count(demand, -demand.units)
  for (const demand of takenBy(store, eaten)) {
    const { units, left } = demand
    count(demand, -(isKept(demand) ? units : Math.min(units, Math.max(0, left))))
  }
}

export function returnStock(
  store: StoredStore,
  items: readonly Taken[],
  isTaken: (demand: Demand) => boolean = () => true,
): void {
  const soldOut = soldOutBy(store, items)
  for (const demand of takenBy(store, items).filter(isTaken)) count(demand, demand.units)
  const back = soldOut.filter(({ stock }) => toNumber(stock) > 0)
  store.products = [...store.products, ...back]
  store.archived = store.archived?.filter((product) => !back.includes(product))
}

const owedOf = (stock: unknown) => Math.max(0, -toNumber(stock))

/**
 * Sets what is left of a variant. Below zero, as with a room promised to two tables, the missing
 * ones aren't taken off the product's total: the other variants can still be sold.
 */
export function leaveOfVariant(product: Product, variant: ProductModifier, left: number): void {
  const owed = owedOf(left) - owedOf(variant.modifier_stock)
  variant.modifier_stock = left
  if (owed !== 0) product.stock = tidyQuantity(toNumber(product.stock) + owed)
}

function count({ kind, product, variant, left }: Demand, change: number): void {
  const plan = product.travel_plan_details
  if (variant) leaveOfVariant(product, variant, left + change)
  else if (plan && kind === 'seats')
    plan.booked_count = Math.max(0, toNumber(plan.booked_count) - change)
  else product.stock = tidyQuantity(left + change)
}
