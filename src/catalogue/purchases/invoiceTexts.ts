import { formatDate } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { PurchasedItem, PurchaseInvoice } from '@/store/stock/purchaseRecords'

/** The day on the paper, in whatever form it was read; else the day of registration. */
export function invoiceDay({ invoice_date, created_at }: Partial<PurchaseInvoice>): string {
  if (!invoice_date) return formatDate(created_at) || '-'
  // Midnight in Greenwich still means the same day.
  return formatDate(/^\d{4}-\d{2}-\d{2}/.exec(invoice_date)?.[0]) || invoice_date
}

export const debtColour = (owed: number) => (owed > 0 ? 'text-coin' : 'text-good')

export const itemName = (item: PurchasedItem) =>
  item.description || item.product_name || item.ingredient_name || item.modifier_name || 'Ítem'

export function itemUnit({ ingredient_unit, product_id }: PurchasedItem): string {
  const unit = ingredient_unit || (product_id ? 'unit' : '-')
  return unit === 'unit' ? 'Unidad' : unit
}

export const itemTotal = ({ total_cost_usdt, quantity, unit_cost_usdt }: PurchasedItem) =>
  toNumber(total_cost_usdt) || toNumber(quantity) * toNumber(unit_cost_usdt)
