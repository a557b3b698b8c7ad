import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useAuth } from '@/core/session/session'
import type { InboxMessage } from '../records'
import { inboxQueries } from './queries'

/** The unread messages that were news, and stay it until they are read, however long the phone lies in a pocket. */
export function useLiveNews(isNews: (message: InboxMessage) => boolean): InboxMessage[] {
  const { user } = useAuth()
  const { data: messages = [] } = useQuery({ ...inboxQueries.messages(user?.id), enabled: false })
  const [known, setKnown] = useState<string[]>([])
  const fresh = messages.filter((one) => isNews(one) && !known.includes(one.id))
  if (fresh.length > 0) setKnown([...known, ...fresh.map(({ id }) => id)])
  return messages.filter(({ id, is_read }) => !is_read && known.includes(id))
}
