/*
 * Runs a withdrawal through one form in two stages: a first submit checks the fields and requests
 * a one-time code, and a later one verifies the code and sends the order. The form, the code and
 * the sending each have their own hook, and this component ties them together, so that a change of
 * payment method or an order without an answer cancels the code. While a code is out and the order
 * isn't running, the form and the code's time are written to a kept draft, from which a later
 * mount resumes.
 */
import { type FormEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { NoWayForCodes } from '@/accounts/NoWayForCodes'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { useOneTimeCode } from '@/accounts/useOneTimeCode'
import { formatAmount, formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import { useBalance } from '@/core/money/balance'
import type { FiatContext } from '@/core/money/fiat'
import type { User } from '@/core/session/user'
import { ClosableFields } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { Figures } from '@/ui/Figures'
import { Dialog, DialogActions, DialogColumns } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { begunWithdrawal } from './begunWithdrawal'
import type { PayoutMethod } from './payoutQueries'
import { CodePanel } from './withdrawal/CodePanel'
import { withdrawalFigures } from './withdrawal/figures'
import { addressError, PayoutFields } from './withdrawal/PayoutFields'
import { useObstacles } from './withdrawal/useObstacles'
import { type PayoutForm, usePayoutForm } from './withdrawal/usePayoutForm'
import { useWithdrawal } from './withdrawal/useWithdrawal'
import { WITHDRAW_MIN_FIRES } from './withdrawalTerms'

export interface WithdrawModalProps {
  isOpen: boolean
  onClose: () => void
  user: User | null
  fiatContext: FiatContext | undefined
  onBack?: () => void
}

const METHODS: { value: PayoutMethod; label: string }[] = [
  { value: 'bs', label: 'Bolívares (Bs)' },
  { value: 'usdt_tron', label: 'USDT (TRON)' },
]

/** What is wrong even though no field is empty, or what is still missing. */
function missingText(form: PayoutForm): string | null {
  // Returns the first fault only. Cédula and phone come first because both methods need them;
  // after that just the chosen method's own field counts, so a blank wallet address doesn't stop a
  // payment in bolívares. Spaces alone count as empty. The amount isn't looked at here: its limit
  // goes to the amount field as `refusal`.
  if (!form.cedula.trim() || !form.telefono.trim()) return 'Cédula y teléfono son requeridos'
  if (form.payout_method === 'bs') return form.bank_code ? null : 'Selecciona un banco'
  return form.wallet_address.trim() ? addressError(form) : 'La dirección de wallet es requerida'
}

/** Turns Fires into money at the user's bank or wallet, behind a one-time code. */
export function WithdrawModal({ isOpen, user, fiatContext, ...ways }: WithdrawModalProps) {
  const navigate = useNavigate()
  // Read once, on the first render, so that the code's time and the form come from the same
  // snapshot. What the effect below writes later doesn't alter it.
  const [begun] = useState(begunWithdrawal.read)
  const code = useOneTimeCode('withdrawal_request', begun?.codeSentAt)
  const { form, hasSavedData, isRestored, change, forget, reset } = usePayoutForm(
    user?.id,
    isOpen,
    begun?.form,
    code.isRequested || code.isRunning,
  )
  /** Whether the user closed it. A dialog that only lies below another keeps its state. */
  const wasClosed = useRef(false)
  // Wraps a way out and returns the handler for it, so that closing and going back both leave the
  // same marks. The flag is set before `way` runs, because the next opening reads it to tell a
  // real close from a dialog that was only covered.
  const leaveBy = (way: () => void) => () => {
    // Said because closing doesn't cancel a withdrawal that is being sent.
    if (code.isChecking) toast('Tu retiro sigue en camino.')
    wasClosed.current = true
    forget()
    way()
  }
  const onClose = leaveBy(ways.onClose)
  // A success leaves through the same wrapped `onClose` as the user does, so it also sets
  // `wasClosed` and calls `forget`. The form is reset last, after the dialog has been told to
  // close.
  const withdrawal = useWithdrawal({
    onSuccess: () => {
      code.cancel()
      onClose()
      reset()
    },
    // The code is used up: another try needs a new one.
    onUnanswered: code.cancel,
  })
  const { fires: balance } = useBalance()
  const figures = withdrawalFigures(form.fires_amount, fiatContext)
  // `Number.isInteger` is also false for `NaN`, so an amount that can't be read as a number is
  // refused. With the minimum of 100 that the field names, 100.5 fails the first test, 99 fails
  // the second, and 100 passes both.
  const isAllowedAmount = Number.isInteger(figures.amount) && figures.amount >= WITHDRAW_MIN_FIRES
  // Measured against the total to be deducted, not the bare amount, since the total is what leaves
  // the wallet.
  const obstacles = useObstacles(figures.total, isOpen)
  const isUnanswered = withdrawal.open !== undefined
  const isInDollars = form.payout_method === 'usdt_tron'
  // A sum in bolívares that is null shows as `---`, so that a missing figure isn't taken for zero.
  const received = isInDollars
    ? `${formatAmount(figures.usd)} USD`
    : `${figures.bs === null ? '---' : formatAmount(figures.bs)} Bs`

  // Once the order is being sent, the code is used up.
  const codeSentAt = withdrawal.isRunning ? null : code.sentAt
  // A closed withdrawal starts anew once its kept state is gone: the state was too old, or its
  // owner has saved another account since, and the former one must not be paid.
  const beginAnew = useEffectEvent(() => {
    // The effect also runs when the dialog closes, and then there is nothing to decide.
    if (!isOpen) return
    // All three must hold: the user closed the dialog, this component still counts a code as sent,
    // and the kept draft can't be read any more. If the draft is still there, the withdrawal goes
    // on where it stopped.
    if (wasClosed.current && codeSentAt !== null && !begunWithdrawal.read()) {
      code.cancel()
      reset()
    }
    // Lowered on every opening, so that a later return from under another dialog isn't mistaken
    // for a reopening.
    wasClosed.current = false
  })
  // The effect event reads the current code and draft, while the effect depends on `isOpen` alone.
  // With the code's time as a dependency it would also run in the middle of a withdrawal.
  useEffect(() => beginAnew(), [isOpen])
  // After the effect above, which looks at what was kept.
  useEffect(
    () => begunWithdrawal.keep(codeSentAt === null ? null : { form, codeSentAt, isOpen }),
    [form, codeSentAt, isOpen],
  )

  // Serves both stages. The fields are checked each time, before a code is requested and again
  // before it is verified, so an order with a missing field doesn't go out.
  const submit = (event: FormEvent) => {
    event.preventDefault()
    const missing = missingText(form)
    if (missing) toast.error(missing)
    else if (!code.isRequested) code.request()
    else {
      // The order is built from the form of this render. Texts are trimmed, as they were for the
      // check, the typed amount gives way to the parsed number, and `network` is sent as `TRON`
      // for both methods.
      code.verify(() =>
        withdrawal.run({
          ...form,
          cedula: form.cedula.trim(),
          telefono: form.telefono.trim(),
          wallet_address: form.wallet_address.trim(),
          fires_amount: figures.amount,
          network: 'TRON',
        }),
      )
    }
  }

  // Shared by the two layouts below. Cancel has two meanings: while the code is being checked it
  // cancels the code and leaves the dialog open, otherwise it closes the dialog. It is disabled
  // once the order is running. The submit button is blocked by a requested code, by an earlier
  // withdrawal without an answer and by any obstacle.
  const actions = (
    <>
      <Button
        look="quiet"
        disabled={withdrawal.isRunning}
        onClick={code.isChecking ? code.cancel : onClose}
      >
        Cancelar
      </Button>
      <Button
        type="submit"
        look={code.isRequested ? 'quiet' : 'main'}
        disabled={code.isRequested || isUnanswered || obstacles.length > 0}
        isBusy={code.isRunning || withdrawal.isRunning}
      >
        {code.isRequested
          ? 'Esperando OTP...'
          : withdrawal.isRunning
            ? 'Procesando...'
            : 'Confirmar Retiro'}
      </Button>
    </>
  )

  // Once a code is requested, its panel, with the sum that leaves and the sum that arrives, takes
  // the place of the unanswered withdrawal and the obstacles, and the buttons move along with it.
  return (
    <Dialog
      isOpen={isOpen}
      title="Solicitar Retiro"
      onClose={onClose}
      onBack={ways.onBack && leaveBy(ways.onBack)}
      width="columns"
    >
      <div className="mb-4 empty:hidden">
        <NoWayForCodes
          code={code}
          onOpenContact={() => {
            // Closes first, so that the dialog's marks are set before the route changes and it
            // doesn't stay open over the contact page.
            onClose()
            void navigate(paths.myContact)
          }}
        />
      </div>
      <form data-restored={isRestored || undefined} onSubmit={submit}>
        {/* Closed while the code is being checked: the withdrawal is sent as it was then. */}
        <ClosableFields isClosed={code.isChecking || withdrawal.isClosed}>
          <DialogColumns
            aside={
              <>
                <MoneyField
                  required
                  refusal={isAllowedAmount ? undefined : 'Mínimo: 100 fuegos, sin decimales'}
                  label="Cantidad de Fuegos *"
                  hint={isInDollars ? 'Mínimo: 100 fuegos (retiro en USD)' : 'Mínimo: 100 fuegos'}
                  sign="🔥"
                  aside={`Disponible ${formatAmount(balance)}`}
                  value={form.fires_amount}
                  onChange={(fires_amount) => change({ fires_amount })}
                />
                <Figures
                  isCompact
                  figures={[
                    { label: 'Cantidad a retirar:', value: formatFires(figures.amount) },
                    { label: 'Comisión plataforma (5%):', value: formatFires(figures.fee) },
                    { label: 'Total a deducir:', value: formatFires(figures.total), isTotal: true },
                  ]}
                />
              </>
            }
          >
            <SegmentedChoice
              isLabelHidden
              label="Método de pago"
              options={METHODS}
              value={form.payout_method}
              onChange={(payout_method) => {
                // A code requested for one method isn't carried over to the other: the account to
                // be paid is a different one, so the user has to confirm again.
                change({ payout_method })
                code.cancel()
              }}
            />
            {/* On a phone it stands where it is seen without scrolling. */}
            <div className="md:order-last">
              <Notice>
                {isInDollars
                  ? `Recibirás aproximadamente ${received}. La tasa es 1 USD ≈ ${figures.firesPerUsd} 🔥.`
                  : `Recibirás ${received}.`}
                {!isInDollars &&
                  figures.bcvRate !== null &&
                  ` Tasa BCV: ${formatAmount(figures.bcvRate)} Bs.`}{' '}
                El proceso puede tardar hasta 48 horas hábiles.
              </Notice>
            </div>
            <PayoutFields form={form} onChange={change} />
            {!hasSavedData && (
              <p className="text-note text-soft">
                💡 Puedes guardar tus datos de retiro en{' '}
                <strong>Mis Datos → Datos de Retiro</strong> para prellenar automáticamente en
                futuras solicitudes.
              </p>
            )}
          </DialogColumns>
        </ClosableFields>
        {code.isRequested ? (
          <div className="grid gap-4 md:ml-auto md:w-1/2 md:pl-4">
            <CodePanel code={code} isWithdrawing={withdrawal.isRunning}>
              <Figures
                figures={[
                  { label: 'Sale de tu billetera:', value: formatFires(figures.total) },
                  { label: 'Recibirás:', value: received, isTotal: true },
                ]}
              />
            </CodePanel>
            <div className="flex gap-3 *:flex-1 *:px-3">{actions}</div>
          </div>
        ) : (
          <DialogActions>
            <div className="min-w-full px-0! empty:hidden">
              <OpenOutcome of={withdrawal}>
                {({ fires_amount }) =>
                  `No recibimos respuesta a tu retiro de ${formatFires(fires_amount)}. Lo comprobamos en cuanto vuelva la conexión.`
                }
              </OpenOutcome>
              {!isUnanswered && obstacles.length > 0 && (
                <Notice tone="warning">
                  {obstacles.map((text) => (
                    <p key={text}>{text}</p>
                  ))}
                </Notice>
              )}
            </div>
            {actions}
          </DialogActions>
        )}
      </form>
      <SignInOnTheSpot />
    </Dialog>
  )
}
