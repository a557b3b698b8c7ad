/*
 * Lays out a passenger's ride: map and actions on one side, cards for places, offer, boost and
 * tracking on the other. The ends of the trip come from the ride, overlaid with the corrections in
 * `notes`, and the same pair feeds the map, the directions link and the tracking card. Changes
 * made in the cards go back through `notes.set`, while `Actions` moves the ride itself on through
 * `take`.
 */
import { Check, ExternalLink } from 'lucide-react'
import { useOnScreen } from '@/core/screens/news'
import { Button, buttonClass } from '@/ui/Button'
import { DialogColumns } from '@/ui/overlays/Dialog'
import { tripEnds } from '../locations'
import { RequestMap } from '../map/RequestMap'
import { mapDirectionsLink } from '../mapLinks'
import type { TransportRequest } from '../records'
import { Departure } from '../trip/Departure'
import { useLivePositions } from '../trip/useLivePositions'
import { useRequestSteps } from '../trip/useRequestSteps'
import { WriteButton } from '../trip/WriteButton'
import { BoostCard, OfferCard } from './offer'
import { PlacesCard } from './PlacesCard'
import { TrackingCard } from './TrackingCard'
import type { RideNotes } from './useRideNotes'

interface ActiveRideProps {
  ride: TransportRequest
  /**
   * The cards hand `set` just the field they change, so it has to keep the others.
   */
  notes: RideNotes
  /**
   * Has nothing to do with the status "open". It is passed on to the tracking card, which appears
   * only after the ride has left that status.
   */
  isOpen: boolean
}

/** The state of a passenger's ride. The map and the next step come first, because a phone shows no more. */
export function ActiveRide({ ride, notes, isOpen }: ActiveRideProps) {
  useOnScreen(ride.id)
  // The hook returns a function, which is then called with the ride. Only the first call is bound
  // by the rules of hooks.
  const positions = useLivePositions()(ride)
  const stored = tripEnds(ride)
  // Each end falls back by itself: with a corrected origin and null for the destination, the map
  // shows the new origin and the stored destination.
  const [from, to] = [notes.corrections.from ?? stored.from, notes.corrections.to ?? stored.to]
  const { driver } = positions

  // The map's view follows the driver once there is a position, else the route if at least one end
  // is known, and is otherwise left undefined.
  return (
    <DialogColumns
      aside={
        <>
          {ride.scheduled_at && <Departure of={ride} />}
          <RequestMap
            request={ride}
            className="h-60 md:h-[26rem]"
            view={driver ? 'driver' : from || to ? 'route' : undefined}
            fromCoords={from}
            toCoords={to}
            driverCoords={driver}
          />
          <Actions ride={ride} directions={mapDirectionsLink(from, to)} />
        </>
      }
    >
      <div className="grid grid-cols-1 gap-3">
        <PlacesCard ride={ride} onCorrect={(corrections) => notes.set({ corrections })} />
        <OfferCard ride={ride} />
        <BoostCard
          ride={ride}
          text={notes.boostText}
          onText={(boostText) => notes.set({ boostText })}
        />
        {ride.status !== 'open' && (
          <TrackingCard {...{ ride, positions, isOpen }} origin={from} destination={to} />
        )}
      </div>
    </DialogColumns>
  )
}

/**
 * `directions` is null when there is no route to link to, and the link is then left out.
 */
function Actions({ ride, directions }: { ride: TransportRequest; directions: string | null }) {
  const { take, isBusy } = useRequestSteps()
  // Confirming and cancelling exclude each other: at "delivered_pending" the passenger can only
  // confirm, before that only cancel. `order-last` moves "Cancelar" to the end for the eye, but in
  // the markup, and so for the Tab key, it still comes first.
  return (
    <div className="flex flex-wrap gap-2 *:grow *:px-3">
      {ride.status === 'delivered_pending' ? (
        <Button icon={<Check />} isBusy={isBusy} onClick={() => take('confirm', ride)}>
          Confirmo que llegó
        </Button>
      ) : (
        <Button
          look="plain"
          className="order-last text-soft!"
          isBusy={isBusy}
          onClick={() => take('cancel', ride)}
        >
          Cancelar
        </Button>
      )}
      <WriteButton ride={ride} />
      {directions && (
        <a
          href={directions}
          target="_blank"
          rel="noreferrer"
          className={buttonClass({ look: 'quiet' })}
        >
          <ExternalLink />
          Abrir ruta
        </a>
      )}
    </div>
  )
}
