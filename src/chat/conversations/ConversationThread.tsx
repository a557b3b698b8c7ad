import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import type { CardProduct } from '@/core/ChatMessage'
import { getBackendErrorMessage } from '@/core/failures'
import { apiPath, http } from '@/core/http'
import { useAuth } from '@/core/session'
import { useSocket, useSocketRoom } from '@/core/socket'
import { readStored, writeStored } from '@/core/storage'
import { sameId } from '@/core/wire'
import { useWrite } from '@/core/useWrite'
import { EmptyState } from '@/ui/EmptyState'
import type {
  ProductSearch,
  SentStaffMessage,
  StoreConversation,
  StoreConversationMessage,
} from '../records'
import { toShownMessage } from './conversations'
import { ChatError, MessageForm } from '../messages/MessageForm'
import { MessageList } from '../messages/MessageList'
import { ProductResults } from '../window/ProductResults'
import { addToThread, chatQueries } from '../queries'
import { useStoreEvent } from './useStoreEvent'

/** One customer's conversation as the staff see it, with the reply they are writing. */
export function ConversationThread({
  storeId,
  storeSlug,
  storeLogo,
  conversation: { id },
  onConversation,
  setError,
}: {
  storeId: string
  storeSlug?: string | null
  storeLogo?: string | null
  conversation: StoreConversation
  onConversation: (news: StoreConversation | undefined) => void
  setError: (error: string | null) => void
}) {
  const { user } = useAuth()
  const { socket } = useSocket()
  const queryClient = useQueryClient()
  const query = chatQueries.customerThread(storeId, id, user?.id)
  const thread = useQuery(query)
  const [search, setSearch] = useState<ProductSearch | null>(null)
  // An unsent reply waits in this browser tab until its conversation is opened again.
  const draftKey = `storeStaffDraft:${storeId}:${user?.id}:${id}`
  const [reply, setReply] = useState(() => readStored(draftKey, 'session') ?? '')
  const writeReply = (text: string) => {
    setReply(text)
    writeStored(draftKey, text || null, 'session')
  }

  const add = (message: StoreConversationMessage) =>
    addToThread(queryClient, query.queryKey, message)
  const place = { storeId, conversationId: id }
  useSocketRoom(
    ['store:join_conversation', place],
    ['store:leave_conversation', place],
    [query.queryKey],
  )
  useStoreEvent(storeId, 'store:conversation:customer-message', ({ conversation_id, message }) => {
    if (sameId(conversation_id, id) && message?.id) add(message)
  })
  useStoreEvent(storeId, 'store:conversation:staff-message', (message) => {
    if (sameId(message.conversation_id, id) && message.id) add(message)
  })

  /** Sends a reply, or a product as a card. */
  const sending = useWrite({
    send: (content: string | CardProduct) =>
      http.post<ProductSearch | SentStaffMessage>(
        apiPath`/api/store/messaging/${storeId}/conversations/${id}/messages`,
        typeof content === 'string'
          ? { message: content }
          : { message: '', type: 'product_card', product: cardOf(content) },
      ),
    refreshes: { nothingBecause: 'the thread takes the message from the answer' },
    failure: null,
    onSuccess: (answer, content) => {
      if (typeof content === 'string') writeReply('')
      if (answer.command === 'sku') {
        setSearch(answer)
        setError(answer.error || null)
        return
      }
      setSearch(null)
      onConversation(answer.conversation)
      if (answer.message) add(answer.message)
      else void queryClient.invalidateQueries({ queryKey: query.queryKey })
    },
    onFailure: (failure, content) =>
      setError(
        getBackendErrorMessage(
          failure,
          typeof content === 'string'
            ? 'Ocurrió un error al enviar el mensaje.'
            : 'Error al enviar producto.',
        ),
      ),
  })
  const send = (content: string | CardProduct) => {
    setError(null)
    if (typeof content === 'string') setSearch(null)
    void sending.run(content)
  }

  return (
    <>
      <MessageList
        empty={
          <EmptyState
            title={
              thread.isPending ? 'Cargando mensajes…' : 'Aún no hay mensajes en esta conversación'
            }
          />
        }
        messages={(thread.data?.messages ?? []).map((message) => ({
          ...toShownMessage(message, { staff: 'Staff', customer: 'Cliente' }),
          isOwn: message.author_type === 'staff' && sameId(message.author_user_id, user?.id),
          storeSlug,
          storeLogo,
        }))}
      />
      {search && (
        <ProductResults
          search={search}
          isBusy={sending.isRunning}
          onSend={send}
          onClose={() => setSearch(null)}
        />
      )}
      <MessageForm
        placeholder="Escribe /SKU término para buscar productos…"
        limit={1000}
        text={reply}
        onText={writeReply}
        onSend={send}
        isWaiting={sending.isRunning}
        canSend={Boolean(socket && user)}
      />
      <ChatError>
        {thread.isError ? 'Error al cargar mensajes de la conversación.' : null}
      </ChatError>
    </>
  )
}

/** What a customer gets to see of a product, and nothing else that a search may bring. */
const cardOf = ({
  id,
  name,
  description,
  sku,
  price,
  image_url,
  category_name,
}: CardProduct): CardProduct => ({ id, name, description, sku, price, image_url, category_name })
