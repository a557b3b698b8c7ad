import type { RedeemRequest, WithdrawalOrder } from '@/wallet/payoutQueries'
import type { FireRequest } from '@/wallet/records'
import { WITHDRAW_FEE_RATE } from '@/wallet/withdrawalTerms'
import { cents, type Worth } from '../server/money.ts'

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

/** A withdrawal with the order that asked for it, and what was decided. */
export interface StoredRedeem extends RedeemRequest {
  id: string
  user_id: string
  order: WithdrawalOrder
  /** At the rates of that moment. */
  worth: Worth
  /** As it was saved for the order's bank at that time. */
  bank_account: string | null
  processed_by_username?: string
  processed_at?: string
  transaction_id?: string
  proof_url?: string
}

export const feeOf = (fires: number) => cents(fires * WITHDRAW_FEE_RATE)

export const GIVEN_BACK = 'Devolución de un retiro rechazado, con su comisión'
