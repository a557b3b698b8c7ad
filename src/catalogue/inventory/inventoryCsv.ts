/*
 * Writes products and ingredients to one CSV through `inventoryItemsOf`, so names and types match
 * the stock table's. The stock is the counted figure, without any override.
 */
import { downloadCsv } from '@/core/files/csv'
import type { Product, Store } from '@/store/records'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { storeCsvPrefix } from '@/store/storeTraits'
import { inventoryItemsOf } from './stockRows'

export function exportInventoryCsv(
  store: Store,
  { products, ingredients }: { products: readonly Product[]; ingredients: readonly Ingredient[] },
): void {
  // These keys have to match the `columns` below.
  const rows = inventoryItemsOf(products, ingredients).map((item) => ({
    id: item.id,
    tipo: item.type,
    nombre: item.name,
    stock: item.stock,
    unidad: item.unit,
    en_menu: item.is_menu_item,
  }))
  downloadCsv(rows, {
    fileName: `inventario-${storeCsvPrefix(store)}.csv`,
    columns: ['id', 'tipo', 'nombre', 'stock', 'unidad', 'en_menu'],
  })
}
