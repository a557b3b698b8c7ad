import { sameId } from '@/core/wire'
import { locationLabel } from '../locations'
import type { TransportRequest } from '../records'

/** What became of a passenger's ride, in words for the passenger. Nobody is blamed on a guess. */
export function howItEnded(ride: TransportRequest): string {
  const { status, cancelled_by_user_id: canceller, requester_user_id, driver_user_id } = ride
  // Another ride may be going on beside the one that ended.
  const trip = `tu viaje a ${locationLabel(ride.to_location, 'tu destino')}`
  if (status === 'completed') return `Terminó ${trip}.`
  if (sameId(canceller, requester_user_id)) return `Cancelaste ${trip}.`
  return sameId(canceller, driver_user_id)
    ? `El transportista canceló ${trip}.`
    : `Se canceló ${trip}.`
}
