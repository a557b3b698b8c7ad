import { toNumber } from '@/core/numbers'
import { searchIn } from '@/core/search'
import type { Product } from '@/store/records'
import type { Ingredient, InventoryItem, Shortage } from '@/store/stock/inventoryRecords'
import { sortRows } from '@/ui/lists/tableColumns'
import type { Stock } from './useStock'

/** A bodega has thousands, and counts one at a time; whoever has few finds them without a search. */
export const needsSearch = ({ products, ingredients }: Stock): boolean =>
  products.length + ingredients.length > 50
export const stockSearch = searchIn(({ name }: { name?: string | null }) => [name])

/** A service never runs out, nor does what the store sells without counting it. */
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

/** Besides the order by name, in which the table begins. */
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

/** What can be counted on: the emergency figure while there is one, else what was counted. */
export const availableStock = (row: Ingredient & Pick<Product, 'stock'>): number =>
  toNumber(row.override_stock) > 0
    ? toNumber(row.override_stock)
    : toNumber(row.current_stock ?? row.stock)

/** What has run out, and what soon will. */
export function shortageOf(row: Ingredient & Pick<Product, 'stock'>): Shortage | null {
  const available = availableStock(row)
  if (available <= 0) return 'bad'
  return available <= toNumber(row.min_stock_alert) ? 'warning' : null
}
