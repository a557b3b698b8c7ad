import { isCancelled } from '@/store/orders/orderStatus'
import { releaseCvs } from '../documents/cvs.ts'
import { oweAgain } from '../pos/tables.ts'
import type { Backend } from '../server/backend.ts'
import { move } from '../server/money.ts'
import { storeIn } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser } from '../server/world.ts'
import { hoursOf } from '../storefront/bookings.ts'
import { tellAttendants } from '../storefront/tellAttendants.ts'
import { repayFare } from '../transport/fares.ts'
import { hasArrived } from '../transport/state.ts'
import { endDelivery, offerCorrected } from '../transport/trips.ts'
import { passOn } from './passOn.ts'
import { returnStock } from './stock.ts'
import type { StoredOrder } from './storedOrder.ts'
import { refundSale, takeBackCommissions } from './storeMoney.ts'
import { tellJointOwners } from './tellJointOwners.ts'

/**
 * Undoes an order that is about to be cancelled or voided: gives back its Fires and its stock, and
 * frees its CVs. A second call does nothing. Other money is given back over the counter.
 */
export function undoSale(backend: Backend, order: StoredOrder, by: StoredUser): void {
  const { world } = backend
  if (isCancelled(order.status)) return
  repayFare(world, order)
  const store = storeIn(world, order.store_id)
  const { user_id, amount = 0 } = order.fires_paid ?? {}
  const payer = userIn(world, user_id)
  if (payer && amount > 0) {
    refundSale(world, order, amount)
    move(world, payer, 'fires', amount, 'store_refund', `Reembolso de ${store.name}`)
  }
  returnStock(store, order.items)
  oweAgain(world, order)
  order.had_arrived = hasArrived(world, order)
  if (!passOn(backend, order, by)) {
    endDelivery(backend, order, by)
    offerCorrected(backend, order)
  }
  // After the correction has charged its own commissions, so that staff already paid for this order
  // aren't paid twice.
  if (order.payment_status === 'paid') takeBackCommissions(world, order)
  releaseCvs(world, order)
  tellJointOwners(backend, order, 'undone')
  tellAttendants(backend, order, hoursOf(world, order), 'cancelled', by)
  order.undone_at = new Date().toISOString()
}
