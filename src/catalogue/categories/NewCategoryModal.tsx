/*
 * Asks for the name and optional order of a new category in a dialog. The form hook does the
 * checking and sending, and closes the dialog once the category is created.
 */
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { useNewCategoryForm } from './categoryWrites'

export function NewCategoryModal({ isOpen, onClose, store }: DialogControl & { store: Store }) {
  const form = useNewCategoryForm(store, onClose)
  // The form is reset in `onClosed`, after cancelling too, so an abandoned entry isn't there at
  // the next opening.
  return (
    <Dialog {...{ isOpen, onClose }} title="Nueva categoría" onClosed={form.reset}>
      <Form form={form}>
        <TextField label="Nombre" autoFocus {...form.field('name')} />
        <TextField label="Orden (opcional)" type="number" {...form.field('sortOrder')} />
        <DialogActions>
          <Button look="quiet" onClick={onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton}>
            {form.isSending ? 'Guardando…' : 'Guardar categoría'}
          </Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
