import { goTo } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { isOutcomeUnknown } from '@/core/net/failures'
import { canPollNow } from '@/core/net/polling'
import { toast } from '@/ui/overlays/toast'
import type { TransportRequest } from '../records'
import { requesterOf } from '../riders'

const LOOK_MS = 5000

/**
 * After an acceptance without an answer, tells the driver later whether they have the trip: they
 * may do something else by then, while somebody waits. `find` gives the trip if it is theirs.
 */
export function tellLateAcceptance(
  failure: unknown,
  find: () => Promise<TransportRequest | false | undefined>,
): void {
  if (!isOutcomeUnknown(failure)) return
  // Not at once: one read has just been made, and the back end may still be at work.
  const lookLater = () => void setTimeout(look, LOOK_MS)
  const look = async () => {
    if (!canPollNow()) return lookLater()
    try {
      const trip = await find()
      if (trip) tell(trip)
    } catch (error) {
      if (isOutcomeUnknown(error)) lookLater()
    }
  }
  lookLater()
}

function tell(trip: TransportRequest): void {
  const [what, whose] =
    trip.kind === 'ride' ? ['viaje', requesterOf(trip)] : ['delivery', trip.store_name]
  toast.success(`Sí aceptaste el ${what}${whose ? ` de ${whose}` : ''}`, {
    duration: Infinity,
    action: {
      label: 'Ver',
      onClick: () => {
        // If the driver stays on this page, the way to the trip is offered again.
        if (!goTo(paths.transportRequest(trip.id))) tell(trip)
      },
    },
  })
}
