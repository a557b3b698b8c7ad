import { randomUUID } from 'node:crypto'
import type { FiatContext } from '@/core/money/fiat'
import { toNumber } from '@/core/numbers'
import type { WalletBalance } from '@/core/session/user'
import { snapshotOf } from '@/store/money/rates'
import type {
  FirePurchase,
  FireRequest,
  TransactionPage,
  TransferRequest,
  TxVerification,
  WalletLookup,
} from '@/wallet/records'
import { accountsState } from '../accounts/accounts.ts'
import type { Family } from '../server/backend.ts'
import { cents, fiatSnapshot, move, type Movement, type Worth } from '../server/money.ts'
import { walletOf } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import type { StoredUser, World } from '../server/world.ts'
import { accountOf, moveStoreFires } from '../store/storeMoney.ts'
import { seedMovements } from './movementSeed.ts'
import {
  bcvHistoryOf,
  captureDueRates,
  noteRatesTold,
  type RatesState,
  ratesState,
} from './rates.ts'
import { seededFireRequests } from './requestSeed.ts'

export interface StoredFireRequest extends FireRequest {
  user_id: string
  /** At the rates of that moment. */
  worth: Worth
  /** What was paid, for a payment in USDT. */
  usdt_amount?: number
  /** How often the chain was asked about the payment. */
  checks: number
}

interface Transfer {
  success: true
  amount: number
  fee: number
}

export interface EconomyState extends RatesState {
  movements: Movement[]
  /** Transfers that were carried out, by their `client_operation_id`. */
  transfers: Map<string, Transfer>
  fireRequests: StoredFireRequest[]
}

declare module '../server/world.ts' {
  interface World extends EconomyState {}
}

export function economyState(): EconomyState {
  const rates = ratesState()
  return {
    movements: seedMovements(accountsState().users, rates.fiat),
    transfers: new Map(),
    fireRequests: seededFireRequests(rates.fiat),
    ...rates,
  }
}

const TRANSFER_FEE = 0.05

/** A destination is a wallet address, or a person's Telegram number. */
function findWallet({ users, stores }: World, destination: string) {
  const store = stores.find(({ id }) => walletOf(String(id)) === destination)
  const user = users.find(
    ({ wallet_address, tg_id }) =>
      wallet_address === destination || (tg_id && String(tg_id) === destination),
  )
  return { store, user }
}

function transfer(world: World, sender: StoredUser, request: Partial<TransferRequest>): Transfer {
  const { to_wallet_id = '', client_operation_id: key } = request
  if (!key) return refuse(400, 'Falta client_operation_id')
  const done = world.transfers.get(key)
  if (done) return done

  const amount = cents(Number(request.amount))
  if (!(amount >= 1 && amount <= 10_000)) return refuse(400, 'Monto inválido')
  const { store, user } = findWallet(world, to_wallet_id)
  if (!store && !user) return refuse(404, 'La billetera de destino no existe')
  if (user === sender) return refuse(400, 'No puedes enviarte fuegos a ti mismo')

  const fee = store ? 0 : cents(amount * TRANSFER_FEE)
  const recipient = store?.name ?? user!.display_name
  move(world, sender, 'fires', -cents(amount + fee), 'transfer_out', `Para ${recipient}`)
  if (store) {
    const description = `De ${sender.display_name}`
    moveStoreFires(accountOf(world, store.id), amount, 'transfer_in', { description })
  } else move(world, user!, 'fires', amount, 'transfer_in', `De ${sender.display_name}`)
  world.books.collect('transfer', 'transfer', fee, [sender.id])

  const answer: Transfer = { success: true, amount, fee }
  world.transfers.set(key, answer)
  return answer
}

function requestFires(world: World, user: StoredUser, purchase: FirePurchase): StoredFireRequest {
  const isBs = purchase.payment_method === 'bs'
  const paid = Number(isBs ? purchase.amount : purchase.usdt_amount)
  if (!(paid > 0)) return refuse(400, 'Monto inválido')
  const proof = isBs ? purchase.bank_reference : purchase.tx_hash
  if (!proof) return refuse(400, 'Falta el comprobante del pago')

  const amount = cents(isBs ? paid : paid * Number(world.fiat.config?.fires_per_usdt || 100))

  // One payment buys Fires once: whoever asks the same again gets the request that it already has.
  // A bank's reference that was rejected may have had another amount, and is looked at again.
  const known = world.fireRequests.find(
    ({ tx_hash, reference, user_id, status }) =>
      tx_hash === proof || (reference === proof && user_id === user.id && status !== 'rejected'),
  )
  const mayWait = known?.status === 'pending' || !isBs
  if (known?.user_id === user.id && known.amount === amount && mayWait) return known
  if (known) return refuse(409, 'Este pago ya fue registrado')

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
  return request
}

