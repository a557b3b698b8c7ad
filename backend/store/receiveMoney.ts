import type { Backend } from '../server/backend.ts'
import { markPaid } from './orderPayment.ts'
import { announce, type StoredOrder } from './orders.ts'

/** An order that waited for its money is paid. First of all its steps, as it may be refused. */
export function receiveMoney(backend: Pick<Backend, 'world' | 'emit'>, order: StoredOrder): void {
  if (order.payment_status === 'paid') return
  markPaid(backend.world, order)
  announce(backend, 'store:order-paid', order)
}
