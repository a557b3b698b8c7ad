import { toNumber } from '@/core/numbers'
import type { Order } from './orderRecords'

/** Bs per dollar as an order was sold: its bolívares stay, whatever became of the rate since. */
export function bsRateOf(
  { total_usdt, total_bsv }: Partial<Pick<Order, 'total_usdt' | 'total_bsv'>>,
  today: number | null,
): number | null {
  const [usd, bs] = [toNumber(total_usdt), toNumber(total_bsv)]
  return usd > 0 && bs > 0 ? bs / usd : today
}
