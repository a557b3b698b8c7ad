import { callFromHidden } from '@/core/device/callFromHidden'
import { isUnheard } from '@/core/device/inSight'
import { paths } from '@/core/links/paths'
import { appQueryClient } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'
import { type PublicStoreSummary, readStoresUntil } from '@/store/publicStores'
import { storeBrandingQuery } from '@/store/storeBranding'
import { byNewest } from '../conversations/conversations'
import { chatQueries } from '../queries'
import { logMissed } from './catchingUp'
import {
  isNews,
  knownStores,
  noteMessage,
  noteSettled,
  noteStore,
  slugOfStore,
  type Talk,
  waitingAt,
} from './unread'

/** The slug of a store. An answer has only its id, and a chat opens by the slug. */
async function slugOf(storeId: string): Promise<string | undefined> {
  const isIt = ({ id }: PublicStoreSummary) => sameId(id, storeId)
  const stores = await readStoresUntil((read) => read.some(isIt)).catch(() => [])
  return stores.find(isIt)?.slug
}

/** Notes an answer. Returns the slug of its store, if that is known. */
export async function noteAnswer(storeId: string, writtenAt: string): Promise<string | undefined> {
  const storeSlug = slugOfStore(storeId) ?? (await slugOf(storeId))
  if (storeSlug) noteStore(storeId, storeSlug)
  noteMessage({ side: 'customer', storeId, storeSlug }, writtenAt)
  return storeSlug
}

/** Calls a user who has put the phone away: without the answer they may buy elsewhere. */
export async function callForAnswer(userId: string, slug: string): Promise<void> {
  if (!isUnheard()) return
  const store = await appQueryClient.ensureQueryData(storeBrandingQuery(slug))
  const text = `${store?.name || 'Una tienda'} te respondió en el chat`
  callFromHidden(userId, text, paths.storeChat(slug))
}

/** Whether a conversation is the one that the user has with that store as its customer. */
export async function isOwnConversation(storeId: string, userId: string, conversationId: WireId) {
  const own = await appQueryClient.ensureQueryData(chatQueries.ownThread(storeId, userId))
  return sameId(own.conversation?.id, conversationId)
}

/** Finds the stores' answers that the user hasn't heard of yet. */
export async function noteMissedAnswers(userId: string): Promise<void> {
  // One after the other: dozens at once hold up the page's own reads.
  for (const [storeId, storeSlug] of knownStores()) {
    const talk: Talk = { side: 'customer', storeId, storeSlug }
    const thread = chatQueries.ownThread(storeId, userId)
    const read = await appQueryClient.fetchQuery(thread).catch(logMissed)
    const last = read?.messages.at(-1)
    if (!last || !isNews(talk, last.created_at)) continue
    if (last.author_type === 'staff') {
      noteMessage(talk, last.created_at)
      callForAnswer(userId, storeSlug).catch(logMissed)
    } else noteSettled(talk, last.created_at)
  }
}

/** The most that are read. After a month away there may be more, and the back end slows the page down. */
const MOST_READ = 40

/** Finds the questions of a store's customers that the user hasn't heard of yet. */
export async function noteMissedQuestions(
  store: { storeId: string; storeSlug: string },
  userId: string,
): Promise<void> {
  const waiting = waitingAt(store.storeId)
  const conversations = await appQueryClient.fetchQuery({
    ...chatQueries.openConversations(store.storeId, userId),
    staleTime: 0,
  })
  for (const talk of waiting) {
    const isOpen = conversations.some(({ id }) => sameId(id, talk.conversationId))
    if (!isOpen) noteSettled(talk)
  }
  let count = 0
  // One after the other, and the latest first: a busy store has hundreds, which must not hold up a sale.
  for (const { id, last_message_at } of conversations.toSorted(byNewest)) {
    const talk: Talk = { ...store, side: 'staff', conversationId: id }
    if (!isNews(talk, last_message_at)) continue
    if (++count > MOST_READ) break
    const thread = chatQueries.customerThread(store.storeId, id, userId)
    const read = await appQueryClient.fetchQuery(thread).catch(logMissed)
    const last = read?.messages.at(-1)
    const waits = last?.author_type === 'customer' && !sameId(last.author_user_id, userId)
    if (waits) noteMessage(talk, last_message_at)
    else if (read) noteSettled(talk, last_message_at)
  }
}
