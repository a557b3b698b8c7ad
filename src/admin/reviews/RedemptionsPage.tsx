import { useQuery } from '@tanstack/react-query'
import { CircleCheck, CircleX } from 'lucide-react'
import { useState } from 'react'
import { formatAmount, formatCount, formatDateTime, withAside } from '@/core/format'
import { safeHref } from '@/core/links/sitePaths'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { untilItComes } from '@/core/net/polling'
import { useAuth } from '@/core/session/session'
import { digitsOf } from '@/core/typedNumbers'
import type { WireId } from '@/core/wire'
import { doneWith } from '@/core/writes/doneWith'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import type { PaymentMade, Redemption, Taken } from '../reviewRecords'
import { DecisionDialog } from './DecisionDialog'
import { ALL, REDEMPTIONS, redemptionsIn } from './queries'
import { type Fact, Facts, inFours, paymentIn, Remark } from './ReviewCard'
import { type DecisionProps, ReviewPage } from './ReviewPage'
import { type Decided, useDecision } from './useDecision'

const NAME = 'redemption'

/** Fires that people and stores want to be paid for. Whoever pays does it elsewhere, and says so here. */
export const RedemptionsPage = () => (
  <ReviewPage
    title="Canjes de Fuegos"
    plural="canjes"
    failure="No pudimos cargar los canjes"
    filters={{
      pending: '⏳ Pendientes',
      completed: '✅ Completados',
      rejected: '❌ Rechazados',
      [ALL]: '📋 Todos',
    }}
    badges={{
      pending: ['Pendiente', 'warning'],
      completed: ['Completado', 'good'],
      rejected: ['Rechazado', 'bad'],
    }}
    name={NAME}
    readOf={redemptionsIn}
    asked="Solicitado: "
    amountOf={amountOf}
    paymentOf={paymentOf}
    isPaidOut
    accept="Aceptar"
    decision={(chosen) => <RedemptionDecision {...chosen} />}
  >
    {(redemption) => (
      <>
        <CopiedPayee of={redemption} />
        <OtherPayee of={redemption} />
        <OpenedBefore of={redemption} />
        {redemption.payout_notes && (
          <Remark title="Notas de la tienda:">{redemption.payout_notes}</Remark>
        )}
        <Outcome of={redemption} />
      </>
    )}
  </ReviewPage>
)

/** Cents show when they came. */
const amountOf = ({ fires_amount: fires }: Redemption) =>
  `${String(fires).includes('.') ? formatAmount(fires) : formatCount(fires)} 🔥`

const paymentOf = (to: Redemption) =>
  paymentIn(to.payout_method === 'usdt_tron' ? 'usdt' : 'bs', to)

/** Where the money has to go. The data of the other method may have travelled along. */
function payeeOf(to: Redemption): Fact[] {
  const lines: Fact[] =
    to.payout_method === 'usdt_tron'
      ? [
          ['Red:', `USDT (${to.network || 'TRON'})`],
          ['Dirección:', inFours(to.wallet_address)],
        ]
      : [
          ['Cédula:', to.cedula],
          ['Teléfono:', to.phone],
          ['Banco:', withAside(to.bank_name, to.bank_code)],
          ['Cuenta:', inFours(to.bank_account)],
        ]
  return lines.map(([label, value]) => [label, value || '-'])
}

/** Said on the card: it is paid before anybody opens the dialog. */
function OtherPayee({
  of: { cedula, verified_cedula: own, status, username },
}: {
  of: Redemption
}) {
  if (status !== 'pending' || !own || !cedula || digitsOf(own) === digitsOf(cedula)) return null
  return (
    <Remark title="Puede ser otra persona:" tone="bad">
      Pide el pago para {cedula}, y {username} se verificó con {own}. Pregúntale antes de pagar, por
      otro teléfono que el que escribió aquí.
    </Remark>
  )
}

/** Two who go through the same list would each pay at a bank before either says so. */
function OtherPayer({ among }: { among: readonly (string | null | undefined)[] }) {
  const { user } = useAuth()
  const other = among.find((name) => name && name !== user?.username)
  return (
    other && (
      <Remark title="Puede que ya esté pagado:" tone="bad">
        Abierto por {other} para pagarlo. Pregunta antes de decidir.
      </Remark>
    )
  )
}

