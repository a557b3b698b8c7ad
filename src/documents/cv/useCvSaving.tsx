import { type DialogPile, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { isRenewingSession } from '@/core/session/useSessionRenewal'
import { useWrite } from '@/core/writes/useWrite'
import { ConfirmDialog } from '@/ui/overlays/ConfirmDialog'
import { toast } from '@/ui/overlays/toast'
import type { CvDraft } from './CvDraft'

interface Dialogs {
  unsaved: { go: () => void }
}

/** The saves of the editor's buttons. Leaving the editor saves first. */
export function useCvSaving(draft: CvDraft, isUnsaved: boolean) {
  const dialogs = useDialogPile<Dialogs>()
  const save = useWrite({
    send: (_reason: 'asked' | 'pdf' | 'back' | 'store') => draft.save(),
    // Each button shows only its own save as running; the draft keeps them in order.
    rowOf: (reason) => reason,
    refreshes: { nothingBecause: 'the draft does, also once the editor is gone' },
    failure: 'Error al guardar',
    // A PDF and the way back to the store have messages of their own.
    onSuccess: (_answer, reason) => {
      if (reason === 'asked' || reason === 'back') toast.success('Guardado')
    },
  })

  const leave = async (reason: 'back' | 'store', go: () => void) => {
    if (save.isRunningFor('back') || save.isRunningFor('store')) return
    if (!isUnsaved || (await save.run(reason))) go()
    else if (!isRenewingSession()) dialogs.open('unsaved', { go })
  }
  return { save, leave, dialogs }
}

/** Asks before leaving after a failed save. */
export const UnsavedCv = ({ dialogs, draft }: { dialogs: DialogPile<Dialogs>; draft: CvDraft }) => (
  <PiledDialog of={dialogs} name="unsaved">
    {(control, { go }) => (
      <ConfirmDialog
        {...control}
        title="No pudimos guardar tu CV"
        cancelLabel="Seguir editando"
        confirmLabel="Salir sin guardar"
        isDangerous
        onConfirm={() => {
          draft.discard()
          go()
        }}
      >
        Tus cambios siguen aquí. Si sales ahora, se perderá lo que no se haya guardado.
      </ConfirmDialog>
    )}
  </PiledDialog>
)
