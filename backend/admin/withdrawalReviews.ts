import type { Request } from 'express'
import type { PaymentMade, Redemption, RedemptionList, Taken } from '@/admin/reviewRecords'
import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import { isSameReference } from '@/store/orders/references'
import { verifiedCedulaOf } from '../profile/kyc.ts'
import type { Backend, Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { employmentOf, ownersOf, storeIn } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { AN_HOUR, deliver } from '../shell/inbox.ts'
import { notePromisesDecided } from '../store/tellOwners.ts'
import { giveBack, noteDecided } from '../wallet/payouts.ts'
import { ownerOf, payeeOf, type StoredRedeem } from '../wallet/requests.ts'
import { heed, inState, undecided } from './reviews.ts'

/** Warns if a payment's ID was already used for another withdrawal: it may have been pasted by mistake. */
function warningAboutPayment(world: World, transactionId: string): string | null {
  const paid = world.redeems.find(
    ({ transaction_id: known }) => known && isSameReference(known.trim(), transactionId.trim()),
  )
  return paid
    ? `Con el ID ${paid.transaction_id} ya se pagó el retiro de ${ownerOf(world, paid)}. Si pagaste los dos juntos, escríbelo en las notas`
    : null
}

const PAYING_MS = 15 * 60_000

/**
 * The other administrators who have opened a withdrawal for paying since a given time. Long ago
 * counts too: they may have paid without saying so yet.
 */
const othersPaying = ({ openedBy = {} }: StoredRedeem, reader: StoredUser, since = 0) =>
  Object.keys(openedBy).filter((name) => name !== reader.username && openedBy[name]! > since)

/** The others who have opened it in the last minutes, and may be paying right now. */
const othersAtBank = (redeem: StoredRedeem, reader: StoredUser) =>
  othersPaying(redeem, reader, Date.now() - PAYING_MS)

/** The people named as paying a withdrawal: the others or, if there are none, the reader. */
const takenBy = (redeem: StoredRedeem, reader: StoredUser) =>
  othersPaying(redeem, reader).join(' y ') || (redeem.openedBy && reader.username)

function toRedemption(world: World, redeem: StoredRedeem, reader: StoredUser): Redemption {
  const { order, processor_notes, status } = redeem
  const isRejected = status === 'rejected'
  return {
    id: redeem.id,
    username: ownerOf(world, redeem),
    email: userIn(world, redeem.user_id)?.email,
    fires_amount: redeem.fires_amount,
    ...redeem.worth,
    created_at: redeem.created_at,
    status: status as Redemption['status'],
    payout_method: order.payout_method,
    cedula: order.cedula,
    // A store's withdrawal may go to its company or to its manager.
    verified_cedula: redeem.store ? null : verifiedCedulaOf(world, redeem.user_id),
    phone: order.telefono,
    bank_name: order.bank_name,
    bank_code: order.bank_code,
    bank_account: redeem.bank_account,
    payout_notes: redeem.store?.payout_details.notes,
    network: order.network,
    wallet_address: order.wallet_address,
    taken_by: status === 'pending' ? takenBy(redeem, reader) : undefined,
    processed_by_username: redeem.processed_by_username,
    processed_at: redeem.processed_at,
    transaction_id: redeem.transaction_id,
    proof_url: redeem.proof_url,
    notes: isRejected ? null : processor_notes,
    reason: isRejected ? processor_notes : null,
  }
}

/**
 * Tells the user who asked for a withdrawal what was decided, and for a store's also its owners.
 * The user may have sold the store meanwhile.
 */
function tellDecision(
  backend: Backend,
  redeem: StoredRedeem,
  outcome: 'pagado' | 'rechazado',
  content: string,
) {
  const store = redeem.store && storeIn(backend.world, redeem.store.id)
  const owners = store ? ownersOf(backend.world, store.id) : []
  const fires = formatFires(redeem.fires_amount)
  // With amount and store, as several withdrawals may be open.
  const whose = store ? `El retiro de ${fires} de ${store.name}` : `Tu retiro de ${fires}`
  noteDecided(backend, redeem)
  if (store) notePromisesDecided(backend, store, redeem.user_id)
  for (const reader of new Set([redeem.user_id, ...owners])) {
    // Only staff of the store get a link to its wallet.
    const isInside = store && employmentOf(backend.world, { id: reader }, store.id)
    const place = store ? isInside && paths.storeWallet(store.slug) : paths.wallet({ tab: 'fires' })
    deliver(backend, reader, {
      category: 'system',
      message_type: 'retiro',
      title: `${whose} fue ${outcome}`,
      content,
      metadata: { url: place || undefined },
    })
  }
}

/**
 * Tells other administrators who may be paying a withdrawal to stop, as it was decided. They may be
 * in their bank's application, where they don't see the list.
 */
function stopOthersPaying(
  backend: Backend,
  redeem: StoredRedeem,
  reviewer: StoredUser,
  did: 'pagó' | 'rechazó',
): void {
  const names = othersPaying(redeem, reviewer)
  const whose = `${ownerOf(backend.world, redeem)} (${formatFires(redeem.fires_amount)})`
  for (const { id } of backend.world.users.filter(({ username }) => names.includes(username))) {
    deliver(backend, id, {
      category: 'system',
      message_type: 'no pagar',
      sayFor: AN_HOUR,
      title: `No pagues el retiro de ${whose}: ${reviewer.username} ya lo ${did}`,
      content: `Iba a ${payeeOf(redeem)}. Si ya lo pagaste, díselo enseguida.`,
    })
  }
}

const decisionOf = ({ username }: StoredUser) => ({
  processed_by_username: username,
  processed_at: new Date().toISOString(),
})

function reject(
  backend: Backend,
  redeem: StoredRedeem,
  reason: string,
  reviewer: StoredUser,
): void {
  giveBack(backend.world, redeem)
  stopOthersPaying(backend, redeem, reviewer, 'rechazó')
  Object.assign(redeem, { status: 'rejected', processor_notes: reason, ...decisionOf(reviewer) })
  const fires = formatFires(redeem.fires_amount)
  const returned = redeem.store
    ? `Devolvimos ${fires} a la billetera de la tienda.`
    : `Te devolvimos ${fires} y su comisión.`
  // The account tells this withdrawal from another of the same amount.
  const payee = `Este retiro iba a ${payeeOf(redeem)}.`
  tellDecision(backend, redeem, 'rechazado', `${returned} ${payee}\n${reason}`)
}

/** Rejects a user's open withdrawals after their account was stolen, as the thief may have made them. */
export function callOffWithdrawals(backend: Backend, user: StoredUser, reviewer: StoredUser): void {
  for (const redeem of backend.world.redeems) {
    if (redeem.user_id !== user.id || redeem.status !== 'pending') continue
    const reason = 'Recuperaste tu cuenta después. Si lo pediste tú, pídelo otra vez.'
    reject(backend, redeem, reason, reviewer)
  }
}

/** How administrators decide about withdrawals of Fires. */
export const withdrawalReviews: Family = {
  routes(router, backend) {
    const { world } = backend
    const waiting = (req: Request<{ id: string }>) =>
      undecided(
        world.redeems,
        req.params.id,
        backend.userOf(req),
        'este canje',
        ({ processed_by_username }) => processed_by_username,
      )

    router.get('/market/redeems/list', (req, res) => {
      const reader = backend.userOf(req)
      const redeems = inState(world.redeems, req.query, ({ processed_at }) => processed_at)
      res.json({
        redemptions: redeems.map((redeem) => toRedemption(world, redeem, reader)),
      } satisfies RedemptionList)
    })
    router.post('/market/redeems/:id/take', (req, res) => {
      const redeem = waiting(req)
      const reader = backend.userOf(req)
      redeem.openedBy = { ...redeem.openedBy, [reader.username]: Date.now() }
      res.json({ taken_by: takenBy(redeem, reader) } satisfies Taken)
    })
    router.post('/market/redeems/:id/accept', (req, res) => {
      const redeem = waiting(req)
      const { transaction_id = '', proof_url, notes = '' } = req.body as Partial<PaymentMade>
      if (!transaction_id.trim()) return refuse(400, 'El ID de transacción es requerido')
      heed(redeem, backend.userOf(req), notes, warningAboutPayment(world, transaction_id))
      Object.assign(redeem, {
        status: 'completed',
        transaction_id,
        proof_url,
        processor_notes: notes,
        ...decisionOf(backend.userOf(req)),
      })
      stopOthersPaying(backend, redeem, backend.userOf(req), 'pagó')
      const paid = `${redeem.store ? 'el' : 'tu'} retiro de ${formatFires(redeem.fires_amount)}`
      tellDecision(
        backend,
        redeem,
        'pagado',
        `Pagamos ${paid} a ${payeeOf(redeem)}. ID de la transacción: ${transaction_id}`,
      )
      res.json({ success: true })
    })
    router.post('/market/redeems/:id/reject', (req, res) => {
      const redeem = waiting(req)
      const { reason = '' } = req.body as { reason?: string }
      if (!reason.trim()) return refuse(400, 'La razón del rechazo es requerida')
      // A colleague may be paying it right now, and the user would get both money and Fires.
      const payers = othersAtBank(redeem, backend.userOf(req)).join(' y ')
      if (payers) {
        refuse(409, `Abierto hace poco por ${payers} para pagarlo. Pregunta, o espera 15 minutos`)
      }
      reject(backend, redeem, reason, backend.userOf(req))
      res.json({ success: true })
    })
  },
}
