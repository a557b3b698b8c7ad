import { isCancelled } from '@/store/orders/orderStatus'
import type { World } from '../server/world.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import { deliveryOf, isDelivered } from './state.ts'

/** Whether an order's goods are where they were to go, by a driver or by the store itself. */
export function hasArrived(world: World, order: StoredOrder): boolean {
  const ride = deliveryOf(world, order.id)
  return ride ? isDelivered(ride) : order.status === 'completed'
}

/** Whether somebody brings an order, or has brought it. */
export const isTaken = (world: World, order: StoredOrder): boolean =>
  order.type === 'delivery' &&
  (order.status === 'completed' || Boolean(deliveryOf(world, order.id)?.driver_user_id))

/** The order that a correction leaves to its driver: until it is voided, nobody comes for both. */
export function takenBefore(world: World, { corrects }: StoredOrder): StoredOrder | undefined {
  const before = world.orders.find(({ id }) => id === corrects)
  return before && (isTaken(world, before) ? before : takenBefore(world, before))
}

const correctionsOf = (world: World, { id }: StoredOrder): StoredOrder[] =>
  world.orders
    .filter(({ corrects }) => corrects === id)
    .flatMap((next) => (isCancelled(next.status) ? correctionsOf(world, next) : next))

/** What now stands for an order, even if its correction was corrected in turn. */
export const correctionOf = (world: World, order: StoredOrder) => correctionsOf(world, order).at(-1)
