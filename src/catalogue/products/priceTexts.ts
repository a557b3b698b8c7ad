import { formatAmount, formatBs } from '@/core/format'
import { positive } from '@/core/numbers'
import type { Dashboard } from '@/store/dashboard'

export type Rates = Pick<Dashboard, 'vesPerUsdt' | 'firesPerUsdt'>

/** "≈ 1,00 USD Bs 245,10": what a price in Fires is worth; null without a rate. */
export function worthOfFires(price: unknown, { vesPerUsdt, firesPerUsdt }: Rates): string | null {
  const fires = positive(price)
  if (!fires || !firesPerUsdt) return null
  const dollars = fires / firesPerUsdt
  return `≈ ${formatAmount(dollars)} USD${vesPerUsdt ? ` ${formatBs(dollars * vesPerUsdt)}` : ''}`
}
