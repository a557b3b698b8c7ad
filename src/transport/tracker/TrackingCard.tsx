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

interface TrackingCardProps {
  /** One that has a driver. */
  ride: TransportRequest
  positions: Positions
  destination: LatLng | null
  isOpen: boolean
}

/** Where the driver is. While it shows, the driver is told where the passenger is. */
export function TrackingCard({ ride, positions, destination, isOpen }: TrackingCardProps) {
  const { connected } = useSocket()
  const { driver, requester, driverSeenAt } = positions
  const reports = usePositionReports()

  // Each new status starts it again; a stop by hand or a refused position holds until then.
  const isDue = !isForLater(ride, useNow(60_000))
  const sharedStatus = isOpen && isDue ? ride.status : null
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
        {(haversineKm(driver, destination) ?? Infinity) <= NEAR_KM && (
          <p className="font-semibold text-good">Cerca del destino</p>
        )}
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
  const seconds = Math.max(0, Math.round((useNow(1000) - since) / 1000))
  return `Última actualización hace ${seconds}s`
}
