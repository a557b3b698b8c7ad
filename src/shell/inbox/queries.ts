import { queryOptions } from '@tanstack/react-query'
import { http } from '@/core/http'
import type { InboxMessage } from '../records'

export const inboxQueries = {
  messages: (userId: string | undefined) =>
    queryOptions({
      queryKey: ['inbox-messages', userId],
      queryFn: async ({ signal }) => {
        const options = { signal, isDirect: true }
        const answer = await http.get<{ messages?: InboxMessage[] }>('/api/messages', options)
        return answer.messages ?? []
      },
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
