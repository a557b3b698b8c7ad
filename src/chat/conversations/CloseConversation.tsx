import { Archive } from 'lucide-react'
import { useState } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useReconnection } from '@/core/net/socket'
import { sameId, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { IconButton } from '@/ui/IconButton'
import { ConfirmDialog } from '@/ui/overlays/ConfirmDialog'
import { chatQueries } from '../queries'
import { useStoreEvent } from '../useStoreEvent'

/** Closes a conversation. It leaves the list by an event, which all staff get. */
export function CloseConversation({
  storeId,
  id,
  setError,
}: {
  storeId: string
  id: WireId
  setError: (error: string) => void
}) {
  const [asks, setAsks] = useState(false)
  // The question disappears when the customer writes, or may have written while offline:
  // otherwise the message is closed unread.
  useStoreEvent(storeId, 'store:conversation:customer-message', ({ conversation_id }) => {
    if (sameId(conversation_id, id)) setAsks(false)
  })
  useReconnection(() => setAsks(false))
  const open = chatQueries.marketingConversations(storeId)
  const closing = useWrite({
    // Sent only once: if the customer writes in between, the conversation is open again, and a
    // second call would close it unanswered.
    send: () =>
      orFoundInPlace<unknown>(
        http.post(apiPath`/api/store/messaging/${storeId}/conversations/${id}/status`, {
          status: 'closed',
        }),
        async () => !(await storedNow(open)).some((one) => sameId(one.id, id)),
      ),
    refreshes: [open.queryKey],
    failure: null,
    onFailure: (failure) =>
      setError(getBackendErrorMessage(failure, 'Error al cerrar conversación.')),
  })
  return (
    <>
      <IconButton
        isPlain
        label="Archivar"
        icon={<Archive />}
        disabled={closing.isRunning}
        onClick={() => setAsks(true)}
      />
      <ConfirmDialog
        isOpen={asks}
        title="Cerrar conversación"
        confirmLabel="Sí, cerrar"
        isDangerous
        onConfirm={() => {
          setAsks(false)
          void closing.run()
        }}
        onClose={() => setAsks(false)}
      >
        ¿Estás seguro de que deseas cerrar esta conversación? El cliente ya no la verá como activa.
      </ConfirmDialog>
    </>
  )
}
