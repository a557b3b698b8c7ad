import type { ReactNode } from 'react'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import type { FormOf } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { ActionButton } from '../shared/ActionButton'
import type { useAction } from '../shared/useAction'
import { Facts } from './ReviewCard'

/** The last look at a request before its decision. What was typed goes only with "Cancelar". */
export function DecisionDialog<Values extends object>({
  isOpen,
  onClose,
  title,
  facts,
  form,
  action,
  isAccepted,
  acceptance,
  children,
}: {
  isOpen: boolean
  onClose: () => void
  title: ReactNode
  facts: readonly [label: string, value: ReactNode][]
  form: FormOf<Values>
  action: ReturnType<typeof useAction<Values>>
  isAccepted: boolean
  /** "Aprobación". */
  acceptance: string
  /** The fields. */
  children: ReactNode
}) {
  return (
    <Dialog isOpen={isOpen} title={title}>
      <Form form={form}>
        <Facts facts={facts} />
        {children}
        <OpenOutcome of={action}>{() => title}</OpenOutcome>
        <DialogActions>
          <Button look="quiet" disabled={form.isSending} onClick={onClose}>
            Cancelar
          </Button>
          <ActionButton
            of={action}
            form={form}
            whom={null}
            className={
              isAccepted
                ? '[--color-accent:var(--color-good)]'
                : '[--color-accent:var(--color-bad)]'
            }
          >
            Confirmar {isAccepted ? acceptance : 'Rechazo'}
          </ActionButton>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
