import { downloadCsv, readCsv } from '@/core/files/csv'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { Product, ProductCategory } from '@/store/records'
import type { ProductImportRow } from '../records'

interface Catalogue {
  filteredProducts: readonly Product[]
  categories: readonly ProductCategory[]
  vesPerUsdt: number | null
  firesPerUsdt: number | null
}

type Cell = (product: Product, catalogue: Catalogue) => unknown

const WRITTEN: Record<string, Cell> = {
  id: ({ id }) => id,
  nombre: ({ name }) => name,
  descripcion: ({ description }) => description,
  sku: ({ sku }) => sku,
  tipo: ({ product_type }) => product_type,
  categoria_id: ({ category_id }) => category_id,
  categoria: ({ category_id }, { categories }) =>
    categories.find(({ id }) => sameId(id, category_id))?.name,
  en_menu: ({ is_menu_item }) => Boolean(is_menu_item),
  activo: ({ is_active }) => is_active,
  acepta_fires: ({ accepts_fires }) => Boolean(accepts_fires),
  // What isn't counted stays empty: as 0 it would come back sold out.
  stock: ({ stock }) => (stock === null ? null : toNumber(stock)),
  min_stock_alerta: ({ min_stock_alert }) => toNumber(min_stock_alert, null),
  precio_usdt: ({ price_usdt }) => toNumber(price_usdt),
  precio_ves: ({ price_usdt }, { vesPerUsdt }) => vesPerUsdt && toNumber(price_usdt) * vesPerUsdt,
  precio_fires: ({ price_fires }) => toNumber(price_fires),
  precio_usdt_desde_fires: ({ price_fires }, { firesPerUsdt }) =>
    firesPerUsdt ? toNumber(price_fires) / firesPerUsdt : null,
  imagen_url: ({ image_url }) => image_url,
}

export const productCsvRows = (catalogue: Catalogue) =>
  catalogue.filteredProducts.map((product) =>
    Object.fromEntries(
      Object.entries(WRITTEN).map(([label, cell]) => [label, cell(product, catalogue)]),
    ),
  )

export const exportProductsCsv = (catalogue: Catalogue & { storeCsvPrefix: string }): void =>
  downloadCsv(productCsvRows(catalogue), {
    fileName: `productos-${catalogue.storeCsvPrefix}.csv`,
    columns: Object.keys(WRITTEN),
  })

const text = (cell: string) => cell
const number = (cell: string) => toNumber(cell, null)
const yesOrNo = (cell: string) => /^(1|true|s[ií])$/i.test(cell)
/** An id is a number only when it reads back the same: "007" and "1e5" are texts. */
const id = (cell: string) => (String(number(cell)) === cell ? number(cell) : cell || null)

const READ = new Map<string, [field: keyof ProductImportRow, read: (cell: string) => unknown]>([
  ['id', ['id', id]],
  ['nombre', ['name', text]],
  ['descripcion', ['description', text]],
  ['sku', ['sku', text]],
  ['tipo', ['product_type', text]],
  ['categoria_id', ['category_id', id]],
  ['categoria', ['category_name', text]],
  ['en_menu', ['is_menu_item', yesOrNo]],
  // The export leaves it empty for a product that was never switched off.
  ['activo', ['is_active', (cell) => (cell ? yesOrNo(cell) : undefined)]],
  ['acepta_fires', ['accepts_fires', yesOrNo]],
  ['stock', ['stock', number]],
  ['min_stock_alerta', ['min_stock_alert', number]],
  ['precio_usdt', ['price_usdt', number]],
  ['precio_fires', ['price_fires', number]],
  ['imagen_url', ['image_url', text]],
])

/** The products of a file like the exported one; columns that it doesn't know are skipped. */
export function parseProductsCsv(file: string): ProductImportRow[] {
  const [header = [], ...lines] = readCsv(file)
  const columns = header.flatMap((label, place) => {
    const known = READ.get(label.trim().toLowerCase())
    return known ? [{ field: known[0], read: known[1], place }] : []
  })
  if (columns.length === 0) return []
  return lines.map((cells) =>
    Object.fromEntries(
      columns.map(({ field, read, place }) => [field, read(cells[place]?.trim() ?? '')]),
    ),
  )
}
