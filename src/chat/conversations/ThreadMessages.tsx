import type { UseQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { Loaded } from '@/ui/lists/Loaded'
import { MessageList, type ShownMessage } from '../messages/MessageList'
import type { StoreConversationMessage, Thread } from '../records'
import { type Talk, useOnScreen } from '../unread/unread'

/** The messages of one conversation with a store; while they are shown, none of them is news. */
export function ThreadMessages({
  talk,
  read,
  failure,
  skeleton,
  empty,
  bubbleOf,
}: {
  talk: Talk
  read: UseQueryResult<Thread>
  failure: string
  skeleton: ReactNode
  empty: ReactNode
  bubbleOf: (message: StoreConversationMessage) => ShownMessage
}) {
  const messages = read.data?.messages ?? []
  useOnScreen(talk, messages.findLast(({ author_type }) => author_type !== talk.side)?.created_at)
  const state = (
    <Loaded {...{ read, failure, skeleton }}>{() => messages.length === 0 && empty}</Loaded>
  )
  return (
    <MessageList messages={messages.map(bubbleOf)} empty={state}>
      {messages.length > 0 && read.isError && state}
    </MessageList>
  )
}
