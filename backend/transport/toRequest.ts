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

/** What the driver of an order has yet to collect, and whose it is. */
export function duesOn(ride: StoredRide, order: StoredOrder): string {
  const isBilled = isBilledAtTheDoor(order) && !ride.payer_id
  const cash = cashFromDriver(order)
  const dues = [
    ...duesAtTheDoor(order),
    ...(cash ? [`Entrega ${cash} a la tienda`] : []),
    ...(isBilled ? ['Cobra el delivery con «Factura QR»'] : []),
  ]
  if (dues.length > 0 || isDelivered(ride)) return dues.join('\n')
  // It corrects one that was on its way already, and its link may never be opened.
  if (sourceOf(order) === 'pos_qr' && order.payment_status === 'unpaid') {
    return 'Entrégalo cuando haya pagado a la tienda por QR: te avisamos'
  }
  // Whoever took it with a sum to collect, which its buyer has paid since, would still ask for it.
  return 'No cobres nada al entregar'
}

/** As the boxes on the counter bear it: one buyer may send five alike, and an office order for three. */
export const boxNumberOf = ({ invoice_number }: StoredOrder) => `#${invoice_number}`

/**
 * What the driver of an order collects, and, once they have taken it, whom they ask for: read anew, as
 * the order may change.
 */
function notesOn(world: World, ride: StoredRide): string | null | undefined {
  const order = orderOn(world, ride)
  if (!order) return ride.notes
  // Who carries several has to know which of them was called off.
  if (isOver(ride.status)) return `Pedido ${boxNumberOf(order)}`
  if (!ride.driver_user_id) return duesAtTheDoor(order).join('\n')
  const who = [`Pedido ${boxNumberOf(order)}`, contactOf(order)].filter(Boolean).join(' · ')
  return [who, duesOn(ride, order)].filter(Boolean).join('\n')
}

/** A ride or delivery as the wire has it. */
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
