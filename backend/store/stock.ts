import { positive, toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { OrderItem } from '@/store/orders/orderRecords'
import { type Demand, demandsOf, shortages } from '@/store/stock/stock'
import { amountOfProduct, tidyQuantity } from '@/store/stock/stockUnits'
import { refuse } from '../server/refusal.ts'
import type { StoredStore } from '../server/world.ts'

/** What a line's options use up of the products that they are linked to. */
export const linkedTo = (
  { products, archived = [] }: StoredStore,
  { quantity, modifiers }: Pick<OrderItem, 'quantity' | 'modifiers'>,
) =>
  (modifiers ?? []).flatMap((option) => {
    const linked = [...products, ...archived].find(({ id }) =>
      sameId(id, option?.linked_product_id),
    )
    if (!linked) return []
    const each = positive(String(option?.linked_product_qty).replace(',', '.')) ?? 1
    const used = amountOfProduct(each * quantity, option?.linked_product_unit, linked.unit)
    return { product_id: linked.id, quantity: tidyQuantity(used) }
  })

const demandsFor = (store: StoredStore, items: OrderItem[], own = items) =>
  demandsOf(store.products, [...own, ...items.flatMap((item) => linkedTo(store, item))])

/** Of a trip that has left, no seat comes back to the next departure. */
const isOfThisTrip = ({ products }: StoredStore, { product_id, travel_booking }: OrderItem) => {
  const plan = products.find(({ id }) => sameId(id, product_id))?.travel_plan_details
  return !travel_booking || travel_booking.metadata.plan_id === plan?.id
}

/** Takes all that was sold, or refuses and takes nothing. What was eaten already is never refused. */
export function takeStock(store: StoredStore, items: OrderItem[], eaten: OrderItem[]): void {
  const [shortage] = shortages(demandsFor(store, items))
  if (shortage) return refuse(400, shortage)
  for (const demand of demandsFor(store, [...items, ...eaten])) {
    count(demand, -Math.min(demand.units, Math.max(0, demand.left)))
  }
}

export function returnStock(store: StoredStore, items: OrderItem[]): void {
  const own = items.filter((item) => isOfThisTrip(store, item))
  for (const demand of demandsFor(store, items, own)) count(demand, demand.units)
}

function count({ kind, product, variant, left }: Demand, change: number): void {
  const plan = product.travel_plan_details
  if (variant) variant.modifier_stock = left + change
  else if (plan && kind === 'seats')
    plan.booked_count = Math.max(0, toNumber(plan.booked_count) - change)
  else product.stock = tidyQuantity(left + change)
}
