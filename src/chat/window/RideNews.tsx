import { useNews } from '@/core/screens/news'
import { useAuth } from '@/core/session/session'
import type { TransportRequest } from '@/transport/records'
import { companionOn } from '@/transport/riders'
import { lineKey, timeOf } from '../messages/lines'
import { useOutbox } from '../messages/useOutbox'
import type { RideChats } from './useRideChats'

/** How many lines are shown: people write short ones, and the last alone may say little. */
const MOST_LINES = 3

/**
 * Shows a ride's new lines while its chat is closed, and own lines that never arrived: the
 * other person may be waiting at the wrong door.
 */
export function RideNews({
  ride,
  chats,
  onShow,
}: {
  ride: TransportRequest
  chats: RideChats
  onShow: () => void
}) {
  const { user } = useAuth()
  const lines = chats.newsIn(ride)
  const newest = lines.at(-1)
  const words = lines.slice(-MOST_LINES).map(({ message }) => message)
  useNews(
    newest
      ? {
          id: `ride-line:${lineKey(newest)}`,
          text: `${companionOn(ride, user?.id)}: ${words.join(' · ')}`,
          at: timeOf(newest),
          isCall: true,
          onShow,
        }
      : null,
  )
  const { waiting } = useOutbox('transport', { requestId: ride.id }, chats.chatOf(ride.id))
  const lost = waiting.findLast(({ isLost }) => isLost)
  useNews(
    lost
      ? {
          id: `lost-line:${lost.id}`,
          text: 'Tu mensaje del viaje no llegó.',
          at: lost.writtenAt,
          isCall: true,
          onShow,
        }
      : null,
  )
  return null
}