/** A phone drops the page behind the bank's application, and its owner wonders whom they have paid. */
function OpenedBefore({ of: { taken_by } }: { of: Redemption }) {
  const { user } = useAuth()
  return (
    taken_by &&
    taken_by === user?.username && (
      <Remark title="Ibas a pagarlo:">
        Si ya lo pagaste, toca «Aceptar» y escribe el ID de la transacción.
      </Remark>
    )
  )
}

/** Tells colleagues that somebody is about to pay it, also on a bad line; gives who may have been faster. */
function useTaking({ id, taken_by }: Redemption, isPaying: boolean) {
  const { data } = useQuery({
    queryKey: ['redemption-payer', id],
    enabled: isPaying,
    queryFn: () =>
      http.post<Taken>(apiPath`/api/market/redeems/${id}/take`, undefined, {
        __suppress403Toast: true,
      }),
    refetchOnMount: 'always',
    refetchInterval: untilItComes,
    // A page that is left open would keep its colleagues from giving it back, with each new line.
    refetchOnReconnect: false,
  })
  return [taken_by, data?.taken_by]
}

/** Most pay from the card, and open the dialog only with the payment's ID: who copies an account is on the way. */
function CopiedPayee({ of: redemption }: { of: Redemption }) {
  const [isCopied, setIsCopied] = useState(false)
  const openedBy = useTaking(redemption, isCopied && redemption.status === 'pending')
  return (
    <>
      <div onCopy={() => setIsCopied(true)}>
        <Facts facts={payeeOf(redemption)} />
      </div>
      <OtherPayer among={openedBy} />
    </>
  )
}

function Outcome({ of: redemption }: { of: Redemption }) {
  const { notes, processed_by_username, processed_at, transaction_id, proof_url, reason } =
    redemption
  const proof = safeHref(proof_url)
  return (
    <>
      {notes && (
        <Remark
          title="Notas:"
          by={
            processed_by_username &&
            `Procesado por: ${processed_by_username} • ${formatDateTime(processed_at)}`
          }
        >
          {notes}
        </Remark>
      )}
      {transaction_id && (
        <Remark title="ID de Transacción:" tone="good">
          <p className="font-mono select-all">{inFours(transaction_id)}</p>
          {proof ? (
            <a href={proof} target="_blank" rel="noopener noreferrer" className="text-accent">
              Ver comprobante →
            </a>
          ) : (
            proof_url
          )}
        </Remark>
      )}
      {reason && (
        <Remark title="Razón del rechazo:" tone="bad">
          {reason}
        </Remark>
      )}
    </>
  )
}

const EMPTY = { transaction_id: '', proof_url: '', notes: '', reason: '' }

async function sendDecision(
  id: WireId,
  { isAccepted, typed }: Decided<typeof EMPTY>,
): Promise<unknown> {
  const { reason, ...payment } = typed
  try {
    return isAccepted
      ? await http.post(apiPath`/api/market/redeems/${id}/accept`, payment satisfies PaymentMade)
      : await http.post(apiPath`/api/market/redeems/${id}/reject`, { reason })
  } catch (error) {
    logFailure('Error processing redemption:', error)
    throw error
  }
}

function RedemptionDecision({ of: redemption, isAccepted, ...control }: DecisionProps<Redemption>) {
  const action = useDecision(redemption, {
    name: NAME,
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
  const form = useKeptForm({
    // The bank's application, where its ID stands, may cost the page.
    keptAs: `redemption:${redemption.id}:${isAccepted}`,
    isOpen: control.isOpen,
    initial: EMPTY,
    dropsWork: true,
    send: (typed) => {
      if ((isAccepted ? typed.transaction_id : typed.reason).trim()) {
        return action.run({ isAccepted, typed })
      }
      toast.error(
        isAccepted ? 'El ID de transacción es requerido' : 'La razón del rechazo es requerida',
      )
      return false
    },
  })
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
      {/* Of two of the same sum, it tells which one is decided. */}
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
