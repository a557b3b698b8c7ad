import { useState } from 'react'
import { timeHere } from '@/core/dates/backendClock'
import type { InboxMessage } from '../records'
import { staysUntilDone } from '../untilDone'
import { useKnownMessages } from './useInbox'

const FIRST_AGAIN_MS = 15 * 60_000

/**
 * How often what still waits to be done has to be said again by now, also to who has looked: after a quarter
 * of an hour, an hour, four hours, and so on. A phone's tab lives for months, and would say it once.
 */
export function timesAgain(message: InboxMessage, now: number): number {
  const age = now - timeHere(message.created_at)
  if (age <= FIRST_AGAIN_MS || !staysUntilDone(message)) return 0
  return Math.ceil(Math.log(age / FIRST_AGAIN_MS) / Math.log(4))
}

/** The unread messages that were news, and stay it until they are read, however long the phone lies in a pocket. */
export function useLiveNews(isNews: (message: InboxMessage) => boolean): InboxMessage[] {
  const messages = useKnownMessages()
  const [known, setKnown] = useState<string[]>([])
  const fresh = messages.filter((one) => isNews(one) && !known.includes(one.id))
  if (fresh.length > 0) setKnown([...known, ...fresh.map(({ id }) => id)])
  return messages.filter(({ id, is_read }) => !is_read && known.includes(id))
}
