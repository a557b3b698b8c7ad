import { toNumber } from '@/core/numbers'
import type { OrderItem } from '@/store/orderRecords'
import { demandsOf, shortages } from '@/store/stock'
import type { StoredStore } from './catalogue.ts'
import { refuse } from './refusal.ts'

/** Takes all that was sold, or refuses and takes nothing. */
export function takeStock(store: StoredStore, items: OrderItem[]): void {
  const demands = demandsOf(store.products, items)
  const [shortage] = shortages(demands)
  if (shortage) return refuse(400, shortage)
  for (const { kind, product, variant, units, left } of demands) {
    const plan = product.travel_plan_details
    if (variant) variant.modifier_stock = left - units
    else if (plan && kind === 'seats') plan.booked_count = toNumber(plan.booked_count) + units
    else product.stock = left - units
  }
}
