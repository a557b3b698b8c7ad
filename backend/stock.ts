/*
 * Moves stock down for a sale and up for its return. Both ways turn the items into demands with
 * `demandsOf` and write each through `count`, straight into the store's products.
 */
import { toNumber } from '@/core/numbers'
import type { OrderItem } from '@/store/orderRecords'
import { type Demand, demandsOf, shortages } from '@/store/stock'
import type { StoredStore } from './catalogue.ts'
import { refuse } from './refusal.ts'

/** Takes all that was sold, or refuses and takes nothing. */
export function takeStock(store: StoredStore, items: OrderItem[]): void {
  const demands = demandsOf(store.products, items)
  // All demands are checked before the first is written, so a shortage leaves no half-taken order.
  const [shortage] = shortages(demands)
  if (shortage) return refuse(400, shortage)
  for (const demand of demands) count(demand, -demand.units)
}

export function returnStock(store: StoredStore, items: OrderItem[]): void {
  for (const demand of demandsOf(store.products, items)) count(demand, demand.units)
}

/**
 * A sale passes a negative change. Goods and variants add it to `left`, but booked seats run the
 * other way: with 11 booked, selling 2 gives 11 - (-2) = 13. Returned seats never bring the count
 * below 0.
 */
function count({ kind, product, variant, left }: Demand, change: number): void {
  const plan = product.travel_plan_details
  if (variant) variant.modifier_stock = left + change
  else if (plan && kind === 'seats')
    plan.booked_count = Math.max(0, toNumber(plan.booked_count) - change)
  else product.stock = left + change
}
