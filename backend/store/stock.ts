import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { OrderItem } from '@/store/orders/orderRecords'
import type { Product } from '@/store/records'
import { type Demand, demandsOf, shortages, usedByOptions } from '@/store/stock/stock'
import { tidyQuantity } from '@/store/stock/stockUnits'
import { refuse } from '../server/refusal.ts'
import type { StoredStore } from '../server/world.ts'

/** What a line's options use up of other products, also of those that are deleted since. */
export const linkedTo = (
  { products, archived = [] }: StoredStore,
  line: Pick<OrderItem, 'quantity' | 'modifiers'>,
) => usedByOptions([...products, ...archived], line)

/** Of a trip that has left, no seat comes back to the next departure. */
const isOfThisTrip = ({ products }: StoredStore, { product_id, travel_booking }: OrderItem) => {
  const plan = products.find(({ id }) => sameId(id, product_id))?.travel_plan_details
  return !travel_booking || travel_booking.metadata.plan_id === plan?.id
}

/** What these items sold out before it was deleted: its owner only tidied up, and it may come back. */
const soldOutBy = ({ archived = [] }: StoredStore, items: OrderItem[]): Product[] =>
  archived.filter(
    ({ id, product_type, stock }) =>
      product_type !== 'service' &&
      toNumber(stock, 1) <= 0 &&
      items.some(({ product_id }) => sameId(product_id, id)),
  )

/** What items take from the stock. Only a correction sells what is deleted. */
const neededBy = (store: StoredStore, items: OrderItem[], own = items): Demand[] =>
  demandsOf([...store.products, ...soldOutBy(store, items)], items, own)

/** What items that were sold would give back. */
const takenBy = (store: StoredStore, items: OrderItem[]): Demand[] =>
  neededBy(
    store,
    items,
    items.filter((item) => isOfThisTrip(store, item)),
  )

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
  const demands = neededBy(store, items)
  const [shortage] = shortages(
    demands.map((demand) => {
      const { product, variant, left } = demand
      const same = soldAgain.find((one) => one.product === product && one.variant === variant)
      return { ...demand, left: left + (same?.units ?? 0) }
    }),
  )
  if (shortage) return refuse(400, shortage)
  for (const demand of demands) count(demand, -demand.units)
  for (const demand of demandsOf(store.products, eaten)) {
    count(demand, -Math.min(demand.units, Math.max(0, demand.left)))
  }
}

export function returnStock(store: StoredStore, items: OrderItem[]): void {
  const soldOut = soldOutBy(store, items)
  for (const demand of takenBy(store, items)) count(demand, demand.units)
  const back = soldOut.filter(({ stock }) => toNumber(stock) > 0)
  store.products = [...store.products, ...back]
  store.archived = store.archived?.filter((product) => !back.includes(product))
}

function count({ kind, product, variant, left }: Demand, change: number): void {
  const plan = product.travel_plan_details
  if (variant) variant.modifier_stock = left + change
  else if (plan && kind === 'seats')
    plan.booked_count = Math.max(0, toNumber(plan.booked_count) - change)
  else product.stock = tidyQuantity(left + change)
}
