/*
 * Renders nothing and turns one store's live events into unread marks. A customer's message marks
 * the staff side of its conversation, and a staff answer or any status but `open` settles it.
 * Questions missed while disconnected go through the catch-up module, which is loaded on demand.
 */
import { sameId, type WireId } from '@/core/wire'
import { chatQueries } from '../queries'
import { useStaffRoom, useStoreEvent } from '../useStoreEvent'
import { loadCatchUp, logMissed, useCatchingUp } from './catchingUp'
import { noteMessage, noteSettled, type Talk } from './unread'

/** Listens to one store that the user works for: its customers' questions, and its answers to the user. */
export function Workplace({
  userId,
  ...store
}: {
  storeId: string
  storeSlug: string
  userId: string
}) {
  const { storeId } = store
  const talkOf = (conversationId: WireId): Talk => ({ ...store, side: 'staff', conversationId })

  useStaffRoom(storeId, [chatQueries.openConversations(storeId, userId).queryKey])
  useCatchingUp(async () => (await loadCatchUp()).noteMissedQuestions(store, userId))

  useStoreEvent(storeId, 'store:conversation:customer-message', ({ conversation_id, message }) => {
    if (sameId(message?.author_user_id, userId)) return
    noteMessage(talkOf(conversation_id), message?.created_at)
  })
  useStoreEvent(storeId, 'store:conversation:staff-message', (answer) => {
    // Runs before the author check, because the user's own answer settles the question just as a
    // colleague's does.
    noteSettled(talkOf(answer.conversation_id), answer.created_at)
    if (sameId(answer.author_user_id, userId)) return
    loadCatchUp()
      .then((all) => all.isOwnConversation(storeId, userId, answer.conversation_id))
      .then((isOwn) => isOwn && noteMessage({ ...store, side: 'customer' }, answer.created_at))
      .catch(logMissed)
  })
  useStoreEvent(storeId, 'store:conversation:status-updated', ({ conversation_id, status }) => {
    // Without a time, this drops the unread mark but leaves the conversation's known time as it
    // was.
    if (status !== 'open') noteSettled(talkOf(conversation_id))
  })
  return null
}
