/*
 * Sets up the shared review page for withdrawals, with cards that show whom to pay, who may have
 * paid already and how it ended. The page renders `RedemptionDecision` for a chosen row and gets
 * its name from there. A card can report the start of a payment before any dialog opens, as
 * copying the receiver's data is passed to `useTaking`. The remaining blocks only read the row and
 * leave themselves out when their field is empty.
 */
import { useState } from 'react'
import { formatDateTime } from '@/core/format'
import { safeHref } from '@/core/links/sitePaths'
import { useAuth } from '@/core/session/session'
import type { Redemption } from '../reviewRecords'
import { amountOf, OtherPayee, OtherPayer, payeeOf, paymentOf, useTaking } from './payee'
import { ALL, redemptionsIn } from './queries'
import { REDEMPTION, RedemptionDecision } from './RedemptionDecision'
import { Facts, inFours, Remark } from './ReviewCard'
import { ReviewPage } from './ReviewPage'

/** Withdrawals of users and stores. Staff pay them elsewhere, and enter the payment here. */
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
    name={REDEMPTION}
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

/** Says that the viewer has opened this withdrawal before: they may have paid it already. */
function OpenedBefore({ of: { taken_by } }: { of: Redemption }) {
  const { user } = useAuth()
  // The first check is needed besides the comparison: with no `taken_by` and no user yet,
  // undefined would equal undefined and the remark would appear on a withdrawal nobody opened.
  return (
    taken_by &&
    taken_by === user?.username && (
      <Remark title="Ibas a pagarlo:">
        Si ya lo pagaste, toca «Aceptar» y escribe el ID de la transacción.
      </Remark>
    )
  )
}

/** The receiver's data. Copying it counts as beginning to pay: most staff open the dialog afterwards. */
function CopiedPayee({ of: redemption }: { of: Redemption }) {
  // Goes from false to true at the first copy and isn't set back while the card stays mounted, so
  // further copies change nothing.
  const [isCopied, setIsCopied] = useState(false)
  // Copying from a completed or rejected card has no such effect, since nothing is left to pay
  // there.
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

/**
 * Each block depends on its own field and not on the status, so a pending withdrawal without these
 * fields shows nothing here.
 */
function Outcome({ of: redemption }: { of: Redemption }) {
  const { notes, processed_by_username, processed_at, transaction_id, proof_url, reason } =
    redemption
  // Decides between link and text below: if `safeHref` gives no address, the stored `proof_url` is
  // shown as plain text, so that staff can still read what was entered.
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
