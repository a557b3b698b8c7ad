import { useEffect, useState } from 'react'
import { useSocketRoom } from '@/core/net/socket'
import { privateDraft } from '@/core/session/privateDraft'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { lineKey } from '../messages/lines'
import { useSocketLines } from '../messages/useSocketLines'

/** The newest line of a ride that was on screen here. */
interface SeenLine {
  requestId: string
  key: string
}
const seenLines = () => privateDraft<SeenLine[]>('ride-chats-seen')
/** A driver goes from one passenger to the next, and back to one who has yet to confirm. */
const RIDES_KEPT = 5

/**
 * The talk of a ride's two people, followed for as long as the ride lasts: neither would else know
 * that the other has written. `isShown`: it is on screen, so nothing in it is news.
 */
export function useRideChat(requestId: string | undefined, isShown: boolean) {
  const { user } = useAuth()
  const room = requestId ? { requestId } : null
  useSocketRoom(
    room && ['transport:join_chat', room],
    room && ['transport:leave_chat', room],
    'answered-on-join',
  )
  const chat = useSocketLines('transport', requestId)

  const [seen, setSeen] = useState(() => seenLines().read() ?? [])
  const last = chat.lines.at(-1)
  const lastKey = last && lineKey(last)
  const isNew = lastKey !== undefined && !seen.some(({ key }) => key === lastKey)
  if (isShown && isNew && requestId) {
    const others = seen.filter((line) => line.requestId !== requestId)
    setSeen([{ requestId, key: lastKey }, ...others].slice(0, RIDES_KEPT))
  }
  // Kept over a reload, or all that was read would call again.
  useEffect(() => seenLines().write(seen.length > 0 ? seen : null), [seen])

  const isAnswered = sameId(last?.userId ?? last?.user_id, user?.id)
  return { chat, hasNews: isNew && !isAnswered }
}
