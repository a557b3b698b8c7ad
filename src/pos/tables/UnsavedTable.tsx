import type { DialogControl } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions, DialogPoint } from '@/ui/overlays/Dialog'

/**
 * Asks what to do with a table's unsaved lines on the way to another. Not a `ConfirmDialog`:
 * closing it stays at the table, and only "Cancelar" drops the lines.
 */
export function UnsavedTable({
  label,
  warning,
  isSaving,
  onSave,
  onDrop,
  ...control
}: DialogControl & {
  label: string
  warning: string
  isSaving: boolean
  onSave: () => void
  onDrop: () => void
}) {
  return (
    <Dialog {...control} title={label} isBusy={isSaving}>
      <DialogPoint>
        <p className="text-soft">
          La mesa actual tiene cambios no guardados. Aceptar = guardar y cambiar, Cancelar =
          descartar y cambiar de mesa.
        </p>
        <p className="mt-3 font-semibold empty:hidden">{warning}</p>
      </DialogPoint>
      <DialogActions>
        <Button look="quiet" disabled={isSaving} onClick={onDrop}>
          Cancelar
        </Button>
        <Button data-first-focus isBusy={isSaving} onClick={onSave}>
          Aceptar
        </Button>
      </DialogActions>
    </Dialog>
  )
}
