import { goTo } from '@/core/device/arrivals'
import { paths } from '@/core/links/paths'
import { isOutcomeUnknown } from '@/core/net/failures'
import { canPollNow } from '@/core/net/polling'
import { toast } from '@/ui/overlays/toast'
import type { TransportRequest } from '../records'
import { requesterOf } from '../riders'

const LOOK_MS = 5000

/**
 * After an acceptance that failed: the line may have died before the answer. The driver may shop or play by
 * the time it is back, while somebody waits for them. `find` gives the trip if it is theirs.
 */
export function tellLateAcceptance(
  failure: unknown,
  find: () => Promise<TransportRequest | false | undefined>,
): void {
  if (!isOutcomeUnknown(failure)) return
  // Somebody has just looked, and the back end may still be at work.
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
        // Whoever was asked, and stays to end a match or a form, needs the way there afterwards.
        if (!goTo(paths.transportRequest(trip.id))) tell(trip)
      },
    },
  })
}
