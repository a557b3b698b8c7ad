import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { getBackendErrorMessage } from '@/core/failures'
import { apiPath, http } from '@/core/http'
import type { User } from '@/core/user'
import { useWrite } from '@/core/useWrite'
import { EmptyState } from '@/ui/EmptyState'
import { PageSpinner } from '@/ui/Spinner'
import type { StoreConversation } from '../records'
import type { StoreBranding } from '@/shell/records'
import { toShownMessage } from './conversations'
import { ChatError, MessageForm } from '../messages/MessageForm'
import { MessageList } from '../messages/MessageList'
import { addToThread, chatQueries } from '../queries'

/** A customer's questions to a store and its answers. */
export function CustomerConversation({
  store,
  storeSlug,
  user,
  staffError,
}: {
  store: StoreBranding
  storeSlug: string
  user: User
  staffError: string | null
}) {
  const queryClient = useQueryClient()
  const query = chatQueries.ownThread(store.id, user.id)
  const thread = useQuery(query)
  const [text, setText] = useState('')
  const ownName = user.display_name || user.username || 'Tú'
  const storeName = store.name || 'la tienda'

  const sending = useWrite({
    send: (message: string) =>
      http.post<{ conversation?: StoreConversation } | undefined>(
        apiPath`/api/store/messaging/${store.id}/customer/messages`,
        { message },
      ),
    refreshes: { nothingBecause: 'the line is added to the thread here' },
    failure: null,
    onSuccess: (answer, message) => {
      const conversation = answer?.conversation
      // The back end tells only the staff of it, so the customer's own line is added here.
      const line = {
        id: `local-${Date.now()}`,
        conversation_id: conversation?.id ?? '',
        message,
        author_type: 'customer' as const,
        created_at: new Date().toISOString(),
      }
      addToThread(queryClient, query.queryKey, line, conversation)
      setText('')
    },
  })

  const failure = sending.error
    ? getBackendErrorMessage(sending.error, 'Ocurrió un error al enviar el mensaje.')
    : thread.error &&
      getBackendErrorMessage(thread.error, 'No se pudo cargar el historial del chat.')

  return (
    <>
      <MessageList
        empty={
          thread.isPending ? (
            <PageSpinner />
          ) : (
            <EmptyState title="Escribe tu primera pregunta para la tienda">
              Un miembro del equipo de {storeName} te responderá aquí.
            </EmptyState>
          )
        }
        messages={(thread.data?.messages ?? []).map((message) => ({
          ...toShownMessage(message, { staff: store.name || 'Tienda', customer: ownName }),
          isOwn: message.author_type !== 'staff',
          storeSlug,
          storeLogo: store.logo_url,
        }))}
      />
      <MessageForm
        placeholder={`Mensaje para ${storeName}...`}
        limit={1000}
        text={text}
        onText={setText}
        onSend={(message) => void sending.run(message)}
        isWaiting={sending.isRunning}
      />
      <ChatError>{failure}</ChatError>
      <ChatError>{staffError}</ChatError>
    </>
  )
}
