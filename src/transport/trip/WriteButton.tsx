import { MessageCircle } from 'lucide-react'
import { use } from 'react'
import { OverThePage } from '@/core/screens/overThePage'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import type { TransportRequest } from '../records'
import { companionOn } from '../riders'
import { hasRideChat } from '../statuses'

/** Leads from this dialog to the ride's chat. */
export function WriteButton({
  ride,
  isDisabled,
}: {
  ride: TransportRequest
  isDisabled?: boolean
}) {
  const { writeAboutRide } = use(OverThePage)
  const userId = useAuth().user?.id
  const isOwn = userId === ride.requester_user_id || userId === ride.driver_user_id
  if (!writeAboutRide || !isOwn || !hasRideChat(ride)) return null
  return (
    <Button
      look="quiet"
      icon={<MessageCircle />}
      disabled={isDisabled}
      // On a small phone a long name is cut, so that the map keeps its height.
      className="min-w-0 basis-32 px-3! md:basis-auto"
      onClick={() => writeAboutRide(ride.id)}
    >
      <span className="truncate">Escribir a {companionOn(ride, userId)}</span>
    </Button>
  )
}
