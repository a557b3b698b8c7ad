import { useState } from 'react'
import { formatFires } from '@/core/format'
import { Notice } from '@/ui/Badge'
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
  if (ride.status === 'completed') {
    return (
      <Notice tone="good" title="Tu viaje terminó.">
        {fare !== null && `Se pagaron ${formatFires(fare)}.`}
      </Notice>
    )
  }
  const title = isOwnCancel
    ? 'Cancelaste el viaje.'
    : ride.driver_user_id
      ? 'El transportista canceló el viaje.'
      : 'El viaje fue cancelado.'
  return (
    <Notice tone={isOwnCancel ? 'accent' : 'warning'} title={title}>
      {fare !== null && `Te devolvimos ${formatFires(fare)}.`}
    </Notice>
  )
}
