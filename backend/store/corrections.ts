import { isCancelled } from '@/store/orders/orderStatus'
import type { BackendCore } from '../server/backend.ts'
import type { World } from '../server/world.ts'
import { noteSettled } from '../shell/inbox.ts'
import { deliveryOf, hasArrived, orderOn, type StoredRide } from '../transport/state.ts'
import { isAccepted, type StoredOrder } from './storedOrder.ts'

// The till corrects an order by a new one, and both stand until somebody voids the old one. Until then
// its driver stays with it, and nobody is called for the new one.

/** The order that this one corrects. */
export const correctedIn = (
  world: World,
  { corrects }: Pick<StoredOrder, 'corrects'>,
): StoredOrder | undefined =>
  // Most correct none, and lists ask this of thousands.
  corrects === undefined ? undefined : world.orders.find(({ id }) => id === corrects)

/** The order with which its corrections began. */
export function firstOf(world: World, order: StoredOrder): StoredOrder {
  const before = correctedIn(world, order)
  return before ? firstOf(world, before) : order
}

/** An order with all that were to replace it, and what replaced those. */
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

/** What now stands for an order, even if its correction was corrected in turn. */
export const correctionOf = (world: World, order: StoredOrder) => correctionsOf(world, order).at(-1)

/**
 * The number of the invoice that counts in an order's place. A sale by QR, which nobody may ever pay, does so
 * only once that order is cancelled.
 */
export function countedAs(world: World, order: StoredOrder): number | undefined {
  const next = correctionOf(world, order)
  const isCounted = next && (isCancelled(order.status) || isAccepted(next))
  return isCounted ? next.invoice_number : undefined
}

/** Whether what came for an order counted in one that corrects it, or what corrects that, when it ended. */
export const passesMoneyOn = (world: World, { id, undone_at }: StoredOrder): boolean =>
  world.orders.some(
    (next) =>
      next.corrects === id &&
      next.takes_over &&
      (!next.undone_at ||
        (undone_at !== undefined && undone_at < next.undone_at) ||
        passesMoneyOn(world, { ...next, undone_at })),
  )

/** What asks the staff to void an order, and outlasts all its other steps. */
export const toVoid = ({ id }: StoredOrder) => `to-void:${id}`

/** Nobody is asked to void a cancelled order any more, nor those that nothing replaces without it. */
export function noteVoided(backend: BackendCore, order: StoredOrder): void {
  noteSettled(backend, toVoid(order))
  const before = correctedIn(backend.world, order)
  if (before && !correctionOf(backend.world, before)) noteVoided(backend, before)
}

/** Whether somebody brings an order, or has brought it. */
export const isTaken = (world: World, order: StoredOrder): boolean =>
  order.type === 'delivery' &&
  (hasArrived(world, order) || Boolean(deliveryOf(world, order.id)?.driver_user_id))

function takenBefore(world: World, order: StoredOrder): StoredOrder | undefined {
  const before = correctedIn(world, order)
  return before && (isTaken(world, before) ? before : takenBefore(world, before))
}

/** The order of the same goods, an earlier or a later one, whose driver brings this too: nobody else is called. */
export const takenWith = (world: World, order: StoredOrder): StoredOrder | undefined =>
  takenBefore(world, order) ?? correctionsOf(world, order).find((next) => isTaken(world, next))

/** Whether a driver may still take a trip: somebody may have its goods, as those of another order. */
export function isFree(world: World, ride: StoredRide): boolean {
  const order = orderOn(world, ride)
  return ride.status === 'open' && !(order && takenWith(world, order))
}
