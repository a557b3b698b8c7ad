import { toCents, toNumber } from '@/core/numbers'
import type { PurchaseInvoiceItem } from './purchaseRecords'

/** Whether two sums of an invoice agree: rounding may part them by up to two cents. */
export const isSameSum = (a: unknown, b: unknown) => Math.abs(toCents(a) - toCents(b)) <= 2

/** What a store still owes for an invoice. Cents that only rounding has left aren't owed. */
export function owedOf(total: unknown, paid: unknown): number {
  const isSettled = toCents(paid) > 0 && isSameSum(total, paid)
  return isSettled ? 0 : Math.max(0, toCents(total) - toCents(paid)) / 100
}

export const totalOfItems = (items: readonly PurchaseInvoiceItem[]) =>
  items.reduce((sum, item) => sum + toNumber(item.total_cost_usdt), 0)
