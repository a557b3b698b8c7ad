import { toNumber } from '@/core/numbers'
import type { Order } from './orderRecords'

/** Bs per dollar at which an order was sold. Later changes of the rate leave its bolívares as they are. */
export function bsRateOf(
  { total_usdt, total_bsv }: Partial<Pick<Order, 'total_usdt' | 'total_bsv'>>,
  today: number | null,
): number | null {
  const [usd, bs] = [toNumber(total_usdt), toNumber(total_bsv)]
  return usd > 0 && bs > 0 ? bs / usd : today
}
