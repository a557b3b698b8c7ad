import { sameId } from '@/core/wire'
import { isCancelled } from '@/store/orders/orderStatus'
import { isSameReference, tellingReferencesOf } from '@/store/orders/references'
import type { World } from '../server/world.ts'
import { firstOf } from '../transport/corrections.ts'
import type { StoredOrder } from './storedOrder.ts'

/** The numbers of the store's other orders that name the same transfer, which pays one of them. */
export function ordersWithReferenceOf(world: World, order: StoredOrder): number[] | undefined {
  const own = tellingReferencesOf(order)
  if (own.length === 0) return undefined
  const others = world.orders.filter(
    (one) =>
      one !== order &&
      sameId(one.store_id, order.store_id) &&
      !isCancelled(one.status) &&
      tellingReferencesOf(one).some((theirs) =>
        own.some((mine) => isSameReference(mine, theirs)),
      ) &&
      // Whoever corrects an order counts its transfer for the new one.
      firstOf(world, one) !== firstOf(world, order),
  )
  return others.length > 0 ? others.map(({ invoice_number }) => invoice_number) : undefined
}
