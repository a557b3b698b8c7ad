import { digitsOf } from '@/core/typedNumbers'
import type { PayoutData, RedeemRequest } from '@/wallet/payoutQueries'
import type { PayoutFields } from './usePayoutData'

/** What was saved, and what stood there until then. */
export interface PayoutChange {
  before: PayoutFields
  now: PayoutFields
}

const ACCOUNT = [
  'payout_bank_code',
  'payout_phone',
  'payout_bank_account',
  'payout_cedula',
] as const

/** However a phone is written, its last ten digits stay. */
const bare = (typed: string) => digitsOf(typed).slice(-10)

/** Whether a withdrawal that still waits is paid to other data than those that were saved just now. */
export function goesElsewhere(
  { status, payout_method, wallet_address, bank_code, phone }: RedeemRequest,
  { before, now }: PayoutChange,
): boolean {
  if (status !== 'pending') return false
  if (payout_method === 'usdt_tron') {
    const isChanged = before.payout_usdt_tron !== now.payout_usdt_tron
    return isChanged && now.payout_usdt_tron !== wallet_address
  }
  const told: PayoutData = { payout_bank_code: bank_code, payout_phone: phone }
  return ACCOUNT.some((field) => {
    if (before[field] === now[field]) return false
    // Who saves for the first time what they had typed for it, or puts it back, has changed nothing.
    const typed = told[field]
    return typed ? bare(typed) !== bare(now[field]) : before[field] !== ''
  })
}
