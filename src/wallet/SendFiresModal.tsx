/*
 * Sends Fires to another wallet in three steps: the form, a password check laid over it, and a
 * confirmation that starts the request. The outer component only supplies the key under which a
 * transfer is mounted; the inner one holds the typed form and the step. The confirmed form goes
 * through an operation that can stay open without an answer. That open transfer is compared with
 * the form by identity, which decides whether the fields count as unanswered or are held.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { PasswordConfirmModal } from '@/accounts/PasswordConfirmModal'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { formatFires, wordFor } from '@/core/format'
import { asText, record } from '@/core/kept'
import { goTo } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { moneyMoved } from '@/core/money/balance'
import { isOutcomeUnknown } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useLateFailure } from '@/core/writes/useLateFailure'
import { useOperation } from '@/core/writes/useOperation'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { walletQueries } from './queries'
import type { TransferRequest } from './records'
import { transferCost, type TransferForm, transferIdentity } from './send/transfer'
import { TransferConfirmation } from './send/TransferConfirmation'
import { TransferFields } from './send/TransferFields'
import { useDialogRound } from './send/useDialogRound'

export interface SendFiresModalProps {
  isOpen: boolean
  onClose: () => void
  /** The address that the form begins with, such as a scanned one. */
  recipient?: string
  onSuccess?: (answer: unknown) => void
  onBack?: () => void
}

/**
 * When `key` changes, React discards the inner component with its form and step, and mounts one
 * that starts from the initial values. `leave` and `goBack` stand after the spread, so they
 * replace the caller's `onClose` and `onBack`; put before it, they would be overwritten.
 */
export function SendFiresModal(props: SendFiresModalProps) {
  const { key, leave, goBack } = useDialogRound(props)
  return <Transfer key={key} {...props} onClose={leave} onBack={goBack} />
}

/** One transfer, from the empty form to the money on its way. */
function Transfer({
  isOpen,
  onClose,
  recipient = '',
  onSuccess,
  onBack,
}: SendFiresModalProps & { onBack: () => void }) {
  // `recipient` is only the first value: if the prop changes while this stays mounted, the typed
  // address remains.
  const [form, setForm] = useState<TransferForm>({ to_wallet_id: recipient, amount: '' })
  const [step, setStep] = useState<'form' | 'password' | 'confirmation'>('form')
  const { data: lookup } = useQuery(walletQueries.lookup(form.to_wallet_id))
  // Until the lookup has answered, the strict comparison gives false, so the cost is that of a
  // wallet that isn't a store's and may change when the answer comes.
  const cost = transferCost(form.amount, lookup?.is_store_wallet === true)
  /** An earlier transfer that was sent in place of the confirmed one. */
  const [settledFirst, setSettledFirst] = useState<TransferForm>()

  const sayLate = useLateFailure(
    'transfer',
    () => void goTo(paths.wallet({ open: 'send' })),
    isOpen,
  )
  // Uses the same identity as the operation, so both agree on what counts as the same transfer.
  const isInForm = (transfer: TransferForm) => transferIdentity(transfer) === transferIdentity(form)
  const sending = useOperation({
    name: 'transfer',
    input: record<TransferForm>({ to_wallet_id: asText, amount: asText }),
    identity: transferIdentity,
    // The operation supplies the id, which travels beside the address and the amount. The retry
    // text below promises that a repeat isn't sent twice, so don't make a fresh id here.
    send: (transfer: TransferForm, client_operation_id) => {
      const request: TransferRequest = { ...transfer, client_operation_id }
      return http.post('/api/economy/transfer', request)
    },
    movesMoney: true,
    failure: 'Error al enviar fuegos',
    onSuccess: (answer, transfer) => {
      onSuccess?.(answer)
      // Another tab's transfer may still have been open. It is sent before the confirmed one.
      if (step === 'confirmation' && !isInForm(transfer)) return setSettledFirst(transfer)
      // The amount is text with a decimal point, shown with a comma: `12.5` becomes `12,5`.
      const { amount } = transfer
      toast.success(
        `${amount.replace('.', ',')} ${wordFor(amount, 'fuego enviado', 'fuegos enviados')} exitosamente`,
      )
      if (isInForm(transfer)) onClose()
    },
    // Goes back to the form because an open transfer and its retry are shown there, not in the
    // confirmation. The late message is kept for an outcome that is unknown.
    onFailure: (error, { amount }) => {
      setStep('form')
      if (isOutcomeUnknown(error)) sayLate(true, `salió tu envío de ${formatFires(amount)}`)
    },
    // Only the transfer that is typed here closes the dialog. For another one the form stays as it
    // is.
    onDoneElsewhere: (transfer) => {
      if (!isInForm(transfer)) return
      void moneyMoved()
      toast('Este envío ya se realizó en otra pestaña.', { duration: 5000 })
      onClose()
    },
  })
  // For the dialog's own close, which must also leave the operation. The handlers above call
  // `onClose` directly.
  const close = () => {
    sending.leave()
    onClose()
  }

  // Only `confirmation` swaps the body, so at the `password` step the fields stay mounted under
  // the password dialog. Back leads from the confirmation to the form, and from the form out of
  // the dialog.
  return (
    <Dialog
      isOpen={isOpen}
      title={step === 'confirmation' ? 'Confirmar Envío' : 'Enviar Fuegos'}
      onClose={close}
      onBack={step === 'confirmation' ? () => setStep('form') : onBack}
    >
      {step === 'confirmation' ? (
        <TransferConfirmation
          {...{ form, cost, settledFirst }}
          recipient={lookup?.store_name || lookup?.owner_name}
          isSending={sending.isRunning}
          onCancel={() => setStep('form')}
          onConfirm={() => sending.run(form)}
        />
      ) : (
        <TransferFields
          {...{ form, cost, lookup }}
          isUnanswered={sending.open !== undefined && isInForm(sending.open)}
          // While another transfer is open, this one can't be confirmed: the open one would be sent
          // first, and that is for its owner to decide.
          isHeld={sending.isRunning || (sending.open !== undefined && !isInForm(sending.open))}
          onChange={setForm}
          onContinue={() => setStep('password')}
        >
          <OpenOutcome of={sending} action="Reintentar envío" onDiscard={sending.discard}>
            {({ amount, to_wallet_id }) => (
              <>
                No recibimos respuesta a tu envío de {formatFires(amount)} a{' '}
                <span className="wrap-anywhere">{to_wallet_id}</span>. Reinténtalo: no se enviará
                dos veces. Si ya lo repetiste en otro dispositivo, descártalo. Revisa antes tu
                historial.
              </>
            )}
          </OpenOutcome>
        </TransferFields>
      )}
      <PasswordConfirmModal
        isOpen={step === 'password'}
        action="enviar fuegos"
        onSuccess={() => setStep('confirmation')}
        // `onClose` also runs after a success, when the next step is already shown.
        onClose={() => setStep((current) => (current === 'password' ? 'form' : current))}
      />
      <SignInOnTheSpot />
    </Dialog>
  )
}
