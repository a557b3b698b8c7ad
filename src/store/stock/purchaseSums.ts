import { toCents, toNumber } from '@/core/numbers'
import type { PurchaseInvoiceItem } from './purchaseRecords'

/** Rounding lets two sums of the same invoice lie up to two cents apart. */
export const isSameSum = (a: unknown, b: unknown) => Math.abs(toCents(a) - toCents(b)) <= 2

/** What an invoice still owes. Whoever paid it in full owes no cent that only rounding left. */
export function owedOf(total: unknown, paid: unknown): number {
  const isSettled = toCents(paid) > 0 && isSameSum(total, paid)
  return isSettled ? 0 : Math.max(0, toCents(total) - toCents(paid)) / 100
}

export const totalOfItems = (items: readonly PurchaseInvoiceItem[]) =>
  items.reduce((sum, item) => sum + toNumber(item.total_cost_usdt), 0)
