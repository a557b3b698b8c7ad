import type { ReactNode } from 'react'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import type { FormOf } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { ActionButton } from '../shared/ActionButton'
import type { useAction } from '../shared/useAction'
import type { Fact } from './ReviewCard'

/** The last look at a request before its decision. What was typed goes only with "Cancelar". */
export function DecisionDialog<Values extends object>({
  isOpen,
  onClose,
  title,
  username,
  amount,
  proof,
  form,
  action,
  isAccepted,
  acceptance,
  children,
}: {
  isOpen: boolean
  onClose: () => void
  title: ReactNode
  username: string | undefined
  amount: Fact
  /** What it was paid with, as it gets checked. */
  proof?: Fact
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
        <dl className="divide-y divide-line rounded-card border border-line bg-raised px-4">
          <Line fact={['Usuario:', username]} className="font-semibold" />
          <Line fact={amount} className="text-title" />
          {proof && <Line fact={proof} className="font-mono font-semibold select-all" />}
        </dl>
        {children}
        <OpenOutcome of={action}>{() => title}</OpenOutcome>
        <DialogActions>
          <Button
            look="quiet"
            className="flex-none! px-5!"
            disabled={form.isSending}
            onClick={onClose}
          >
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

const Line = ({ fact: [label, value], className }: { fact: Fact; className: string }) => (
  <div className="flex items-center justify-between gap-4 py-2.5">
    <dt className="text-soft">{label}</dt>
    <dd className={cx('min-w-0 text-right wrap-anywhere', className)}>{value}</dd>
  </div>
)
