import { awaitsAcceptance } from '@/store/orders/orderStatus'
import { isGarageSale, isRestaurant } from '@/store/storeTraits'
import type { BackendCore } from '../server/backend.ts'
import { atTheDeskOf, storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { replacementOf } from './corrections.ts'
import type { StoredOrder } from './storedOrder.ts'
import { tellBuyer, timesOf } from './tellBuyer.ts'

const HOUR = 3_600_000
const DAY = 24 * HOUR

/**
 * Whether the buyer may wait in vain for an order that nobody has accepted: a meal, or anything for
 * a certain time. Other orders, as shoes, aren't urgent.
 */
function isDoubtful(world: World, order: StoredOrder, now: number): boolean {
  const store = storeIn(world, order.store_id)
  const [first] = timesOf(world, order)
  const isTrip = order.items.some(({ travel_booking }) => travel_booking)
  const wanted = first ? Date.parse(first) - (isTrip ? DAY : HOUR) : null
  const placed = Date.parse(order.created_at)
  return (
    !isGarageSale(store) &&
    (wanted !== null || isRestaurant(store)) &&
    now >= Math.max(wanted ?? 0, placed + HOUR / 2)
  )
}

/**
 * Tells buyers that their order isn't accepted yet: without news they take it for accepted, and
 * come for it.
 */
export function tellUnaccepted(backend: BackendCore, now = Date.now()): void {
  const { world } = backend
  for (const order of world.orders) {
    if (order.is_doubt_told || !awaitsAcceptance(order) || !isDoubtful(world, order, now)) continue
    order.is_doubt_told = true
    // A buyer who works at the store's desk can accept the order themselves.
    const isTheirs = atTheDeskOf(world, order.store_id).some((id) => id === order.customer_id)
    if (!isTheirs && !replacementOf(world, order)) tellBuyer(backend, order, 'pending')
  }
}
