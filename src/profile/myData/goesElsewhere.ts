import { digitsOf } from '@/core/typedNumbers'
import type { PayoutData, RedeemRequest } from '@/wallet/payoutQueries'
import type { PayoutFields } from './usePayoutData'

/** The payout data before and after a save. */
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

/** The last ten digits of a phone, which are the same in every spelling. */
const bare = (typed: string) => digitsOf(typed).slice(-10)

/** Whether an open withdrawal is paid to another account than the one that was just saved. */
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
    // Saving for the first time what the withdrawal already has, or restoring it, changes nothing.
    const typed = told[field]
    return typed ? bare(typed) !== bare(now[field]) : before[field] !== ''
  })
}
