/*
 * Lets one question of a template be changed in a dialog. The stored field becomes a draft through
 * fieldDraft, useKeptForm holds the entries, and the inputs bind to that form by the draft's keys.
 * Submitting hands the changes to the update hook, which was made for this store and field, and
 * the dialog closes once that run answers with something truthy. The options box shows while the
 * chosen type is select, so it follows the unsaved draft and not the stored field.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { UNSAVED, useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { DocumentTemplateField } from '../records'
import { FIELD_TYPES, fieldDraft } from './drafts'
import { useUpdateDocumentField } from './queries'

export function DocumentFieldEditorModal({
  isOpen,
  onClose,
  storeId,
  field,
}: DialogControl & { storeId: WireId; field: DocumentTemplateField }) {
  const update = useUpdateDocumentField(storeId, field)
  // The field's id is part of the key, so entries kept for one question don't turn up in the
  // dialog of another.
  const form = useKeptForm({
    // The entries are kept: the options are copied from the document, in another application.
    keptAs: `document-field:${field.id}`,
    lastsMs: AN_HOUR_MS,
    isOpen,
    initial: fieldDraft(field),
    // The full draft is ignored and just the changes are sent. A falsy answer from run stops at
    // &&, so the dialog isn't closed after a write that failed.
    send: async (_, changes) => (await update.run(changes)) && onClose(),
  })
  return (
    <Dialog
      {...{ isOpen, onClose }}
      title="Editar pregunta"
      note={form.isRestored && UNSAVED}
      ignoresBackdrop
    >
      <Form form={form}>
        <TextField label="Etiqueta visible *" {...form.field('label')} />
        <TextField label="Placeholder" {...form.field('placeholder')} />
        <div className="grid grid-cols-2 items-end gap-4">
          <SelectField label="Tipo de campo" options={FIELD_TYPES} {...form.field('field_type')} />
          <Checkbox label="Requerido" {...form.toggle('is_required')} />
          <TextField label="Mín. caracteres" type="number" min={0} {...form.field('min_length')} />
          <TextField label="Máx. caracteres" type="number" min={0} {...form.field('max_length')} />
        </div>
        <TextField
          label="Regex de validación (opcional)"
          placeholder="Ej: ^[0-9]{8}$"
          autoCapitalize="none"
          spellCheck={false}
          {...form.field('validation_regex')}
        />
        {form.values.field_type === 'select' && (
          <TextArea
            label="Opciones (una por línea, formato valor|Etiqueta)"
            placeholder={'m|Masculino\nf|Femenino'}
            hint={!form.values.options.trim() && 'Sin opciones, nadie puede responder.'}
            {...form.field('options')}
          />
        )}
        <DialogActions>
          <Button look="quiet" onClick={() => form.leave(onClose)}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>Guardar cambios</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
