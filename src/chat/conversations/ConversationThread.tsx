/*
 * Shows the messages between one customer and the staff, and sends the replies of the user who is
 * signed in. The thread lives in the query cache: the query fills it, and socket events and
 * answers to sent replies add lines to it through `add`. A reply can also be a product search,
 * whose results open above the form until one is sent as a card, a text is sent or they are
 * closed. The unsent text is kept under a key of its own, so it outlives this component.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { apiPath } from '@/core/net/http'
import { useSocket, useSocketRoom } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { EmptyState } from '@/ui/EmptyState'
import { toast } from '@/ui/overlays/toast'
import { ChatError, MessageForm } from '../messages/MessageForm'
import type { CardProduct } from '../productCard'
import { addToThread, chatQueries, LINES_AT_ONCE } from '../queries'
import type {
  MessageBody,
  ProductSearch,
  SentMessage,
  StoreConversation,
  StoreConversationMessage,
} from '../records'
import { useStoreEvent } from '../useStoreEvent'
import { ProductResults } from '../window/ProductResults'
import { toShownMessage } from './conversations'
import { ThreadMessages } from './ThreadMessages'
import { FOUND, useMessageSending } from './useMessageSending'
import { useUnsentText } from './useUnsentText'

/** One customer's conversation as the staff see it, with the reply that is being written. */
export function ConversationThread({
  storeId,
  storeSlug,
  storeLogo,
  conversation: { id, customer_name },
  onConversation,
  setError,
}: {
  storeId: string
  storeSlug: string
  storeLogo?: string | null
  conversation: StoreConversation
  onConversation: (news: StoreConversation | undefined) => void
  setError: (error: string | null) => void
}) {
  const { user } = useAuth()
  const { socket } = useSocket()
  const queryClient = useQueryClient()
  const [limit, setLimit] = useState(LINES_AT_ONCE)
  // Built anew from `limit`, which `ThreadMessages` raises or changes through `onLimit`. Whatever
  // reads or writes the thread below must use this query's key, or new lines would land in a cache
  // entry that isn't on screen.
  const query = chatQueries.customerThread(storeId, id, user?.id, limit)
  const thread = useQuery(query)
  const [search, setSearch] = useState<ProductSearch | null>(null)
  // The key names store, user and conversation, so a draft for one customer never turns up in the
  // reply to another, nor in a colleague's form on the same browser.
  const [reply, writeReply] = useUnsentText(`storeStaffDraft:${storeId}:${user?.id}:${id}`)

  const add = (message: StoreConversationMessage) =>
    addToThread(queryClient, query.queryKey, message)
  const place = { storeId, conversationId: id }
  useSocketRoom(
    ['store:join_conversation', place],
    ['store:leave_conversation', place],
    [query.queryKey],
  )
  // The event is heard for the whole store, so messages of other conversations are dropped here,
  // as are events without a message id.
  useStoreEvent(storeId, 'store:conversation:customer-message', ({ conversation_id, message }) => {
    if (sameId(conversation_id, id) && message?.id) add(message)
  })
  useStoreEvent(storeId, 'store:conversation:staff-message', (message) => {
    if (sameId(message.conversation_id, id) && message.id) add(message)
  })

  // A colleague's reply is also of type staff, so the author's id decides. In the thread it
  // appears as a staff message, but not as the user's own.
  const isMine = ({ author_type, author_user_id }: StoreConversationMessage) =>
    author_type === 'staff' && sameId(author_user_id, user?.id)
  const to = customer_name || 'tu cliente'
  const sending = useMessageSending<ProductSearch | SentMessage>({
    to,
    storeSlug,
    path: apiPath`/api/store/messaging/${storeId}/conversations/${id}/messages`,
    thread: query,
    isMine,
    onSent: (answer, body) => {
      // A product card has a type and leaves the draft alone. A text clears it only if the draft,
      // once trimmed, still equals what was sent, so that other words aren't lost.
      if (!body.type && reply.trim() === body.message) writeReply('')
      setSearch(null)
      // `FOUND` carries no answer, so there is no search, conversation or message to take from it.
      if (answer === FOUND) return
      // The answer to a search is no message: it fills the results and adds nothing to the thread.
      // Its error replaces the one on display, or clears it.
      if (answer.command === 'sku') {
        setSearch(answer)
        setError(answer.error || null)
        return
      }
      onConversation(answer.conversation)
      if (answer.message) add(answer.message)
      else void queryClient.invalidateQueries({ queryKey: query.queryKey })
    },
  })
  // Says that a colleague has closed the conversation in which the user is typing: it disappears.
  const sayIfClosed = useEffectEvent(() => {
    // Reads the cached list without a request. If it was never loaded, `isClosed` is undefined and
    // nothing is said; if it is empty, `every` gives true, which counts as closed.
    const open = queryClient.getQueryData(chatQueries.openConversations(storeId, user?.id).queryKey)
    const isClosed = open?.every((one) => !sameId(one.id, id))
    if (!isClosed || !reply.trim() || sending.isRunning) return
    toast.error(
      `Se cerró la conversación con ${to}. Lo que no enviaste sigue escrito para cuando vuelva a preguntar.`,
    )
  })
  // The cleanup runs when the component goes away. If the user merely picked another conversation,
  // this one is still in the open list and no toast appears. The effect event makes the check see
  // the latest draft, although the effect has no dependencies.
  useEffect(() => () => sayIfClosed(), [])
  const send = (body: MessageBody) => {
    setError(null)
    // For a product card the results stay until `onSent` removes them, so they are still there to
    // choose from if sending fails.
    if (!body.type) setSearch(null)
    sending.send(body)
  }

  // A product chosen from the results takes the same path as a text: `send` gets an empty message,
  // the type `product_card` and the fields that `cardOf` lets through.
  return (
    <>
      <ThreadMessages
        talk={{ side: 'staff', storeId, conversationId: id }}
        read={thread}
        limit={limit}
        onLimit={setLimit}
        failure="Error al cargar mensajes de la conversación."
        skeleton={<EmptyState title="Cargando mensajes…" />}
        empty={<EmptyState title="Aún no hay mensajes en esta conversación" />}
        bubbleOf={(message) => ({
          ...toShownMessage(message, { staff: 'Staff', customer: 'Cliente' }),
          isOwn: isMine(message),
          storeSlug,
          storeLogo,
        })}
      />
      {search && (
        <ProductResults
          search={search}
          isBusy={sending.isRunning}
          onSend={(product) =>
            send({ message: '', type: 'product_card', product: cardOf(product) })
          }
          onClose={() => setSearch(null)}
        />
      )}
      <MessageForm
        placeholder="Escribe /SKU término para buscar productos…"
        limit={1000}
        text={reply}
        onText={writeReply}
        onSend={(message) => send({ message })}
        isWaiting={sending.isRunning}
        canSend={Boolean(socket && user)}
      />
      <ChatError>{sending.failure}</ChatError>
    </>
  )
}

/** What a customer sees of a product. Other data from the search isn't sent. */
const cardOf = ({
  id,
  name,
  description,
  sku,
  price,
  image_url,
  category_name,
}: CardProduct): CardProduct => ({ id, name, description, sku, price, image_url, category_name })
