import type { StoreOrderEvent } from '@/store/orders/orderRecords'
import { isCancelled } from '@/store/orders/orderStatus'
import type { BackendCore } from '../server/backend.ts'
import { staffIn } from '../server/stores.ts'
import { noteSettled } from '../shell/inbox.ts'
import { deliveryOf, isCarried } from '../transport/state.ts'
import { noteVoided } from './corrections.ts'
import { stepsOf, type StoredOrder } from './storedOrder.ts'

/** Tells the store's order desk and kitchen of an order, and each of its staff, as the till joins no room. */
export function announce(backend: BackendCore, event: string, order: StoredOrder): void {
  const { id, store_id, status, payment_status } = order
  const staff = staffIn(backend.world, store_id)
  if (status !== 'pending') noteSettled(backend, id)
  if (isCancelled(status)) noteVoided(backend, order)
  // A store may complete an order while its driver is still at the buyer's door.
  if (status === 'completed' && !isCarried(deliveryOf(backend.world, id))) {
    noteSettled(backend, stepsOf(order))
  }
  backend.emit(
    [
      `store:${store_id}:orders`,
      `store:${store_id}:kitchen`,
      ...staff.map(({ user_id }) => `user:${user_id}`),
    ],
    event,
    { store_id, order_id: id, status, payment_status } satisfies StoreOrderEvent,
  )
}
