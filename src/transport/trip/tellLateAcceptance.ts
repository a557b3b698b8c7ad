import { goTo } from '@/core/device/arrivals'
import { paths } from '@/core/links/paths'
import { isOutcomeUnknown } from '@/core/net/failures'
import { canPollNow } from '@/core/net/polling'
import { forgetNews, noteHeard, wasHeard } from '@/core/screens/news'
import { toast } from '@/ui/overlays/toast'
import type { TransportRequest } from '../records'
import { requesterOf } from '../riders'
import { forgetCancelledTrips, tripNewsId } from '../tripNews'

const FIND_MS = 5000
const STANDS_MS = 60_000

/**
 * After an acceptance that failed: the line may have died before the answer. The driver may shop or play by
 * the time it is back, while somebody waits for them. `find` gives the trip as long as they are on the way.
 */
export function tellLateAcceptance(
  failure: unknown,
  find: () => Promise<TransportRequest | false | undefined>,
): void {
  if (!isOutcomeUnknown(failure)) return
  let told = ''
  const lookLater = () => void setTimeout(look, told ? STANDS_MS : FIND_MS)
  const look = async () => {
    if (!canPollNow()) return lookLater()
    try {
      const trip = await find()
      if (!trip) return toast.dismiss(told)
      // They have pressed again meanwhile, have it open, or have answered.
      if (wasHeard(tripNewsId(trip))) return
      if (!told) {
        told = tripNewsId(trip)
        forgetCancelledTrips()
        tell(trip)
      }
      lookLater()
    } catch (error) {
      if (isOutcomeUnknown(error)) lookLater()
      else toast.dismiss(told)
    }
  }
  // Somebody has just looked, and the back end may still be at work.
  lookLater()
}

function tell(trip: TransportRequest): void {
  const id = tripNewsId(trip)
  const [what, whose] =
    trip.kind === 'ride' ? ['viaje', requesterOf(trip)] : ['delivery', trip.store_name]
  toast.success(`Sí aceptaste el ${what}${whose ? ` de ${whose}` : ''}`, {
    id,
    duration: Infinity,
    onClose: () => noteHeard(id),
    action: {
      label: 'Ver',
      onClick: () => {
        if (goTo(paths.transportRequest(trip.id))) return
        // Whoever was asked, and stays to end a match or a form, needs the way there afterwards.
        forgetNews(id)
        tell(trip)
      },
    },
  })
}
