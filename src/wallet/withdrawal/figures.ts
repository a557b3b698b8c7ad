import { type FiatContext, firesPerUsdOf } from '@/core/money/fiat'
import { positive, toCents, toNumber } from '@/core/numbers'
import { WITHDRAW_FEE_RATE } from '../withdrawalTerms'

/** How much can go out with its commission: whole Fires, since the form takes no others. */
export const mostWithdrawable = (balance: number): number =>
  Math.floor(toCents(balance) / toCents(1 + WITHDRAW_FEE_RATE))

/** What a withdrawal takes from the wallet, and about what it brings. */
export function withdrawalFigures(firesAmount: string, fiat: FiatContext | undefined) {
  const amount = toNumber(firesAmount)
  const fee = toCents(amount * WITHDRAW_FEE_RATE) / 100
  const firesPerUsd = firesPerUsdOf(fiat)
  // Payments in bolívares follow the official rate alone.
  const bcvRate = positive(fiat?.bcvRate?.rate)
  const usd = amount / firesPerUsd
  return {
    amount,
    fee,
    total: amount + fee,
    firesPerUsd,
    bcvRate,
    usd,
    /** None while no official rate is known. */
    bs: amount > 0 && bcvRate !== null ? usd * bcvRate : null,
  }
}
