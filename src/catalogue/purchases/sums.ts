import { toCents, toNumber } from '@/core/numbers'
import type { PurchaseInvoiceItem } from '@/store/stock/purchaseRecords'

/** Rounding lets two sums of the same invoice lie up to two cents apart. */
export const isSameSum = (a: unknown, b: unknown) => Math.abs(toCents(a) - toCents(b)) <= 2

export const totalOfItems = (items: readonly PurchaseInvoiceItem[]) =>
  items.reduce((sum, item) => sum + toNumber(item.total_cost_usdt), 0)
