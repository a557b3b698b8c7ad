/*
 * Shows one transport request in a dialog: its map, notices on its state, both ends of the trip,
 * its notes and cargo, and the buttons for what the viewer can do next. The request and the viewer
 * come in as props, and nearly everything is derived from them on each render. The dialog reads
 * just two things itself: whether an open request that left the board is gone, and how far the
 * device is from the pickup. Steps and position reports run through the `steps` and `reports`
 * objects of the caller, so the dialog keeps no progress of its own.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatFires } from '@/core/format'
import { ContactText } from '@/core/links/ContactText'
import { SupportLink } from '@/core/links/SupportLink'
import { readPosition } from '@/core/places/devicePosition'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'
import { endLabel, locationLink, tripEnds } from '../locations'
import { OutwardLink } from '../map/OutwardLink'
import { RequestMap } from '../map/RequestMap'
import { mapDirectionsLink } from '../mapLinks'
import type { MapCameraView } from '../MapView'
import { formatKm, haversineKm } from '../points'
import { transportQueries } from '../queries'
import type { LatLng, TransportRequest } from '../records'
import { isOwnRide } from '../riders'
import { Departure } from '../trip/Departure'
import { LeftInVehicle } from '../trip/LeftInVehicle'
import { LocationText } from '../trip/LocationText'
import { TripStop } from '../trip/TripStop'
import type { usePositionReports } from '../trip/usePositionReports'
import type { RequestSteps } from '../trip/useRequestSteps'
import { WriteButton } from '../trip/WriteButton'
import { ActionButton } from './ActionButton'
import { cardActions, nextStepOf, notesFor, type Viewer } from './cardActions'
import { cardFares } from './cardFares'
import { OrderLines, TripPhotos } from './cargo'
import { GONE, tellsGone } from './gone'

/**
 * `isOpen` and `onClose` come from `DialogControl`.
 */
interface RequestTrackingModalProps extends DialogControl {
  request: TransportRequest
  viewer: Viewer
  /** Whether the board still lists the request. */
  isListed: boolean
  /**
   * Null while no position is known; the map then offers no view of the driver.
   */
  driver: LatLng | null
  /**
   * Shared with whoever else holds it: `isBusy` locks the buttons here, and `running` names the
   * step being sent.
   */
  steps: RequestSteps
  /**
   * Typed by the hook's own result, so a change there shows up here at compile time.
   */
  reports: ReturnType<typeof usePositionReports>
}

/**
 * The order matters beyond the buttons: the first view whose points are known is the one shown
 * until the user chooses.
 */
const VIEWS = [
  { value: 'driver', label: 'Transportista' },
  { value: 'route', label: 'Ruta' },
  { value: 'destination', label: 'Destino' },
] as const

const HEADING = 'mb-1 text-note font-medium text-faint'

/** Whether an open request has been taken by another driver, or cancelled by its passenger. */
function useIsGone({ id, status }: TransportRequest, isInDoubt: boolean): boolean {
  // The first failure is enough: the retries after it take seconds.
  const { failureReason } = useQuery({
    ...transportQueries.request(id),
    enabled: isInDoubt && status === 'open',
  })
  // A query that is switched off still hands out its cached state, an old failure included.
  // Testing the doubt again keeps that from marking a request that is back on the board as gone.
  return isInDoubt && tellsGone(failureReason)
}

