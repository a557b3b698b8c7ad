import { appQueryClient } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'
import { readPublicStores } from '@/store/publicStores'
import { chatQueries } from '../queries'
import { isKnown, noteMessage, noteSettled, type Talk, storeSlugs } from './unread'

const PAGE_SIZE = 200

/** An answer names its store by id only, and a chat opens by the store's slug. */
async function slugOf(storeId: string, offset = 0): Promise<string | undefined> {
  const stores = await readPublicStores({ limit: PAGE_SIZE, offset }).catch(() => [])
  const store = stores.find(({ id }) => sameId(id, storeId))
  return store || stores.length < PAGE_SIZE ? store?.slug : slugOf(storeId, offset + PAGE_SIZE)
}

export async function noteAnswer(storeId: string, writtenAt: string): Promise<void> {
  const storeSlug = storeSlugs.get(storeId) ?? (await slugOf(storeId))
  if (storeSlug) storeSlugs.set(storeId, storeSlug)
  noteMessage({ side: 'customer', storeId, storeSlug }, writtenAt)
}

/** Whether a conversation is the one that the user has with that store as its customer. */
export async function isOwnConversation(storeId: string, userId: string, conversationId: WireId) {
  const own = await appQueryClient.ensureQueryData(chatQueries.ownThread(storeId, userId))
  return sameId(own.conversation?.id, conversationId)
}

const isNews = (talk: Talk, writtenAt: string | null | undefined, since: number) =>
  Boolean(writtenAt && Date.parse(writtenAt) > since && !isKnown(talk, writtenAt))

/** Finds what stores answered after `since` without the user hearing of it. */
export async function noteMissedAnswers(userId: string, since: number): Promise<void> {
  const checks = [...storeSlugs].map(async ([storeId, storeSlug]) => {
    const talk: Talk = { side: 'customer', storeId, storeSlug }
    const { messages } = await appQueryClient.fetchQuery(chatQueries.ownThread(storeId, userId))
    const last = messages?.at(-1)
    if (last?.author_type === 'staff' && isNews(talk, last.created_at, since)) {
      noteMessage(talk, last.created_at)
    }
  })
  await Promise.all(checks)
}

/** Finds what a store's customers wrote after `since` without the user hearing of it. */
export async function noteMissedQuestions(
  store: { storeId: string; storeSlug: string },
  userId: string,
  since: number,
): Promise<void> {
  const conversations = await appQueryClient.fetchQuery({
    ...chatQueries.openConversations(store.storeId, userId),
    staleTime: 0,
  })
  const checks = conversations.map(async ({ id, last_message_at }) => {
    const talk: Talk = { ...store, side: 'staff', conversationId: id }
    if (!isNews(talk, last_message_at, since)) return
    const thread = chatQueries.customerThread(store.storeId, id, userId)
    const last = (await appQueryClient.fetchQuery(thread)).messages?.at(-1)
    const waits = last?.author_type === 'customer' && !sameId(last.author_user_id, userId)
    if (waits) noteMessage(talk, last_message_at)
    else noteSettled(talk, last_message_at)
  })
  await Promise.all(checks)
}
