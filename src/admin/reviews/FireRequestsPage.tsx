/*
 * Sets up the shared review page for purchases of Fires and supplies the dialog that decides one
 * of them. The page gets its texts, its query and the functions that describe a row, and calls
 * `decision` to render the dialog for a chosen request. There the form collects an optional note,
 * joins it with the verdict and hands both to the action, which sends them. Card and dialog use
 * the same helpers for payment and proof, so both show the same figures.
 */
import { formatDateTime, formatFires } from '@/core/format'
import { MONEY } from '@/core/money/balance'
import { apiPath, http } from '@/core/net/http'
import { doneWith } from '@/core/writes/doneWith'
import { useForm } from '@/core/writes/useForm'
import { TextArea } from '@/ui/fields/TextField'
import type { FireRequest } from '@/wallet/records'
import { ADMIN_STATS } from '../queries'
import { DecisionDialog } from './DecisionDialog'
import { ALL, FIRST, fireRequestsIn } from './queries'
import { type Fact, Facts, inFours, paymentIn, Remark } from './ReviewCard'
import { type DecisionProps, ReviewPage } from './ReviewPage'
import { type Decided, useDecision } from './useDecision'

/**
 * One constant for both the page and `useDecision`, so that the two names can't drift apart.
 */
const NAME = 'fire-request'

/** Requests for Fires that users have paid for. Staff find the payment and approve it. */
export const FireRequestsPage = () => (
  <ReviewPage
    title="Solicitudes de Fuegos"
    plural="solicitudes"
    failure="No pudimos cargar las solicitudes"
    filters={{
      pending: '⏳ Pendientes',
      approved: '✅ Aprobadas',
      rejected: '❌ Rechazadas',
      [ALL]: '📋 Todas',
    }}
    badges={{
      pending: ['Pendiente', 'warning'],
      approved: ['Aprobada', 'good'],
      rejected: ['Rechazada', 'bad'],
    }}
    name={NAME}
    most={FIRST}
    readOf={fireRequestsIn}
    amountOf={({ amount }) => formatFires(amount)}
    paymentOf={paymentOf}
    accept="Aprobar"
    decision={(chosen) => <PurchaseDecision {...chosen} />}
  >
    {(request) => (
      <>
        <Facts facts={[proofOf(request)]} />
        {request.review_notes && (
          <Remark
            title="Notas de revisión:"
            by={
              request.reviewer_username &&
              `Por: ${request.reviewer_username} • ${formatDateTime(request.reviewed_at)}`
            }
          >
            {request.review_notes}
          </Remark>
        )}
      </>
    )}
  </ReviewPage>
)

/** The approximate payment: it may differ a little, as typed bolívares were rounded to whole Fires. */
function paymentOf(request: FireRequest) {
  // A request with a reference was paid in bolívares, and one without in USDT. An empty reference
  // counts as none, just as in `proofOf`, so currency and proof fit together.
  const payment = paymentIn(request.reference ? 'bs' : 'usdt', request)
  // `paymentIn` gives null when the sum is missing. The check passes that on, where the template
  // alone would show "≈ null".
  return payment && `≈ ${payment}`
}

/** What to look for: a reference at the bank, or a transaction on the chain. */
const proofOf = ({ reference, tx_hash }: FireRequest): Fact => [
  'Referencia:',
  inFours(reference || tx_hash) || '-',
]

/**
 * `control` holds the remaining props, among them `onClose`, and goes on to the dialog as a whole.
 */
function PurchaseDecision({ of: request, isAccepted, ...control }: DecisionProps<FireRequest>) {
  const { id, username, amount } = request
  const action = useDecision(request, {
    name: NAME,
    readOf: fireRequestsIn,
    accepted: 'approved',
    deciderOf: ({ reviewer_username }) => reviewer_username,
    refreshes: [MONEY, ADMIN_STATS],
    // The verdict only chooses the end of the path, `approve` or `reject`. The body is the same
    // for both: the typed `review_notes`, even if empty.
    send: (decided: Decided<{ review_notes: string }>) =>
      http.put<unknown>(
        apiPath`/api/economy/fire-requests/${id}/${decided.isAccepted ? 'approve' : 'reject'}`,
        decided.typed,
      ),
    success: (isApproved) =>
      doneWith(
        isApproved ? 'Solicitud aprobada exitosamente' : 'Solicitud rechazada',
        username,
        formatFires(amount),
      ),
    failure: 'Error al procesar solicitud',
    onSuccess: control.onClose,
  })
  const form = useForm({
    initial: { review_notes: '' },
    dropsWork: true,
    // The form knows only the note. The verdict comes from the props and is added here, so that
    // `send` above receives both in one object.
    send: (typed) => action.run({ isAccepted, typed }),
  })
  return (
    <DecisionDialog
      {...{ ...control, form, action, isAccepted }}
      title={isAccepted ? '✅ Aprobar Solicitud' : '❌ Rechazar Solicitud'}
      username={username}
      amount={['Cantidad:', formatFires(amount)]}
      payment={paymentOf(request)}
      proof={proofOf(request)}
      acceptance="Aprobación"
    >
      <TextArea
        label="Notas (opcional)"
        placeholder={isAccepted ? 'Ej: Referencia verificada' : 'Ej: Referencia inválida'}
        hint={!isAccepted && 'Las lee quien compró.'}
        {...form.field('review_notes')}
      />
    </DecisionDialog>
  )
}
