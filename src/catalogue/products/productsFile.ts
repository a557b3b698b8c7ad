import { isBlankRow, readCsvLines } from '@/core/files/csv'
import { positive, toNumber } from '@/core/numbers'
import type { Product } from '@/store/records'
import { isCountedByVariants } from '../inventory/quantities'
import type { ProductImport, ProductImportRow } from '../records'

/** What a cell gives when nobody can tell what it says: a guess would change prices unseen. */
const UNREAD = Symbol('unread')

/** "2,500" and "2.500" may be two and a half or two thousand five hundred. */
const MAY_BE_THOUSANDS = /^-?[1-9]\d{0,2}[.,]\d{3}$/
const WITH_COMMA = /^-?(\d+|[1-9]\d{0,2}(\.\d{3})+)(,\d+)?$/
const WITH_POINT = /^-?(\d+|[1-9]\d{0,2}(,\d{3})+)(\.\d+)?$/

function number(cell: string) {
  if (!cell) return null
  const asExported = toNumber(cell, UNREAD)
  if (String(asExported) === cell) return asExported
  if (MAY_BE_THOUSANDS.test(cell)) return UNREAD
  if (WITH_POINT.test(cell)) return toNumber(cell.replaceAll(',', ''))
  return WITH_COMMA.test(cell) ? toNumber(cell.replaceAll('.', '').replace(',', '.')) : UNREAD
}

/**
 * Weights have three decimals, prices don't: there "1.299" is only sure in a file as exported.
 * Nobody sells below nothing, but a stock may be oversold.
 */
const price = (cell: string, isAsExported: boolean) =>
  cell.startsWith('-') || (!isAsExported && MAY_BE_THOUSANDS.test(cell)) ? UNREAD : number(cell)

function yesOrNo(cell: string) {
  if (/^(1|true|verdadero|s[ií])$/i.test(cell)) return true
  return /^(0|false|falso|no|)$/i.test(cell) ? false : UNREAD
}

const text = (cell: string) => cell

/** A spreadsheet shortens long codes to "1,23E+11", and what they were is lost. */
const code = (cell: string) => (/^\d([.,]\d+)?E\+\d+$/.test(cell) ? UNREAD : cell)

function id(cell: string) {
  // Only what reads back the same is a number: "007" and "1e5" are texts.
  const asNumber = toNumber(cell, null)
  return String(asNumber) === cell ? asNumber : code(cell) || null
}

type Reader = (cell: string, isAsExported: boolean) => unknown

const READ = new Map<string, [field: keyof ProductImportRow, read: Reader]>([
  ['id', ['id', id]],
  ['nombre', ['name', text]],
  ['descripcion', ['description', text]],
  ['sku', ['sku', code]],
  ['tipo', ['product_type', text]],
  ['categoria_id', ['category_id', id]],
  ['categoria', ['category_name', text]],
  ['en_menu', ['is_menu_item', yesOrNo]],
  // The export leaves it empty for a product that was never switched off.
  ['activo', ['is_active', (cell) => (cell ? yesOrNo(cell) : undefined)]],
  ['acepta_fires', ['accepts_fires', yesOrNo]],
  ['stock', ['stock', number]],
  ['min_stock_alerta', ['min_stock_alert', number]],
  ['precio_usdt', ['price_usdt', price]],
  ['precio_fires', ['price_fires', price]],
  ['imagen_url', ['image_url', text]],
])

export interface UnreadCell {
  /** As a spreadsheet numbers it. */
  line: number
  product: string
  column: string
  content: string
}

export interface ProductsFile {
  rows: ProductImportRow[]
  /** Their rows are left out. */
  unread: UnreadCell[]
}

/** The products of a file like the exported one; columns that it doesn't know are skipped. */
export function parseProductsCsv(file: string): ProductsFile {
  const isAsExported = file.trimStart().startsWith('sep=')
  const [header = [], ...lines] = readCsvLines(file)
  const columns = header.flatMap((title, place) => {
    const known = READ.get(title.trim().toLowerCase())
    return known ? [{ title: title.trim(), field: known[0], read: known[1], place }] : []
  })
  const result: ProductsFile = { rows: [], unread: [] }
  if (columns.length === 0) return result
  for (const [at, cells] of lines.entries()) {
    if (isBlankRow(cells)) continue
    const read = columns.map((column) => {
      const content = cells[column.place]?.trim() ?? ''
      return { ...column, content, value: column.read(content, isAsExported) }
    })
    const unread = read.filter(({ value }) => value === UNREAD)
    const row: ProductImportRow = Object.fromEntries(read.map(({ field, value }) => [field, value]))
    if (unread.length === 0) result.rows.push(row)
    for (const { title, content } of unread) {
      result.unread.push({ line: at + 2, product: row.name ?? '', column: title, content })
    }
  }
  return result
}

/** What an import changes and nobody sees in its first lines. */
export function effectsOf(
  { products: rows, strategy }: ProductImport,
  products: readonly Product[],
) {
  const byId = new Map(products.map((product) => [String(product.id), product]))
  const bySku = new Map(products.map((product) => [product.sku, product]))
  const known = rows.map((row) => ({
    row,
    product: byId.get(String(row.id)) ?? (row.sku ? bySku.get(row.sku) : undefined),
  }))
  const isRecounted = ({ stock }: ProductImportRow, product?: Product) =>
    product && toNumber(stock, null) !== null && stock !== toNumber(product.stock, null)
  const recounted =
    strategy === 'update' ? known.filter(({ row, product }) => isRecounted(row, product)) : []
  return {
    recounted: recounted.length,
    /** Of these, those whose variants are counted: no file raises their stock. */
    byVariants: recounted.filter(({ product }) => isCountedByVariants(product)).length,
    unpriced: known.filter(({ row, product }) => !product && row.name && !positive(row.price_usdt))
      .length,
  }
}
