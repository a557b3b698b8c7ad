import { useQuery } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { PasswordConfirmModal } from '@/accounts/PasswordConfirmModal'
import { isOutcomeUnknown } from '@/core/failures'
import { http } from '@/core/http'
import { randomId } from '@/core/numbers'
import { useWrite } from '@/core/useWrite'
import { Dialog } from '@/ui/Dialog'
import { BALANCE_READS, walletQueries } from './queries'
import type { TransferRequest } from './records'
import { TransferConfirmation } from './send/TransferConfirmation'
import { TransferFields } from './send/TransferFields'
import { transferCost, type TransferForm, transferIdentity } from './transfer'
import { useDialogRound } from './useDialogRound'

export interface SendFiresModalProps {
  isOpen: boolean
  onClose: () => void
  currentBalance: number
  onSuccess?: (answer: unknown) => void
  onBack?: () => void
}

export function SendFiresModal(props: SendFiresModalProps) {
  const { key, leave, goBack } = useDialogRound(props)
  return <Transfer key={key} {...props} onClose={leave} onBack={goBack} />
}

/** One transfer, from the empty form to the money on its way. */
function Transfer({
  isOpen,
  onClose,
  currentBalance,
  onSuccess,
  onBack,
}: SendFiresModalProps & { onBack: () => void }) {
  const [form, setForm] = useState<TransferForm>({ to_wallet_id: '', amount: '' })
  const [step, setStep] = useState<'form' | 'password' | 'confirmation'>('form')
  /** The transfer whose answer never came: it may have been carried out. */
  const [unanswered, setUnanswered] = useState<string>()
  const { data: lookup } = useQuery(walletQueries.lookup(form.to_wallet_id))
  const cost = transferCost(form.amount, lookup?.is_store_wallet === true)

  // Each transfer keeps its own id while this dialog works on it. Trying it again can't send it
  // twice, and an edited one is never taken for the one before.
  const operationIds = useRef(new Map<string, string>())
  const operationIdOf = (identity: string) => {
    const id = operationIds.current.get(identity) ?? randomId()
    operationIds.current.set(identity, id)
    return id
  }

  const identity = transferIdentity(form)
  const amount = form.amount.replace(/\.$/, '')
  const sending = useWrite({
    send: () => {
      const { to_wallet_id } = form
      const client_operation_id = operationIdOf(identity)
      const request: TransferRequest = { to_wallet_id, amount, client_operation_id }
      return http.post('/api/economy/transfer', request)
    },
    refreshes: BALANCE_READS,
    refreshesUser: true,
    success: `${amount.replace('.', ',')} fuegos enviados exitosamente`,
    failure: 'Error al enviar fuegos',
    onSuccess: (answer) => {
      onSuccess?.(answer)
      onClose()
    },
    onFailure: (error) => {
      setUnanswered(isOutcomeUnknown(error) ? identity : undefined)
      setStep('form')
    },
  })

  return (
    <Dialog
      isOpen={isOpen}
      title={step === 'confirmation' ? 'Confirmar Envío' : 'Enviar Fuegos'}
      onClose={onClose}
      onBack={step === 'confirmation' ? () => setStep('form') : onBack}
    >
      {step === 'confirmation' ? (
        <TransferConfirmation
          {...{ form, cost }}
          isSending={sending.isRunning}
          onCancel={() => setStep('form')}
          onConfirm={() => sending.run()}
        />
      ) : (
        <TransferFields
          {...{ form, cost, lookup }}
          balance={currentBalance}
          isUnanswered={unanswered === identity}
          onChange={setForm}
          onContinue={() => setStep('password')}
        />
      )}
      <PasswordConfirmModal
        isOpen={step === 'password'}
        action="enviar fuegos"
        onSuccess={() => setStep('confirmation')}
        // It also closes after a success, which has moved on by then.
        onClose={() => setStep((current) => (current === 'password' ? 'form' : current))}
      />
      <SignInOnTheSpot />
    </Dialog>
  )
}
