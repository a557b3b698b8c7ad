import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useNow } from '@/core/dates/countdown'
import { pollEvery } from '@/core/net/polling'
import { readAgain } from '@/core/net/queryClient'
import { useSocketEvent } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { hasFailed } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import { isForLater, ongoingRidesOf } from './activeRide'
import { RideCreateForm } from './form/RideCreateForm'
import { useRideCreation } from './form/useRideCreation'
import { transportQueries } from './queries'
import { boardStatusLabel, statusTone, trackerStatusLabel } from './statuses'
import { ActiveRide } from './tracker/ActiveRide'
import { RideEnd, useEndings } from './tracker/endings'
import { OtherRides } from './tracker/OtherRides'
import { ScrolledTo } from './tracker/ScrolledTo'
import { useRideNotes } from './tracker/useRideNotes'

export interface RideRequestTrackerProps {
  isOpen: boolean
  onClose: () => void
  /** Each new value except 0 makes the form locate the device at once. */
  autoLocateOnOpenToken?: number
}

/** A passenger's ride for now, or the form to ask for one if there is none. */
export function RideRequestTracker({
  isOpen,
  onClose,
  autoLocateOnOpenToken,
}: RideRequestTrackerProps) {
  const { user } = useAuth()
  const [holdsQuote, setHoldsQuote] = useState(false)
  /** The id of another ride that is being looked at. */
  const [openedId, setOpenedId] = useState<string | null>(null)
  const [orderedId, setOrderedId] = useState<string>()
  const rides = useRides(user?.id, isOpen, holdsQuote && openedId === null)
  const now = useNow(60_000)
  const ongoing = ongoingRidesOf(rides.data, user?.id)
  const current = ongoing.find((one) => !isForLater(one, now))
  // A ride for later can become due while the current one goes on.
  const others = ongoing.filter((one) => one !== current)
  const opened = others.find(({ id }) => id === openedId)
  if (openedId !== null && !opened) setOpenedId(null)
  const ride = opened ?? current
  const notes = useRideNotes(ride?.id)
  const { ended, forget } = useEndings(rides.data, ongoing)

  return (
    <Dialog
      {...{ isOpen, onClose }}
      onClosed={() => {
        setOpenedId(null)
        setOrderedId(undefined)
        forget()
      }}
      ignoresBackdrop
      onBack={opened && (() => setOpenedId(null))}
      width={ride ? 'columns' : 'normal'}
      title={
        <span className="flex flex-wrap items-center gap-x-3">
          Transporte{' '}
          <span aria-live="polite" className="flex tracking-normal">
            {ride && (
              <Badge tone={statusTone(ride.status)}>
                {/* A ride for later has no driver on the way yet, so it shows another status. */}
                {isForLater(ride, now)
                  ? boardStatusLabel(ride.status, ride.kind)
                  : trackerStatusLabel(ride.status)}
              </Badge>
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
        <div role="status" className="grid gap-2 empty:contents">
          {ended.map((one) => (
            <RideEnd key={one.id} ride={one} />
          ))}
        </div>
        {ride && ride.id === orderedId && <ScrolledTo />}
        {ride && <ActiveRide key={ride.id} {...{ ride, notes, isOpen }} />}
        {!opened && (
          <OtherRides rides={others} {...{ orderedId }} onOpen={({ id }) => setOpenedId(id)} />
        )}
        {current && <LateAnswer />}
        {!current && (
          // The form stays mounted, so that its entries outlast a look at a ride for later.
          <div hidden={opened !== undefined}>
            <RideCreateForm
              compact
              title="Solicitar transporte"
              autoLocateOnOpenToken={autoLocateOnOpenToken}
              storeId={user?.home_store_id ?? null}
              onQuoteActiveChange={setHoldsQuote}
              onCreated={setOrderedId}
            />
          </div>
        )}
        <Button isWide look="quiet" onClick={onClose}>
          Cerrar
        </Button>
      </div>
    </Dialog>
  )
}

/**
 * Receives the answer to a ride that was ordered before a reload: the next ride's form would take
 * it for its own.
 */
function LateAnswer() {
  useRideCreation({ onSuccess: () => undefined, onFailure: () => undefined })
  return null
}

function useRides(userId: string | undefined, isOpen: boolean, holdsQuote: boolean) {
  const query = transportQueries.rides(userId)
  const { queryKey } = query
  // A driver's acceptance comes with a message, which is sooner than the next poll.
  useSocketEvent('notification', () => readAgain([queryKey]), [queryKey])
  return useQuery({
    ...query,
    enabled: isOpen && Boolean(userId),
    refetchInterval: !holdsQuote && pollEvery(8000),
    refetchOnReconnect: false,
  })
}
