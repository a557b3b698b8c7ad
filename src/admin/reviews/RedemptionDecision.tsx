/*
 * Decides one withdrawal: an acceptance records the payment that was made, a rejection records a
 * reason. The form checks that the one required text is there before it runs the action, which
 * then calls `sendDecision` with the verdict and the typed values. While an acceptance is open,
 * `useTaking` is told so, and what it returns feeds the notice about other payers. After a success
 * the action closes the dialog.
 */
import { CircleCheck, CircleX } from 'lucide-react'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import type { PaymentMade, Redemption } from '../reviewRecords'
import { DecisionDialog } from './DecisionDialog'
import { amountOf, OtherPayee, OtherPayer, payeeOf, paymentOf, useTaking } from './payee'
import { REDEMPTIONS, redemptionsIn } from './queries'
import { Facts } from './ReviewCard'
import type { DecisionProps } from './ReviewPage'
import { type Decided, useDecision } from './useDecision'

/** The `name` of decisions about withdrawals. */
export const REDEMPTION = 'redemption'

/**
 * One shape serves both verdicts, though the dialog shows only the fields of one. `sendDecision`
 * picks out those that belong to the verdict.
 */
const EMPTY = { transaction_id: '', proof_url: '', notes: '', reason: '' }

async function sendDecision(
  id: WireId,
  { isAccepted, typed }: Decided<typeof EMPTY>,
): Promise<unknown> {
  // Splits the shared shape, so that an acceptance carries no `reason` and a rejection carries
  // nothing else.
  const { reason, ...payment } = typed
  try {
    // The `await` matters: if the bare promise were returned, a failed request would bypass the
    // `catch` below and never be logged.
    return isAccepted
      ? await http.post(apiPath`/api/market/redeems/${id}/accept`, payment satisfies PaymentMade)
      : await http.post(apiPath`/api/market/redeems/${id}/reject`, { reason })
  } catch (error) {
    logFailure('Error processing redemption:', error)
    // Thrown again because the caller must see the failure. Without this the function would
    // resolve with undefined, just like a request that worked.
    throw error
  }
}

export function RedemptionDecision({
  of: redemption,
  isAccepted,
  ...control
}: DecisionProps<Redemption>) {
  const action = useDecision(redemption, {
    name: REDEMPTION,
    readOf: redemptionsIn,
    accepted: 'completed',
    deciderOf: ({ processed_by_username }) => processed_by_username,
    refreshes: [REDEMPTIONS],
    send: (decided: Decided<typeof EMPTY>) => sendDecision(redemption.id, decided),
    success: (isPaid) =>
      doneWith(
        isPaid ? 'Canje aceptado exitosamente' : 'Canje rechazado',
        redemption.username,
        amountOf(redemption),
      ),
    failure: 'Error al procesar canje',
    onSuccess: control.onClose,
  })
  // The key holds the withdrawal and the verdict, so for the id 7 the drafts `redemption:7:true`
  // and `redemption:7:false` stay apart. A half-written reason can't turn up in an acceptance.
  const form = useKeptForm({
    // Kept while the payment's ID is copied from the bank's app.
    keptAs: `redemption:${redemption.id}:${isAccepted}`,
    isOpen: control.isOpen,
    initial: EMPTY,
    dropsWork: true,
    send: (typed) => {
      // The required field depends on the verdict: the transaction's ID for an acceptance, the
      // reason for a rejection. Text of spaces alone counts as missing.
      if ((isAccepted ? typed.transaction_id : typed.reason).trim()) {
        return action.run({ isAccepted, typed })
      }
      toast.error(
        isAccepted ? 'El ID de transacción es requerido' : 'La razón del rechazo es requerida',
      )
      // Reached only when the required text is missing. The action hasn't run, so no request was
      // made.
      return false
    },
  })
  // True only for an open acceptance that isn't late. Looking at a rejection, or at a withdrawal
  // that is already decided, must not count as beginning to pay.
  const openedBy = useTaking(redemption, isAccepted && control.isOpen && !control.isLate)
  const Icon = isAccepted ? CircleCheck : CircleX
  return (
    <DecisionDialog
      {...{ ...control, form, action, isAccepted }}
      title={
        <span className="flex items-center gap-2">
          <Icon className={isAccepted ? 'text-good' : 'text-bad'} />
          {isAccepted ? 'Aceptar Canje' : 'Rechazar Canje'}
        </span>
      }
      username={redemption.username}
      amount={['Monto:', amountOf(redemption)]}
      payment={paymentOf(redemption)}
      isPaidOut
      acceptance="Aceptación"
    >
      {/* Names the receiver, as two withdrawals may have the same amount. */}
      <Facts facts={payeeOf(redemption)} />
      {isAccepted && <OtherPayee of={redemption} />}
      <OtherPayer among={openedBy} />
      {isAccepted ? (
        <>
          <TextField
            isLabelHidden
            label="ID de Transacción *"
            placeholder="ID de Transacción *"
            data-first-focus
            autoComplete="off"
            spellCheck={false}
            {...form.field('transaction_id')}
          />
          <TextField
            isLabelHidden
            label="URL del Comprobante (opcional)"
            placeholder="URL del Comprobante (opcional)"
            inputMode="url"
            autoComplete="off"
            {...form.field('proof_url')}
          />
          <TextArea
            isLabelHidden
            label="Notas (opcional)"
            placeholder="Notas (opcional)"
            hint="Las lee quien recibe el pago."
            {...form.field('notes')}
          />
        </>
      ) : (
        <TextArea
          isLabelHidden
          label="Razón del rechazo *"
          placeholder="Razón del rechazo *"
          {...form.field('reason')}
        />
      )}
    </DecisionDialog>
  )
}
