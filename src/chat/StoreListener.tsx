import { useQuery } from '@tanstack/react-query'
import { useEffect, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { useReconnection, useSocketEvent } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { staffMembershipsQuery, type StoreStaffEntry } from '@/store/people/staffMemberships'
import { chatQueries } from './queries'
import type { StoreAnswer } from './records'
import {
  isOwnConversation,
  noteAnswer,
  noteMissedAnswers,
  noteMissedQuestions,
} from './unread/news'
import { forgetUnread, noteMessage, noteSettled, type Talk } from './unread/unread'
import { useStaffRoom, useStoreEvent } from './useStoreEvent'

const log = (error: unknown) => logFailure('Mensajes nuevos:', error)

/**
 * Listens for what stores and customers write to the user. It stands in the frame itself: the chat's
 * button comes after the connection, and some screens have none.
 */
export function StoreListener({ userId }: { userId: string }) {
  const { isAdmin } = useAuth()
  const { data: memberships = [] } = useQuery(staffMembershipsQuery(userId))
  const [since] = useState(Date.now)
  useEffect(() => forgetUnread, [])

  const hear = async ({ store_id, conversation_id, created_at }: StoreAnswer) => {
    const storeId = String(store_id)
    if (memberships.some((entry) => storeIdOf(entry) === storeId)) return
    // Administrators enter the staff room of any store, and hear its answers to other people.
    if (isAdmin() && !(await isOwnConversation(storeId, userId, conversation_id))) return
    await noteAnswer(storeId, created_at)
  }
  useSocketEvent('store:conversation:staff-message', (answer: StoreAnswer | null) => {
    if (answer?.store_id) hear(answer).catch(log)
  })
  useReconnection(() => void noteMissedAnswers(userId, since).catch(log))

  return memberships.map((entry) => (
    <Workplace
      key={storeIdOf(entry)}
      storeId={storeIdOf(entry)}
      storeSlug={entry.store_slug}
      {...{ userId, since }}
    />
  ))
}

const storeIdOf = ({ store_id, id }: StoreStaffEntry) => store_id ?? id

/** One store that the user works for: its customers' questions, and its answers to the user. */
function Workplace({
  userId,
  since,
  ...store
}: {
  storeId: string
  storeSlug: string
  userId: string
  since: number
}) {
  const { storeId } = store
  const talkOf = (conversationId: WireId): Talk => ({ ...store, side: 'staff', conversationId })

  useStaffRoom(storeId, [chatQueries.openConversations(storeId, userId).queryKey])
  useReconnection(() => void noteMissedQuestions(store, userId, since).catch(log))

  useStoreEvent(storeId, 'store:conversation:customer-message', ({ conversation_id, message }) => {
    if (sameId(message?.author_user_id, userId)) return
    noteMessage(talkOf(conversation_id), message?.created_at)
  })
  useStoreEvent(storeId, 'store:conversation:staff-message', (answer) => {
    noteSettled(talkOf(answer.conversation_id), answer.created_at)
    if (sameId(answer.author_user_id, userId)) return
    isOwnConversation(storeId, userId, answer.conversation_id)
      .then((isOwn) => isOwn && noteMessage({ ...store, side: 'customer' }, answer.created_at))
      .catch(log)
  })
  useStoreEvent(storeId, 'store:conversation:status-updated', ({ conversation_id, status }) => {
    if (status !== 'open') noteSettled(talkOf(conversation_id))
  })
  return null
}
