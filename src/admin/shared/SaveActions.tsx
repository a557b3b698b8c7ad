import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { Button, type ButtonProps } from '@/ui/Button'
import { DialogFooter } from '@/ui/overlays/Dialog'
import { ActionButton } from './ActionButton'
import type { useAction } from './useAction'

/** The end of a dialog that saves a record. It also says if the outcome of a save is unknown. */
export function SaveActions<Input>({
  of,
  form,
  what,
  busy = 'Guardando…',
  onCancel,
  children,
}: {
  of: Pick<
    ReturnType<typeof useAction<Input>>,
    'run' | 'isRunning' | 'isClosed' | 'open' | 'settle'
  >
  form: { submitButton: ButtonProps }
  /** Names the changes while their outcome is unknown: "Los cambios de La Espiga". */
  what: string
  busy?: string
  onCancel: () => void
  children: string
}) {
  const open = of.open as object | undefined
  return (
    <DialogFooter className="grid gap-3">
      <OpenOutcome of={{ open, settle: of.settle }}>{() => what}</OpenOutcome>
      <div className="flex flex-wrap justify-end gap-3 *:flex-1 *:px-3 sm:*:max-w-52">
        <Button look="quiet" onClick={onCancel}>
          Cancelar
        </Button>
        <ActionButton of={of} form={form} whom={null} busy={busy}>
          {children}
        </ActionButton>
      </div>
    </DialogFooter>
  )
}
