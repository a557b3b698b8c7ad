import { isCancelled } from '@/store/orders/orderStatus'
import type { BackendCore } from '../server/backend.ts'
import type { World } from '../server/world.ts'
import { noteSettled } from '../shell/inbox.ts'
import { deliveryOf, hasArrived, orderOn, type StoredRide } from '../transport/state.ts'
import { isAccepted, type StoredOrder } from './storedOrder.ts'

// The till corrects an order by making a new one. Both stand until the old one is voided: until
// then the driver stays with the old one, and none is called for the new one.

/** The order that this one corrects. */
export const correctedOrder = (
  world: World,
  { corrects }: Pick<StoredOrder, 'corrects'>,
): StoredOrder | undefined =>
  // Most orders correct none, and lists ask this for thousands of them.
  corrects === undefined ? undefined : world.orders.find(({ id }) => id === corrects)

/** The order at the start of a chain of corrections. */
export function firstOf(world: World, order: StoredOrder): StoredOrder {
  const before = correctedOrder(world, order)
  return before ? firstOf(world, before) : order
}

/** An order, all its corrections, and the corrections of those. */
export const chainOf = (world: World, order: StoredOrder): StoredOrder[] => [
  order,
  ...world.orders
    .filter(({ corrects }) => corrects === order.id)
    .flatMap((next) => chainOf(world, next)),
]

const correctionsOf = (world: World, { id }: StoredOrder): StoredOrder[] =>
  world.orders
    .filter(({ corrects }) => corrects === id)
    .flatMap((next) => (isCancelled(next.status) ? correctionsOf(world, next) : next))

/** The order that now stands for this one, even if its correction was corrected in turn. */
export const replacementOf = (world: World, order: StoredOrder) =>
  correctionsOf(world, order).at(-1)

/**
 * The number of the invoice that counts in place of this order. A sale by QR may never be paid, so
 * it counts only once this order is cancelled.
 */
export function countedAs(world: World, order: StoredOrder): number | undefined {
  const next = replacementOf(world, order)
  const isCounted = next && (isCancelled(order.status) || isAccepted(next))
  return isCounted ? next.invoice_number : undefined
}

/** Whether the money of an ended order was counted in its correction, or in a later one. */
export const passesMoneyOn = (world: World, { id, undone_at }: StoredOrder): boolean =>
  world.orders.some(
    (next) =>
      next.corrects === id &&
      next.takes_over &&
      (!next.undone_at ||
        (undone_at !== undefined && undone_at < next.undone_at) ||
        passesMoneyOn(world, { ...next, undone_at })),
  )

/**
 * The name of the message that asks the staff to void an order. It stays when the order's other
 * messages end.
 */
export const toVoid = ({ id }: StoredOrder) => `to-void:${id}`

/**
 * Ends the request to void a cancelled order, and to void the order before it if nothing replaces
 * that any more.
 */
export function noteVoided(backend: BackendCore, order: StoredOrder): void {
  noteSettled(backend, toVoid(order))
  const before = correctedOrder(backend.world, order)
  if (before && !replacementOf(backend.world, before)) noteVoided(backend, before)
}

/** Whether somebody brings an order, or has brought it. */
export const isTaken = (world: World, order: StoredOrder): boolean =>
  order.type === 'delivery' &&
  (hasArrived(world, order) || Boolean(deliveryOf(world, order.id)?.driver_user_id))

function takenBefore(world: World, order: StoredOrder): StoredOrder | undefined {
  const before = correctedOrder(world, order)
  return before && (isTaken(world, before) ? before : takenBefore(world, before))
}

/**
 * The earlier or later order of the same goods whose driver brings this one too, so that no other
 * is called.
 */
export const takenWith = (world: World, order: StoredOrder): StoredOrder | undefined =>
  takenBefore(world, order) ?? correctionsOf(world, order).find((next) => isTaken(world, next))

/** Whether a driver may still take a trip: another driver may bring its goods under another order's number. */
export function isFree(world: World, ride: StoredRide): boolean {
  const order = orderOn(world, ride)
  return ride.status === 'open' && !(order && takenWith(world, order))
}
