import { sameId } from '@/core/wire'
import type { Order } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import { isSameReference, tellingReferencesOf } from '@/store/orders/references'
import { ownersOf, storeIn } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { firstOf } from './corrections.ts'
import type { StoredOrder } from './storedOrder.ts'

/**
 * The numbers of other orders that name the same transfer: it can pay only one of them. Other
 * stores of the same owners are searched too, as they may share a bank account.
 */
export function ordersWithReferenceOf(
  world: World,
  order: StoredOrder,
): Order['same_reference'] | undefined {
  const own = tellingReferencesOf(order)
  if (own.length === 0) return undefined
  const owners = ownersOf(world, order.store_id)
  const isHere = ({ store_id }: StoredOrder) => sameId(store_id, order.store_id)
  const others = world.orders.filter(
    (one) =>
      one !== order &&
      !isCancelled(one.status) &&
      tellingReferencesOf(one).some((theirs) =>
        own.some((mine) => isSameReference(mine, theirs)),
      ) &&
      // An order and its corrections may share one transfer.
      firstOf(world, one) !== firstOf(world, order) &&
      (isHere(one) || ownersOf(world, one.store_id).some((id) => owners.includes(id))),
  )
  const numberOf = (one: StoredOrder) =>
    isHere(one)
      ? one.invoice_number
      : `${one.invoice_number} de ${storeIn(world, one.store_id).name}`
  return others.length > 0 ? others.map(numberOf) : undefined
}
