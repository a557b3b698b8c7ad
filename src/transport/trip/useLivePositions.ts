import { useState } from 'react'
import { timeHere } from '@/core/dates/backendClock'
import { useReconnection, useSocketEvent } from '@/core/net/socket'
import { validPoint } from '../points'
import type { LatLng, TransportLocationEvent, TransportRequest } from '../records'

export interface Positions {
  driver: LatLng | null
  requester: LatLng | null
  /** When the driver's last position arrived. */
  driverSeenAt?: number
}

/** Where the two people of a request are: by the last live event, or as the request has it. */
export function useLivePositions(): (request: TransportRequest) => Positions {
  const [heard, setHeard] = useState<Partial<Record<string, Partial<Positions>>>>({})

  useSocketEvent('transport:location', (event?: TransportLocationEvent | null) => {
    const id = event?.request_id
    const [driver, requester] = [validPoint(event?.driver), validPoint(event?.requester)]
    if (!id || !(driver || requester)) return
    const news = {
      ...(driver && { driver, driverSeenAt: Date.now() }),
      ...(requester && { requester }),
    }
    setHeard((before) => ({ ...before, [id]: { ...before[id], ...news } }))
  })
  // Live positions are dropped after a lost connection: somebody who has arrived since sends no new ones.
  useReconnection(() => setHeard({}))

  return ({ id, route_snapshot, driver_seen_at }) => ({
    driver: validPoint(route_snapshot?.driver),
    driverSeenAt: timeHere(driver_seen_at) || undefined,
    requester: validPoint(route_snapshot?.requester),
    ...heard[id],
  })
}
