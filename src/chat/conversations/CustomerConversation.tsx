import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { backendDate } from '@/core/dates/backendClock'
import { getBackendErrorMessage } from '@/core/net/failures'
import { apiPath } from '@/core/net/http'
import { draftKey } from '@/core/session/storedSession'
import type { User } from '@/core/session/user'
import { sameId } from '@/core/wire'
import type { StoreBranding } from '@/store/storeBranding'
import { EmptyState } from '@/ui/EmptyState'
import { PageSpinner } from '@/ui/Spinner'
import { ChatError, MessageForm } from '../messages/MessageForm'
import { addToThread, chatQueries, LINES_AT_ONCE } from '../queries'
import type { SentMessage, StoreAnswer } from '../records'
import { useStoreEvent } from '../useStoreEvent'
import { toShownMessage } from './conversations'
import { ThreadMessages } from './ThreadMessages'
import { FOUND, useMessageSending } from './useMessageSending'
import { useUnsentText } from './useUnsentText'

/** Begins the id of a line that was written here since the thread was read. */
const LOCAL = 'local-'

/** A customer's questions to a store and its answers. */
export function CustomerConversation({
  store,
  storeSlug,
  user,
  hearsOthers,
  staffError,
}: {
  store: StoreBranding
  storeSlug: string
  user: User
  /** Whether the user may be in the store's staff room, where the answers to all customers arrive. */
  hearsOthers: boolean
  staffError: string | null
}) {
  const queryClient = useQueryClient()
  const [limit, setLimit] = useState(LINES_AT_ONCE)
  const query = chatQueries.ownThread(store.id, user.id, limit)
  const thread = useQuery(query)
  const [text, setText] = useUnsentText(draftKey(`message:${store.id}`))
  const ownName = user.display_name || user.username || 'Tú'
  const storeName = store.name || 'la tienda'

  const addAnswer = (answer: StoreAnswer) => {
    const { conversation: own, messages = [] } = queryClient.getQueryData(query.queryKey) ?? {}
    if (own ? !sameId(own.id, answer.conversation_id) : hearsOthers) return
    // Shown in the store's name. The author's name is read with the history.
    const line = { ...answer, staff_name: null, staff_username: null }
    addToThread(queryClient, query.queryKey, line, own ?? { id: answer.conversation_id })
    // A question that was asked on another device is missing here, so the thread is read again:
    // otherwise this looks like the answer to an earlier one.
    const wasAskedHere = messages.some(({ id }) => String(id).startsWith(LOCAL))
    if (!wasAskedHere) void queryClient.invalidateQueries({ queryKey: query.queryKey })
  }
  useStoreEvent(store.id, 'store:conversation:staff-message', addAnswer, [query.queryKey])

  const sending = useMessageSending<SentMessage | undefined>({
    to: storeName,
    storeSlug,
    path: apiPath`/api/store/messaging/${store.id}/customer/messages`,
    thread: query,
    isMine: ({ author_type }) => author_type !== 'staff',
    onSent: (answer, { message }) => {
      if (text.trim() === message) setText('')
      if (answer === FOUND) return
      const conversation = answer?.conversation
      // The back end sends the customer's line only to the staff, so it is added here.
      const line = {
        id: LOCAL + Date.now(),
        conversation_id: conversation?.id ?? '',
        message,
        author_type: 'customer' as const,
        created_at: backendDate().toISOString(),
      }
      addToThread(queryClient, query.queryKey, line, conversation)
    },
  })

  return (
    <>
      <ThreadMessages
        talk={{ side: 'customer', storeId: store.id, storeSlug }}
        read={thread}
        limit={limit}
        onLimit={setLimit}
        failure={getBackendErrorMessage(thread.error, 'No se pudo cargar el historial del chat.')}
        skeleton={<PageSpinner />}
        empty={
          <EmptyState title="Escribe tu primera pregunta para la tienda">
            Un miembro del equipo de {storeName} te responderá aquí.
          </EmptyState>
        }
        bubbleOf={(message) => ({
          ...toShownMessage(message, { staff: store.name || 'Tienda', customer: ownName }),
          isOwn: message.author_type !== 'staff',
          storeSlug,
          storeLogo: store.logo_url,
        })}
      />
      <MessageForm
        placeholder={`Mensaje para ${storeName}...`}
        limit={1000}
        text={text}
        onText={setText}
        onSend={(message) => sending.send({ message })}
        isWaiting={sending.isRunning}
      />
      <ChatError>{sending.failure}</ChatError>
      <ChatError>{staffError}</ChatError>
    </>
  )
}
