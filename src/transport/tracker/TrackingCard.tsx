/*
 * Shows how far along the driver is and shares this device's position while the card stands for an
 * open, due ride. Positions come in from the caller and are only displayed here. Sharing runs the
 * other way: the ride's status drives an effect that starts or stops usePositionReports, and the
 * button at the bottom does the same by hand.
 */
import { useEffect, useEffectEvent } from 'react'
import { useNow } from '@/core/dates/countdown'
import { useSocket } from '@/core/net/socket'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { isForLater } from '../activeRide'
import { formatPoint, haversineKm } from '../points'
import type { LatLng, TransportRequest } from '../records'
import type { Positions } from '../trip/useLivePositions'
import { usePositionReports } from '../trip/usePositionReports'
import { TrackerCard } from './TrackerCard'

const NEAR_KM = 0.15
/**
 * A distance that can't be computed counts as infinite, so a missing position is never near.
 * Exactly 0.15 km still is.
 */
const isNear = (driver: LatLng | null, place: LatLng | null) =>
  (haversineKm(driver, place) ?? Infinity) <= NEAR_KM

interface TrackingCardProps {
  /** A ride that has a driver. */
  ride: TransportRequest
  positions: Positions
  origin: LatLng | null
  destination: LatLng | null
  isOpen: boolean
}

/** Where the driver is. While this is shown, the driver gets the passenger's position. */
export function TrackingCard({ ride, positions, origin, destination, isOpen }: TrackingCardProps) {
  const { connected } = useSocket()
  const { driver, requester, driverSeenAt } = positions
  const reports = usePositionReports()

  // Sharing starts again with each new status. Until then, a stop by hand or a refused position holds.
  const isDue = !isForLater(ride, useNow(60_000))
  // Null means no sharing: the card isn't open, or the ride is for later.
  const sharedStatus = isOpen && isDue ? ride.status : null
  // An effect event, because `reports` is a new object on each render: as a dependency it would
  // run the effect every time and undo a stop by hand.
  const share = useEffectEvent((isWanted: boolean) =>
    isWanted ? reports.start(ride.id) : reports.stop(),
  )
  useEffect(() => share(sharedStatus !== null), [sharedStatus])

  return (
    <TrackerCard
      title="Tracking"
      beside={
        <Badge tone={connected ? 'good' : 'bad'}>{connected ? 'Conectado' : 'Desconectado'}</Badge>
      }
    >
      <div>
        {!driver ? (
          'Sin ubicación en vivo todavía.'
        ) : driverSeenAt ? (
          <Age since={driverSeenAt} />
        ) : (
          'Ubicación disponible'
        )}
        <div role="status" className="font-semibold text-good">
          {ride.status === 'accepted' && isNear(driver, origin) && <p>Cerca del origen</p>}
          {isNear(driver, destination) && <p>Cerca del destino</p>}
        </div>
        {driver && <p className="text-note text-soft">{formatPoint(driver)}</p>}
      </div>
      {requester && (
        <p>
          Tu ubicación
          <span className="block text-note text-soft">{formatPoint(requester)}</span>
        </p>
      )}
      {reports.trackedRequestId ? (
        <Button look="quiet" onClick={reports.stop}>
          Detener tracking
        </Button>
      ) : (
        <Button look="quiet" disabled={reports.isSending} onClick={() => reports.start(ride.id)}>
          Activar mi tracking
        </Button>
      )}
    </TrackerCard>
  )
}

function Age({ since }: { since: number }) {
  // With `since` at 10,000 and the clock at 12,600, this gives 3. A position newer than the clock
  // reading would give a negative age, so it is held at 0.
  const seconds = Math.max(0, Math.round((useNow(1000) - since) / 1000))
  return `Última actualización hace ${seconds}s`
}
