/*
 * Turns the filtered products of the catalogue into spreadsheet rows and downloads them. One table
 * maps each column title to a function that works out the cell from a product and the catalogue
 * around it. The rows and the list of columns both come from that table, so titles and cells stay
 * in step. The parser in productsFile.ts finds columns by these titles, so one renamed only here
 * would be skipped on import.
 */
import { downloadCsv } from '@/core/files/csv'
import { toNumber } from '@/core/numbers'
import { sameId } from '@/core/wire'
import type { Product, ProductCategory, Store } from '@/store/records'
import { storeCsvPrefix } from '@/store/storeTraits'

interface Catalogue {
  filteredProducts: readonly Product[]
  categories: readonly ProductCategory[]
  vesPerUsdt: number | null
  firesPerUsdt: number | null
}

type Cell = (product: Product, catalogue: Catalogue) => unknown

/** A stock that isn't counted stays empty: a 0 would be read back as sold out. */
export const writtenStock = ({ stock }: Product) => (stock === null ? null : toNumber(stock))

/**
 * The order of the keys is the order of the columns. The import has no entry for precio_ves and
 * precio_usdt_desde_fires, as both are derived from another price and a rate.
 */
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
  stock: writtenStock,
  min_stock_alerta: ({ min_stock_alert }) => toNumber(min_stock_alert, null),
  precio_usdt: ({ price_usdt }) => toNumber(price_usdt),
  // Without a rate the cell holds the rate itself instead of a price. A price of 2 at a rate of 40
  // gives 80.
  precio_ves: ({ price_usdt }, { vesPerUsdt }) => vesPerUsdt && toNumber(price_usdt) * vesPerUsdt,
  precio_fires: ({ price_fires }) => toNumber(price_fires),
  // A missing or zero rate gives null, which avoids a division by zero. 50 fires at 100 per USDT
  // give 0.5.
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

export const exportProductsCsv = (catalogue: Catalogue & { store: Store }): void =>
  downloadCsv(productCsvRows(catalogue), {
    fileName: `productos-${storeCsvPrefix(catalogue.store)}.csv`,
    columns: Object.keys(WRITTEN),
  })
