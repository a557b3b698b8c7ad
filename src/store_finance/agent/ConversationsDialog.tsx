/*
 * Shows the agent's chats beside the history of the chosen one, which can be learned from or
 * deleted. A click in the list stores the chat's id, and that id mounts a Conversation, which
 * reads the history for itself. After a deletion the chat list is refreshed and onGone clears the
 * choice, so the pane goes back to its hint.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { ChatMessage } from '@/chat/ChatMessage'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { useWrite } from '@/core/writes/useWrite'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded } from '@/ui/lists/Loaded'
import { ConfirmDialog } from '@/ui/overlays/ConfirmDialog'
import { Dialog } from '@/ui/overlays/Dialog'
import { QuietLine } from '@/ui/TitledCard'
import type { AgentProps } from './agentOf'
import { useLongTask } from './useLongTask'

const LOADING = <QuietLine>Cargando...</QuietLine>

export function ConversationsDialog({ agent, ...control }: DialogControl & AgentProps) {
  // LearningCard fetches this same query before it opens the dialog, so the list is normally in
  // the cache at the first render.
  const chats = useQuery(agent.chats)
  // Null means that no chat is chosen. The id is kept rather than the row, so a list that is read
  // again leaves the choice as it was.
  const [chosenId, setChosenId] = useState<string | null>(null)
  return (
    <Dialog {...control} width="columns" title="Conversaciones">
      <div className="grid h-[max(70dvh,25rem)] grid-cols-1 grid-rows-[auto_minmax(0,1fr)] gap-4 md:grid-cols-[18rem_minmax(0,1fr)] md:grid-rows-1">
        <div className="overflow-y-auto max-md:max-h-44">
          <Loaded read={chats} skeleton={LOADING}>
            {(list) =>
              list.length === 0 ? (
                <QuietLine>No hay historial.</QuietLine>
              ) : (
                list.map(({ id, metadata }) => (
                  <button
                    key={id}
                    type="button"
                    aria-pressed={id === chosenId}
                    onClick={() => setChosenId(id)}
                    className="flex w-full items-center gap-3 rounded-field p-2 text-left hover:bg-raised aria-pressed:bg-accent/15"
                  >
                    <Avatar name={id} fallback={id?.slice(-2)} />
                    <span className="grid min-w-0">
                      <span className="truncate font-semibold">+{id}</span>
                      <span className="truncate text-note text-soft">
                        {metadata?.lastMessageExcerpt || 'Sin mensajes'}
                      </span>
                    </span>
                  </button>
                ))
              )
            }
          </Loaded>
        </div>
        <div className="flex min-h-0 flex-col gap-3 rounded-card border border-line p-3">
          {chosenId === null ? (
            <EmptyState title="Selecciona una conversación para ver." />
          ) : (
            <Conversation
              key={chosenId}
              agent={agent}
              id={chosenId}
              onGone={() => setChosenId(null)}
            />
          )}
        </div>
      </div>
    </Dialog>
  )
}

/**
 * Mounted with the chat's id as its key, so another choice makes a new instance. An open removal
 * question or a busy button of the former chat is not carried over, and the id stays the same for
 * as long as an instance lives.
 */
function Conversation({ agent, id, onGone }: AgentProps & { id: string; onGone: () => void }) {
  // The chat's id is part of the query key, so each chat has its own cache entry. An answer
  // without success is turned into an empty list by the query, so it shows the text for no
  // messages and not the failure text, which is left for calls that throw.
  const history = useQuery(agent.history(id))
  const dialogs = useDialogPile<{ remove: void }>()
  const learn = useLongTask({
    id: 'analyze',
    // Rejects with an AgentRefusal when the agent answers without success, and with another error
    // when the call itself fails, hence the two texts below. The documents are refreshed because
    // the analysis writes what it learned into them.
    send: () => agent.analyzeChat(id),
    refreshes: [agent.documents.queryKey],
    waiting: `Analizando +${id}...`,
    success: 'Análisis exitoso, wiki actualizada',
    refused: 'No hay suficiente historial para analizar',
    failure: 'Error al analizar la conversación',
  })
  // The chat list is refreshed so that the row disappears. The history is not listed, as onGone
  // unmounts the pane that shows it.
  const remove = useWrite({
    // The removal question is not closed by hand: this component renders it, so it goes when
    // onGone clears the chosen id. After a failure onGone is not called, and the conversation
    // stays in view.
    send: () => agent.deleteChat(id),
    refreshes: [agent.chats.queryKey],
    success: 'Conversación eliminada',
    failure: 'Error al eliminar conversación',
    onSuccess: onGone,
  })
  return (
    <>
      <div className="flex flex-wrap items-center gap-2">
        <h3 className="mr-auto font-semibold max-sm:basis-full">💬 +{id}</h3>
        <Button look="quiet" size="small" isBusy={learn.isRunning} onClick={() => void learn.run()}>
          🧠 Aprender
        </Button>
        <Button look="danger" size="small" onClick={() => dialogs.open('remove')}>
          🗑️ Eliminar
        </Button>
      </div>
      <div className="grid content-start gap-2 overflow-y-auto">
        <Loaded read={history} skeleton={LOADING} failure="Error al cargar la conversación">
          {(messages) =>
            messages.length === 0 ? (
              <QuietLine>No hay mensajes.</QuietLine>
            ) : (
              messages.map(({ role, content }, turn) => (
                <ChatMessage key={turn} message={content} isOwn={role === 'user'} />
              ))
            )
          }
        </Loaded>
      </div>
      <PiledDialog of={dialogs} name="remove">
        {(control) => (
          <ConfirmDialog
            {...control}
            title="Eliminar conversación"
            confirmLabel="Eliminar"
            isDangerous
            isBusy={remove.isRunning}
            onConfirm={() => void remove.run()}
          >
            ¿Seguro que deseas eliminar la conversación con +{id}?
          </ConfirmDialog>
        )}
      </PiledDialog>
    </>
  )
}
