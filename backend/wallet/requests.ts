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
  /** At the rates of that moment. */
  worth: Worth
  /** What was paid, for a payment in USDT. */
  usdt_amount?: number
  /** How often the chain was asked about the payment. */
  checks: number
}

export const howPaid = ({ reference }: Pick<FireRequest, 'reference'>) =>
  reference ? `Pago en Bs, referencia ${reference}` : 'Pago en USDT verificado'

/** The store whose wallet a withdrawal came out of, and where it asked to be paid, as it was typed. */
interface WithdrawingStore {
  id: WireId
  payout_details: ExternalWithdrawalRequest['payout_details']
}

/** A withdrawal with the order that asked for it, and what was decided. */
export interface StoredRedeem extends RedeemRequest {
  id: string
  /** Who asked for it, and hears what was decided. */
  user_id: string
  /** None for somebody's own. */
  store?: WithdrawingStore
  order: WithdrawalOrder
  /** At the rates of that moment. */
  worth: Worth
  /** As it was saved for the order's bank at that time. */
  bank_account: string | null
  /** Who has opened it to pay it, and when last. */
  openedBy?: Record<string, number>
  processed_by_username?: string
  processed_at?: string
  transaction_id?: string
  proof_url?: string
}

/** Whose Fires were withdrawn, as the console names them. */
export const ownerOf = (world: World, { store, user_id }: StoredRedeem): string | undefined =>
  store ? storeIn(world, store.id).name : userIn(world, user_id)?.username

/** Where its money goes: who waits for it looks there. */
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

/** A chain finds a transaction in capitals, too, and without its "0x": typed anew, it buys nothing more. */
export const isSameTransaction = (one?: string | null, other?: string | null): boolean =>
  Boolean(one) && bare(one) === bare(other)
