/*
 * Draws a transport request on the board, as a short row once it is over and as a full card before
 * that. What a viewer may press, read or earn is decided by the helpers in cardActions and
 * cardFares, from the request and the viewer; the components here only lay out the answers. Each
 * press goes up through onAction with the step or dialog it stands for, and the shared steps
 * object comes back down to disable the map buttons and dim the card.
 */
import { Clock, Map as MapIcon, Package, UserRound } from 'lucide-react'
import { displayText, formatDateTime, formatUsd } from '@/core/format'
import { ContactText } from '@/core/links/ContactText'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { isScheduledAhead } from '../activeRide'
import { endLabel, locationLink, tripEnds } from '../locations'
import { OutwardLink } from '../map/OutwardLink'
import { mapDirectionsLink, mapPointLink } from '../mapLinks'
import type { TransportLocation, TransportRequest } from '../records'
import { requesterOf } from '../riders'
import { boardStatusLabel, isOver, statusTone } from '../statuses'
import { Departure } from '../trip/Departure'
import { LocationText } from '../trip/LocationText'
import { TripStop } from '../trip/TripStop'
import type { RequestSteps } from '../trip/useRequestSteps'
import { ActionButton } from './ActionButton'
import {
  type CardAction,
  cardActions,
  isCarrier,
  isToldDues,
  notesFor,
  type Viewer,
} from './cardActions'
import { cardFares } from './cardFares'
import { TripPhotos } from './cargo'

interface TransportRequestCardProps {
  request: TransportRequest
  viewer: Viewer
  steps: RequestSteps
  /**
   * The photo comes only from an action button, on steps such as "Recoger pedido (Foto)". The
   * "Ver" and "Ver mapa" buttons send 'tracking' without one.
   */
  onAction: (does: CardAction['does'], request: TransportRequest, photo?: File) => void
}

/**
 * A place that has neither a label nor an address gets no stop on the card, even if its
 * coordinates are known.
 */
const isNamed = (place?: TransportLocation | null) => Boolean(place?.label || place?.address)
/**
 * Writes a decimal comma and no thousands separator: 41.5 becomes "41,5 🔥" and 1000 stays "1000
 * 🔥".
 */
const plainFires = (fires: number) => `${String(fires).replace('.', ',')} 🔥`

/**
 * The two cards are different components, so when a trip ends React unmounts one and mounts the
 * other, and state held inside the old card is lost.
 */
export const TransportRequestCard = (props: TransportRequestCardProps) =>
  isOver(props.request.status) ? <FinishedCard {...props} /> : <OngoingCard {...props} />

/** A finished trip in two lines. Its map, photos and places are a press away. */
function FinishedCard({ request, viewer, steps, onAction }: TransportRequestCardProps) {
  const { kind, status, created_at, scheduled_at } = request
  // The carrier gets the payout here and others the price. A fare of 100 with no payout told reads
  // 90 for the driver and 100 for the passenger.
  const { fires } = cardFares(request, isCarrier(request, viewer))
  // The null test has to stay in this condition: TypeScript narrows fires through it for
  // plainFires below. A fare of 0 still counts as priced, while a cancelled trip shows no amount.
  const isPriced = fires !== null && status !== 'cancelled' && isToldDues(request, viewer)
  return (
    <Card className="flex items-center gap-3 py-2.5!">
      <div className="min-w-0 flex-1">
        <h3 className="truncate font-semibold">
          {kind === 'delivery' ? 'Entrega' : 'Persona'} · {endLabel(request, 'to', viewer.id)}
        </h3>
        <p className="text-note wrap-anywhere text-soft">
          {displayText(boardStatusLabel(status, kind))} ·{' '}
          {/* The day of the trip, not of its order: drivers add up their earnings by it. */}
          {formatDateTime(scheduled_at || created_at)}
          {isPriced && ` · ${plainFires(fires)}`}
        </p>
      </div>
      <Button
        look="quiet"
        size="small"
        className="shrink-0"
        disabled={steps.isBusy}
        onClick={() => onAction('tracking', request)}
      >
        Ver
      </Button>
    </Card>
  )
}

