import type { TransportRequest } from '@/transport/records'
import { isOver } from '@/transport/statuses'
import type { World } from '../server/world.ts'
import { duesAtTheDoor, isBilledAtTheDoor } from '../store/orderPayment.ts'
import type { StoredRide } from './state.ts'

/** Whom the driver of an order asks for, and what to collect: read anew, as the order may change. */
function notesOn({ orders }: World, ride: StoredRide): string | null | undefined {
  const order = orders.find(({ id }) => id === ride.order_id)
  if (!order || !ride.driver_user_id || isOver(ride.status)) return ride.notes
  const { name, phone } = order.invoice.customer ?? {}
  const due = duesAtTheDoor(order)
  if (isBilledAtTheDoor(order) && !ride.is_paid) due.push('Cobra el delivery con «Factura QR»')
  return [[name, phone].filter(Boolean).join(' · '), ...due].filter(Boolean).join('\n')
}

/** A ride or delivery as the wire has it. */
export function toRequest(world: World, ride: StoredRide): TransportRequest {
  const { held_fires: _, is_paid: __, terms: ___, ...request } = ride
  return { ...request, notes: notesOn(world, ride) }
}
