import { formatDateTime } from '@/core/format'
import { sameId } from '@/core/wire'
import { locationLabel } from '../locations'
import type { TransportRequest } from '../records'

/** How a ride ended, in words for its passenger. Nobody is named without certainty. */
export function howItEnded(ride: TransportRequest): string {
  const { status, cancelled_by_user_id: canceller, requester_user_id, driver_user_id } = ride
  // The time tells this ride from others, which may still go on or be for later.
  const when = ride.scheduled_at ? ` (${formatDateTime(ride.scheduled_at)})` : ''
  const trip = `tu viaje a ${locationLabel(ride.to_location, 'tu destino')}${when}`
  if (status === 'completed') return `Terminó ${trip}.`
  if (sameId(canceller, requester_user_id)) return `Cancelaste ${trip}.`
  return sameId(canceller, driver_user_id)
    ? `El transportista canceló ${trip}.`
    : `Se canceló ${trip}.`
}
