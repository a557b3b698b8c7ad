import { randomUUID } from 'node:crypto'
import { formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { FirePurchase, TxVerification } from '@/wallet/records'
import type { Backend, BackendCore, Family } from '../server/backend.ts'
import { cents, fiatSnapshot, move } from '../server/money.ts'
import { refuse } from '../server/refusal.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { deliver, noteSettled } from '../shell/inbox.ts'
import { ratesState } from './rates.ts'
import { howPaid, isSameTransaction, type StoredFireRequest } from './requests.ts'
import { seededFireRequests } from './requestSeed.ts'

export interface FirePurchasesState {
  fireRequests: StoredFireRequest[]
}

declare module '../server/world.ts' {
  interface World extends FirePurchasesState {}
}

export const firePurchasesState = (): FirePurchasesState => ({
  fireRequests: seededFireRequests(ratesState().fiat),
})

const about = ({ id }: StoredFireRequest) => ({
  category: 'system',
  message_type: 'compra de fuegos',
  replaces: `purchase:${id}`,
})

/** Tells this payment from others of the same amount. */
const proofLine = ({ reference, tx_hash }: StoredFireRequest) =>
  reference ? `Referencia: ${reference}` : `Transacción: ${tx_hash}`

/** Confirms a purchase that an administrator has to check, which takes hours. */
function confirmWait(backend: Backend, request: StoredFireRequest) {
  deliver(backend, request.user_id, {
    ...about(request),
    title: 'Recibimos tu solicitud',
    content: `Tendrás ${formatFires(request.amount)} cuando un administrador confirme tu pago. Te avisaremos aquí.\n${proofLine(request)}`,
    // The buyer has just made the request, so the message comes read.
    is_read: true,
  })
}

export function tellRejection(backend: Backend, request: StoredFireRequest, notes: string): void {
  deliver(backend, request.user_id, {
    ...about(request),
    title: `Tu compra de ${formatFires(request.amount)} fue rechazada`,
    content: `${`No pudimos confirmar el pago de tus ${formatFires(request.amount)}. ${notes}`.trim()}\n${proofLine(request)}\nSi escribiste mal un dato, pídelos otra vez con el correcto, sin pagar de nuevo.`,
    metadata: { url: paths.wallet({ open: 'buy', rejected: request.id }) },
  })
}

/**
 * Whether an administrator has to check a payment in USDT: if it is large, if it was rejected
 * before, or if another user claims it as well. Transactions are public, so anybody can name one.
 */
const needsReview = (
  { fiat, fireRequests }: World,
  { tx_hash, usdt_amount, user_id }: StoredFireRequest,
) =>
  usdt_amount! > Number(fiat.config?.usdt_auto_approve_max || 10) ||
  fireRequests.some(
    (one) =>
      isSameTransaction(one.tx_hash, tx_hash) &&
      (one.status === 'rejected' || one.user_id !== user_id),
  )

function requestFires(
  backend: Backend,
  user: StoredUser,
  purchase: FirePurchase,
): StoredFireRequest {
  const { world } = backend
  const isBs = purchase.payment_method === 'bs'
  const paid = Number(isBs ? purchase.amount : purchase.usdt_amount)
  if (!(paid > 0 && Number.isFinite(paid))) return refuse(400, 'Monto inválido')
  const proof = isBs ? purchase.bank_reference : purchase.tx_hash
  if (!proof) return refuse(400, 'Falta el comprobante del pago')

  const amount = cents(isBs ? paid : paid * Number(world.fiat.config?.fires_per_usdt || 100))

  // Each payment buys Fires only once: the same request again gets the existing one. A rejected
  // request may be made anew, with another amount.
  const known = world.fireRequests.find(
    (one) =>
      one.user_id === user.id &&
      (isSameTransaction(one.tx_hash, proof) || one.reference === proof) &&
      (one.status !== 'rejected' || (!isBs && one.amount === amount)),
  )
  const isUndecided = known?.status === 'pending'
  if (known?.amount === amount && (isUndecided || !isBs)) return known
  const isCorrected = isUndecided && purchase.corrects === known.id
  if (known && !isCorrected) return refuse(409, 'Este pago ya fue registrado')
  // The buyer has corrected the amount: the new request replaces the open one, which staff can then
  // no longer approve.
  if (known) {
    world.fireRequests = world.fireRequests.filter((one) => one !== known)
    noteSettled(backend, about(known).replaces)
  }

  const request: StoredFireRequest = {
    id: randomUUID(),
    user_id: user.id,
    username: user.username,
    email: user.email,
    amount,
    worth: fiatSnapshot(world, amount, 'fire_purchase'),
    reference: isBs ? proof : null,
    tx_hash: isBs ? null : proof,
    usdt_amount: isBs ? undefined : paid,
    status: 'pending',
    created_at: new Date().toISOString(),
    checks: 0,
  }
  world.fireRequests.unshift(request)
  if (isBs || needsReview(world, request)) confirmWait(backend, request)
  return request
}

/** Credits a confirmed purchase, and tells the buyer. */
export function creditPurchase(backend: BackendCore, request: StoredFireRequest): void {
  const { world } = backend
  const buyer = userIn(world, request.user_id)!
  const fires = Number(request.amount)
  const movement = move(world, buyer, 'fires', fires, 'fire_purchase', howPaid(request))
  // The history keeps the worth at the time of payment.
  Object.assign(movement, request.worth)
  request.status = 'approved'
  deliver(backend, buyer.id, {
    ...about(request),
    title: `Tu compra de ${formatFires(fires)} fue aprobada`,
    content: `Ya tienes ${formatFires(fires)} más en tu billetera.\n${proofLine(request)}`,
    metadata: { url: paths.wallet({ tab: 'fires' }) },
  })
}

const CONFIRMATION_MS = 10_000

/**
 * Approves or rejects a payment as its chain says, unless an administrator has decided. A hash that
 * ends in 0 doesn't exist.
 */
function settlePayment(backend: Backend, request: StoredFireRequest): TxVerification {
  const { amount, status, tx_hash, review_notes } = request
  const failed = (error: string): TxVerification => ({
    verification_status: 'verification_failed',
    amount,
    verification_data: { error },
  })
  if (status === 'rejected') return failed(review_notes || 'Un administrador rechazó este pago')
  if (status === 'pending') {
    if (tx_hash!.endsWith('0')) return failed('La transacción no existe en la red indicada')
    if (needsReview(backend.world, request)) return { verification_status: 'verified', amount }
    creditPurchase(backend, request)
  }
  return { verification_status: 'auto_approved', amount }
}

/** Asks the chain for a payment. It confirms at the second time. */
function verifyPayment(backend: Backend, user: StoredUser, hash: string): TxVerification {
  const request = backend.world.fireRequests.find(
    ({ tx_hash, user_id }) => isSameTransaction(tx_hash, hash) && user_id === user.id,
  )
  if (!request) return refuse(404, 'No hay una solicitud con esa transacción')
  const { amount } = request
  if (request.checks++ === 0 && request.status === 'pending') {
    return { verification_status: 'pending', amount }
  }
  return settlePayment(backend, request)
}

/** Confirms payments after a while, even if no page asks for them. */
export function settleDuePayments(backend: Backend, user: StoredUser): void {
  for (const request of backend.world.fireRequests) {
    const isDue = Date.now() - Date.parse(request.created_at) >= CONFIRMATION_MS
    if (isDue && request.tx_hash && request.user_id === user.id) settlePayment(backend, request)
  }
}

/** Purchases of Fires with money that was paid outside the platform. */
export const firePurchases: Family = {
  state: firePurchasesState,
  routes(router, backend) {
    router.post('/economy/request-fires', (req, res) => {
      res.json({ request: requestFires(backend, backend.userOf(req), req.body) })
    })
    router.get('/economy/verify-tx/:hash', (req, res) => {
      res.json(verifyPayment(backend, backend.userOf(req), req.params.hash))
    })
  },
}
