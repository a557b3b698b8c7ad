import { useQuery } from '@tanstack/react-query'
import { useEffect, useLayoutEffect } from 'react'
import { useSocketEvent } from '@/core/net/socket'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { staffMembershipsQuery, type StoreStaffEntry } from '@/store/people/staffMemberships'
import type { StoreAnswer } from './records'
import { loadCatchUp, logMissed, useCatchingUp } from './unread/catchingUp'
import { knownStores, noteWorkplaces, openUnread } from './unread/unread'

/** Loaded on demand, because few people work for a store. */
const Workplace = lazyPart(() => import('./unread/Workplace').then((m) => m.Workplace))

/**
 * Listens for messages from stores and customers. It stands in the frame itself: the chat's
 * button loads later, and some screens have none.
 */
export function StoreListener({ userId }: { userId: string }) {
  const { isAdmin } = useAuth()
  const {
    data: memberships = [],
    isSuccess,
    isPlaceholderData,
  } = useQuery(staffMembershipsQuery(userId))
  // Before the effects of any screen, which may note what is being read.
  useLayoutEffect(openUnread, [])
  const isKnown = isSuccess && !isPlaceholderData
  useEffect(() => {
    if (isKnown) noteWorkplaces(memberships.map(storeIdOf))
  }, [isKnown, memberships])

  const hear = async ({ store_id, conversation_id, created_at }: StoreAnswer) => {
    const storeId = String(store_id)
    if (memberships.some((entry) => storeIdOf(entry) === storeId)) return
    const { isOwnConversation, noteAnswer, callForAnswer } = await loadCatchUp()
    // Administrators can be in any store's staff room, where its answers to other people arrive, too.
    if (isAdmin() && !(await isOwnConversation(storeId, userId, conversation_id))) return
    const slug = await noteAnswer(storeId, created_at)
    if (slug) await callForAnswer(userId, slug)
  }
  useSocketEvent('store:conversation:staff-message', (answer: StoreAnswer | null) => {
    if (answer?.store_id) hear(answer).catch(logMissed)
  })
  useCatchingUp(async () => {
    if (knownStores().length > 0) await (await loadCatchUp()).noteMissedAnswers(userId)
  })

  return memberships.map((entry) => (
    <Extra key={storeIdOf(entry)}>
      <Workplace storeId={storeIdOf(entry)} storeSlug={entry.store_slug} userId={userId} />
    </Extra>
  ))
}

const storeIdOf = ({ store_id, id }: StoreStaffEntry) => store_id ?? id