/** One request on the map, with the button for its next step always in sight. */
export function RequestTrackingModal({
  isOpen,
  isListed,
  driver,
  ...props
}: RequestTrackingModalProps) {
  // `props` no longer holds `isOpen`, `isListed` and `driver`. It is spread whole into `Actions`,
  // whose type omits the same three, so a prop taken out above has to be left out there too.
  const { request, viewer, steps, onClose } = props
  const { from_location, to_location, order_items } = request
  // Either end can be null when its coordinates aren't known; the links, the distance and the map
  // views all work from these two.
  const { from, to } = tripEnds(request)
  const notes = notesFor(request, viewer)
  // A listed request raises no doubt, and a closed dialog asks nothing. Only an open request that
  // is missing from the board while it's being looked at is read by itself.
  const isGone = useIsGone(request, isOpen && !isListed)
  // A store's couriers see each other's trips. Without this check, a courier who wants to
  // accept one takes a step of a colleague's trip.
  const isOthers =
    nextStepOf(request, '') !== null &&
    request.driver_user_id !== viewer.id &&
    request.requester_user_id !== viewer.id
  // Built once and shown twice, in the dialog's note and in the list of stops. The viewer's id is
  // passed because the label can depend on who is looking.
  const origin = <LocationText text={endLabel(request, 'from', viewer.id)} />
  const destination = <LocationText text={endLabel(request, 'to', viewer.id)} />

  // The notices for 'delivered_pending', 'cancelled' and 'completed' exclude one another by
  // status. The one for a request that is gone replaces the distance to the pickup, which is of no
  // use once the ride can't be accepted.
  return (
    <Dialog
      {...{ isOpen, onClose }}
      width="full"
      isBusy={steps.isBusy}
      title={`Seguimiento del ${request.kind === 'ride' ? 'viaje' : 'pedido'}`}
      note={
        <span className="line-clamp-2">
          Origen: {origin} · Destino: {destination}
        </span>
      }
    >
      <div className="grid grid-cols-1 items-start gap-4 md:grid-cols-[minmax(0,1fr)_20rem] md:gap-6">
        <MapPanel {...{ request, driver }} />
        <div className="grid grid-cols-1 gap-4">
          {request.status === 'delivered_pending' && (
            <Notice tone="warning" title="ENTREGA PENDIENTE">
              Esperando que el cliente o la tienda confirmen la recepción del pedido para liquidar
              el pago. ¿No responden? <SupportLink />
            </Notice>
          )}
          {request.status === 'open' && isOpen && !isGone && viewer.isDriver && (
            <PickupDistance from={from} />
          )}
          {isGone && <Notice tone="warning">{GONE}</Notice>}
          {isOthers && (
            <Notice tone="warning">
              Ya lo lleva {request.driver_username || 'otro transportista'}.
            </Notice>
          )}
          {request.status === 'cancelled' && (
            <Notice tone="bad">
              Esta solicitud fue cancelada.
              {viewer.id === request.driver_user_id &&
                request.pickup_photo_url &&
                ' Pregunta en la tienda si entregas el pedido o lo devuelves.'}
            </Notice>
          )}
          {request.status === 'completed' && (
            <Notice
              tone="good"
              title={`${request.kind === 'ride' ? 'Llegada' : 'Entrega'} confirmada`}
            >
              {viewer.id === request.driver_user_id &&
                `Recibiste ${formatFires(cardFares(request, true).earning)}.`}{' '}
              {request.kind === 'ride' && <LeftInVehicle />}
            </Notice>
          )}
          {request.scheduled_at && <Departure of={request} />}
          <TripStop end="from">{origin}</TripStop>
          <TripStop end="to">{destination}</TripStop>
          {notes && (
            <section>
              <h3 className={HEADING}>Notas</h3>
              <p className="wrap-anywhere whitespace-pre-line">
                <ContactText text={notes} />
              </p>
            </section>
          )}
          <div className="-my-2 flex flex-wrap gap-x-4 empty:hidden">
            <OutwardLink href={locationLink(from_location, from)}>Abrir origen</OutwardLink>
            <OutwardLink href={mapDirectionsLink(from, to)}>Abrir ruta</OutwardLink>
            <OutwardLink href={locationLink(to_location, to)}>Abrir destino</OutwardLink>
          </div>
          {order_items && order_items.length > 0 && (
            <section>
              <h3 className={HEADING}>PRODUCTOS A ENTREGAR</h3>
              <OrderLines
                lines={order_items.map(({ product_name, quantity }) => ({
                  name: product_name,
                  quantity,
                }))}
              />
            </section>
          )}
          {(request.pickup_photo_url || request.delivery_photo_url) && (
            <section>
              <h3 className={HEADING}>EVIDENCIAS</h3>
              <TripPhotos request={request} />
            </section>
          )}
        </div>
      </div>
      <DialogFooter>
        <div
          role="group"
          aria-label="Acciones"
          className="flex flex-wrap justify-end gap-2 *:grow md:*:min-w-44 md:*:grow-0"
        >
          <Actions {...props} isGone={isGone} />
        </div>
      </DialogFooter>
    </Dialog>
  )
}

/** Shows how far the pickup is: a driver who accepts from far away lets somebody wait for nothing. */
function PickupDistance({ from }: { from: LatLng | null }) {
  // No position is asked for when the pickup has no coordinates to compare it with. `gcTime: 0`
  // drops the reading as soon as this line leaves the screen, so a later opening measures again.
  // Locating the device isn't a request to the server, so `networkMode: 'always'` lets it run even
  // when the browser reports being offline.
  const { data: own } = useQuery({
    queryKey: ['device-position'],
    // Accepts a position up to a minute old and waits at most 15 seconds for a new one.
    queryFn: () =>
      readPosition({ maximumAge: 60_000, timeout: 15_000, mayBeRough: true }, { otherwise: '' }),
    enabled: from !== null,
    gcTime: 0,
    networkMode: 'always',
  })
  const km = haversineKm(own?.point, from)
  // Compared with null and not tested for truth, so that a distance of 0 still shows. Until both
  // points are known nothing is rendered, and a failed reading leaves no message.
  return (
    km !== null && (
      <p role="status" className="font-semibold">
        El punto de partida está a {formatKm(km)} de ti
      </p>
    )
  )
}

