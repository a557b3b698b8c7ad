import { backendNow } from '@/core/dates/backendClock'
import { sameId } from '@/core/wire'
import type { ShownMessage } from '../messages/MessageList'
import { readProductCard } from '../productCard'
import type { MessageBody, StoreConversation, StoreConversationMessage } from '../records'

const HOURS = 3_600_000

const lastTime = ({ last_message_at }: StoreConversation) =>
  last_message_at ? Date.parse(last_message_at) || 0 : 0

export const byNewest = (a: StoreConversation, b: StoreConversation) => lastTime(b) - lastTime(a)

/** Merges news about a conversation into what was known, and sorts the list. */
export function mergeConversation(
  list: StoreConversation[],
  news: StoreConversation,
): StoreConversation[] {
  const known = list.find(({ id }) => sameId(id, news.id))
  const others = list.filter((conversation) => conversation !== known)
  return [{ ...known, ...news }, ...others].toSorted(byNewest)
}

/** Whether nothing was written for two days. Such conversations are hidden until they are asked for. */
export const isOld = (conversation: StoreConversation, now = backendNow()) =>
  lastTime(conversation) > 0 && now - lastTime(conversation) >= 48 * HOURS

/** How many messages have the same content as `body`. */
export const countAlike = (body: MessageBody, messages: StoreConversationMessage[]): number =>
  messages.filter(({ message, metadata }) =>
    body.type
      ? sameId(readProductCard(metadata)?.product.id, body.product.id)
      : message === body.message,
  ).length

/** A message as it is shown, with its author's name or a substitute. */
export const toShownMessage = (
  message: StoreConversationMessage,
  nameless: { staff: string; customer: string },
): ShownMessage => ({
  id: message.id,
  message: message.message,
  timestamp: message.created_at,
  metadata: message.metadata,
  username:
    message.author_type === 'staff'
      ? message.staff_name || message.staff_username || nameless.staff
      : message.customer_name || message.customer_username || nameless.customer,
})
