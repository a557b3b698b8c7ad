import { awaitsAcceptance } from '@/store/orders/orderStatus'
import { isGarageSale, isRestaurant } from '@/store/storeTraits'
import type { BackendCore } from '../server/backend.ts'
import { atTheDeskOf, storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { correctionOf } from './corrections.ts'
import type { StoredOrder } from './storedOrder.ts'
import { tellBuyer, timesOf } from './tellBuyer.ts'

const HOUR = 3_600_000
const DAY = 24 * HOUR

/**
 * From when on its buyer may count on it in vain: hungry, on the way to the counter, or packing. Who orders
 * shoes at night doesn't wait for them.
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

/** Whoever hears nothing takes an order for accepted, and comes for a cake that nobody has baked. */
export function tellUnaccepted(backend: BackendCore, now = Date.now()): void {
  const { world } = backend
  for (const order of world.orders) {
    if (order.is_doubt_told || !awaitsAcceptance(order) || !isDoubtful(world, order, now)) continue
    order.is_doubt_told = true
    // Who works at its desk would read to ask themselves.
    const isTheirs = atTheDeskOf(world, order.store_id).some((id) => id === order.customer_id)
    if (!isTheirs && !correctionOf(world, order)) tellBuyer(backend, order, 'pending')
  }
}
