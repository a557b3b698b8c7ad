/*
 * Flattens products and ingredients into one table, products first, and hands it to the CSV
 * download under a name made from the store's prefix. The tipo column tells the two kinds apart.
 */
import { downloadCsv } from '@/core/csv'
import { toNumber } from '@/core/numbers'
import type { Ingredient } from '@/store/inventoryRecords'
import type { Product } from '@/store/records'

export function exportInventoryCsv({
  products,
  ingredients,
  storeCsvPrefix,
}: {
  products: readonly Product[]
  ingredients: readonly Ingredient[]
  storeCsvPrefix: string
}): void {
  // A product_type other than 'service', even a missing one, is exported as 'product'. Products
  // carry no unidad, and ingredients are never on the menu.
  const rows = [
    ...products.map(({ id, name, product_type, stock, is_menu_item }) => ({
      id,
      tipo: product_type === 'service' ? 'service' : 'product',
      nombre: name,
      stock: toNumber(stock),
      en_menu: Boolean(is_menu_item),
    })),
    ...ingredients.map(({ id, name, current_stock, unit }) => ({
      id,
      tipo: 'ingredient',
      nombre: name,
      stock: toNumber(current_stock),
      unidad: unit,
      en_menu: false,
    })),
  ]
  downloadCsv(rows, {
    fileName: `inventario-${storeCsvPrefix}.csv`,
    columns: ['id', 'tipo', 'nombre', 'stock', 'unidad', 'en_menu'],
  })
}
