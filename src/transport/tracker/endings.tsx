import { useState } from 'react'
import { formatFires } from '@/core/format'
import { useOnScreen } from '@/core/screens/news'
import { Notice } from '@/ui/Badge'
import type { TransportRequest } from '../records'
import { isOver } from '../statuses'
import { LeftInVehicle } from '../trip/LeftInVehicle'
import { fareOf } from './fareOf'
import { howItEnded } from './howItEnded'

/** The rides that ended while they were shown here, until `forget` or the next order. */
export function useEndings(rides: TransportRequest[] | undefined, ongoing: TransportRequest[]) {
  const [followed, setFollowed] = useState<string[]>([])
  const ongoingIds = ongoing.map(({ id }) => id)
  if (ongoingIds.some((id) => !followed.includes(id))) setFollowed(ongoingIds)
  return {
    ended: (rides ?? []).filter(({ id, status }) => followed.includes(id) && isOver(status)),
    forget: () => setFollowed(ongoingIds),
  }
}

/** How a ride ended, and what became of its Fires. */
export function RideEnd({ ride }: { ride: TransportRequest }) {
  useOnScreen(ride.id)
  const fare = fareOf(ride)
  const isCompleted = ride.status === 'completed'
  return (
    <Notice tone={isCompleted ? 'good' : 'warning'} title={howItEnded(ride)}>
      {/* Doesn't say who gets them back: a friend may have paid. */}
      {fare !== null &&
        `${isCompleted ? 'Se pagaron' : 'Se devolvieron'} ${formatFires(fare)}.`}{' '}
      {isCompleted && <LeftInVehicle />}
    </Notice>
  )
}
