import { positive, toNumber } from '@/core/numbers'
import type { SalesTotals } from './reportRecords'

/** What sales came to in bolívares: each at the rate of its day, or all at today's where nobody knows. */
export const salesInBs = (
  { total_sales_usdt, total_sales_bsv }: SalesTotals,
  today: number | null,
): number | null => positive(total_sales_bsv) ?? (today && toNumber(total_sales_usdt) * today)
