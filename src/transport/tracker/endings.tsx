import { useState } from 'react'
import { formatFires } from '@/core/format'
import { Notice } from '@/ui/Badge'
import { locationLabel } from '../locations'
import type { TransportRequest } from '../records'
import { isOver } from '../statuses'
import { fareOf } from './fareOf'

/** The rides that ended while they were followed here, until `forget` or until another is ordered. */
export function useEndings(rides: TransportRequest[] | undefined, ongoing: TransportRequest[]) {
  const [followed, setFollowed] = useState<string[]>([])
  const ongoingIds = ongoing.map(({ id }) => id)
  if (ongoingIds.some((id) => !followed.includes(id))) setFollowed(ongoingIds)
  return {
    ended: (rides ?? []).filter(({ id, status }) => followed.includes(id) && isOver(status)),
    forget: () => setFollowed(ongoingIds),
  }
}

/** What became of a ride, and of its Fires. */
export function RideEnd({
  ride,
  isOwnCancel,
}: {
  ride: TransportRequest
  /** The passenger has cancelled it, not the driver. */
  isOwnCancel: boolean
}) {
  const fare = fareOf(ride)
  // Another ride may be going on beside the one that ended.
  const trip = `tu viaje a ${locationLabel(ride.to_location, 'tu destino')}`
  if (ride.status === 'completed') {
    return (
      <Notice tone="good" title={`Terminó ${trip}.`}>
        {fare !== null && `Se pagaron ${formatFires(fare)}.`}
      </Notice>
    )
  }
  const title = isOwnCancel
    ? `Cancelaste ${trip}.`
    : ride.driver_user_id
      ? `El transportista canceló ${trip}.`
      : `Se canceló ${trip}.`
  return (
    <Notice tone={isOwnCancel ? 'accent' : 'warning'} title={title}>
      {fare !== null && `Te devolvimos ${formatFires(fare)}.`}
    </Notice>
  )
}
