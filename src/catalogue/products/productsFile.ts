import { isBlankRow, readCsvLines } from '@/core/files/csv'
import { positive, toNumber } from '@/core/numbers'
import { plainText } from '@/core/search'
import type { Product } from '@/store/records'
import { isCountedByVariants } from '../inventory/quantities'
import type { ProductImport, ProductImportRow } from '../records'
import { writtenStock } from './productsCsv'

/** What a cell gives when nobody can tell what it says: a guess would change prices unseen. */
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
 * Weights have three decimals, prices don't: there "1.299" is only sure in a file as exported.
 * Nobody sells below nothing, but a stock may be oversold.
 */
const price = (cell: string, isAsExported: boolean) =>
  cell.startsWith('-') || (!isAsExported && MAY_BE_THOUSANDS.test(cell)) ? UNREAD : number(cell)

function yesOrNo(cell: string) {
  if (/^(1|true|verdadero|s[ií])$/i.test(cell)) return true
  return /^(0|false|falso|no)$/i.test(cell) ? false : UNREAD
}

const text = (cell: string) => cell

/**
 * A spreadsheet shortens long codes to "7,59131E+12", and what they were is lost: who has it write that
 * out as a number gets 7591310000000.
 */
export const isShortened = (cell: string) =>
  /^\d([.,]\d+)?E\+\d+$/.test(cell) || (cell.length > 11 && /^[1-9]\d{0,5}0+$/.test(cell))
const code = (cell: string) => (isShortened(cell) ? UNREAD : cell)

function id(cell: string) {
  // Only what reads back the same is a number: "007" and "1e5" are texts.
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

/**
 * The products of a file like the exported one; columns that it doesn't know are skipped. An empty
 * cell says nothing: what its product has there stays.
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

const nameOf = ({ name }: ProductImportRow | Product) => plainText(name?.trim() ?? '')

/** A spreadsheet takes "000106" for a number, and writes 106. */
const bareCode = (sku: string | null | undefined) => sku?.replace(/^0+(?=\d)/, '')

/** Two codes tell two products apart, whatever their names. */
const haveOtherCodes = (row: ProductImportRow, { sku }: Product) =>
  Boolean(row.sku && sku && bareCode(row.sku) !== bareCode(sku))

/**
 * Each row with the product that it means: by id or code, else by a name that only this product
 * bears and only this row calls. `alike` are those that it would double.
 */
function matched(rows: readonly ProductImportRow[], products: readonly Product[]) {
  const byId = new Map(products.map((product) => [String(product.id), product]))
  const bySku = new Map(products.map((product) => [product.sku, product]))
  const byBareCode = new Map<string | undefined, Product | undefined>()
  for (const product of products) {
    const bare = bareCode(product.sku)
    // Of two that it may mean it is neither.
    byBareCode.set(bare, byBareCode.has(bare) ? undefined : product)
  }
  const codedAs = (sku: string) => bySku.get(sku) ?? byBareCode.get(bareCode(sku))
  const byName = new Map<string, Product[]>()
  for (const product of products) {
    const name = nameOf(product)
    byName.set(name, [...(byName.get(name) ?? []), product])
  }
  const found = rows.map((row) => {
    const product = byId.get(String(row.id)) ?? (row.sku ? codedAs(row.sku) : undefined)
    return { row, product, namesakes: (!product && row.name && byName.get(nameOf(row))) || [] }
  })
  const called = found.map(({ product, namesakes }) => product ?? namesakes[0])
  const isCalledOnce = (product?: Product) =>
    called.indexOf(product) === called.lastIndexOf(product)
  return found.map(({ row, product, namesakes }) => {
    const alike = namesakes.filter((one) => !haveOtherCodes(row, one))
    const isSure = namesakes.length === 1 && isCalledOnce(namesakes[0])
    return { row, product: product ?? (isSure ? alike[0] : undefined), alike }
  })
}

/**
 * The names of different lines that bear one code: they are one product, which keeps only what one of
 * them says. Another medicine would be lost, or the stock of a second box.
 */
function mergedIn(known: ReturnType<typeof matched>) {
  const bearers = new Map<unknown, ProductImportRow[]>()
  for (const { row, product } of known) {
    const key = product ?? row.sku
    if (key) bearers.set(key, [...(bearers.get(key) ?? []), row])
  }
  return [...bearers.values()]
    .filter((rows) => new Set(rows.map((row) => JSON.stringify(row))).size > 1)
    .map((rows) => rows.map((row) => row.name || row.sku || String(row.id)))
}

/** What is sent of a file's rows, and what that changes though nobody sees it in the first lines. */
export function importOf(
  rows: readonly ProductImportRow[],
  products: readonly Product[],
  { strategy, keepsStock }: Pick<ProductImport, 'strategy'> & { keepsStock: boolean },
) {
  const known = matched(rows, products)
  const added = known.filter(({ product, row }) => !product && row.name)
  const changesStock = ({ row: { stock }, product }: (typeof known)[number]) =>
    strategy === 'update' && product && stock !== undefined && stock !== writtenStock(product)
  const recounted = known.filter(changesStock)
  // Two rows with one code are one product.
  const bearers = new Map<string, Set<unknown>>()
  for (const one of [...products, ...added.map(({ row }) => row)]) {
    bearers.set(nameOf(one), (bearers.get(nameOf(one)) ?? new Set()).add(one.sku || one))
  }
  const byVariants = recounted.filter(({ product }) => isCountedByVariants(product)).length
  return {
    products: known.map((match): ProductImportRow => {
      const { row, product } = match
      if (!product) return row
      const { stock, sku, ...others } = row
      // Sent without need, it would undo what the till sells meanwhile.
      const isSent = changesStock(match) && !keepsStock && !isCountedByVariants(product)
      // The scanner reads the zeros that a spreadsheet drops.
      const isSameCode = product.sku && bareCode(sku) === bareCode(product.sku)
      return {
        ...others,
        ...(isSent && { stock }),
        sku: isSameCode ? product.sku! : sku,
        id: product.id,
      }
    }),
    effects: {
      merged: mergedIn(known),
      recounted: recounted.length - byVariants,
      /** Their stock is the sum of their variants', which no file knows. */
      byVariants,
      unpriced: added.filter(({ row }) => !positive(row.price_usdt)).length,
      unstocked: added.filter(({ row }) => row.product_type !== 'service' && !positive(row.stock))
        .length,
      doubled: added.filter(({ alike }) => alike.length > 0).length,
      /** Other products, but nobody at the till could tell which is which. */
      namesakes: added.filter(
        ({ row, alike }) => alike.length === 0 && bearers.get(nameOf(row))!.size > 1,
      ).length,
    },
  }
}
