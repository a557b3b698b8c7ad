import { positive } from '@/core/numbers'
import { hasEnded } from '@/store/orders/orderStatus'
import { isDriver } from '@/transport/drivers'
import type { NewTransportRequestEvent } from '@/transport/records'
import type { Backend } from '../server/backend.ts'
import type { World } from '../server/world.ts'
import { isAccepted, type StoredOrder } from '../store/storedOrder.ts'
import { deliveryOf } from './state.ts'

/** Whether drivers may take an order, be its delivery asked for already or not. */
export const awaitsDriver = (world: World, order: StoredOrder): boolean =>
  order.type === 'delivery' &&
  isAccepted(order) &&
  !hasEnded(order.status) &&
  !deliveryOf(world, order.id)?.driver_user_id

/** What the delivery of an order was priced at, in dollars, even if its buyer pays nothing for it. */
export const deliveryCostOf = ({ delivery_cost_usdt, invoice }: StoredOrder): number | undefined =>
  delivery_cost_usdt ?? positive(invoice.delivery_fee_usdt) ?? undefined

/** Tells all drivers at once that there is something new to take. */
export function callDrivers(
  backend: Pick<Backend, 'world' | 'emit'>,
  news: NewTransportRequestEvent,
): void {
  const rooms = backend.world.users.filter(isDriver).map(({ id }) => `user:${id}`)
  backend.emit(rooms, 'transport:new_request', news)
}

/** For an order that has just been accepted, or that its driver gave back. */
export function offerToDrivers(backend: Pick<Backend, 'world' | 'emit'>, order: StoredOrder): void {
  if (!awaitsDriver(backend.world, order)) return
  const { store_name } = order.invoice
  callDrivers(backend, { store_name, fare_usdt: deliveryCostOf(order) })
}
