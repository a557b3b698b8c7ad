import { type FiatContext, firesPerUsdOf } from '@/core/money/fiat'
import { positive, toCents, toNumber } from '@/core/numbers'
import { WITHDRAW_FEE_RATE } from '../withdrawalTerms'

/** The most that can be withdrawn, with the fee. Only whole Fires count. */
export const mostWithdrawable = (balance: number): number =>
  Math.floor(toCents(balance) / toCents(1 + WITHDRAW_FEE_RATE))

/** What a withdrawal takes from the wallet, and roughly what it pays. */
export function withdrawalFigures(firesAmount: string, fiat: FiatContext | undefined) {
  const amount = toNumber(firesAmount)
  const fee = toCents(amount * WITHDRAW_FEE_RATE) / 100
  const firesPerUsd = firesPerUsdOf(fiat)
  // Payments in bolívares use only the official rate.
  const bcvRate = positive(fiat?.bcvRate?.rate)
  const usd = amount / firesPerUsd
  return {
    amount,
    fee,
    total: amount + fee,
    firesPerUsd,
    bcvRate,
    usd,
    /** Null until the official rate is known. */
    bs: amount > 0 && bcvRate !== null ? usd * bcvRate : null,
  }
}
