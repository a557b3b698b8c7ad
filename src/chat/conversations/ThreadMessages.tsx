import type { UseQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import { Loaded, partOf } from '@/ui/lists/Loaded'
import { MessageList, type ShownMessage } from '../messages/MessageList'
import { LINES_AT_ONCE } from '../queries'
import type { StoreConversationMessage, Thread } from '../records'
import { type Talk, useOnScreen } from '../unread/unread'

/** The messages of one conversation with a store. While they are shown, they count as read. */
export function ThreadMessages({
  talk,
  read,
  limit,
  onLimit,
  failure,
  skeleton,
  empty,
  bubbleOf,
}: {
  talk: Talk
  read: UseQueryResult<Thread>
  /** How many lines were asked for. */
  limit: number
  onLimit: (limit: number) => void
  failure: string
  skeleton: ReactNode
  empty: ReactNode
  bubbleOf: (message: StoreConversationMessage) => ShownMessage
}) {
  const messages = read.data?.messages ?? []
  // Counts only after a new read: an older one lacks the message that has just arrived.
  const isRead = read.isSuccess && read.isFetchedAfterMount
  useOnScreen(
    isRead ? talk : null,
    messages.findLast(({ author_type }) => author_type !== talk.side)?.created_at,
  )
  const state = (
    <Loaded {...{ read, failure, skeleton }}>{() => messages.length === 0 && empty}</Loaded>
  )
  return (
    <MessageList
      messages={messages.map(bubbleOf)}
      earlier={
        <EarlierButton
          read={partOf(read, (thread) => thread.messages)}
          limit={limit}
          onPress={() => onLimit(limit + LINES_AT_ONCE)}
        />
      }
      empty={state}
    >
      {messages.length > 0 && read.isError && state}
    </MessageList>
  )
}
