import { useQuery } from '@tanstack/react-query'
import { type SubmitEvent, useEffect, useId, useState } from 'react'
import { useSearchParams } from 'react-router'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { timeHere } from '@/core/dates/backendClock'
import { formatDateTime, formatFires } from '@/core/format'
import { goTo } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { fiatQuery } from '@/core/money/fiat'
import { isOutcomeUnknown, wasTurnedAway } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { readAgain } from '@/core/net/queryClient'
import { toCents, toNumber } from '@/core/numbers'
import { useLateFailure } from '@/core/writes/useLateFailure'
import { useShownErrors } from '@/core/writes/useShownErrors'
import { useWrite } from '@/core/writes/useWrite'
import { RATES_HOLD_MS } from '@/store/money/rates'
import { Button } from '@/ui/Button'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { EMPTY_PURCHASE, keepBegunPurchase, readBegunPurchase } from './begunPurchase'
import { awaitedBy, awaitPurchase } from './buy/awaited'
import { AwaitedPurchases, type Rejection } from './buy/AwaitedPurchases'
import { BsPayment } from './buy/BsPayment'
import {
  firesAsked,
  firesForUsdt,
  isMended,
  purchaseBody,
  purchaseErrors,
  type PurchaseForm,
  receivingAddress,
} from './buy/purchase'
import { noteSent } from './buy/sentHashes'
import { UnansweredPurchase } from './buy/UnansweredPurchase'
import { UsdtPayment } from './buy/UsdtPayment'
import { useTxVerification } from './buy/useTxVerification'
import { VerificationState } from './buy/VerificationState'
import { FIRE_REQUESTS } from './queries'
import type { FirePurchase, FireRequest } from './records'
import { useDialogRound } from './send/useDialogRound'

export interface BuyFiresModalProps {
  isOpen: boolean
  onClose: () => void
  onBack?: () => void
  rejections?: Rejection[]
}

/** A payment in USDT, as it was when its request went out. */
type SentPayment = Pick<PurchaseForm, 'network' | 'tx_hash'> & { fires: FireRequest['amount'] }

/** The id of the notice that an earlier try got no answer, after its dialog was closed. */
const LATE = 'fires-purchase'

/** The same request may be repeated for this long after a lost answer. */
const JUST_NOW_MS = 10 * 60_000

/**
 * Refuses the proof of an earlier payment: otherwise its sender believes that the new one has
 * been counted. A transaction that still waits is checked again.
 */
function refuseSpent({ status, amount, created_at, reference }: FireRequest): void {
  const isSpent = status === 'approved' || (status === 'pending' && Boolean(reference))
  // A request without a time counts as the new one: refusing it would make its buyer pay again.
  const isEarlier = Date.now() - timeHere(created_at) >= JUST_NOW_MS
  if (!isSpent || !isEarlier) return
  const [proof, other] = reference ? ['esta referencia', 'la'] : ['este hash', 'el']
  const done = status === 'approved' ? 'recibiste' : 'pediste'
  throw new Error(
    `Con ${proof} ya ${done} ${formatFires(amount)} (${formatDateTime(created_at)}). Pega ${other} de tu nuevo pago.`,
  )
}

const PAYMENTS = [
  { value: 'bs', label: 'Pago en Bs' },
  { value: 'crypto', label: 'Pago en USD' },
] as const

export function BuyFiresModal(props: BuyFiresModalProps) {
  const { key, leave, goBack } = useDialogRound(props)
  // Held here because the answer may come after the form was closed and opened again.
  const [unanswered, setUnanswered] = useState(() => readBegunPurchase()?.unanswered ?? null)
  return (
    <Purchase
      key={key}
      {...props}
      {...{ unanswered, setUnanswered }}
      onClose={leave}
      onBack={goBack}
    />
  )
}

