import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { OrderItem } from '@/store/orders/orderRecords'
import type { Product, ProductModifier } from '@/store/records'
import { type Demand, demandsOf, shortages, usedByOptions } from '@/store/stock/stock'
import { tidyQuantity } from '@/store/stock/stockUnits'
import { refuse } from '../server/refusal.ts'
import type { StoredStore } from '../server/world.ts'

/** What a line's options use up of other products, also of those that are deleted since. */
export const linkedTo = (
  { products, archived = [] }: StoredStore,
  line: Pick<OrderItem, 'quantity' | 'modifiers'>,
) => usedByOptions([...products, ...archived], line)

/** What the stock needs to know of a line. */
export type Taken = Pick<OrderItem, 'product_id' | 'quantity' | 'modifiers' | 'travel_booking'>

/** A seat on a trip that has left is none on the next departure, and none comes back to it. */
const isOfThisTrip = ({ products }: StoredStore, { product_id, travel_booking }: Taken) => {
  const plan = products.find(({ id }) => sameId(id, product_id))?.travel_plan_details
  return !travel_booking || travel_booking.metadata.plan_id === plan?.id
}

/** What was sold out before it was deleted: its owner only tidied up, and it may come back. */
export const tidiedAway = ({ archived = [] }: Pick<StoredStore, 'archived'>): Product[] =>
  archived.filter(
    ({ product_type, stock }) => product_type !== 'service' && toNumber(stock, 1) <= 0,
  )

/** Those of them that these items sold, by themselves or as part of an option. */
function soldOutBy(store: StoredStore, items: readonly Taken[]): Product[] {
  const sold = [...items, ...items.flatMap((item) => linkedTo(store, item))]
  return tidiedAway(store).filter(({ id }) => sold.some((one) => sameId(one.product_id, id)))
}

/** What items take from the stock, or would give back: a correction or a table sells also what is deleted. */
const takenBy = (store: StoredStore, items: readonly Taken[]): Demand[] =>
  demandsOf(
    [...store.products, ...soldOutBy(store, items)],
    items,
    items.filter((item) => isOfThisTrip(store, item)),
  )

/** Seats and counted options are kept for a table from its first save on: a bed isn't eaten. */
const isKept = ({ kind, product }: Demand) =>
  kind !== 'product' || Boolean(product.modifiers?.some(({ tracks_stock }) => tracks_stock))

/** Takes them also where there is none left: the store has promised them, and sells no more. */
export function keepStock(store: StoredStore, items: readonly Taken[]): void {
  for (const demand of takenBy(store, items).filter(isKept)) count(demand, -demand.units)
}

export const letGoOfStock = (store: StoredStore, items: readonly Taken[]): void =>
  returnStock(store, items, isKept)

/**
 * Takes all that was sold, or refuses and takes nothing. What was eaten already is never refused.
 * The goods of a `corrected` order are sold again: until it is voided, less than nothing may be left.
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
      // Who sleeps in a room that a table was promised too still has it.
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

/** A room that two tables were promised is missing among itself alone: the others can still be sold. */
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
