/*
 * Lists the agent's Markdown documents and lets each be switched on or off, edited or deleted, and
 * new ones be added. The rows come from one query, which is refreshed after each change. The three
 * dialogs share a pile, and each is opened with what it needs: nothing to add, a whole document to
 * edit, a filename to remove. Editing takes two steps, as the text is read from the agent before
 * its dialog opens.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { Pencil, Trash2 } from 'lucide-react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { SavedCheckbox } from '@/ui/fields/Toggles'
import { IconButton } from '@/ui/IconButton'
import { Loaded } from '@/ui/lists/Loaded'
import { ConfirmDialog } from '@/ui/overlays/ConfirmDialog'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import type { BexoWikiFile } from '../agentRecords'
import type { AgentProps, WikiDocument } from './agentOf'
import { EditDocumentDialog, NewDocumentDialog } from './documentDialogs'

export function KnowledgeCard({ agent }: AgentProps) {
  const queryClient = useQueryClient()
  const documents = useQuery(agent.documents)
  // Maps each dialog's name to the value that must be given when it is opened and that its render
  // function then receives.
  const dialogs = useDialogPile<{ add: void; edit: WikiDocument; remove: string }>()
  const toggle = useWrite({
    send: agent.toggleDocument,
    // The filename identifies a document throughout: here, as the React key of its row and in the
    // agent's calls.
    rowOf: ({ filename }) => filename,
    refreshes: [agent.documents.queryKey],
    // The second argument is the row as it was sent, already with its new enabled value, so the
    // text tells the new state.
    success: (_, { enabled }) => `Documento ${enabled ? 'habilitado' : 'deshabilitado'}`,
    failure: 'No se pudo cambiar el estado del documento',
    // Puts the changed row into the cached list, so the checkbox, which is drawn from
    // file.enabled, does not depend on the list having been read again. The whole entry is
    // replaced, which is why the caller passes the full row with the new flag, though the agent is
    // sent just the filename and the flag. With no list in the cache, files is undefined, and so
    // is the result, which leaves the cache as it is.
    onSuccess: (_, changed) =>
      queryClient.setQueryData(agent.documents.queryKey, (files) =>
        files?.map((file) => (file.filename === changed.filename ? changed : file)),
      ),
  })
  // A read that a click starts, run like a write to get a failure text of its own. If it fails, no
  // dialog opens.
  const edit = useWrite({
    send: agent.readDocument,
    refreshes: { nothingBecause: 'it only reads' },
    failure: 'No se pudo cargar el documento',
    // The text read here fills the form and is also what EditDocumentDialog later compares with
    // the agent's current text. Opening with an older copy would make it ask about a change that
    // was there before the editing began.
    onSuccess: (document) => dialogs.open('edit', document),
  })
  const remove = useWrite({
    send: agent.deleteDocument,
    refreshes: [agent.documents.queryKey],
    success: 'Documento eliminado',
    failure: 'No se pudo eliminar el documento',
    // Closed after success; on a failure nothing here closes the question, so it can be confirmed
    // again.
    onSuccess: () => dialogs.close('remove'),
  })

  // Builds one row. It is a plain function called by map, not a component, so it must not use
  // hooks, and it shares the card's writes and dialogs.
  const rowOf = (file: BexoWikiFile) => (
    <li key={file.filename} className="relative flex items-center py-2">
      <div className="mr-2 grid min-w-0 flex-1">
        <span title={file.title} className="truncate font-semibold">
          {file.title}
        </span>
        <span className="text-note text-faint">
          {file.source} · Actualizado: <span className="inline-block">{file.lastUpdated}</span>
        </span>
      </div>
      <span title={file.enabled ? 'Habilitado' : 'Deshabilitado'}>
        <SavedCheckbox
          label={<span className="sr-only">Usar {file.title}</span>}
          className="pl-2"
          checked={file.enabled}
          save={(enabled) => toggle.run({ ...file, enabled })}
        />
      </span>
      <IconButton
        isPlain
        label="Editar"
        icon={<Pencil />}
        onClick={() => void edit.run(file.filename)}
      />
      <IconButton
        isPlain
        label="Eliminar"
        icon={<Trash2 />}
        onClick={() => dialogs.open('remove', file.filename)}
      />
    </li>
  )

  return (
    <TitledCard title="Base de Conocimiento (Archivos .md)">
      <Loaded
        read={documents}
        failure="No pudimos leer la base de conocimiento"
        skeleton={<QuietLine>Cargando base de conocimiento...</QuietLine>}
      >
        {(files) =>
          files.length === 0 ? (
            <QuietLine>No hay archivos de conocimiento.</QuietLine>
          ) : (
            <ul className="-my-2 max-h-72 divide-y divide-line overflow-y-auto">
              {files.map(rowOf)}
            </ul>
          )
        }
      </Loaded>
      <Button look="quiet" size="small" className="self-start" onClick={() => dialogs.open('add')}>
        + Añadir archivo .md
      </Button>
      <PiledDialog of={dialogs} name="add">
        {(control) => <NewDocumentDialog {...control} agent={agent} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="edit">
        {(control, document) => <EditDocumentDialog {...control} {...{ agent, document }} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="remove">
        {(control, filename) => (
          <ConfirmDialog
            {...control}
            title="Eliminar documento"
            confirmLabel="Eliminar"
            isDangerous
            isBusy={remove.isRunning}
            onConfirm={() => void remove.run(filename)}
          >
            ¿Estás seguro que deseas eliminar permanentemente el archivo "{filename}"?
          </ConfirmDialog>
        )}
      </PiledDialog>
    </TitledCard>
  )
}
