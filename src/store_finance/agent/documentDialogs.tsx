/*
 * Holds the dialogs that edit and create a document. Both save through agent.saveDocument, which
 * overwrites whatever has that filename, so each looks at the agent's documents first: the edit
 * dialog compares texts, the other looks for the name. Both ask before they replace something.
 * What was typed is held by useKeptForm under a name made from the store and the document.
 */
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { Form } from '@/core/writes/Form'
import { UNSAVED, useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { ConfirmDialog } from '@/ui/overlays/ConfirmDialog'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { AgentProps, WikiDocument } from './agentOf'

const MARKDOWN = { rows: 12, className: '[&_textarea]:font-mono' }
/**
 * Joins the documents' query key and the filename: for a store 7 and 'envios.md' it gives
 * 'store-agent-documents:7:envios.md'. A new document has no filename yet, so its name ends in a
 * colon and cannot meet that of a document being edited.
 */
const workOf = (agent: AgentProps['agent'], filename = '') =>
  [...agent.documents.queryKey, filename].join(':')

/** Asked if the agent or a colleague has changed the document meanwhile. */
const NEWER = 'Este documento cambió mientras lo editabas. ¿Guardar tu texto en lugar del nuevo?'
const NOT_CREATED = 'No se pudo crear el documento'

export function EditDocumentDialog({
  agent,
  document,
  ...control
}: DialogControl & AgentProps & { document: WikiDocument }) {
  const save = useWrite({
    send: agent.saveDocument,
    refreshes: [agent.documents.queryKey],
    success: 'Documento guardado exitosamente',
    failure: 'No se pudo guardar el documento',
    onSuccess: control.onClose,
  })
  const form = useKeptForm({
    keptAs: workOf(agent, document.filename),
    lastsMs: AN_HOUR_MS,
    isOpen: control.isOpen,
    initial: document,
    send: async (typed) => {
      // If this read fails, the starting document stands in for the current one. It then counts as
      // unchanged, and the save is tried without a question.
      const now = await agent.readDocument(document.filename).catch(() => document)
      // Newer means that the agent's text is neither the one the editing began with nor the one
      // typed. Begun with 'A' and typed 'B', a current 'A' or 'B' is saved at once, while 'C'
      // brings the question. A current 'B' can come from an earlier save that went through
      // although its answer was lost.
      const isNewer = ![document.content, typed.content].includes(now.content)
      // Gives false when the question is declined, without starting a save; otherwise the result
      // is that of save.run.
      return (!isNewer || window.confirm(NEWER)) && save.run(typed)
    },
  })
  return (
    <Dialog {...control} width="wide" title="Editar Documento" note={form.isRestored && UNSAVED}>
      <Form form={form}>
        <TextField label="Nombre del Archivo" readOnly {...form.field('filename')} />
        <TextArea label="Contenido Markdown (.md)" {...MARKDOWN} {...form.field('content')} />
      </Form>
      <DialogActions>
        <Button look="quiet" onClick={() => form.leave(control.onClose)}>
          Cancelar
        </Button>
        <Button {...form.submitButton}>Guardar Cambios</Button>
      </DialogActions>
    </Dialog>
  )
}

/** What was typed stays when the dialog is closed, and is cleared once it is saved. */
export function NewDocumentDialog({ agent, ...control }: DialogControl & AgentProps) {
  const dialogs = useDialogPile<{ replace: WikiDocument }>()
  const create = useWrite({
    send: agent.saveDocument,
    refreshes: [agent.documents.queryKey],
    success: 'Documento creado exitosamente',
    failure: NOT_CREATED,
    // Reached both by a direct creation and by a confirmed replacement, so the clearing is done
    // here. The question closes before the dialog that contains it. After a failure none of this
    // runs, and the typed text stays.
    onSuccess: (): void => {
      dialogs.close('replace')
      control.onClose()
      form.reset()
    },
  })
  // The same call creates and overwrites, so the name is checked first: the agent writes documents too.
  const createOrAsk = useWrite({
    // If the lookup fails, nothing is written. If the name is taken, this call ends with the
    // question open, and the document travels with it, so confirming writes the text as it was
    // when submitted.
    send: async (document: WikiDocument) => {
      if (await agent.hasDocument(document.filename)) dialogs.open('replace', document)
      else await create.run(document)
    },
    refreshes: { nothingBecause: 'it only reads' },
    failure: NOT_CREATED,
  })
  const form = useKeptForm({
    keptAs: workOf(agent),
    initial: { name: '', content: '' },
    dropsWork: true,
    // A name made of spaces is rejected, while false means that the name has no error. The content
    // may be empty.
    check: ({ name }) => ({ name: !name.trim() && 'Ingresa un nombre de archivo' }),
    async send({ name, content }) {
      // Adds the ending just where it is missing: 'metodos_pago' becomes 'metodos_pago.md' and '
      // envios.md ' becomes 'envios.md'. The match is case-sensitive, so 'a.MD' becomes 'a.MD.md'.
      // This comes before the lookup, which needs the name in the form in which it is saved.
      await createOrAsk.run({ filename: name.trim().replace(/(\.md)?$/, '.md'), content })
      // The form is emptied once the document is created, which may follow a question.
      return false
    },
  })
  return (
    <>
      {/* Outside the dialog, so that it still asks after the dialog was closed. */}
      {form.isChanged && (
        <AskBeforeLeaving question="Tienes un documento sin crear. ¿Salir y descartarlo?" />
      )}
      <Dialog {...control} width="wide" title="Añadir Documento (.md)">
        <Form form={form}>
          <TextField
            label="Nombre del Archivo (ej: metodos_pago)"
            placeholder="politicas_envio"
            {...form.field('name')}
          />
          <TextArea
            label="Contenido Inicial"
            placeholder="# Políticas de Envío..."
            {...MARKDOWN}
            {...form.field('content')}
          />
        </Form>
        <DialogActions>
          <Button look="quiet" onClick={control.onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>Crear Documento</Button>
        </DialogActions>
        <PiledDialog of={dialogs} name="replace">
          {(question, document) => (
            <ConfirmDialog
              {...question}
              title="Reemplazar documento"
              confirmLabel="Reemplazar"
              isDangerous
              isBusy={create.isRunning}
              onConfirm={() => void create.run(document)}
            >
              Ya existe un archivo "{document.filename}". ¿Quieres reemplazar su contenido?
            </ConfirmDialog>
          )}
        </PiledDialog>
      </Dialog>
    </>
  )
}
