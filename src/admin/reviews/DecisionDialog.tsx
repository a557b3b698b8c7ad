/*
 * Lays out the dialog in which an administrator confirms or rejects one request, whatever its
 * kind. The caller owns the form and the action and passes both in, with the facts to compare and
 * the fields as children. The facts stand above the fields, and the outcome and the buttons below
 * them. The confirming button gets both the form and the action, while "Cancelar" only calls
 * `onClose`.
 */
import type { QueryKey } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { ClosableFields, Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import type { FormOf } from '@/core/writes/useForm'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { ActionButton } from '../shared/ActionButton'
import type { Fact, Review } from './ReviewCard'
import type { useDecision } from './useDecision'

/** The last check of a request before its decision. Only "Cancelar" drops what was typed. */
export function DecisionDialog<Typed extends object>({
  isOpen,
  onClose,
  isLate,
  title,
  username,
  amount,
  payment,
  isPaidOut = false,
  proof,
  form,
  action,
  isAccepted,
  acceptance,
  children,
}: {
  isOpen: boolean
  onClose: () => void
  /**
   * The warning for this waits while the dialog's own action is running, as that very decision may
   * be what settles the request.
   */
  isLate: boolean
  title: ReactNode
  username: string | undefined
  amount: Fact
  /**
   * With null the line "Pago:" is left out, and the amount stands alone.
   */
  payment: string | null
  /** Whether the payment is shown larger than the Fires, as on the card. */
  isPaidOut?: boolean
  /** The data by which the payment is checked. */
  proof?: Fact
  form: FormOf<Typed>
  /**
   * Its `isClosed` also closes the caller's fields, so that what was typed can't change under a
   * decision that is under way.
   */
  action: ReturnType<typeof useDecision<Review, QueryKey, Typed>>
  /**
   * Picks the colour and the last word of the button: with the acceptance "Aprobación" it reads
   * "Confirmar Aprobación", or else "Confirmar Rechazo".
   */
  isAccepted: boolean
  /** The word for accepting: "Aprobación". */
  acceptance: string
  children: ReactNode
}) {
  return (
    <Dialog isOpen={isOpen} title={title}>
      <Form form={form}>
        <dl className="divide-y divide-line rounded-card border border-line bg-raised px-4">
          <Line fact={['Usuario:', username]} className="font-semibold" />
          <Line fact={amount} className={isPaidOut ? 'text-section' : 'text-title'} />
          {payment && (
            <Line fact={['Pago:', payment]} className={isPaidOut ? 'text-title' : 'text-section'} />
          )}
          {proof && <Line fact={proof} className="font-mono font-semibold select-all" />}
        </dl>
        {isLate && isOpen && !action.isRunning && (
          <Notice tone="warning">Esto ya tiene una decisión, tuya o de otro administrador.</Notice>
        )}
        <ClosableFields isClosed={action.isClosed}>{children}</ClosableFields>
        <OpenOutcome of={action}>{() => `Tu decisión sobre lo que pidió ${username}.`}</OpenOutcome>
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

/**
 * `min-w-0` and `wrap-anywhere` let a long value without spaces, such as a transaction hash, break
 * inside its row instead of pushing it wider than the dialog.
 */
const Line = ({ fact: [label, value], className }: { fact: Fact; className: string }) => (
  <div className="flex items-center justify-between gap-4 py-2.5">
    <dt className="text-soft">{label}</dt>
    <dd className={cx('min-w-0 text-right wrap-anywhere', className)}>{value}</dd>
  </div>
)