/** One purchase: the payment's details, and for USDT the wait for its confirmation. */
function Purchase({
  isOpen,
  onClose,
  onBack,
  rejections,
  unanswered,
  setUnanswered,
}: BuyFiresModalProps & {
  onBack: () => void
  /** The request that got no answer, and may exist. */
  unanswered: FirePurchase | null
  setUnanswered: (purchase: FirePurchase | null) => void
}) {
  const [begun] = useState(readBegunPurchase)
  // Each purchase reads the rates and addresses anew and keeps them while they are valid,
  // because its buyer may have paid by them. Later they are read again.
  const rates = useQuery({
    ...fiatQuery,
    queryKey: [...fiatQuery.queryKey, useId()],
    enabled: isOpen,
    staleTime: RATES_HOLD_MS,
    refetchOnWindowFocus: true,
    initialData: begun?.fiat,
    initialDataUpdatedAt: begun?.ratesReadAt,
  })
  const { data: fiat, isPending, dataUpdatedAt: ratesReadAt } = rates
  const [form, setForm] = useState(begun?.form ?? EMPTY_PURCHASE)
  if (fiat && form.amount && !form.pricedBy) setForm({ ...form, pricedBy: fiat })
  const errors = useShownErrors(purchaseErrors(form, fiat))
  const [sent, setSent] = useState<SentPayment>()
  const verification = useTxVerification(sent?.tx_hash, isOpen)

  const isBs = form.payment === 'bs'
  const address = receivingAddress(form.network, fiat)
  const [params, setParams] = useSearchParams()
  /** Removes the rejection from the address, and `open` with it, which opens the form again. */
  const forgetRejection = () => {
    const others = [...params].filter(([name]) => name !== 'rejected' && name !== 'open')
    if (params.has('rejected')) setParams(others, { replace: true })
  }
  const ask = async (purchase: FirePurchase) => {
    setUnanswered(purchase)
    const path = '/api/economy/request-fires'
    const { request: asked } = await http.post<{ request: FireRequest }>(path, purchase)
    setUnanswered(null)
    awaitPurchase(asked)
    return asked
  }
  const sayLate = useLateFailure(LATE, () => void goTo(paths.wallet({ open: 'buy' })), isOpen)
  const request = useWrite({
    send: async (earlier: string | undefined) => {
      const body = purchaseBody(form, fiat)
      // A corrected amount replaces the lost request only by its id, which sending that again tells.
      const isCorrected = unanswered && isMended(unanswered, body)
      const corrects = isCorrected ? (await ask(unanswered)).id : earlier
      const asked = await ask({ ...body, corrects })
      refuseSpent(asked)
      return asked
    },
    // The balance changes only once the request is approved.
    refreshes: [FIRE_REQUESTS],
    success: isBs
      ? 'Solicitud enviada. Será revisada por un administrador.'
      : 'Solicitud enviada. Verificando transacción en la blockchain...',
    failure: 'Error al enviar solicitud',
    onSuccess: ({ amount }) => {
      toast.dismiss(LATE)
      if (isBs) onClose()
      else {
        setSent({ ...form, fires: amount })
        noteSent(form.tx_hash)
      }
      forgetRejection()
    },
    onFailure: (error) => {
      if (isOutcomeUnknown(error)) return sayLate(true, 'llegó tu pedido de Fuegos')
      // A call that was turned away says nothing about an earlier one.
      setUnanswered(wasTurnedAway(error) ? unanswered : null)
      // Read again, because a request refused as spent may be this very payment: it then shows
      // above the form.
      readAgain([FIRE_REQUESTS])
    },
  })

  useEffect(() => {
    // Kept until its outcome is known, even if the dialog is closed: only the bank has its reference.
    const isBegun = (isOpen || unanswered) && !sent && form !== EMPTY_PURCHASE
    keepBegunPurchase(isBegun ? { form, fiat, ratesReadAt, unanswered } : null)
  }, [isOpen, unanswered, sent, form, fiat, ratesReadAt])

  const change = (changes: Partial<PurchaseForm>) =>
    setForm((current) => ({ ...current, ...changes }))
  const goBack = () => {
    // After a finished payment the next opening shows the empty form.
    if (verification.outcome) onClose()
    onBack()
  }
  const submit = (event: SubmitEvent<HTMLFormElement>) => {
    event.preventDefault()
    if (!errors.check(event.currentTarget)) return
    const earlier = awaitedBy(isBs ? form.bank_reference : form.tx_hash)
    const asked = isBs ? toNumber(firesAsked(form, fiat)) : firesForUsdt(form.usdt_amount, fiat)
    const isChanged = earlier && toCents(earlier.amount) !== toCents(asked)
    // Asked because the old reference may still have been in the clipboard: then the new
    // payment's Fires never come.
    const question = `Con ${isBs ? 'esta referencia' : 'este hash'} ya pediste ${formatFires(earlier?.amount)}. ¿Cambiar ese pedido a ${formatFires(asked)}?`
    if (!isChanged || window.confirm(question)) void request.run(isChanged ? earlier.id : undefined)
  }

  return (
    <Dialog
      isOpen={isOpen}
      title="Comprar Fuegos"
      onClose={onClose}
      onBack={goBack}
      width={sent ? 'normal' : 'columns'}
    >
      {sent ? (
        <VerificationState {...verification} {...sent} onClose={onClose} />
      ) : (
        <form noValidate data-restored={begun !== null || undefined} onSubmit={submit}>
          <div className="grid gap-4 pb-2">
            <AwaitedPurchases rejections={rejections} />
            {unanswered && !request.isRunning && (
              <UnansweredPurchase purchase={unanswered} onDiscard={() => setUnanswered(null)} />
            )}
            <SegmentedChoice
              isLabelHidden
              label="Forma de pago"
              options={PAYMENTS}
              value={form.payment}
              onChange={(payment) => {
                change({ payment })
                errors.hideAll()
              }}
            />
            {isBs ? (
              <BsPayment {...{ form, fiat, errors, change }} isLoading={isPending} />
            ) : (
              <UsdtPayment {...{ form, fiat, errors, change, address }} isLoading={isPending} />
            )}
            <p className="text-note text-soft">
              {isBs
                ? '⚠️ Tu solicitud será revisada por un administrador. Asegúrate de que la referencia sea correcta.'
                : '⚠️ Asegúrate de enviar exactamente el monto y red indicados. El sistema verifica automáticamente.'}
            </p>
          </div>
          <DialogActions>
            <Button look="quiet" disabled={request.isRunning} onClick={onClose}>
              Cancelar
            </Button>
            <Button type="submit" disabled={!isBs && !address} isBusy={request.isRunning}>
              {request.isRunning ? 'Enviando...' : isBs ? 'Enviar Solicitud' : 'Verificar y Enviar'}
            </Button>
          </DialogActions>
        </form>
      )}
      <SignInOnTheSpot />
    </Dialog>
  )
}
