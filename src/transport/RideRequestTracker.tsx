import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { pollEvery } from '@/core/net/polling'
import { readAgain } from '@/core/net/queryClient'
import { useSocketEvent } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { hasFailed } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { activeRideOf } from './activeRide'
import { RideCreateForm } from './form/RideCreateForm'
import { transportQueries } from './queries'
import type { TransportRequest } from './records'
import { statusTone, trackerStatusLabel } from './statuses'
import { ActiveRide } from './tracker/ActiveRide'
import { useRideNotes } from './tracker/useRideNotes'

export interface RideRequestTrackerProps {
  isOpen: boolean
  onClose: () => void
  /** Each new value but 0 makes the form locate the device at once. */
  autoLocateOnOpenToken?: number
}

/** A passenger's own ride while there is one, else the form to ask for one. */
export function RideRequestTracker({
  isOpen,
  onClose,
  autoLocateOnOpenToken,
}: RideRequestTrackerProps) {
  const { user } = useAuth()
  const [holdsQuote, setHoldsQuote] = useState(false)
  const rides = useRides(user?.id, isOpen, holdsQuote)
  const ride = activeRideOf(rides.data, user?.id)
  const notes = useRideNotes(ride?.id)

  return (
    <Dialog
      {...{ isOpen, onClose }}
      ignoresBackdrop
      width={ride ? 'columns' : 'normal'}
      title={
        <span className="flex flex-wrap items-center gap-x-3">
          Transporte{' '}
          <span aria-live="polite" className="flex tracking-normal">
            {ride && (
              <Badge tone={statusTone(ride.status)}>{trackerStatusLabel(ride.status)}</Badge>
            )}
          </span>
        </span>
      }
    >
      <div className="grid grid-cols-1 gap-4">
        {rides.isError || hasFailed(rides) ? (
          <p role="alert" className="text-bad">
            No se pudieron cargar tus solicitudes.
          </p>
        ) : (
          rides.isLoading && <p className="text-note text-soft">Cargando...</p>
        )}
        {ride ? (
          <ActiveRide key={ride.id} {...{ ride, notes, isOpen }} />
        ) : (
          <RideCreateForm
            compact
            title="Solicitar transporte"
            autoLocateOnOpenToken={autoLocateOnOpenToken}
            storeId={user?.home_store_id ?? null}
            onQuoteActiveChange={setHoldsQuote}
          />
        )}
        <Button isWide look="quiet" onClick={onClose}>
          Cerrar
        </Button>
      </div>
    </Dialog>
  )
}

function useRides(userId: string | undefined, isOpen: boolean, holdsQuote: boolean) {
  const queryClient = useQueryClient()
  const query = transportQueries.rides(userId)
  const { queryKey } = query
  // A driver's yes comes with a message, sooner than the next poll.
  useSocketEvent('notification', () => readAgain([queryKey]), [queryKey])
  return useQuery({
    ...query,
    enabled: isOpen && Boolean(userId),
    refetchInterval: !holdsQuote && pollEvery(8000),
    // The frame knows the ride already: its button must not open on the form first.
    placeholderData: () =>
      queryClient.getQueryData<TransportRequest[]>(['transport-requests-ride-layout', userId]),
  })
}
