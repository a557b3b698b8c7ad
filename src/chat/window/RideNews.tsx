import { useNews } from '@/core/screens/news'
import { useAuth } from '@/core/session/session'
import type { TransportRequest } from '@/transport/records'
import { companionOn } from '@/transport/riders'
import { lineKey, timeOf } from '../messages/lines'
import { useOutbox } from '../messages/useOutbox'
import type { RideChats } from './useRideChats'

/** People write in short lines, and the last one alone may say little. */
const MOST_LINES = 3

/**
 * In place of a ride's chat that isn't in sight: one of the two stands at the wrong door, or waits for
 * an answer to a line that never arrived.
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
