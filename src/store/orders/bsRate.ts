import { toNumber } from '@/core/numbers'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import type { Order } from './orderRecords'

/** Bs per dollar as an order was sold: its bolívares stay, whatever became of the rate since. */
export function bsRateOf(
  { total_usdt, total_bsv }: Partial<Pick<Order, 'total_usdt' | 'total_bsv'>>,
  today: number | null,
): number | null {
  const [usd, bs] = [toNumber(total_usdt), toNumber(total_bsv)]
  return usd > 0 && bs > 0 ? bs / usd : today
}

type Payable = Partial<
  Pick<Order, 'total_usdt' | 'total_bsv' | 'payment_status' | 'payment_method'>
>

/**
 * The rate that also holds for the sale which corrects an order: that of the money that was sent for it.
 * Whoever still has to pay owes dollars, whatever became of the rate since.
 */
export function bsRatePaid(order: Payable): number | null {
  const { payment_status, payment_method: paid } = order
  const isSent =
    typeof paid === 'object' &&
    PAYMENT_METHODS.some(({ id, comesWith }) => comesWith !== 'goods' && toNumber(paid?.[id]) > 0)
  return payment_status !== 'unpaid' || isSent ? bsRateOf(order, null) : null
}
