import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent } from 'react'
import { useNow } from '@/core/dates/countdown'
import { isForLater } from '../activeRide'
import { transportQueries } from '../queries'
import type { TransportStatus } from '../records'
import { isOver } from '../statuses'
import { usePositionReports } from '../trip/usePositionReports'

/** Many phones reload a page that took a photo, so the later steps start the watch too. */
const ON_THE_ROAD: TransportStatus[] = ['accepted', 'arrived_at_store', 'picked_up']

/** A driver's position reports: they begin once for each trip under way, and end on arrival. */
export function useDriverReports(userId: string | undefined) {
  const reports = usePositionReports()
  // The whole list, whatever the tab: looking at the deliveries must not end a ride's watch.
  const { data: requests } = useQuery(transportQueries.board('ambos'))

  // Whoever has arrived goes home from there, and a passenger may never confirm.
  const endIfOver = useEffectEvent((listed: NonNullable<typeof requests>) => {
    const tracked = listed.find(({ id }) => id === reports.trackedRequestId)
    const hasArrived = tracked?.status === 'delivered_pending'
    if (!tracked || hasArrived || isOver(tracked.status)) reports.stop()
  })
  useEffect(() => requests && endIfOver(requests), [requests])

  const now = useNow(60_000)
  const trips = (requests ?? []).filter(
    (request) =>
      request.driver_user_id === userId &&
      ON_THE_ROAD.includes(request.status) &&
      !isForLater(request, now),
  )
  const firstTripId = trips[0]?.id
  const start = useEffectEvent((id: string) => reports.start(id))
  useEffect(() => {
    if (firstTripId) start(firstTripId)
  }, [firstTripId])

  // When the watched one of several trips has arrived, somebody else still waits for the driver.
  const passOn = useEffectEvent(() => {
    const isOnTheRoad = trips.some(({ id }) => id === reports.trackedRequestId)
    if (firstTripId && !isOnTheRoad) reports.start(firstTripId)
  })
  useEffect(() => passOn(), [trips.length])

  return reports
}
