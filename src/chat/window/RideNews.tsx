import { type News, useNews, wasHeard } from '@/core/screens/news'
import { useAuth } from '@/core/session/session'
import type { TransportRequest } from '@/transport/records'
import { companionOn } from '@/transport/riders'
import { lineKey } from '../messages/lines'
import { useOutbox } from '../messages/useOutbox'
import type { ChatMessageRecord } from '../records'
import type { RideChats } from './useRideChats'

/** People write in short lines, and the last one alone may say little. */
const MOST_LINES = 3
const MOST_LETTERS = 180

const nameOf = (line: ChatMessageRecord) => `ride-line:${lineKey(line)}`

function textOf(lines: ChatMessageRecord[]): string {
  const unheard = lines.slice(lines.findLastIndex((line) => wasHeard(nameOf(line))) + 1)
  const text = unheard
    .slice(-MOST_LINES)
    .map(({ message }) => message)
    .join(' · ')
  return text.length > MOST_LETTERS ? `${text.slice(0, MOST_LETTERS).trimEnd()}…` : text
}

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
  onShow: News['onShow']
}) {
  const { user } = useAuth()
  const lines = chats.newsIn(ride)
  const newest = lines.at(-1)
  useNews(
    newest
      ? {
          id: nameOf(newest),
          text: `${companionOn(ride, user?.id)}: ${textOf(lines)}`,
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
          tone: 'error',
          onShow,
        }
      : null,
  )
  return null
}
