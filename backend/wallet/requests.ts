import type { WireId } from '@/core/wire'
import type { ExternalWithdrawalRequest } from '@/store/money/storeWallet'
import type { RedeemRequest, WithdrawalOrder } from '@/wallet/payoutQueries'
import type { FireRequest } from '@/wallet/records'
import { WITHDRAW_FEE_RATE } from '@/wallet/withdrawalTerms'
import { cents, type Worth } from '../server/money.ts'
import { storeIn } from '../server/stores.ts'
import { userIn } from '../server/users.ts'
import type { World } from '../server/world.ts'

export interface StoredFireRequest extends FireRequest {
  user_id: string
  /** Its worth at the rates of that time. */
  worth: Worth
  /** The amount paid, for payments in USDT. */
  usdt_amount?: number
  /** How often the chain was asked for the payment. */
  checks: number
}

export const howPaid = ({ reference }: Pick<FireRequest, 'reference'>) =>
  reference ? `Pago en Bs, referencia ${reference}` : 'Pago en USDT verificado'

/** The store that withdraws, and where it wants to be paid, as typed. */
interface WithdrawingStore {
  id: WireId
  payout_details: ExternalWithdrawalRequest['payout_details']
}

/** A withdrawal with its order and its decision. */
export interface StoredRedeem extends RedeemRequest {
  id: string
  /** The user who asked for it, and gets the messages about it. */
  user_id: string
  /** Undefined for a user's own withdrawal. */
  store?: WithdrawingStore
  order: WithdrawalOrder
  /** Its worth at the rates of that time. */
  worth: Worth
  /** The saved account number at the time of the order. */
  bank_account: string | null
  /** The administrators who have opened it for paying, each with the last time. */
  openedBy?: Record<string, number>
  processed_by_username?: string
  processed_at?: string
  transaction_id?: string
  proof_url?: string
}

/** The name of the user or store whose Fires are withdrawn, for the console. */
export const ownerOf = (world: World, { store, user_id }: StoredRedeem): string | undefined =>
  store ? storeIn(world, store.id).name : userIn(world, user_id)?.username

/** Where the money goes, so that its owner knows where to look for it. */
export function payeeOf({ order, bank_account }: StoredRedeem): string {
  const { payout_method, wallet_address, bank_name, cedula, telefono } = order
  return payout_method === 'bs'
    ? [bank_name, cedula, telefono, bank_account].filter(Boolean).join(' · ')
    : wallet_address
}

export const ownRedeems = ({ redeems }: World, userId: string): StoredRedeem[] =>
  redeems.filter(({ user_id, store }) => user_id === userId && !store)

export const feeOf = (fires: number) => cents(fires * WITHDRAW_FEE_RATE)

export const GIVEN_BACK = 'Devolución de un retiro rechazado, con su comisión'

const bare = (hash?: string | null) => hash?.trim().toLowerCase().replace(/^0x/, '')

/**
 * Whether two hashes name the same transaction. Capitals and "0x" don't matter, so a second
 * spelling buys nothing.
 */
export const isSameTransaction = (one?: string | null, other?: string | null): boolean =>
  Boolean(one) && bare(one) === bare(other)
