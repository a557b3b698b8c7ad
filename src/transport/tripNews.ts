import { useEffect } from 'react'
import { noteHeard } from '@/core/screens/news'
import { useIsHidden } from '@/ui/overlays/closeRequests'
import { currentToasts } from '@/ui/overlays/toast'
import type { TransportRequest, TransportStatus } from './records'

/** What the other one of a trip is told on any page. */
const TOLD: TransportStatus[] = ['accepted', 'delivered_pending', 'cancelled']

/** The name of the news that a trip has come this far. */
export const tripNewsId = ({ id, status }: Pick<TransportRequest, 'id' | 'status'>) =>
  `trip:${id}:${status}`

/**
 * Says that a trip is on screen, as it stands: nobody need be told of it any more. Called inside the
 * dialog that shows it, which the chat may hide.
 */
export function useTripInSight(trip: TransportRequest, isShown = true): void {
  const isHidden = useIsHidden()
  const id = isShown && !isHidden && TOLD.includes(trip.status) ? tripNewsId(trip) : null
  useEffect(() => {
    if (id) noteHeard(id)
  }, [id])
}

/** Another trip has begun: how the ones before were called off is over, too. */
export function forgetCancelledTrips(): void {
  for (const { id } of currentToasts()) {
    if (/^trip:.*:cancelled$/.test(id)) noteHeard(id)
  }
}
