import { useEffect } from 'react'
import { appQueryClient } from '@/core/net/queryClient'
import { noteHeard } from '@/core/screens/news'
import { useIsHidden } from '@/ui/overlays/closeRequests'
import { currentToasts } from '@/ui/overlays/toast'
import { isForLater } from './activeRide'
import { requestQuery } from './readRequests'
import type { TransportRequest, TransportStatus } from './records'

/** What the other one of a trip is told on any page, or by the bell. */
const TOLD: TransportStatus[] = ['accepted', 'delivered_pending', 'cancelled', 'completed']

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

/**
 * Another trip has begun: how the ride before was called off is over, too. Who carries several orders, or
 * gets up at four for another ride, still has to read which of them it was.
 */
export function forgetCancelledTrips(): void {
  for (const { id } of currentToasts()) {
    const [, tripId] = /^trip:(.*):cancelled$/.exec(id) ?? []
    const trip = tripId && appQueryClient.getQueryData(requestQuery(tripId).queryKey)
    if (trip && trip.kind === 'ride' && !isForLater(trip)) noteHeard(id)
  }
}
