import { toNumber } from '@/core/numbers'
import { searchIn } from '@/core/search'
import type { Product } from '@/store/records'
import type { Ingredient, InventoryItem, Shortage } from '@/store/stock/inventoryRecords'
import { sortRows } from '@/ui/lists/tableColumns'
import type { Stock } from './useStock'

/** A short list needs no search; a large store has thousands of rows. */
export const needsSearch = ({ products, ingredients }: Stock): boolean =>
  products.length + ingredients.length > 50
export const stockSearch = searchIn(({ name }: { name?: string | null }) => [name])

/** Whether a product can run out: not a service, nor one that the store sells without counting. */
const isCounted = ({ product_type, stock }: Product) =>
  product_type !== 'service' && toNumber(stock, null) !== null

export const inventoryItemsOf = (
  products: readonly Product[],
  ingredients: readonly Ingredient[],
): InventoryItem[] => [
  ...products.map((product): InventoryItem => ({
    id: product.id,
    type: product.product_type === 'service' ? 'service' : 'product',
    name: product.name,
    stock: toNumber(product.stock),
    unit: null,
    is_menu_item: Boolean(product.is_menu_item),
    min_stock_alert: toNumber(product.min_stock_alert),
    shortage: isCounted(product) ? shortageOf(product) : null,
  })),
  ...ingredients.map((ingredient): InventoryItem => ({
    id: ingredient.id,
    type: 'ingredient',
    name: ingredient.name,
    stock: toNumber(ingredient.current_stock),
    unit: ingredient.unit ?? null,
    is_menu_item: false,
    min_stock_alert: toNumber(ingredient.min_stock_alert),
    shortage: shortageOf(ingredient),
  })),
]

/** The orders to choose from; at first the table is sorted by name. */
export const STOCK_ORDERS = [
  { value: '-name', label: 'Nombre Z-A' },
  { value: '-stock', label: 'Mayor stock' },
  { value: 'stock', label: 'Menor stock' },
]

/** The items of one type ("" for all), in one of `STOCK_ORDERS`. */
export const arrangeItems = (items: readonly InventoryItem[], type: string, order: string) =>
  sortRows(
    items.filter((item) => type === '' || item.type === type),
    ({ name, stock }) => (order.endsWith('stock') ? stock : name),
    order.startsWith('-'),
  )

/** The stock to count on: the emergency figure if there is one, else the counted stock. */
export const availableStock = (row: Ingredient & Pick<Product, 'stock'>): number =>
  toNumber(row.override_stock) > 0
    ? toNumber(row.override_stock)
    : toNumber(row.current_stock ?? row.stock)

/** Whether an item has run out, or will soon. */
export function shortageOf(row: Ingredient & Pick<Product, 'stock'>): Shortage | null {
  const available = availableStock(row)
  if (available <= 0) return 'bad'
  return available <= toNumber(row.min_stock_alert) ? 'warning' : null
}
