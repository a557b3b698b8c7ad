import { sourceOf } from '@/store/orders/paymentIn'
import { cashFromDriver } from '@/store/orders/paymentsDue'
import type { TransportRequest } from '@/transport/records'
import { isOver } from '@/transport/statuses'
import { userIn } from '../server/users.ts'
import type { World } from '../server/world.ts'
import { duesAtTheDoor, isBilledAtTheDoor } from '../store/orderPayment.ts'
import { contactOf } from '../store/sales.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import { isDelivered, orderOn, type StoredRide } from './state.ts'

/** What an order's driver still has to collect, and how much of it belongs to the store. */
export function duesOn(ride: StoredRide, order: StoredOrder): string {
  const isBilled = isBilledAtTheDoor(order) && !ride.payer_id
  const cash = cashFromDriver(order)
  const dues = [
    ...duesAtTheDoor(order),
    ...(cash ? [`Entrega ${cash} a la tienda`] : []),
    ...(isBilled ? ['Cobra el delivery con «Factura QR»'] : []),
  ]
  if (dues.length > 0 || isDelivered(ride)) return dues.join('\n')
  // The order was corrected on its way, and the rest is to be paid by QR: the buyer may never open the link.
  if (sourceOf(order) === 'pos_qr' && order.payment_status === 'unpaid') {
    return 'Entrégalo cuando haya pagado a la tienda por QR: te avisamos'
  }
  // The buyer may have paid since the driver took the order.
  return 'No cobres nada al entregar'
}

/** The number on the order's boxes: several orders may go to one buyer or one office. */
export const boxNumberOf = ({ invoice_number }: StoredOrder) => `#${invoice_number}`

/**
 * An order's notes for its driver: what to collect and, once they have taken it, whom to ask for.
 * Made anew for each answer, as the order may change.
 */
function notesOn(world: World, ride: StoredRide): string | null | undefined {
  const order = orderOn(world, ride)
  if (!order) return ride.notes
  // A driver with several orders has to see which one has ended.
  if (isOver(ride.status)) return `Pedido ${boxNumberOf(order)}`
  if (!ride.driver_user_id) return duesAtTheDoor(order).join('\n')
  const who = [`Pedido ${boxNumberOf(order)}`, contactOf(order)].filter(Boolean).join(' · ')
  return [who, duesOn(ride, order)].filter(Boolean).join('\n')
}

/** A ride or delivery as calls answer it. */
export function toRequest(world: World, ride: StoredRide): TransportRequest {
  const {
    held_fires: _held,
    payer_id: _payer,
    terms: _terms,
    driver_track,
    is_reminded: _reminded,
    ...request
  } = ride
  const driver = userIn(world, ride.driver_user_id)
  return {
    ...request,
    driver_username: driver?.username,
    driver_seen_at: driver_track && new Date(driver_track.seen_at).toISOString(),
    notes: notesOn(world, ride),
  }
}