function OngoingCard({ request, viewer, steps, onAction }: TransportRequestCardProps) {
  const { kind, status, store_name, from_location, to_location } = request
  const { driver_user_id, driver_username } = request
  const { from, to } = tripEnds(request)
  // Falls back in three steps: directions between both ends, then the destination as a point if
  // only that is known, then a link made from the destination's own record.
  const way = mapDirectionsLink(from, to) ?? (to ? mapPointLink(to) : locationLink(to_location))
  const requester = requesterOf(request)
  // Changes three things together: the card's fire tint, the departure in place of the creation
  // time, and the stronger colour of that line.
  const isScheduled = isScheduledAhead(request)
  // Guards the fares only. The notes need no such guard, as notesFor makes the same check and
  // returns an empty string, so the buyer of a delivery sees neither.
  const hasDues = isToldDues(request, viewer)
  const notes = notesFor(request, viewer)
  const KindIcon = kind === 'delivery' ? Package : UserRound

  // The names and the actions sit in boxes with empty:hidden, so a box without children leaves no
  // double gap in the grid. The actions are keyed by label, which works as long as no status
  // offers the same label twice.
  return (
    <Card
      aria-busy={steps.isTaking(request)}
      className={cx(
        'grid grid-cols-1 gap-3 aria-busy:opacity-60',
        isScheduled && 'border-fire/50! bg-linear-to-b from-fire/10 to-fire/5',
      )}
    >
      <div className="flex items-center gap-2">
        <KindIcon className="size-5 text-accent" />
        <h3 className="mr-auto font-bold">{kind === 'delivery' ? 'Entrega' : 'Persona'}</h3>
        <Badge tone={statusTone(status)}>{displayText(boardStatusLabel(status, kind))}</Badge>
      </div>
      <TripPhotos request={request} />
      <div className="wrap-anywhere empty:hidden">
        {viewer.isDriver && requester && (
          <p>
            <span className="text-soft">Solicitante</span>{' '}
            <b className="font-semibold">{requester}</b>
          </p>
        )}
        {store_name && <p className="font-semibold">{store_name}</p>}
        {/* Couriers who share a store's orders see whose each one is. */}
        {driver_username && driver_user_id !== viewer.id && (
          <p>
            <span className="text-soft">Transportista</span>{' '}
            <b className="font-semibold">{driver_username}</b>
          </p>
        )}
      </div>
      {isNamed(from_location) && (
        <TripStop end="from">
          <LocationText text={endLabel(request, 'from', viewer.id)} />
        </TripStop>
      )}
      {isNamed(to_location) && (
        <TripStop end="to" link={<OutwardLink href={way}>Ver ruta</OutwardLink>}>
          <LocationText text={endLabel(request, 'to', viewer.id)} />
        </TripStop>
      )}
      {notes && (
        <p
          className={cx(
            'wrap-anywhere whitespace-pre-line',
            // Shown in full to the driver, who reads there what to collect and what to bring.
            kind === 'ride' && request.driver_user_id !== viewer.id && 'line-clamp-3',
          )}
        >
          <span className="text-soft">Notas</span> <ContactText text={notes} />
        </p>
      )}
      <div className="flex items-center justify-between gap-3">
        <p className={cx('flex items-center gap-1.5 text-note', !isScheduled && 'text-soft')}>
          <Clock className="size-4 shrink-0" />
          {isScheduled ? <Departure of={request} /> : formatDateTime(request.created_at)}
        </p>
        {to && (
          <Button
            look="quiet"
            size="small"
            icon={<MapIcon />}
            className="shrink-0"
            disabled={steps.isBusy}
            onClick={() => onAction('tracking', request)}
          >
            Ver mapa
          </Button>
        )}
      </div>
      {hasDues && <Fares {...cardFares(request, isCarrier(request, viewer))} />}
      <div className="flex flex-wrap gap-2 empty:hidden">
        {cardActions(request, viewer).map((action) => (
          <ActionButton
            key={action.label}
            {...{ action, request, steps }}
            onPress={(photo) => onAction(action.does, request, photo)}
          />
        ))}
      </div>
    </Card>
  )
}

/**
 * For a carrier, fires and earning are the same number when a payout in fires is known or
 * estimated, so it appears in front and again as "Tu ganancia". With only a payout of 2 USDT at a
 * rate of 40, fires is 80 and earning is null, and the second part is left out.
 */
function Fares({ fires, usd, earning }: ReturnType<typeof cardFares>) {
  // Tests for null and not for falsy values, so a free trip still shows its 0. One known amount is
  // enough to draw the line.
  if (fires === null && usd === null) return null
  return (
    <p className="flex flex-wrap items-baseline gap-x-2 border-t border-line pt-3 text-note text-soft">
      {fires !== null && <span className="text-title text-fire">{plainFires(fires)}</span>}
      {usd !== null && <span>≈ {formatUsd(usd)} USDT</span>}
      {earning !== null && (
        <span className="ml-auto font-semibold text-good">Tu ganancia: {plainFires(earning)}</span>
      )}
    </p>
  )
}
