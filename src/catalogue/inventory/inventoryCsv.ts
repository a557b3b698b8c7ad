import { downloadCsv } from '@/core/files/csv'
import type { Product } from '@/store/records'
import type { Ingredient } from '@/store/stock/inventoryRecords'
import { inventoryItemsOf } from './stockRows'

export function exportInventoryCsv({
  products,
  ingredients,
  storeCsvPrefix,
}: {
  products: readonly Product[]
  ingredients: readonly Ingredient[]
  storeCsvPrefix: string
}): void {
  const rows = inventoryItemsOf(products, ingredients).map((item) => ({
    id: item.id,
    tipo: item.type,
    nombre: item.name,
    stock: item.stock,
    unidad: item.unit,
    en_menu: item.is_menu_item,
  }))
  downloadCsv(rows, {
    fileName: `inventario-${storeCsvPrefix}.csv`,
    columns: ['id', 'tipo', 'nombre', 'stock', 'unidad', 'en_menu'],
  })
}
