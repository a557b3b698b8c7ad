import type { ReactNode } from 'react'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions, DialogPoint } from './Dialog'

/** Asks again before something that can't be undone. */
export function ConfirmDialog({
  isOpen,
  title,
  children,
  confirmLabel,
  cancelLabel = 'Cancelar',
  isDangerous = false,
  isBusy = false,
  onConfirm,
  onClose,
}: {
  isOpen: boolean
  title: string
  children: ReactNode
  confirmLabel: string
  cancelLabel?: string
  isDangerous?: boolean
  isBusy?: boolean
  onConfirm: () => void
  onClose: () => void
}) {
  return (
    <Dialog isOpen={isOpen} title={title} onClose={onClose}>
      <DialogPoint className="pb-5 text-soft">{children}</DialogPoint>
      <DialogActions>
        <Button look="quiet" disabled={isBusy} onClick={onClose}>
          {cancelLabel}
        </Button>
        {/* It works only while the dialog is open: a second tap can still reach it while the dialog
            slides away. */}
        <Button
          look={isDangerous ? 'danger' : 'main'}
          isBusy={isBusy}
          onClick={isOpen ? onConfirm : undefined}
        >
          {confirmLabel}
        </Button>
      </DialogActions>
    </Dialog>
  )
}
