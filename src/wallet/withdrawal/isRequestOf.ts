import { toCents } from '@/core/numbers'
import { digitsOf } from '@/core/typedNumbers'
import type { RedeemRequest, WithdrawalOrder } from '../payoutQueries'

/** The last ten digits of a phone: the back end may write it in its own form. */
const phoneDigits = (phone: string) => digitsOf(phone).slice(-10)

/** Whether a listed request has an order's amount and, as far as the list tells, its account. */
export function isRequestOf(order: WithdrawalOrder, request: RedeemRequest): boolean {
  const target =
    order.payout_method === 'bs'
      ? [
          [request.bank_code, order.bank_code],
          [request.phone && phoneDigits(request.phone), phoneDigits(order.telefono)],
        ]
      : [[request.wallet_address, order.wallet_address]]
  return (
    toCents(request.fires_amount) === toCents(order.fires_amount) &&
    [[request.payout_method, order.payout_method], ...target].every(
      ([listed, ordered]) => !listed || listed === ordered,
    )
  )
}
