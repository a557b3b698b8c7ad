import { positive, toNumber } from '@/core/numbers'
import type { SalesTotals } from './reportRecords'

/** Sales in bolívares: each at the rate of its day or, where that is unknown, all at today's. */
export const salesInBs = (
  { total_sales_usdt, total_sales_bsv }: SalesTotals,
  today: number | null,
): number | null => positive(total_sales_bsv) ?? (today && toNumber(total_sales_usdt) * today)
