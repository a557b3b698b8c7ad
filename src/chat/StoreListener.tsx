import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { logFailure } from '@/core/net/failures'
import { useReconnection, useSocketEvent } from '@/core/net/socket'
import { whenIdle } from '@/core/screens/whenIdle'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { staffMembershipsQuery, type StoreStaffEntry } from '@/store/people/staffMemberships'
import { chatQueries } from './queries'
import type { StoreAnswer } from './records'
import {
  knownStores,
  noteMessage,
  noteSettled,
  noteWorkplaces,
  openUnread,
  type Talk,
} from './unread/unread'
import { useStaffRoom, useStoreEvent } from './useStoreEvent'

const log = (error: unknown) => logFailure('Mensajes nuevos:', error)

/** Most people never write to a store, and their first page is lighter without this. */
const news = () => import('./unread/news')

/** At the start, since nobody has listened until then, and whenever a lost connection is back. */
function useCatchingUp(catchUp: () => Promise<void>): void {
  const start = useEffectEvent(() => void catchUp().catch(log))
  useEffect(() => whenIdle(() => start()), [])
  useReconnection(() => void catchUp().catch(log))
}

/**
 * Listens for what stores and customers write to the user. It stands in the frame itself: the chat's
 * button comes after the connection, and some screens have none.
 */
export function StoreListener({ userId }: { userId: string }) {
  const { isAdmin } = useAuth()
  const {
    data: memberships = [],
    isSuccess,
    isPlaceholderData,
  } = useQuery(staffMembershipsQuery(userId))
  // Before the effects of any screen, which may tell what is being read.
  useLayoutEffect(openUnread, [])
  const isKnown = isSuccess && !isPlaceholderData
  useEffect(() => {
    if (isKnown) noteWorkplaces(memberships.map(storeIdOf))
  }, [isKnown, memberships])

  const hear = async ({ store_id, conversation_id, created_at }: StoreAnswer) => {
    const storeId = String(store_id)
    if (memberships.some((entry) => storeIdOf(entry) === storeId)) return
    const { isOwnConversation, noteAnswer, callForAnswer } = await news()
    // Administrators enter the staff room of any store, and hear its answers to other people.
    if (isAdmin() && !(await isOwnConversation(storeId, userId, conversation_id))) return
    const slug = await noteAnswer(storeId, created_at)
    if (slug) await callForAnswer(userId, slug)
  }
  useSocketEvent('store:conversation:staff-message', (answer: StoreAnswer | null) => {
    if (answer?.store_id) hear(answer).catch(log)
  })
  useCatchingUp(async () => {
    if (knownStores().length > 0) await (await news()).noteMissedAnswers(userId)
  })

  return memberships.map((entry) => (
    <Workplace
      key={storeIdOf(entry)}
      storeId={storeIdOf(entry)}
      storeSlug={entry.store_slug}
      userId={userId}
    />
  ))
}

const storeIdOf = ({ store_id, id }: StoreStaffEntry) => store_id ?? id

/** One store that the user works for: its customers' questions, and its answers to the user. */
function Workplace({ userId, ...store }: { storeId: string; storeSlug: string; userId: string }) {
  const { storeId } = store
  const talkOf = (conversationId: WireId): Talk => ({ ...store, side: 'staff', conversationId })

  useStaffRoom(storeId, [chatQueries.openConversations(storeId, userId).queryKey])
  useCatchingUp(async () => (await news()).noteMissedQuestions(store, userId))

  useStoreEvent(storeId, 'store:conversation:customer-message', ({ conversation_id, message }) => {
    if (sameId(message?.author_user_id, userId)) return
    noteMessage(talkOf(conversation_id), message?.created_at)
  })
  useStoreEvent(storeId, 'store:conversation:staff-message', (answer) => {
    noteSettled(talkOf(answer.conversation_id), answer.created_at)
    if (sameId(answer.author_user_id, userId)) return
    news()
      .then((all) => all.isOwnConversation(storeId, userId, answer.conversation_id))
      .then((isOwn) => isOwn && noteMessage({ ...store, side: 'customer' }, answer.created_at))
      .catch(log)
  })
  useStoreEvent(storeId, 'store:conversation:status-updated', ({ conversation_id, status }) => {
    if (status !== 'open') noteSettled(talkOf(conversation_id))
  })
  return null
}
