import { positive, toNumber } from '@/core/numbers'
import type { InventoryItem } from '@/store/stock/inventoryRecords'
import type { PurchaseSuggestion, ShoppingListItem, SupplierPrice } from '../shoppingRecords'

/** What is missing up to the alert minimum, else the usual quantity, else one. */
export function proposedQuantity(
  { stock, min_stock_alert }: Pick<InventoryItem, 'stock' | 'min_stock_alert'>,
  history: PurchaseSuggestion,
): number {
  // Rounded to thousandths, so that 1 kg less 0.7 is 0.3.
  const deficit = min_stock_alert > 0 ? Math.round((min_stock_alert - stock) * 1000) / 1000 : 0
  return positive(deficit) ?? positive(history.suggested_quantity) ?? 1
}

/** The cheapest and the dearest supplier. The first of equal ones counts, and no supplier is both. */
export function priceExtremes(suppliers: readonly SupplierPrice[]) {
  const costOf = (one: SupplierPrice) => toNumber(one.unit_cost_usdt, null)
  const costs = suppliers.flatMap((one) => costOf(one) ?? [])
  const firstAt = (cost: number) => suppliers.find((one) => costOf(one) === cost)
  const [cheapest, dearest] = [firstAt(Math.min(...costs)), firstAt(Math.max(...costs))]
  return { cheapest, dearest: dearest === cheapest ? undefined : dearest }
}

/** The lines by supplier, in the order of each supplier's first line. */
export function bySupplier(items: readonly ShoppingListItem[]): [string, ShoppingListItem[]][] {
  const groups = new Map<string, ShoppingListItem[]>()
  for (const item of items) {
    const name =
      item.selected_supplier_name || item.suggested_supplier_name || 'Proveedor no asignado'
    groups.set(name, [...(groups.get(name) ?? []), item])
  }
  return [...groups]
}

export const nameOf = (item: ShoppingListItem): string =>
  item.item_name || item.product_name || item.ingredient_name || 'Item'

export const quantityOf = (item: ShoppingListItem) => item.quantity ?? item.suggested_quantity

const quantities = new Intl.NumberFormat('es-VE', { maximumFractionDigits: 3 })
export const quantityText = (quantity: unknown, unit?: string | null): string =>
  [quantity === null || quantity === undefined ? '-' : quantities.format(toNumber(quantity)), unit]
    .filter(Boolean)
    .join(' ')
