import { useEffect, useState } from 'react'
import { useSocketRoom } from '@/core/net/socket'
import { privateDraft } from '@/core/session/privateDraft'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { lineKey } from '../messages/lines'
import { useSocketLines } from '../messages/useSocketLines'

/** The newest line that was on screen here. */
const seenLine = () => privateDraft<{ key: string }>('ride-chat-seen')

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

  const [seen, setSeen] = useState(() => seenLine().read()?.key)
  const last = chat.lines.at(-1)
  const lastKey = last && lineKey(last)
  if (isShown && lastKey && lastKey !== seen) setSeen(lastKey)
  // Kept over a reload, or all that was read would call again.
  useEffect(() => seenLine().write(seen ? { key: seen } : null), [seen])

  const isAnswered = sameId(last?.userId ?? last?.user_id, user?.id)
  return { chat, hasNews: lastKey !== undefined && lastKey !== seen && !isAnswered }
}
