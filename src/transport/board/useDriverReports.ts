import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { useNow } from '@/core/dates/countdown'
import { useSocketEvent } from '@/core/net/socket'
import { validPoint } from '../points'
import { transportQueries } from '../queries'
import type { TransportLocationEvent } from '../records'
import { usePositionReports } from '../trip/usePositionReports'
import { createDriverDevice } from './driverDevice'
import { tripToReport } from './tripToReport'

/**
 * A driver's position reports. They begin by themselves with each trip, because many phones
 * reload the page after a photo. A driver who stops them isn't asked again until the next trip.
 */
export function useDriverReports(userId: string | undefined) {
  const [device, setDevice] = useState(createDriverDevice)
  const reports = usePositionReports(device.isWithDriver)
  // All requests, whatever the tab: looking at the deliveries must not end the reports of a ride.
  const { data: requests } = useQuery(transportQueries.board('ambos'))
  const [chosenId, choose] = useState<string>()
  const now = useNow(60_000)

  useSocketEvent('transport:location', (event?: TransportLocationEvent | null) => {
    const position = validPoint(event?.driver)
    const trip = requests?.find(({ id }) => id === event?.request_id)
    if (position && trip?.driver_user_id === userId) device.hear(position)
  })

  const tripId = requests && tripToReport(requests, { userId, chosenId, now })
  const follow = useEffectEvent((id: string | null) => (id ? reports.start(id) : reports.stop()))
  useEffect(() => {
    if (tripId !== undefined) follow(tripId)
  }, [tripId])

  return {
    ...reports,
    start: (id: string) => {
      choose(id)
      // This device was pressed, so the driver is here.
      setDevice(createDriverDevice())
      reports.start(id)
    },
  }
}
