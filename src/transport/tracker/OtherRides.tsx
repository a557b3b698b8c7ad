/*
 * Turns each ride into a card to press, with its time, status, destination and fare. The component
 * returns a bare array without a wrapper, so spacing is up to the parent, and no rides means no
 * output.
 */
import { hourInVenezuela } from '@/core/dates/venezuela'
import { formatDateTime, formatFires } from '@/core/format'
import { Badge } from '@/ui/Badge'
import { CardButton } from '@/ui/Card'
import { locationLabel } from '../locations'
import type { TransportRequest } from '../records'
import { boardStatusLabel, statusTone } from '../statuses'
import { fareOf } from './fareOf'
import { ScrolledTo } from './ScrolledTo'

/** The rides besides the one for now, in a few lines each, so that the form below stays in sight. */
export const OtherRides = ({
  rides,
  orderedId,
  onOpen,
}: {
  /**
   * Shown in the order given. A scheduled time takes the place of the creation time, and the line
   * for the hour in Venezuela disappears when it is empty.
   */
  rides: TransportRequest[]
  /**
   * The card with this id also renders `ScrolledTo`. Undefined matches no ride, so then no card
   * does.
   */
  orderedId: string | undefined
  /**
   * Receives the whole ride, so the caller needn't look it up by its id.
   */
  onOpen: (ride: TransportRequest) => void
}) =>
  rides.map((ride) => (
    // Leaves room for the notice that it was ordered.
    <CardButton key={ride.id} className="scroll-mt-18" onClick={() => onOpen(ride)}>
      {ride.id === orderedId && <ScrolledTo />}
      <span className="flex flex-wrap items-center justify-between gap-x-3 gap-y-1">
        <span className="font-semibold">
          {ride.scheduled_at
            ? `Programado: ${formatDateTime(ride.scheduled_at)}`
            : formatDateTime(ride.created_at)}
        </span>
        <Badge tone={statusTone(ride.status)}>{boardStatusLabel(ride.status, ride.kind)}</Badge>
      </span>
      <span className="block text-note text-soft empty:hidden">
        {hourInVenezuela(ride.scheduled_at)}
      </span>
      <span className="mt-1 flex items-center justify-between gap-3 text-note text-soft">
        <span className="truncate">{locationLabel(ride.to_location)}</span>
        <span className="shrink-0">
          {formatFires(fareOf(ride))} · <span className="font-semibold text-accent">Ver</span>
        </span>
      </span>
    </CardButton>
  ))
