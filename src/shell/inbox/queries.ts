import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import type { InboxMessage } from '../records'

/** Begins the name of the write that claims a message's gift. */
export const GIFT_CLAIM = 'gift:'

export async function readMessages(signal?: AbortSignal): Promise<InboxMessage[]> {
  const options = { signal, isDirect: true, isPolled: true }
  const answer = await http.get<{ messages?: InboxMessage[] }>('/api/messages', options)
  return answer.messages ?? []
}

/** The messages that this page has marked as read, even if the back end doesn't list them so yet. */
export const markedHere = new Set<string | undefined>()

export const inboxQueries = {
  messages: (userId: string | undefined) =>
    queryOptions({
      queryKey: ['inbox-messages', userId],
      queryFn: async ({ signal }) =>
        (await readMessages(signal)).map((message) =>
          // The read may have begun before the mark.
          markedHere.has(message.id) ? { ...message, is_read: true } : message,
        ),
    }),

  unread: (userId: string | undefined) =>
    queryOptions({
      queryKey: ['inbox-unread', userId],
      queryFn: async ({ signal }) => {
        const options = { signal, isDirect: true }
        const answer = await http.get<{ unread?: number }>('/api/messages/unread-count', options)
        return answer.unread ?? 0
      },
    }),
}