export const howPaid = ({ reference }: Pick<FireRequest, 'reference'>) =>
  reference ? `Pago en Bs, referencia ${reference}` : 'Pago en USDT verificado'

/** The payment is there, so its buyer gets the Fires. */
export function creditPurchase(world: World, request: StoredFireRequest): void {
  const buyer = world.users.find(({ id }) => id === request.user_id)!
  const fires = Number(request.amount)
  const movement = move(world, buyer, 'fires', fires, 'fire_purchase', howPaid(request))
  // The history names what was paid, whatever the rates are by now.
  Object.assign(movement, request.worth)
  request.status = 'approved'
}

const CONFIRMATION_MS = 10_000

/** What the chain says of a payment, unless an administrator was faster: one whose hash ends in 0 doesn't exist. */
function settlePayment(world: World, request: StoredFireRequest): TxVerification {
  const { amount, status, tx_hash, usdt_amount, review_notes } = request
  const failed = (error: string): TxVerification => ({
    verification_status: 'verification_failed',
    amount,
    verification_data: { error },
  })
  if (status === 'rejected') return failed(review_notes || 'Un administrador rechazó este pago')
  if (status === 'pending') {
    if (tx_hash!.endsWith('0')) return failed('La transacción no existe en la red indicada')
    if (usdt_amount! > Number(world.fiat.config?.usdt_auto_approve_max || 10)) {
      return { verification_status: 'verified', amount }
    }
    creditPurchase(world, request)
  }
  return { verification_status: 'auto_approved', amount }
}

/** The chain confirms a payment at the second look. */
function verifyPayment(world: World, user: StoredUser, hash: string): TxVerification {
  const request = world.fireRequests.find(
    ({ tx_hash, user_id }) => tx_hash === hash && user_id === user.id,
  )
  if (!request) return refuse(404, 'No hay una solicitud con esa transacción')
  const { amount } = request
  if (request.checks++ === 0 && request.status === 'pending') {
    return { verification_status: 'pending', amount }
  }
  return settlePayment(world, request)
}

/** Payments are confirmed and credited after a while, also when nobody asks about them. */
function settleDuePayments(world: World, user: StoredUser): void {
  for (const request of world.fireRequests) {
    const isDue = Date.now() - Date.parse(request.created_at) >= CONFIRMATION_MS
    if (isDue && request.tx_hash && request.user_id === user.id) settlePayment(world, request)
  }
}

/** Balances, rates, transfers and purchases of Fires. */
export const economy: Family = {
  state: economyState,
  routes(router, backend) {
    const { world } = backend
    router.get('/economy/balance', (req, res) => {
      const user = backend.userOf(req)
      settleDuePayments(world, user)
      const { coins_balance, fires_balance } = user
      res.json({ coins_balance, fires_balance } satisfies WalletBalance)
    })
    router.get('/economy/fiat-context', (_req, res) => {
      captureDueRates(world)
      noteRatesTold(world)
      const { bs, fires } = snapshotOf(world.fiat)
      res.json({ ...world.fiat, rates: { ves: bs, fires } } satisfies FiatContext)
    })
    router.get('/economy/bcv-daily', (req, res) => {
      captureDueRates(world)
      res.json({ rows: bcvHistoryOf(world, toNumber(req.query.limit, 30)) })
    })
    router.get('/profile/:id/transactions', (req, res) => {
      const user = backend.userOf(req)
      if (user.id !== req.params.id) return refuse(403, 'Solo puedes ver tu propio historial')
      settleDuePayments(world, user)
      const { currency, limit = 25, offset = 0 } = req.query
      const all = world.movements.filter(
        (movement) => movement.user_id === user.id && movement.currency === currency,
      )
      res.json({
        transactions: all.slice(Number(offset), Number(offset) + Number(limit)),
        total: all.length,
      } satisfies TransactionPage)
    })
    router.get('/economy/wallet-lookup/:destination', (req, res) => {
      backend.userOf(req)
      const { store } = findWallet(world, req.params.destination)
      const answer: WalletLookup = {
        is_store_wallet: Boolean(store),
        store_name: store?.name ?? null,
      }
      res.json(answer)
    })
    router.post('/economy/transfer', (req, res) => {
      res.json(transfer(world, backend.userOf(req), req.body))
    })
    router.post('/economy/request-fires', (req, res) => {
      res.json({ request: requestFires(world, backend.userOf(req), req.body) })
    })
    router.get('/economy/verify-tx/:hash', (req, res) => {
      res.json(verifyPayment(world, backend.userOf(req), req.params.hash))
    })
  },
}
