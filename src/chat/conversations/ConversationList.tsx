/*
 * Shows the open customer conversations of a store in a side panel and lets staff open one or
 * accept one that nobody has taken. The list and the functions that change it come from the parent
 * in `inbox`, so this component keeps just two things of its own: whether old conversations show,
 * and which row was accepted last. Accepting posts to the back end, merges the returned
 * conversation into the list and then opens it. Errors go to the parent through `setError`.
 */
import { PanelLeftClose } from 'lucide-react'
import { useState } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/lists/List'
import { LoadedList, partOf } from '@/ui/lists/Loaded'
import type { StoreConversation } from '../records'
import { useUnread } from '../unread/unread'
import { UnreadDot } from '../unread/UnreadDot'
import { isOld } from './conversations'
import type { useOpenConversations } from './useOpenConversations'

export const LIST_FAILURE = 'Error al cargar conversaciones de clientes.'

/** The customers who wait for an answer, or are being attended. */
export function ConversationList({
  storeId,
  inbox: { conversations, read, selected, merge, reload },
  isNarrow,
  setError,
  onOpen,
  onHide,
}: {
  storeId: string
  inbox: ReturnType<typeof useOpenConversations>
  isNarrow: boolean
  setError: (error: string | null) => void
  onOpen: (id: WireId) => void
  onHide: () => void
}) {
  // Undefined means that nobody has decided yet. An unread old conversation may then set it to
  // true during render, which makes React render again at once. After that, or after a press of
  // the header button, the value is defined and that step no longer runs, so a user who hides the
  // old ones keeps them hidden.
  const [isOldChosen, setShowsOld] = useState<boolean>()
  const [acceptedId, setAcceptedId] = useState<WireId>()
  const unread = useUnread()
  // The unread talks can include the user's own talks as a customer, so the side is checked as
  // well as the id.
  const isUnread = (id: WireId) =>
    unread.some((talk) => talk.side === 'staff' && sameId(talk.conversationId, id))
  const old = conversations.filter((conversation) => isOld(conversation))
  // Old conversations show if any is unread: a customer who wrote on Friday still waits on Monday.
  if (isOldChosen === undefined && old.some(({ id }) => isUnread(id))) setShowsOld(true)
  const showsOld = isOldChosen ?? false
  // `old` holds the same objects as `conversations`, so `includes` can compare by reference. With
  // five conversations of which two are old, three show and the button reads "2 ant.".
  const shown = showsOld ? conversations : conversations.filter((one) => !old.includes(one))

  const accepting = useWrite({
    send: (id: WireId) =>
      orSentAgain(() =>
        http.post<{ conversation?: StoreConversation } | undefined>(
          apiPath`/api/store/messaging/${storeId}/conversations/${id}/accept`,
        ),
      ),
    refreshes: { nothingBecause: 'the answer is merged into the list' },
    failure: null,
    onSuccess: (answer) => {
      // An answer without a conversation leaves nothing to merge or open, so the list is loaded
      // again and the view stays where it is.
      if (!answer?.conversation) return reload()
      merge(answer.conversation)
      onOpen(answer.conversation.id)
    },
    onFailure: (failure) =>
      setError(getBackendErrorMessage(failure, 'Error al aceptar conversación.')),
  })
  const accept = (id: WireId) => {
    setError(null)
    // One write serves all rows, so the id is kept to tell which button must read "Aceptando…".
    // The other accept buttons are disabled meanwhile but keep their text.
    setAcceptedId(id)
    void accepting.run(id)
  }

  return (
    <aside className={cx('flex flex-col', isNarrow ? 'w-full' : 'w-80 border-r border-line')}>
      <header className="flex min-h-15 items-center gap-2 px-4">
        <h3 className="flex-1 font-bold">Chats</h3>
        {old.length > 0 && (
          <Button
            look="plain"
            size="small"
            title={showsOld ? 'Ocultar antiguos' : 'Ver antiguos'}
            onClick={() => setShowsOld(!showsOld)}
          >
            {showsOld ? 'Ocultar' : `${old.length} ant.`}
          </Button>
        )}
        <IconButton isPlain label="Cerrar lateral" icon={<PanelLeftClose />} onClick={onHide} />
      </header>
      <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain px-3 pb-3">
        <LoadedList
          label="Chats"
          read={partOf(read, () => shown)}
          failure={LIST_FAILURE}
          skeleton={<p className="px-1 text-soft">Cargando conversaciones…</p>}
          empty={showsOld ? 'No hay conversaciones abiertas.' : 'No hay conversaciones activas.'}
        >
          {(conversation) => {
            const { id, customer_name, label, last_message_preview, metadata } = conversation
            // `acceptedId` keeps its value after the write ends, so it counts only while the write
            // runs.
            const isAccepting = accepting.isRunning && acceptedId === id
            return (
              <ListRow
                key={id}
                title={customer_name || label || 'Cliente sin nombre'}
                note={
                  <span className="block truncate">
                    {last_message_preview || 'Sin mensajes recientes'}
                  </span>
                }
                end={isUnread(id) && <UnreadDot />}
                isSelected={conversation === selected}
                onPress={() => onOpen(id)}
                action={
                  metadata?.assigned_staff_name ? (
                    <Badge>Staff</Badge>
                  ) : (
                    <Button size="small" disabled={accepting.isRunning} onClick={() => accept(id)}>
                      {isAccepting ? 'Aceptando…' : 'Aceptar'}
                    </Button>
                  )
                }
              />
            )
          }}
        </LoadedList>
      </div>
    </aside>
  )
}
