import { isBlankRow, readCsvLines } from '@/core/files/csv'
import { toNumber } from '@/core/numbers'
import type { ProductImportRow } from '../records'

/** Stands for a cell that can't be read for certain: a guess could change prices unnoticed. */
const UNREAD = Symbol('unread')

/** "2,500" and "2.500" may be two and a half or two thousand five hundred. */
const MAY_BE_THOUSANDS = /^-?[1-9]\d{0,2}[.,]\d{3}$/
const WITH_COMMA = /^-?(\d+|[1-9]\d{0,2}(\.\d{3})+)(,\d+)?$/
const WITH_POINT = /^-?(\d+|[1-9]\d{0,2}(,\d{3})+)(\.\d+)?$/

function number(cell: string) {
  const asExported = toNumber(cell, UNREAD)
  if (String(asExported) === cell) return asExported
  if (MAY_BE_THOUSANDS.test(cell)) return UNREAD
  if (WITH_POINT.test(cell)) return toNumber(cell.replaceAll(',', ''))
  return WITH_COMMA.test(cell) ? toNumber(cell.replaceAll('.', '').replace(',', '.')) : UNREAD
}

/**
 * Weights have three decimals and prices don't, so a price of "1.299" is only clear in a file as exported. A
 * price can't be negative; a stock can, after overselling.
 */
const price = (cell: string, isAsExported: boolean) =>
  cell.startsWith('-') || (!isAsExported && MAY_BE_THOUSANDS.test(cell)) ? UNREAD : number(cell)

function yesOrNo(cell: string) {
  if (/^(1|true|verdadero|s[ií])$/i.test(cell)) return true
  return /^(0|false|falso|no)$/i.test(cell) ? false : UNREAD
}

const text = (cell: string) => cell

/**
 * Whether a spreadsheet has shortened a long code to "7,59131E+12". Its last digits are lost, even if it is
 * written out again as 7591310000000.
 */
export const isShortened = (cell: string) =>
  /^\d([.,]\d+)?E\+\d+$/.test(cell) || (cell.length > 11 && /^[1-9]\d{0,5}0+$/.test(cell))
const code = (cell: string) => (isShortened(cell) ? UNREAD : cell)

function id(cell: string) {
  // Only a text that reads back the same is a number: "007" and "1e5" stay texts.
  const asNumber = toNumber(cell, null)
  return String(asNumber) === cell ? asNumber : code(cell)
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
  ['activo', ['is_active', yesOrNo]],
  ['acepta_fires', ['accepts_fires', yesOrNo]],
  ['stock', ['stock', number]],
  ['min_stock_alerta', ['min_stock_alert', number]],
  ['precio_usdt', ['price_usdt', price]],
  ['precio_fires', ['price_fires', price]],
  ['imagen_url', ['image_url', text]],
])

export interface UnreadCell {
  /** The line's number, as a spreadsheet shows it. */
  line: number
  product: string
  column: string
  content: string
}

export interface ProductsFile {
  rows: ProductImportRow[]
  /** The cells that can't be read. Their lines aren't among the rows. */
  unread: UnreadCell[]
}

/**
 * Reads products from a file like the exported one. Unknown columns are skipped, and an empty cell leaves the
 * product's field as it is.
 */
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
    const read = columns.flatMap((column) => {
      const content = cells[column.place]?.trim()
      return content ? { ...column, content, value: column.read(content, isAsExported) } : []
    })
    if (read.length === 0) continue
    const unread = read.filter(({ value }) => value === UNREAD)
    const row: ProductImportRow = Object.fromEntries(read.map(({ field, value }) => [field, value]))
    if (unread.length === 0) result.rows.push(row)
    for (const { title, content } of unread) {
      result.unread.push({ line: at + 2, product: row.name ?? '', column: title, content })
    }
  }
  return result
}