function MapPanel({ request, driver }: Pick<RequestTrackingModalProps, 'request' | 'driver'>) {
  // Holds the user's wish and not the view in use; null until a button is pressed.
  const [chosen, setChosen] = useState<MapCameraView | null>(null)
  const { from, to } = tripEnds(request)
  // The route needs both ends, while the other two views need a single point each.
  const isKnown = { driver, route: from && to, destination: to }
  const views = VIEWS.filter(({ value }) => isKnown[value])
  // With both ends known and no driver, the views are 'route' and 'destination', and 'route'
  // shows. If a chosen 'driver' view loses its position, the first remaining view steps in, and
  // the choice returns with the position, since `chosen` isn't cleared. With no point known `view`
  // is undefined: the buttons vanish but the map stays.
  const view = (views.find(({ value }) => value === chosen) ?? views[0])?.value

  return (
    <div className="grid grid-cols-1 gap-3">
      {view && (
        <SegmentedChoice
          isLabelHidden
          label="Vista del mapa"
          options={views}
          value={view}
          onChange={setChosen}
        />
      )}
      <RequestMap {...{ request, view }} driverCoords={driver} className="h-[32dvh] md:h-[52dvh]" />
    </div>
  )
}

/**
 * Picks one of two sets of buttons. An open request that the viewer can still accept gets accept
 * and cancel; every other case gets the next step, if there is one, a way to write, the tracking
 * switch and a close button.
 */
function Actions({
  request,
  viewer,
  steps,
  reports,
  onClose,
  isGone,
}: Omit<RequestTrackingModalProps, 'isOpen' | 'isListed' | 'driver'> & { isGone: boolean }) {
  const { id, status, driver_user_id, requester_user_id } = request
  // Judged by the request alone, without the viewer, so each use of it below adds its own check of
  // who is looking.
  const ofDriver = nextStepOf(request, 'Confirmar Llegada')
  // Messages to a passenger lead here, too. For their own ride they get no driver's step.
  const next = isOwnRide(request, viewer.id) ? null : ofDriver
  const offered = cardActions(request, viewer)
  // The driver's next step goes first. Without one, the only action taken over from the card is
  // 'confirm'; the others that `cardActions` may offer are left out here.
  const step = next ?? offered.find(({ does }) => does === 'confirm')
  // Holds for the driver and for whoever made the request. It keeps the tracking button from a
  // viewer who is neither, even if the trip has a next step.
  const isOwnTrip = [driver_user_id, requester_user_id].includes(viewer.id)
  // `reports` names a single tracked request. While another trip is being tracked, this one still
  // offers to start.
  const isTracking = reports.trackedRequestId === id
  // Shared by the secondary buttons, which are locked while a step is being sent, so that nobody
  // closes the dialog or switches tracking from them halfway.
  const quiet = { look: 'quiet', disabled: steps.isBusy } as const

  // Has to come before the general set. A request that is gone falls through and can't be accepted
  // any more, and passengers fall through on their own ride, since they can't drive it.
  if (status === 'open' && !isGone && !isOwnRide(request, viewer.id)) {
    // `isBusy` is true for whichever step is running, so the label and the spinner go by `running`
    // instead: another step locks this button without making it say "Aceptando...".
    const isAccepting = steps.running === 'accept'
    return (
      <>
        <Button
          disabled={steps.isBusy}
          isBusy={isAccepting}
          onClick={() => steps.take('accept', request)}
        >
          {isAccepting ? 'Aceptando...' : 'Aceptar'}
        </Button>
        <Button {...quiet} onClick={onClose}>
          Cancelar
        </Button>
      </>
    )
  }
  // When `next` is null, a `step` can only be the 'confirm' found above, which is why the press
  // falls back to that name. The photo is passed on as it comes from the button and is undefined
  // for a step that needs none.
  return (
    <>
      {step && (
        <ActionButton
          action={step}
          {...{ request, steps }}
          onPress={(photo) => steps.take(next?.does ?? 'confirm', request, photo)}
        />
      )}
      <WriteButton ride={request} isDisabled={steps.isBusy} />
      {ofDriver && isOwnTrip && (
        <Button {...quiet} onClick={() => (isTracking ? reports.stop() : reports.start(id))}>
          {isTracking ? 'Detener tracking' : 'Iniciar tracking'}
        </Button>
      )}
      <Button {...quiet} onClick={onClose}>
        Cerrar
      </Button>
    </>
  )
}
